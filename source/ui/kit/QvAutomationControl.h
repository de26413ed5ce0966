#pragma once

#include "base/parameters/QvParameterList.h"

namespace norx
{

/** What makes a component show a parameter: bound to one, it hears of every change that isn't its own, once, however
    often the value moved meanwhile. Message thread. */
class QvAutomationControl : public juce::ChangeBroadcaster, public ParameterControl, private juce::AsyncUpdater
{
public:
    /** An index of -1, or no list, leaves the control unbound. */
    QvAutomationControl (QvParameterList* list, int index, juce::ChangeListener* changeListener = nullptr);
    ~QvAutomationControl() override;

    void setParameterIndex (int index);
    int getParameterIndex() const noexcept { return parameterIndex; }
    QvParam* getParameter() const noexcept { return parameter; }       // null while unbound

    void triggerUpdate() override;

protected:
    /** The parameter has another value. */
    virtual void parameterChanged() = 0;

    QvParameterList* const parameterList;

private:
    void handleAsyncUpdate() override { parameterChanged(); }

    int parameterIndex = -1;
    QvParam* parameter = nullptr;
};

/** The same for a component that shows several parameters: hears of each changed one, in the order of their indices. */
class MultiParametersAutomationControl : public juce::ChangeBroadcaster,
                                         public ParameterControl,
                                         private juce::AsyncUpdater
{
public:
    MultiParametersAutomationControl (QvParameterList& list, std::set<int> indices);
    MultiParametersAutomationControl (QvParameterList& list, int first, int last,
                                      juce::ChangeListener* changeListener = nullptr);
    ~MultiParametersAutomationControl() override;

    void markPending (int index) override;

protected:
    virtual void parameterChanged (int index) = 0;

private:
    void triggerUpdate() override {}
    void handleAsyncUpdate() override;

    QvParameterList& parameterList;
    std::set<int> pending;
};

}
