#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** The buttons of the six ready-made curves, which float over the controller lane. It sizes itself. */
class CCPresetComponent final : public juce::Component, public juce::SettableTooltipClient
{
public:
    explicit CCPresetComponent (std::function<void (int preset)> onPreset);
    ~CCPresetComponent() override;

    void paint (juce::Graphics&) override;

private:
    juce::OwnedArray<juce::Button> buttons;
};

}
