#pragma once

namespace norx
{

/** The note lengths of the echo's grid, in whole notes. T: triplet, D: dotted. */
struct DelayNoteValue
{
    const char* name;
    double wholeNotes;
};

// clang-format off
inline constexpr DelayNoteValue DelayNoteValues[] =
{
    { "1",  1.0 },        { "2",  1.0 / 2.0 },  { "4",  1.0 / 4.0 },
    { "8",  1.0 / 8.0 },  { "16", 1.0 / 16.0 }, { "32", 1.0 / 32.0 },
    { "1T", 2.0 / 3.0 },  { "2T", 1.0 / 3.0 },  { "4T", 1.0 / 6.0 },
    { "8T", 1.0 / 12.0 }, { "16T", 1.0 / 24.0 }, { "32T", 1.0 / 48.0 },
    { "1D", 3.0 / 2.0 },  { "2D", 3.0 / 4.0 },  { "4D", 3.0 / 8.0 },
    { "8D", 3.0 / 16.0 }, { "16D", 3.0 / 32.0 }, { "32D", 3.0 / 64.0 }
};
// clang-format on

}
