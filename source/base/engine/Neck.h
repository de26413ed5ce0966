#pragma once

namespace norx
{

/** The guitar's neck. Strings count from the low E string, 0, to the high one; fret 0 is the open string. */
inline constexpr int numStrings = 6, highestFret = 22;

/** The notes that it can play: from a low E string tuned down by a tone to the last fret of the highest string. */
inline constexpr int lowestNote = 38, highestNote = 86;

/** How many frets above its own the hand reaches, and the highest fret at which it sits. Where it reaches but four, it
    moves up the whole neck. */
constexpr int getReach (bool fourFrets) { return fourFrets ? 4 : 12; }
constexpr int getHighestPosition (bool fourFrets) { return highestFret - getReach (fourFrets); }

}
