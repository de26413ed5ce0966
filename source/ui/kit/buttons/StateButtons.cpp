/*
 * Switches and radio buttons that mirror a parameter, and a lamp that can show their state
 * elsewhere. A click writes the parameter in clicked; values come back through showValue, which
 * sets the toggle state silently. State changes reach the lamp through buttonStateChanged. A radio
 * group keeps its buttons in step by comparing each one's ownValue with the selected value.
 */
#include "ui/kit/buttons/StateButtons.h"

#include "ui/kit/FrameStrip.h"
#include "ui/kit/Painting.h"

namespace norx
{

QvStateIndicator::QvStateIndicator (const ControlSpec& spec) : QvImageControl (spec.picture)
{
    applySpec (*this, spec);
}

void QvStateIndicator::setOn (bool shouldBeOn)
{
    if (std::exchange (on, shouldBeOn) != shouldBeOn)
        repaint();
}

void QvStateIndicator::paint (juce::Graphics& g) { FrameStrip (image, 2).draw (g, on ? 1 : 0, getLocalBounds()); }

//==============================================================================
QvStateButton::QvStateButton (ControlContext context, const ControlSpec& spec, QvStateIndicator* lamp)
    : Bound (context, spec, spec), indicator (lamp)
{
    setClickingTogglesState (true);
    followParameter();
}

void QvStateButton::showValue (float value) { setToggleState (value >= 0.5f, juce::dontSendNotification); }

// Notifies, unlike showValue, so that a changed state runs clicked and is written.
void QvStateButton::resetTo (float defaultValue) { setToggleState (defaultValue >= 0.5f, juce::sendNotificationSync); }

void QvStateButton::clicked() { writeParameter (getToggleState() ? 1.0f : 0.0f); }

// The framework calls this for silent toggle changes too, and also for hover and press; setOn
// repaints only when the state differs.
void QvStateButton::buttonStateChanged()
{
    // Null if no lamp was given or it has been deleted.
    if (auto* lamp = indicator.getComponent())
        lamp->setOn (getToggleState());
}

void QvStateButton::paintButton (juce::Graphics& g, bool highlighted, bool)
{
    // Three frames at double size make the picture six times the button's height: 120 for a button
    // of 20. Such a strip has its own hover frame, which the on state outranks.
    if (image.getHeight() == 6 * getHeight())
    {
        FrameStrip (image, 3).draw (g, getToggleState() ? 2 : highlighted ? 1 : 0, getLocalBounds());
    }
    else
    {
        if (highlighted && ! hoverOverlay)
            g.setOpacity (Palette::hoverOpacity);

        drawHalf (g, getToggleState());

        if (highlighted && hoverOverlay)
            drawHoverOverlay (g, getLocalBounds());
    }

    drawText (g, getButtonText());
}

//==============================================================================
void QvRadioGroup::setSelectedValue (int value)
{
    selectedValue = value;

    // A value that no button has leaves the toggle states alone, while a negative one turns all
    // off. With buttons 0, 1 and 2, 5 changes nothing and -1 clears them.
    if (value < 0 || std::any_of (buttons.begin(), buttons.end(), [=] (auto* b) { return b->ownValue == value; }))
        for (auto* button : buttons)
            button->setToggleState (value >= 0 && button->ownValue == value, juce::dontSendNotification);
}

QvRadioButton::QvRadioButton (ControlContext context, const ControlSpec& spec, QvRadioGroup* radioGroup, int value,
                              QvStateIndicator* lamp)
    : QvStateButton (context, spec, lamp), ownValue (value), group (radioGroup)
{
    // The framework's radio groups would also click the button that goes off.
    setClickingTogglesState (false);
    setToggleable (true);
    setTextPosition (-2, -1);

    if (group != nullptr)
        group->buttons.push_back (this);

    // Needed again: during the base constructor's call this class's showValue wasn't in force yet
    // and the button wasn't in its group.
    followParameter();
}

QvRadioButton::~QvRadioButton()
{
    // The group holds plain pointers, so a button must leave before it goes, and the group must
    // outlive its buttons.
    if (group != nullptr)
        std::erase (group->buttons, this);
}

void QvRadioButton::showValue (float value)
{
    if (group != nullptr)
        group->setSelectedValue ((int) value);

    // Also covers a button without a group and a value unknown to the group: this button then goes
    // off by itself.
    setToggleState ((int) value == ownValue, juce::dontSendNotification);
}

void QvRadioButton::resetTo (float defaultValue)
{
    // Skips the inherited version, which would treat the default as on or off and could run
    // clicked: with a default of 2, the button for 0 would turn on and write 0.
    ParameterBinding::resetTo (defaultValue);
    sendChangeMessage();
}

void QvRadioButton::clicked()
{
    // The click itself toggles nothing, so this turns the button on and the others of its group
    // off. Clicking the selected one leaves it on.
    showValue ((float) ownValue);
    writeParameter ((float) ownValue);
}

}
