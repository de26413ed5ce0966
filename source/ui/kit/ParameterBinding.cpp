#include "ui/kit/ParameterBinding.h"

namespace norx
{

ParameterBinding::ParameterBinding (ControlContext context, int index)
    : QvAutomationControl (context.parameters, index), assignments (context.assignments)
{
}

float ParameterBinding::getParameterValue() const { return isBound() ? getParameter()->getValue() : 0.0f; }

void ParameterBinding::followParameter()
{
    if (isBound())
    {
        takeRange (*getParameter());
        showValue (getParameterValue());
    }
}

void ParameterBinding::parameterChanged()
{
    if (! isBound())        // unbound while the news was on its way
        return;

    showValue (getParameterValue());
    sendChangeMessage();
    juce::NullCheckedInvocation::invoke (onParameterChange);
}

void ParameterBinding::beginGesture()
{
    if (isBound() && ! gesture.has_value())
        gesture.emplace (*getParameter());
}

void ParameterBinding::endGesture() { gesture.reset(); }

void ParameterBinding::writeParameter (float value)
{
    if (! isBound())
        return;

    {
        std::optional<ParameterGesture> ownGesture;
        if (! gesture.has_value())
            ownGesture.emplace (*getParameter());

        if (writeInstead != nullptr)
            writeInstead (value);
        else
            parameterList->setParameterFromControl (getParameterIndex(), value, this);
    }

    juce::NullCheckedInvocation::invoke (onParameterChange);
}

void ParameterBinding::resetTo (float defaultValue)
{
    showValue (defaultValue);
    writeParameter (defaultValue);
}

void ParameterBinding::showAutomationWindow()
{
    if (isBound() && assignments != nullptr)
        assignments->showAutomationWindow (getParameterIndex());
}

bool ParameterBinding::takeShortcut (juce::ModifierKeys keys)
{
    if (! isBound())
        return false;

    const auto& bound = *getParameter();
    const auto assigns = shortcuts.assignment && bound.automatable && (keys.isRightButtonDown() || keys.isAltDown());
    const auto resets = shortcuts.reset && bound.resetsToDefault && keys.isCtrlDown();

    if (resets && (shortcuts.resetFirst || ! assigns))
    {
        resetTo (bound.defaultValue);
        return ! shortcuts.dragAfterReset;
    }

    if (assigns)
        showAutomationWindow();

    return assigns;
}

}
