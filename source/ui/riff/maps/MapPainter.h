#pragma once

#include "ui/riff/maps/MapRows.h"
#include "ui/riff/maps/NoteLabels.h"
#include "ui/riff/maps/RiffMapBase.h"

namespace norx
{

/** One paint of a map's notes and strum blocks, within the clip region. */
class MapPainter
{
public:
    /** How far the glow of a selected or playing element reaches beyond it. */
    static constexpr int reach = 20;

    MapPainter (juce::Graphics&, const RiffMapBase&, NoteLabels&);

    void paint();

private:
    void paintNotes (bool selected);
    void paintNote (const QvRiffNote&, juce::Rectangle<int>);
    void paintNoteBody (const QvRiffNote&, juce::Rectangle<int>);
    void paintStrumBlocks();
    void paintStroke (const QvRiffStrumBlock&, juce::Rectangle<int>);
    void paintStrum (const QvRiffStrumBlock&, juce::Rectangle<int>);
    void paintOverlaps (int lane, TickRange);
    void paintGlow (const QvRiffElementBase&, juce::Rectangle<int>);

    juce::Rectangle<int> areaOf (TickRange, RowSpan) const;
    juce::Colour getFill (const QvRiffElementBase&) const;
    juce::Colour getInk (const QvRiffElementBase&) const;
    bool plays (const QvRiffElementBase&) const;
    bool shows (RowSpan) const;
    bool isSelectionSparse() const;

    juce::Graphics& g;
    const RiffMapBase& map;
    NoteLabels& labels;
    const RiffEditorContext& context;
    const RiffColourScheme& colours;
    const MapRows rows;
    const juce::Rectangle<int> clip;
    const TickRange ticks;
    const bool selectionGlows;
};

}
