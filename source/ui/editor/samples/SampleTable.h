#pragma once

#include "ui/editor/samples/SampleMap.h"
#include "ui/kit/windows/QvTableListBoxV1.h"

namespace norx
{

/** Shows a sample map, with numbers to drag or type for tune and gain. An edit of a selected row moves every
    selected row by the same amount. */
class SampleTable : private QvTableListBoxModel, public QvTableListBoxV1
{
public:
    explicit SampleTable (SampleMap&);

    /** Nothing is selected afterwards. */
    void showRows (const SampleMap::Filter&);

    /** Selects its row alone and brings it into sight, unless a number is being typed or dragged. */
    void selectTake (const SampleZone*);

    std::function<void()> onEdit;

    int getNumRows() override { return map.getNumRows(); }
    void resized() override;

private:
    class WrappedCellTextSlider;
    using Column = SampleMap::Column;

    void paintRowBackground (juce::Graphics&, int, int, int, bool) override {}
    void paintCell (juce::Graphics&, int, int, int, int, bool) override {}
    juce::Component* refreshComponentForCell (int row, int columnId, bool, juce::Component* existing) override;
    void sortOrderChanged (int columnId, bool forwards) override;

    bool isBeingEdited() const;
    void rememberDragStartValues (int draggedRow, Column);
    void applyEdit (int row, Column, double value, double offset);

    SampleMap& map;
    std::vector<std::pair<int, double>> dragStartValues;        // of the rows that move along
};

}
