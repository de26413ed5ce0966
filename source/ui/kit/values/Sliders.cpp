#include "ui/kit/values/Sliders.h"

#include "ui/kit/FrameStrip.h"
#include "ui/kit/ValueDrag.h"
#include "ui/kit/looks/Palette.h"

namespace norx
{

FXSlider::FXSlider (ControlContext context, const ControlSpec& spec) : QvSliderAndKnob (context, spec)
{
    shortcuts.resetFirst = true;
    shortcuts.dragAfterReset = false;
}

int FXSlider::getTrackLength() const { return std::max (1, getHeight() - image.getHeight() / 2); }

int FXSlider::valueToThumbY (float value) const
{
    const auto share = (getRange().clipValue (value) - getMinimum()) / getRange().getLength();
    return (int) (getTrackLength() * (1.0 - share));
}

void FXSlider::paint (juce::Graphics& g)
{
    g.setOpacity (! isEnabled() ? Palette::disabledOpacity : isMouseOver() ? Palette::hoverOpacity : 1.0f);
    drawImageAtHalfSize (g, 0, valueToThumbY ((float) getValue()), image);
}

void FXSlider::pressed (const juce::MouseEvent& e)
{
    // The thumb is a thin line, so the grip is twice as high.
    if (isEnabled() && juce::isPositiveAndBelow (e.y - valueToThumbY ((float) getValue()), image.getHeight()))
    {
        valueAtMouseDown = getValue();
        ownDrag.emplace (*this);
    }
}

void FXSlider::dragged (const juce::MouseEvent& e)
{
    const ValueDrag drag { valueAtMouseDown, getMinimum(), getMaximum(), (double) getTrackLength() };

    if (ownDrag.has_value())
        setValue (drag.getValue (-e.getDistanceFromDragStartY()), juce::sendNotificationSync);
}

void FXSlider::released (const juce::MouseEvent&) { ownDrag.reset(); }

}
