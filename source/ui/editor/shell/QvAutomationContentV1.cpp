#include "ui/editor/shell/QvAutomationContentV1.h"

#include "base/SharedTables.h"
#include "base/engine/KeySwitches.h"
#include "ui/kit/looks/Palette.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{
namespace
{
constexpr int sourceColumn = 1, targetColumn = 2;

juce::String getSourceName (int slot)
{
    constexpr auto numEvents = (int) std::size (eventSourceNames);

    if (slot < 0)
        return {};

    return slot < numEvents ? juce::String (eventSourceNames[slot]) : midiControllerNames()[slot - numEvents];
}

/** What the instrument keeps this controller for; null for all that are free. */
const char* getFixedUse (int slot)
{
    return slot == MidiSource::ofController (StrumMark::controller) ? rifferStrumName
         : slot == MidiSource::ofController (cycleResetController)  ? cycleResetName
                                                                    : nullptr;
}
}

QvAutomationContentV1::CustomTableListBox::CustomTableListBox (QvAutomationContentV1& owner)
    : QvTableListBoxV1 ("CPC list", &owner), content (owner)
{
}

juce::Component* QvAutomationContentV1::CustomTableListBox::refreshComponentForRow (int row, bool isSelected,
                                                                                    juce::Component* existing)
{
    auto* line =
        existing != nullptr ? static_cast<TableRowCompAccessible*> (existing) : new TableRowCompAccessible (*this);
    line->setTexts (getSourceName (row), content.getAssignedName (row));
    line->update (row, isSelected);
    return line;
}

//==============================================================================
QvAutomationContentV1::QvAutomationContentV1 (QvParameterList& list, int parameterIndex, juce::DocumentWindow& owner)
    : WhiteComponent (&owner, true), parameters (list), parameter (parameterIndex), window (owner),
      icon (getCachedImage (BinaryData::WhiteTitleCPC_png)),
      assignButton ({ BinaryData::WhiteIconOK_png, {}, "__cpcAssign" }),
      learnButton ({ BinaryData::WhiteIconLearn_png, {}, "__cpcMidiLearn" }),
      clearButton ({ BinaryData::WhiteIconDelete_png, {}, "__cpcClearCC" })
{
    constexpr auto columnFlags = juce::TableHeaderComponent::visible | juce::TableHeaderComponent::resizable;
    table.getHeader().addColumn ("MIDI CC", sourceColumn, 219, 40, -1, columnFlags);
    table.getHeader().addColumn ("Controller", targetColumn, 219, 40, -1, columnFlags);

    assignButton.onClick = [this] { perform (Action::assign); };
    learnButton.onClick = [this] { perform (Action::learn); };
    clearButton.onClick = [this] { perform (Action::clear); };

    for (auto* part : std::initializer_list<Component*> { &table, &assignButton, &learnButton, &clearButton })
        addAndMakeVisible (part);

    setSize (460, 600);         // before the selection, which scrolls into view
    table.updateContent();

    for (int slot = 0; slot < getNumRows(); ++slot)
        if (parameters.ccMap[(size_t) slot] == parameter)
            table.selectRow (slot, true);       // its own scrolling goes by whole pages

    if (table.getNumSelectedRows() > 0)
        table.scrollToEnsureRowIsOnscreen (table.getSelectedRow());
}

void QvAutomationContentV1::perform (Action action)
{
    const auto slot = table.getLastRowSelected();

    if (getFixedUse (slot) != nullptr)
        return;

    auto& map = parameters.ccMap;

    if (const auto old = std::find (map.begin(), map.end(), parameter); old != map.end())
        *old = -1;

    if (action == Action::assign && slot >= 0)
        map[(size_t) slot] = parameter;

    parameters.learnTarget = action == Action::learn ? parameter : -1;      // who chooses no longer waits

    window.closeButtonPressed();
    parameters.updateCcMapModified();
}

juce::String QvAutomationContentV1::getAssignedName (int slot) const
{
    const auto* assigned = juce::isPositiveAndBelow (slot, parameters.ccMap.size())
                             ? parameters.getParameter (parameters.ccMap[(size_t) slot])
                             : nullptr;

    return assigned != nullptr ? assigned->name : juce::String();
}

juce::String QvAutomationContentV1::getCellTooltip (int row, int)
{
    const auto name = getAssignedName (row);

    return "CC Name:" + getSourceName (row)
         + (name.isEmpty() ? " is not attached to any parameter" : " is attached to parameter " + name);
}

void QvAutomationContentV1::paintCell (juce::Graphics& g, int row, int column, int width, int height, bool)
{
    const auto* fixedUse = getFixedUse (row);
    const auto text = column == sourceColumn ? getSourceName (row)
                    : fixedUse != nullptr    ? juce::String (fixedUse)
                                             : getAssignedName (row);
    g.setFont (bodyFontSpecEnglish.createFont());
    g.setColour (juce::Colours::black);
    g.drawText (text, 20, 0, width, height, juce::Justification::centredLeft);
}

void QvAutomationContentV1::paint (juce::Graphics& g)
{
    WhiteComponent::paint (g);
    g.setOpacity (1.0f);
    drawImageAtHalfSize (g, 18, 22, icon);
    g.setFont (getTitleFont());
    g.setColour (Palette::darkPanel);
    g.drawText (TRANS ("CPC"), 55, 27, 200, 12, juce::Justification::topLeft);
}

void QvAutomationContentV1::resized()
{
    table.setBounds (11, 60, getWidth() - 22, getHeight() - 120);
    assignButton.setBounds (getWidth() - 121, getHeight() - 48, 26, 26);
    learnButton.setBounds (getWidth() - 89, getHeight() - 48, 26, 26);
    clearButton.setBounds (getWidth() - 57, getHeight() - 48, 26, 26);

    for (const auto column : { sourceColumn, targetColumn })
        table.getHeader().setColumnWidth (column, (getWidth() - 21) / 2);
}

}
