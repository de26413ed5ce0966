#include "performance/chords/ChordTables.h"

#include <cstdlib>

namespace norx
{

int chordDampingFret (int voicingIndex, int string)
{
    const auto& frets = chordVoicingTable[voicingIndex];
    if (frets[string] >= 0)
        return frets[string];

    int nearest = -1;
    for (int s = 0; s < 6; ++s)
        if (frets[s] > 0 && (nearest < 0 || std::abs (s - string) < std::abs (nearest - string)))
            nearest = s;
    return nearest < 0 ? 0 : frets[nearest];
}

}
