#pragma once

#include "riff/player/QvRiffer.h"

namespace norx
{

/** The fret that a guitarist's hand is at on a string: that of the chord there, else of the note before, else 0. */
int fretForNewNote (const QvRiff&, int string, int tick);

/** Adds a note of one grid step to a lane of either map, as a step of its own. A legato before it on its string is
    drawn out to reach it. Null when no string has the pitch. */
NotePtr drawNote (QvRiffer&, int lane, int tick);

/** Adds a downstroke, as a step of its own. Null when the grid cell holds a strum block already. */
StrumBlockPtr drawStrumBlock (QvRiffer&, int tick);

}
