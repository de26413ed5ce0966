/*
 * Looks up the strings for a natural harmonic in a fixed table of note ranges.
 */
#include "riff/model/HarmonicStrings.h"

#include "riff/model/RiffElement.h"

#include <algorithm>

namespace norx
{

HarmonicStrings getHarmonicStrings (int pitchLane)
{
    struct Row
    {
        int highestNote;
        HarmonicStrings strings;
    };

    // clang-format off
    static constexpr Row rows[]
    {
        { 39, {} },    { 42, { 0 } },    { 45, { 1 } },    { 48, { 0 } },    { 51, { 2 } },    { 52, { 1, 0 } },
        { 53, { 1 } }, { 55, { 3 } },    { 56, { 0, 1 } }, { 57, { 2, 1 } }, { 60, { 4 } },    { 61, { 1, 2 } },
        { 62, { 3, 2 } }, { 64, { 5 } }, { 66, { 4 } },    { 68, { 3 } },    { 70, { 2 } },    { 71, { 5, 4 } },
        { 72, { 5 } }, { 74, { 3 } },    { 75, { 4, 5 } }, { 77, { 5 } },    { 79, { 4 } },    { 83, { 5 } }
    };
    // clang-format on

    const auto row = std::ranges::lower_bound (rows, pitchLane + lowestRiffNote, {}, &Row::highestNote);
    // Each row reaches from just above the previous highestNote up to its own, so the rows must
    // stay in ascending order: note 50 falls into the row of 51 and gets string 2. Notes above the
    // last row have no strings.
    return row != std::end (rows) ? row->strings : HarmonicStrings();
}

}
