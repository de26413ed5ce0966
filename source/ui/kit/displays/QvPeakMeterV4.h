#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** One segment of the output meter. */
class QvPeakMeterLine : public juce::Component
{
public:
    QvPeakMeterLine (int width, int height);

    void setColour (juce::Colour);

    void paint (juce::Graphics& g) override { g.fillAll (colour); }

private:
    juce::Colour colour;
};

/** The output meter: two columns of segments. It sizes itself; the page runs its timer while it is shown. */
class QvPeakMeterV4 : public juce::Component, public juce::Timer
{
public:
    struct Layout
    {
        int segmentCount = 13, segmentWidth = 12, segmentHeight = 1, segmentGap = 7, columnGap = 6;
        float topDecibels = 0.0f, bottomDecibels = -60.0f;
    };

    /** The source gives the level of channel 0 or 1 as a gain. */
    QvPeakMeterV4 (std::function<float (int channel)> levelSource, Layout);

    void resized() override;
    void timerCallback() override;

private:
    int getHeightOfColumns() const noexcept;
    int getLevelY (float gain) const;

    const std::function<float (int)> getLevel;
    const Layout layout;
    std::array<juce::OwnedArray<QvPeakMeterLine>, 2> columns;       // bottom segment first
};

}
