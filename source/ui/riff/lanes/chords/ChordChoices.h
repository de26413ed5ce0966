#pragma once

#include "performance/chords/ChordShape.h"

namespace norx
{

/** The groups of the chord selector's buttons, and what a click in each makes of a chord. */
enum class ChordPart { root, quality, extension, alteration, bass, position };

/** The index of the button that the chord lights; it may lie beyond the group, for none. */
int getChordChoice (const ChordShape&, ChordPart);

/** Extensions depend on the quality, alterations on both. */
bool canChooseForChord (const ChordShape&, ChordPart, int index);

/** Choosing its extension or alteration again takes that away; choosing its bass again gives it the root. */
void chooseForChord (ChordShape&, ChordPart, int index);

}
