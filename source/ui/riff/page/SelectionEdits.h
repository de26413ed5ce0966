#pragma once

#include "ui/riff/common/RiffEditorContext.h"

/** What the info bar and the neck do to the selection, as far as the maps don't. Message thread. */
namespace norx
{

/** These three take the tick that is wanted for the leading element or the current lane's first point, and return the
    one that it has afterwards. The rest of the selection goes along. Consecutive calls are the steps of one drag: each
    starts from where the first found the selection. */
int moveSelectionTo (RiffEditorContext&, int begin);
int moveSelectionEndTo (RiffEditorContext&, int end);
int moveSelectedPointsTo (RiffEditorContext&, int tick);

void moveSelectionToString (RiffEditorContext&, int string);

/** Moves the first selected note to a place on the neck, if it can be played there. */
void moveNoteToFret (RiffEditorContext&, int string, int fret);

/** Whether a natural harmonic of this pitch lane can be had on a string. */
bool hasNaturalHarmonic (int string, int pitchLane);

}
