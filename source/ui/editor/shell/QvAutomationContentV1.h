#pragma once

#include "base/parameters/MoxParameterList.h"
#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/windows/QvTableListBoxV1.h"
#include "ui/kit/windows/WhiteComponent.h"

namespace norx
{

/** Lists what every MIDI controller drives, and gives one parameter the selected controller, the next one that moves,
    or none. Each of these closes the window. The assignments themselves are the parameter list's. */
class QvAutomationContentV1 : public WhiteComponent, private QvTableListBoxModel
{
public:
    QvAutomationContentV1 (QvParameterList&, int parameterIndex, juce::DocumentWindow&);

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    enum class Action { assign, learn, clear };

    /** Its rows tell screen readers what they show. */
    class CustomTableListBox : public QvTableListBoxV1
    {
    public:
        explicit CustomTableListBox (QvAutomationContentV1&);
        juce::Component* refreshComponentForRow (int row, bool isSelected, juce::Component* existing) override;

    private:
        const QvAutomationContentV1& content;
    };

    void perform (Action);
    juce::String getAssignedName (int slot) const;

    int getNumRows() override { return MidiSource::count; }
    void paintRowBackground (juce::Graphics&, int, int, int, bool) override {}
    void paintCell (juce::Graphics&, int row, int column, int width, int height, bool) override;
    juce::String getCellTooltip (int row, int column) override;

    QvParameterList& parameters;
    const int parameter;
    juce::DocumentWindow& window;
    const juce::Image icon;
    CustomTableListBox table { *this };
    FXClickButton assignButton, learnButton, clearButton;
};

}
