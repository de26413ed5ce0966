#pragma once

#include "ui/riff/common/RiffEditorContext.h"

namespace norx
{

/** What the chord lane does to the riff and the selection. Each edit is a named transaction; one that has no room
    does nothing. */
namespace ChordEdits
{
/** The key's chord, over what is free of the bar there. Returns the block, which is selected, or null. */
ChordBlockPtr add (RiffEditorContext&, int tick);

/** A selected block takes the other selected ones with it. */
void erase (RiffEditorContext&, const ChordBlockPtr&);

/** At the nearest grid line. Returns the second half, or null. */
ChordBlockPtr split (RiffEditorContext&, const ChordBlockPtr&, int tick);
void glueToNext (RiffEditorContext&, const ChordBlockPtr&);

void changeChord (RiffEditorContext&, const ChordBlockPtr&, const ChordShape&);
void applyChordToSelected (RiffEditorContext&, const ChordShape&);

/** The notes and strums under the block follow it to the new chord. */
void transposeChord (RiffEditorContext&, const ChordBlockPtr&, const ChordShape&);

/** Where a moved block would lie if it were alone: on the grid and inside the riff. */
TickRange findMovedSpan (const RiffEditorContext&, const ChordBlock&, int tickDelta);

/** In the transaction that is open. A block cuts short the one that it lands on, and ends where the next begins. */
void moveSelected (RiffEditorContext&, int tickDelta, bool copy);
}

}
