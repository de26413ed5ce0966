#include "ui/kit/values/QvSliderAndKnob.h"

#include "base/Utilities.h"
#include "ui/kit/values/NumberEntry.h"
#include "ui/kit/values/ValueLabels.h"

namespace norx
{

QvSliderAndKnob::QvSliderAndKnob (ControlContext context, const ControlSpec& spec)
    : BoundSlider (context, spec), QvImageControl (spec.picture)
{
    shortcuts.dragAfterReset = true;
    setMouseCursor (juce::MouseCursor::UpDownResizeCursor);
}

void QvSliderAndKnob::setValueLabel (QvLabel* label)
{
    valueLabel = label;
    valueShown();
}

juce::String QvSliderAndKnob::getValueText() const
{
    return formatNumber (getValue(), decimalPlacesFor (getInterval()));
}

double QvSliderAndKnob::getProportion() const { return (getValue() - getMinimum()) / getRange().getLength(); }

void QvSliderAndKnob::valueShown()
{
    if (valueLabel != nullptr)
        valueLabel->setTextWithAffixes (getValueText(), juce::dontSendNotification);
}

}
