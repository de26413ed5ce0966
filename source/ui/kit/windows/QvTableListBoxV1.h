#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

class QvTableListBoxModel : public juce::TableListBoxModel
{
public:
    /** The row was double-clicked, or Return was pressed on it. */
    virtual void activateRow ([[maybe_unused]] int row) {}
};

/** A row of a table, which lights up under the mouse and holds the components of its cells. */
class TableRowComp : public juce::Component, public juce::TooltipClient
{
public:
    explicit TableRowComp (juce::TableListBox& table);

    void update (int newRow, bool isSelected);
    int getRow() const noexcept { return row; }

    juce::String getTooltip() override;

    void paint (juce::Graphics&) override;
    void resized() override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void mouseDoubleClick (const juce::MouseEvent&) override;

private:
    struct Cell
    {
        int columnId = 0;
        std::unique_ptr<juce::Component> component;     // null: the model paints the cell
    };

    /** Null for the empty rows that fill the table below its last one. */
    juce::TableListBoxModel* getModelOfRow() const;
    juce::Rectangle<int> getCellBounds (size_t index) const;
    void select (const juce::MouseEvent&, bool isMouseUp);

    juce::TableListBox& owner;
    std::vector<Cell> cells;
    int row = -1;
    bool selected = false, dragging = false, selectOnMouseUp = false;
};

/** A row of the assignment window, which tells screen readers what its controller drives. */
class TableRowCompAccessible : public TableRowComp
{
public:
    using TableRowComp::TableRowComp;

    void setTexts (const juce::String& controllerName, const juce::String& parameterName);

    std::unique_ptr<juce::AccessibilityHandler> createAccessibilityHandler() override;

private:
    juce::String controller, parameter;
};

/** The table of the white windows. Its rows are TableRowComps unless a subclass makes others. */
class QvTableListBoxV1 : public juce::TableListBox
{
public:
    QvTableListBoxV1 (const juce::String& name, juce::TableListBoxModel*);
    ~QvTableListBoxV1() override;

    juce::Component* refreshComponentForRow (int row, bool isSelected, juce::Component* existing) override;
    bool keyPressed (const juce::KeyPress&) override;
    void tableColumnsChanged (juce::TableHeaderComponent*) override;
    void tableColumnsResized (juce::TableHeaderComponent*) override;
};

}
