/*
 * Ties a slider to its parameter in both directions: a change made on the slider is shown and
 * written, while a value from the parameter is shown without notification and so isn't written
 * back.
 */
#include "ui/kit/BoundSlider.h"

namespace norx
{

BoundSlider::BoundSlider (ControlContext context, const ControlSpec& spec)
    : Bound (context, spec, RotaryVerticalDrag, NoTextBox), wantedInterval (spec.interval)
{
    setMouseDragSensitivity (fullDragExtent);
    setRange (getMinimum(), getMaximum(), wantedInterval);
    followParameter();
}

BoundSlider::~BoundSlider()
{
    // Deleted in the middle of a drag, the framework would report its end to a page that is half gone.
    onDragEnd = nullptr;
}

void BoundSlider::valueChanged()
{
    valueShown();
    writeParameter ((float) getValue());
}

void BoundSlider::showValue (float value)
{
    setValue (value, juce::dontSendNotification);
    valueShown();
}

void BoundSlider::takeRange (const QvParam& shown)
{
    const auto isWhole = shown.kind == ParameterKind::Int || shown.kind == ParameterKind::Bool;

    // An empty or reversed range is ignored and the old one stays. A wanted interval wins;
    // otherwise whole numbers step by 1, and 0 leaves the slider continuous.
    if (shown.maxValue > shown.minValue)
        setRange (shown.minValue, shown.maxValue, wantedInterval > 0.0 ? wantedInterval : isWhole ? 1.0 : 0.0);
}

void BoundSlider::setValueAsDrag (double newValue)
{
    // The synchronous notification writes the parameter before the drag goes out of scope and
    // ends.
    const ScopedDragNotification drag (*this);
    setValue (newValue, juce::sendNotificationSync);
}

void BoundSlider::enablementChanged()
{
    Bound::enablementChanged();

    if (! isEnabled())
        ownDrag.reset();
}

}
