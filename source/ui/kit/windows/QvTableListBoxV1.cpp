#include "ui/kit/windows/QvTableListBoxV1.h"

#include "ui/kit/ReadOnlyHandler.h"
#include "ui/kit/looks/Palette.h"
#include "ui/kit/looks/QvLookAndFeelWhite.h"

namespace norx
{

TableRowComp::TableRowComp (juce::TableListBox& table) : owner (table) { setRepaintsOnMouseActivity (true); }

juce::TableListBoxModel* TableRowComp::getModelOfRow() const
{
    return row >= 0 && row < owner.getNumRows() ? owner.getModel() : nullptr;
}

juce::Rectangle<int> TableRowComp::getCellBounds (size_t index) const
{
    return owner.getHeader().getColumnPosition ((int) index).withY (0).withHeight (getHeight());
}

void TableRowComp::update (int newRow, bool isSelected)
{
    if (newRow != row || isSelected != selected)
        repaint();

    row = newRow;
    selected = isSelected;

    auto* model = getModelOfRow();
    cells.resize (model != nullptr ? (size_t) owner.getHeader().getNumColumns (true) : 0);

    for (size_t index = 0; index < cells.size(); ++index)
    {
        auto& cell = cells[index];

        if (const auto id = owner.getHeader().getColumnIdOfIndex ((int) index, true); id != cell.columnId)
            cell = { id, nullptr };

        // The model hands the component back, or deletes it.
        cell.component.reset (model->refreshComponentForCell (row, cell.columnId, selected, cell.component.release()));

        if (cell.component != nullptr)
            addAndMakeVisible (*cell.component);
    }

    resized();
}

void TableRowComp::resized()
{
    for (size_t index = 0; index < cells.size(); ++index)
        if (const auto& component = cells[index].component)
            component->setBounds (getCellBounds (index));
}

void TableRowComp::paint (juce::Graphics& g)
{
    if (owner.getModel() == nullptr)
        return;

    const Palette::Argb resting { selected ? 0xffa2e2f6 : row % 2 != 0 ? 0xfffafafa : 0xffffffff };
    const auto hovered = selected ? Palette::Argb { 0xff66d0f4 } : Palette::paleAccent;
    g.setColour (isMouseOver() ? hovered : resting);
    g.fillRect (getLocalBounds().withTrimmedBottom (1));

    auto* model = getModelOfRow();

    if (model == nullptr)
        return;

    model->paintRowBackground (g, row, getWidth(), getHeight(), selected);

    for (size_t index = 0; index < cells.size(); ++index)
    {
        const juce::Graphics::ScopedSaveState saved (g);

        if (const auto area = getCellBounds (index); cells[index].component == nullptr && g.reduceClipRegion (area))
        {
            g.setOrigin (area.getPosition());
            model->paintCell (g, row, cells[index].columnId, area.getWidth(), area.getHeight(), selected);
        }
    }
}

void TableRowComp::select (const juce::MouseEvent& e, bool isMouseUp)
{
    const SafePointer<Component> alive (this);
    owner.selectRowsBasedOnModifierKeys (row, e.mods, isMouseUp);

    if (alive != nullptr)
        if (const auto columnId = owner.getHeader().getColumnIdAtX (e.x); columnId != 0)
            if (auto* model = getModelOfRow())
                model->cellClicked (row, columnId, e);
}

void TableRowComp::mouseDown (const juce::MouseEvent& e)
{
    dragging = false;
    selectOnMouseUp = isEnabled() && selected;      // a selection of several rows must survive the start of a drag

    if (isEnabled() && ! selected)
        select (e, false);
}

void TableRowComp::mouseUp (const juce::MouseEvent& e)
{
    if (selectOnMouseUp && e.mouseWasClicked() && isEnabled())
        select (e, true);
}

void TableRowComp::mouseDrag (const juce::MouseEvent& e)
{
    auto* model = getModelOfRow();

    if (model == nullptr || dragging || ! isEnabled() || ! e.mouseWasDraggedSinceMouseDown())
        return;

    auto rows = owner.isRowSelected (row) ? owner.getSelectedRows() : juce::SparseSet<int>();
    rows.addRange ({ row, row + 1 });

    const auto description = model->getDragSourceDescription (rows);
    dragging = ! description.isVoid() && ! (description.isString() && description.toString().isEmpty());

    if (dragging)
        owner.startDragAndDrop (e, rows, description, true);
}

void TableRowComp::mouseDoubleClick (const juce::MouseEvent& e)
{
    const SafePointer<Component> alive (this);

    if (auto* model = dynamic_cast<QvTableListBoxModel*> (getModelOfRow()))
        model->activateRow (row);

    if (alive != nullptr)
        if (const auto columnId = owner.getHeader().getColumnIdAtX (e.x); columnId != 0)
            if (auto* model = getModelOfRow())
                model->cellDoubleClicked (row, columnId, e);
}

juce::String TableRowComp::getTooltip()
{
    const auto columnId = owner.getHeader().getColumnIdAtX (getMouseXYRelative().x);
    auto* model = getModelOfRow();
    return model != nullptr && columnId != 0 ? model->getCellTooltip (row, columnId) : juce::String();
}

//==============================================================================
void TableRowCompAccessible::setTexts (const juce::String& controllerName, const juce::String& parameterName)
{
    controller = controllerName;
    parameter = parameterName;
}

std::unique_ptr<juce::AccessibilityHandler> TableRowCompAccessible::createAccessibilityHandler()
{
    return createReadOnlyHandler (*this, [this] {
        return "CC Name: " + controller
             + (parameter.isEmpty() ? juce::String (" is not attached to any parameter")
                                    : " is attached to parameter " + parameter);
    });
}

//==============================================================================
QvTableListBoxV1::QvTableListBoxV1 (const juce::String& name, juce::TableListBoxModel* tableModel)
    : TableListBox (name, tableModel)
{
    setLookAndFeel (&getLookAndFeelWhite());
    setColour (backgroundColourId, juce::Colours::transparentWhite);
    setRowHeight (26);
    setHeaderHeight (26);
    setAutoSizeMenuOptionShown (false);
    getViewport()->setScrollBarsShown (true, false, true, false);
}

QvTableListBoxV1::~QvTableListBoxV1()
{
    // The framework deletes the rows after the table has ceased to be their model. A cell that has the focus would
    // then pass it to its row, which asks that model.
    setModel (nullptr);
    ListBox::setModel (nullptr);
}

juce::Component* QvTableListBoxV1::refreshComponentForRow (int row, bool isSelected, juce::Component* existing)
{
    auto* component = existing != nullptr ? static_cast<TableRowComp*> (existing) : new TableRowComp (*this);
    component->update (row, isSelected);
    return component;
}

bool QvTableListBoxV1::keyPressed (const juce::KeyPress& key)
{
    auto* rows = dynamic_cast<QvTableListBoxModel*> (getModel());

    if (rows == nullptr || ! key.isKeyCode (juce::KeyPress::returnKey) || getNumSelectedRows() != 1)
        return TableListBox::keyPressed (key);

    rows->activateRow (getSelectedRow());
    return true;
}

// The framework moves the cells of its own rows only.
void QvTableListBoxV1::tableColumnsChanged (juce::TableHeaderComponent* columns)
{
    TableListBox::tableColumnsChanged (columns);
    updateContent();
}

void QvTableListBoxV1::tableColumnsResized (juce::TableHeaderComponent* columns)
{
    TableListBox::tableColumnsResized (columns);
    updateContent();
}

}
