#include "ui/editor/samples/SampleTable.h"

#include "ui/kit/looks/QvLookAndFeelWhite.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/kit/values/Labels.h"
#include "ui/kit/values/QvTextSlider.h"

#include <set>

namespace norx
{

namespace
{

struct ColumnSpec
{
    const char* header;             // a translation key
    const char* spokenTitle;
    float share;                    // of the table's width; the last column takes what is left
};

// clang-format off
constexpr ColumnSpec columnSpecs[]
{
    { "Articulation", "Articulation",   0.1814f },
    { "Pitch",        "Pitch",          0.12442f },
    { "String",       "String",         0.107f },
    { "Fret",         "Fret",           0.10116f },
    { "VelLayer",     "Velocity Layer", 0.1174f },
    { "Cycle",        "Cycle",          0.1058f },
    { "Tune",         "Tune",           0.115f },
    { "Gain",         "Gain",           0.0f },
};
// clang-format on

constexpr int numColumns = (int) std::size (columnSpecs), leastColumnWidth = 40, roomForScrollBar = 20;

}

class SampleTable::WrappedCellTextSlider : public juce::Component
{
public:
    WrappedCellTextSlider (SampleTable& table, Column ownColumn)
        : map (table.map), column (ownColumn),
          slider ({}, { .bounds = { 0, 0, 45, 26 } }, columnSpecs[(int) column - 1].spokenTitle)
    {
        const auto range = SampleMap::getRange (column);
        slider.setRange (range.start, range.end, range.interval);
        slider.setLookAndFeel (&getLookAndFeelWhite());
        slider.setScrollWheelEnabled (false);       // scrolling the table must not detune what passes the mouse

        slider.onDragStart = [this, &table] { table.rememberDragStartValues (row, column); };
        slider.onValueChange = [this, &table] {
            table.applyEdit (row, column, slider.getValue(), slider.getDragDelta());
        };
        slider.onDragEnd = [&table] { table.dragStartValues.clear(); };

        addAndMakeVisible (slider);
        setInterceptsMouseClicks (false, true);     // beside the number, a click selects the row
    }

    bool isBeingEdited() const { return slider.isEditing() || slider.isDragging(); }

    /** A number that is being typed or dragged must not end up in another take. */
    bool canShow (int newRow) const { return ! isBeingEdited() || (newRow == row && &map.getZone (newRow) == zone); }

    void show (int newRow)
    {
        row = newRow;
        zone = &map.getZone (row);
        slider.setValue (map.getCellValue (row, column), juce::dontSendNotification);
    }

    void resized() override { slider.setTopLeftPosition ((getWidth() - slider.getWidth()) / 2, 0); }

private:
    const SampleMap& map;
    const Column column;
    int row = -1;
    const SampleZone* zone = nullptr;
    RowTextSlider slider;
};

//==============================================================================
SampleTable::SampleTable (SampleMap& mapToShow) : QvTableListBoxV1 ("samples list", nullptr), map (mapToShow)
{
    using Flags = juce::TableHeaderComponent;

    for (int id = 1; id <= numColumns; ++id)
        getHeader().addColumn (columnSpecs[id - 1].header, id, leastColumnWidth, leastColumnWidth, -1,
                               Flags::visible | Flags::resizable | Flags::sortable);

    setMultipleSelectionEnabled (true);
    setModel (this);
}

void SampleTable::showRows (const SampleMap::Filter& filter)
{
    map.rebuildRows (filter);
    dragStartValues.clear();
    updateContent();
    deselectAllRows();
    repaint();
}

void SampleTable::selectTake (const SampleZone* zone)
{
    if (const auto row = map.findRow (zone); row.has_value() && ! isBeingEdited())
    {
        selectRow (*row, true);         // its own scrolling goes by whole pages
        scrollToEnsureRowIsOnscreen (*row);
    }
}

bool SampleTable::isBeingEdited() const
{
    const auto isBusy = [] (const juce::Component* cell) {
        const auto* number = dynamic_cast<const WrappedCellTextSlider*> (cell);
        return number != nullptr && number->isBeingEdited();
    };

    for (int row = 0; row < map.getNumRows(); ++row)
        if (const auto* line = getComponentForRowNumber (row))      // only those in sight have one
            if (std::any_of (line->getChildren().begin(), line->getChildren().end(), isBusy))
                return true;

    return false;
}

void SampleTable::resized()
{
    QvTableListBoxV1::resized();
    auto rest = getWidth() - roomForScrollBar;

    for (int id = 1; id <= numColumns; ++id)
    {
        const auto width = id < numColumns ? (int) ((float) getWidth() * columnSpecs[id - 1].share) : rest;
        getHeader().setColumnWidth (id, width);
        rest -= width;
    }

    updateContent();        // the header tells the rows only a message later
}

juce::Component* SampleTable::refreshComponentForCell (int row, int columnId, bool, juce::Component* existing)
{
    const auto column = (Column) columnId;

    if (column == Column::tune || column == Column::gain)
    {
        std::unique_ptr<WrappedCellTextSlider> cell (static_cast<WrappedCellTextSlider*> (existing));

        if (cell == nullptr || ! cell->canShow (row))
            cell = std::make_unique<WrappedCellTextSlider> (*this, column);

        cell->show (row);
        return cell.release();
    }

    auto* label = existing != nullptr
                    ? static_cast<ReadonlyLabelAccessible*> (existing)
                    : new ReadonlyLabelAccessible (bodyFontSpecEnglish.createFont(), juce::Colours::black,
                                                   juce::Justification::centred);
    label->setTexts (columnSpecs[columnId - 1].spokenTitle, map.getCellText (row, column));
    return label;
}

void SampleTable::sortOrderChanged (int columnId, bool forwards)
{
    if (columnId <= 0)
        return;

    // The table remembers rows, but the user has chosen takes.
    std::set<const SampleZone*> chosen;
    juce::SparseSet<int> selection;

    for (int row = 0; row < getNumRows(); ++row)
        if (isRowSelected (row))
            chosen.insert (&map.getZone (row));

    map.sortRows ((Column) columnId, forwards);

    for (int row = 0; row < getNumRows(); ++row)
        if (chosen.contains (&map.getZone (row)))
            selection.addRange ({ row, row + 1 });

    setSelectedRows (selection, juce::dontSendNotification);
    updateContent();
}

//==============================================================================
void SampleTable::rememberDragStartValues (int draggedRow, Column column)
{
    dragStartValues.clear();

    if (! isRowSelected (draggedRow))
        return;

    const auto selection = getSelectedRows();

    for (const auto& range : selection.getRanges())
        for (auto row = range.getStart(); row < std::min (range.getEnd(), getNumRows()); ++row)
            if (row != draggedRow)
                dragStartValues.emplace_back (row, map.getCellValue (row, column));
}

void SampleTable::applyEdit (int row, Column column, double value, double offset)
{
    for (const auto& [otherRow, start] : dragStartValues)
        map.setCellValue (start + offset, otherRow, column);

    map.setCellValue (value, row, column);

    if (! dragStartValues.empty())
        updateContent();

    juce::NullCheckedInvocation::invoke (onEdit);
}

}
