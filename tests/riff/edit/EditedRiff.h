#pragma once

#include "base/NoteNames.h"
#include "riff/TestRiff.h"
#include "riff/edit/RiffEditCommands.h"

namespace norx
{

/** A riff with its commands, and the setters that a page would give them. */
struct EditedRiff : TestRiff
{
    RiffEditCommands commands { *this, riff };

    NoteList allNotes() const { return riff.collectNotes (true, true, { RiffLane::legato, RiffLane::fx }); }
    const ControlPointList& pointsOf (int lane) const { return riff.getController (lane)->getPoints(); }

    void setTempo (double tempo)
    {
        commands.changeTempo (tempo, [this] (float value) { riff.tempo = value; });
    }
    void setBars (int bars)
    {
        commands.changeMeasures (bars, [this] (int n) { riff.setMeasures (n); });
    }

    void transposeTo (int key)
    {
        const int oldKey = riff.getKey();
        commands.changeKey (key, [this] (int value) { riff.setKey (value); });
        commands.transposeRiffKey (oldKey, key);
    }

    void tune (int string, int offset)
    {
        commands.changeTuning (string, openPitches[string] - openStringNotes[string], offset,
                               [this, string] (int value) { openPitches[string] = openStringNotes[string] + value; });
    }
};

/** One row of numbers for each element. */
using Rows = std::vector<std::vector<int>>;

template <typename List>
Rows spansOf (const List& elements)
{
    Rows rows;
    for (const auto& element : elements)
        rows.push_back ({ element->begin, element->end });
    return rows;
}

/** Pitch, string and fret. */
inline Rows placesOf (const NoteList& notes)
{
    Rows rows;
    for (const auto& note : notes)
        rows.push_back ({ note->getMidiNote(), note->string, note->propertyValue (RiffPropertyId::fret) });
    return rows;
}

inline Rows positionsOf (const ControlPointList& points)
{
    Rows rows;
    for (const auto& point : points)
        rows.push_back ({ point->tick, (int) point->value });
    return rows;
}

}
