#include "ui/riff/lanes/CCPresetComponent.h"

#include "ui/kit/buttons/ClickButtons.h"
#include "ui/kit/looks/Palette.h"

namespace norx
{

CCPresetComponent::CCPresetComponent (std::function<void (int)> onPreset)
{
    using namespace BinaryData;
    constexpr auto tooltipKey = "__riffCCPresets";

    for (const auto picture : { CCAutoVib_png, CCHold01_png, CCExp02_png, CCExp01_png, CCBend02_png, CCBend03_png })
    {
        const int preset = buttons.size();
        auto* button = buttons.add (new QvClickButton ({ picture, { 3 + 28 * preset, 3, 26, 26 }, tooltipKey }));
        button->onClick = [onPreset, preset] { juce::NullCheckedInvocation::invoke (onPreset, preset); };
        addAndMakeVisible (button);
    }

    setTooltip (juce::translate (tooltipKey));
    setSize (175, 32);
}

CCPresetComponent::~CCPresetComponent() = default;

void CCPresetComponent::paint (juce::Graphics& g)
{
    const auto area = getLocalBounds().toFloat();
    g.setColour (Palette::darkPanel);
    g.fillRoundedRectangle (area, Palette::cornerSize);
    g.setColour (juce::Colour (0xff5a5a5a));
    g.drawRoundedRectangle (area.reduced (0.5f), Palette::cornerSize, 1.0f);
}

}
