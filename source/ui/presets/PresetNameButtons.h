#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

class QvRiffer;

/** The rounded name of a dark preset bar. A closing star stays in sight when the name is cut short. */
class PresetLoadButton : public juce::TextButton
{
public:
    PresetLoadButton();

    static void drawGround (juce::Graphics&, juce::Rectangle<int> area);

protected:
    void paintButton (juce::Graphics&, bool highlighted, bool down) override;
};

/** The same with a line that runs round it, clockwise from the top, as the riff plays. */
class PresetMenuButton : public PresetLoadButton, private juce::Timer
{
public:
    explicit PresetMenuButton (const QvRiffer&);

protected:
    void paintButton (juce::Graphics&, bool highlighted, bool down) override;

private:
    void timerCallback() override;
    void drawProgressOutline (juce::Graphics&) const;

    const QvRiffer& riffer;
    float progress = 0.0f;      // 0 to 1
};

}
