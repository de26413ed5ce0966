#pragma once

#include "performance/chords/ChordShape.h"
#include "performance/generators/PreviewClock.h"

namespace norx
{

/** A chord as the chord lane lets it sound: string after string. */
struct ChordPreview
{
    ChordPreview (const ChordShape& chord, int ticks, const int* openNotes);

    struct Note
    {
        int string, note;
    };

    FixedList<Note, ChordShape::numStrings> notes;
    int ticksPerNote = 1;
};

class QvChordClock : public PreviewClock<ChordPreview>
{
public:
    QvChordClock (EngineAccess& e, ParameterAccess& p) : PreviewClock (e, p, Borrower::chordPreview) {}

    bool onTick() override;
};

}
