#include "ui/kit/QvAutomationControl.h"

namespace norx
{

QvAutomationControl::QvAutomationControl (QvParameterList* list, int index, juce::ChangeListener* changeListener)
    : parameterList (list)
{
    setParameterIndex (index);
    if (list != nullptr && changeListener != nullptr)
        addChangeListener (changeListener);
}

QvAutomationControl::~QvAutomationControl()
{
    if (parameter != nullptr)
        parameter->removeControl (*this);
}

void QvAutomationControl::setParameterIndex (int index)
{
    if (index == parameterIndex)
        return;

    if (parameter != nullptr)
        parameter->removeControl (*this);

    parameterIndex = index;
    parameter = parameterList != nullptr ? parameterList->getParameter (index) : nullptr;
    if (parameter != nullptr)
        parameter->addControl (*this);
}

void QvAutomationControl::triggerUpdate()
{
    if (parameter != nullptr)
        triggerAsyncUpdate();
}

//==============================================================================
static std::set<int> makeRange (int first, int last)
{
    std::set<int> indices;
    for (int index = first; index <= last; ++index)
        indices.insert (index);
    return indices;
}

MultiParametersAutomationControl::MultiParametersAutomationControl (QvParameterList& list, std::set<int> indices)
    : parameterList (list)
{
    list.registerMultiControl (*this, std::move (indices));
}

MultiParametersAutomationControl::MultiParametersAutomationControl (QvParameterList& list, int first, int last,
                                                                    juce::ChangeListener* changeListener)
    : MultiParametersAutomationControl (list, makeRange (first, last))
{
    if (changeListener != nullptr)
        addChangeListener (changeListener);
}

MultiParametersAutomationControl::~MultiParametersAutomationControl() { parameterList.unregisterMultiControl (*this); }

void MultiParametersAutomationControl::markPending (int index)
{
    pending.insert (index);
    triggerAsyncUpdate();
}

void MultiParametersAutomationControl::handleAsyncUpdate()
{
    for (const auto index : std::exchange (pending, {}))
        parameterChanged (index);
}

}
