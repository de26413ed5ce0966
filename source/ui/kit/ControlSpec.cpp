#include "ui/kit/ControlSpec.h"

namespace norx
{

void applySpec (juce::Component& control, const ControlSpec& spec)
{
    if (spec.name != nullptr)
    {
        control.setName (spec.name);
        control.setTitle (spec.name);
    }

    if (spec.bounds.w > 0)
        control.setBounds (spec.bounds);

    if (spec.tooltip != nullptr)
        describeControl (control, juce::translate (spec.tooltip));

    if (dynamic_cast<juce::Button*> (&control) != nullptr || dynamic_cast<juce::ComboBox*> (&control) != nullptr)
        control.setMouseClickGrabsKeyboardFocus (false);
}

void describeControl (juce::Component& control, const juce::String& tooltip)
{
    if (auto* client = dynamic_cast<juce::SettableTooltipClient*> (&control))
        client->setTooltip (tooltip);

    control.setHelpText (tooltip);

    if (tooltip.isNotEmpty())
        control.setTitle (tooltip.upToFirstOccurrenceOf ("\n", false, false).trim());
}

}
