#pragma once

#include "performance/chords/ChordTables.h"

namespace norx
{

/** A row of generatorChordScales on a root, as the pitch classes that it holds. */
struct ScaleSelection
{
    static constexpr int userScale = (int) generatorChordScales.size() - 1;      // matches no row

    int scale = 1;
    int root = 0;
    std::array<bool, 12> pitchClasses {};

    ScaleSelection()                 { applyScale(); }

    /** From scale and root to the pitch classes; a user scale keeps its own. */
    void applyScale()
    {
        if (scale >= 0 && scale < userScale)
            for (int step = 0; step < 12; ++step)
                pitchClasses[(root + step) % 12] = (generatorChordScales[scale].semitones >> step & 1) != 0;
    }

    void detectScale()               { scale = findGeneratorChordScale (pitchClasses, root); }
};

}
