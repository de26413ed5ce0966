#pragma once

#include "ui/kit/ControlSpec.h"

namespace norx
{

/** Up to four handles on one line, for velocities that stay in falling order: 127 is at the left. */
class QvMultipleSlidersV1 : public juce::Component, public juce::SettableTooltipClient
{
public:
    QvMultipleSlidersV1 (const ControlSpec&, std::vector<int> initialValues);

    const std::vector<int>& getValues() const noexcept { return values; }
    void setValues (std::vector<int>);                      // tells nobody

    /** The user moved a handle or reset them all. */
    std::function<void()> onChange;

    void paint (juce::Graphics&) override;
    void mouseMove (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;

private:
    int getHandleX (int value) const noexcept;
    void setHovered (std::optional<size_t>);
    void change (std::vector<int>);

    std::vector<int> values;
    std::vector<ImageStrip> handles;
    std::optional<size_t> hovered;
    int grabOffset = 0;
};

}
