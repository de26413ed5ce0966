#pragma once

#include "ui/kit/ControlSpec.h"
#include "ui/kit/QvAutomationControl.h"

#include <optional>

namespace norx
{

/** Opens the window in which a parameter is given a MIDI controller. The editor does. */
class AssignmentWindowOpener
{
public:
    virtual ~AssignmentWindowOpener() = default;
    virtual void showAutomationWindow (int parameterIndex) = 0;
};

/** What bound controls reach. The editor hands a copy to each page; {} leaves a control unbound. */
struct ControlContext
{
    QvParameterList* parameters = nullptr;
    AssignmentWindowOpener* assignments = nullptr;
};

/** While it lives, the host knows that the user holds this parameter. */
class ParameterGesture
{
public:
    explicit ParameterGesture (QvParam& held) : parameter (held) { parameter.beginChangeGesture(); }
    ~ParameterGesture() { parameter.endChangeGesture(); }

private:
    QvParam& parameter;

    JUCE_DECLARE_NON_COPYABLE (ParameterGesture)
};

/** Both directions between a control and its parameter: it shows every change made elsewhere and writes the user's,
    each inside a gesture that ends whatever becomes of the control. Unbound, all of it does nothing. Message thread.

    The control says how a value is shown (showValue) and calls writeParameter when the user has chosen one. */
class ParameterBinding : public QvAutomationControl
{
public:
    ParameterBinding (ControlContext, int index);

    bool isBound() const noexcept { return getParameter() != nullptr; }
    float getParameterValue() const;        // a switch reads 0 or 1

    /** The parameter has another value, from this control or from anywhere else; the control shows it already. */
    std::function<void()> onParameterChange;

    /** Takes the user's values in place of the parameter, for a page that makes an undoable step of them. */
    std::function<void (float)> writeInstead;

    /** What a press with a modifier does, where the parameter allows it. */
    struct Shortcuts
    {
        bool assignment = true;             // right button or Alt: the assignment window
        bool reset = true;                  // Ctrl: back to the default
        bool resetFirst = false;            // which of them wins when both are asked for
        bool dragAfterReset = false;        // the press goes on as an ordinary one
    };

    Shortcuts shortcuts;

    void showAutomationWindow();

protected:
    /** Shows a value without telling anybody. */
    virtual void showValue (float) = 0;

    /** The control was bound to this parameter; showValue follows. */
    virtual void takeRange (const QvParam&) {}

    /** The reset click: shows and writes the value. Controls that also owe their listeners a call override it. */
    virtual void resetTo (float defaultValue);

    /** Range and value as they are now. The last step in the constructor of the class that defines showValue. */
    void followParameter();

    void beginGesture();                    // unbalanced calls do no harm
    void endGesture();
    bool isInGesture() const noexcept { return gesture.has_value(); }
    void writeParameter (float value);      // outside a gesture it is one of its own

    /** Acts on the modifiers of a press; true when that has used the press up. */
    bool takeShortcut (juce::ModifierKeys);

private:
    void parameterChanged() final;

    AssignmentWindowOpener* const assignments;
    std::optional<ParameterGesture> gesture;
};

/** A component with a binding: set up by its row, with the modifier clicks, and letting go of the parameter when it is
    disabled. A press that a shortcut used up never reaches pressed, dragged and released. */
template <typename Widget>
class Bound : public Widget, public ParameterBinding
{
public:
    template <typename... Args>
    Bound (ControlContext context, const ControlSpec& spec, Args&&... widgetArguments)
        : Widget (std::forward<Args> (widgetArguments)...), ParameterBinding (context, spec.parameter),
          hasOwnTooltip (spec.tooltip != nullptr)
    {
        applySpec (*this, spec);
        describeParameter();
    }

    using ParameterBinding::shortcuts;      // a button has private ones of its own

    /** Shows another parameter from now on, or none. */
    void bindTo (int index)
    {
        endGesture();
        setParameterIndex (index);
        describeParameter();
        followParameter();
    }

    void mouseDown (const juce::MouseEvent& e) final
    {
        pressUsedUp = this->isEnabled() && takeShortcut (e.mods);
        if (! pressUsedUp)
            pressed (e);
    }

    void mouseDrag (const juce::MouseEvent& e) final
    {
        if (! pressUsedUp)
            dragged (e);
    }
    void mouseUp (const juce::MouseEvent& e) final
    {
        if (! std::exchange (pressUsedUp, false))
            released (e);
    }

    void enablementChanged() override
    {
        Widget::enablementChanged();
        if (! this->isEnabled())
            endGesture();
    }

protected:
    virtual void pressed (const juce::MouseEvent& e) { Widget::mouseDown (e); }
    virtual void dragged (const juce::MouseEvent& e) { Widget::mouseDrag (e); }
    virtual void released (const juce::MouseEvent& e) { Widget::mouseUp (e); }

private:
    void describeParameter()
    {
        if (isBound() && ! hasOwnTooltip)
        {
            this->setTitle (getParameter()->name);
            describeControl (*this, getParameter()->description);
        }
    }

    const bool hasOwnTooltip;
    bool pressUsedUp = false;
};

}
