#include "ui/kit/values/Knobs.h"

#include "ui/kit/FrameStrip.h"
#include "ui/kit/looks/Palette.h"

namespace norx
{
QvKnob::QvKnob (ControlContext context, const ControlSpec& spec) : QvSliderAndKnob (context, spec) {}

QvKnob::~QvKnob() { letGoOfLinkedKnobs(); }

void QvKnob::setLinkedKnobs (const std::vector<QvKnob*>& knobs)
{
    letGoOfLinkedKnobs();
    linkedKnobs.assign (knobs.begin(), knobs.end());
    std::erase_if (linkedKnobs, [this] (const auto& knob) { return knob.getComponent() == this; });
    lastValue = getValue();
}

void QvKnob::setFramesForValues (std::vector<int> frames)
{
    framesForValues = std::move (frames);
    repaint();
}

void QvKnob::paint (juce::Graphics& g)
{
    const auto strip = FrameStrip::forHeight (image, getHeight());
    const auto step = (size_t) (getValue() - getMinimum());

    g.setOpacity (! isEnabled() || isMouseOver() ? Palette::hoverOpacity : 1.0f);
    strip.draw (g, step < framesForValues.size() ? framesForValues[step] : strip.getFrameAt (getProportion()),
                getLocalBounds());
}

void QvKnob::pressed (const juce::MouseEvent& e)
{
    lastValue = getValue();
    QvSliderAndKnob::pressed (e);
}

void QvKnob::valueShown()
{
    lastValue = getValue();
    QvSliderAndKnob::valueShown();
}

// A value from the host or a preset doesn't come this way: the linked knobs get their own from there.
void QvKnob::valueChanged()
{
    if (! movedByLink)
        moveLinkedKnobs();

    QvSliderAndKnob::valueChanged();
}

void QvKnob::moveLinkedKnobs()
{
    std::erase_if (linkedKnobs, [] (const auto& knob) { return knob == nullptr; });

    if (linkedKnobs.empty())
        return;

    auto delta = getValue() - lastValue;

    for (const auto& knob : linkedKnobs)
        delta = knob->getRange().clipValue (knob->getValue() + delta) - knob->getValue();

    setValue (lastValue + delta, juce::dontSendNotification);

    for (auto knob : std::vector (linkedKnobs))         // a copy: the page hears of each and may link anew
    {
        if (isInGesture())
            knob->beginGesture();

        const juce::ScopedValueSetter following (knob->movedByLink, true);
        knob->setValue (knob->getValue() + delta, juce::sendNotificationSync);
    }
}

void QvKnob::letGoOfLinkedKnobs()
{
    if (isInGesture())
        for (auto& knob : linkedKnobs)
            if (knob != nullptr)
                knob->endGesture();
}

void QvKnob::stoppedDragging()
{
    letGoOfLinkedKnobs();
    QvSliderAndKnob::stoppedDragging();
}

void QvKnob::enablementChanged()
{
    if (! isEnabled())
        letGoOfLinkedKnobs();

    QvSliderAndKnob::enablementChanged();
}

//==============================================================================
QvBender::QvBender (ControlContext context, const ControlSpec& spec) : QvKnob (context, spec)
{
    setScrollWheelEnabled (false);      // nobody would let go of it
}

QvBender::~QvBender()
{
    // A window that closes under the hand must not leave the guitar bent. The page is half gone, and isn't told.
    onValueChange = onParameterChange = nullptr;
    springBack();
}

void QvBender::springBack()
{
    if (getThumbBeingDragged() >= 0)
        setValue ((getMinimum() + getMaximum()) * 0.5, juce::sendNotificationSync);
}

void QvBender::released (const juce::MouseEvent& e)
{
    springBack();
    QvKnob::released (e);
}

//==============================================================================
QvTuner::QvTuner (ControlContext context, const ControlSpec& spec) : QvKnob (context, spec)
{
    setMouseDragSensitivity (20);
}

bool QvTuner::hitTest (int x, int y) { return ! image.getPixelAt (2 * x, 2 * y).isTransparent(); }

//==============================================================================
QvSliderH::QvSliderH (ControlContext context, const ControlSpec& spec) : QvKnob (context, spec)
{
    setSliderStyle (RotaryHorizontalDrag);
    setMouseCursor (juce::MouseCursor::LeftRightResizeCursor);
}

void QvSliderH::paint (juce::Graphics& g)
{
    constexpr int thickness = 5;
    const juce::Rectangle<int> track (0, (getHeight() - thickness) / 2, getWidth(), thickness);

    g.setColour (Palette::outline);
    g.fillRect (track);
    g.setColour (juce::Colour (0xff00b0ee));
    g.fillRect (track.withWidth (juce::roundToInt (getWidth() * getProportion())));
}

}
