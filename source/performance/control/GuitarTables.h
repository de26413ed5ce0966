#pragma once

#include "base/engine/Neck.h"
#include "base/engine/SampleGroups.h"

#include <array>

namespace norx
{

struct Harmonic
{
    int string, fret, correction;
};

/** The keys that play natural harmonics on a guitar in standard tuning. */
inline constexpr int lowestHarmonic = 40, highestHarmonic = 83;

/** Where a played note is found as a natural harmonic, from the lowest on. It sounds one octave above the note; the
    correction is in semitones. */
// clang-format off
inline constexpr std::array<Harmonic, highestHarmonic - lowestHarmonic + 1> liveHarmonics { {
    { 0, 12, 0 }, { 0, 12, 1 }, { 0, 12, 2 }, { 1, 12, -2 }, { 1, 12, -1 }, { 1, 12, 0 },
    { 0, 7, -1 }, { 0, 7, 0 },  { 0, 7, 1 },  { 2, 12, -1 }, { 2, 12, 0 },  { 2, 12, 1 },
    { 1, 7, 0 },  { 1, 7, 1 },  { 3, 12, -1 }, { 3, 12, 0 }, { 0, 9, 0 },   { 2, 7, 0 },
    { 2, 7, 1 },  { 4, 12, 0 }, { 4, 12, 1 }, { 1, 9, 0 },   { 3, 7, 0 },   { 3, 7, 1 },
    { 5, 12, 0 }, { 5, 12, 1 }, { 4, 7, 0 },  { 3, 5, 0 },   { 3, 5, 1 },   { 2, 3, 0 },
    { 2, 3, 1 },  { 5, 7, 0 },  { 5, 7, 1 },  { 3, 3, -1 },  { 3, 3, 0 },   { 4, 9, 0 },
    { 5, 5, 0 },  { 5, 5, 1 },  { 4, 3, 0 },  { 4, 3, 1 },   { 5, 9, 0 },   { 5, 9, 1 },
    { 5, 3, -1 }, { 5, 3, 0 }
} };
// clang-format on

struct NeckPlace
{
    int string, fret;
};

/** A harmonic asked for at frets 3, 5, 7, 9 and 12 of a string: the recording of the same pitch. */
// clang-format off
inline constexpr std::array<std::array<NeckPlace, 5>, 6> harmonicSubstitutes { {
    { { { 4, 12 }, { 1, 7 }, { 0, 7 }, { 0, 9 }, { 0, 12 } } },
    { { { 5, 12 }, { 2, 7 }, { 1, 7 }, { 1, 9 }, { 1, 12 } } },
    { { { 2, 3 },  { 3, 7 }, { 2, 7 }, { 4, 7 }, { 2, 12 } } },
    { { { 3, 3 },  { 3, 5 }, { 3, 7 }, { 5, 7 }, { 3, 12 } } },
    { { { 4, 3 },  { 5, 7 }, { 4, 7 }, { 4, 9 }, { 4, 12 } } },
    { { { 5, 3 },  { 5, 5 }, { 5, 7 }, { 5, 9 }, { 5, 12 } } }
} };
// clang-format on

/** The level of a transition falls with the time for which the earlier note has sounded: dB at the start of each
    stretch, and dB a second inside it. */
struct LevelStretch
{
    float from, decibels, slope;
};
using LevelCurve = std::array<LevelStretch, 6>;

// clang-format off
inline constexpr LevelCurve slideOutLevel
{ {
    { 0.0f, 3.0f, 0.0f }, { 0.25f, 3.0f, -12.0f }, { 0.5f, 0.0f, -6.0f },
    { 1.0f, -3.0f, -6.0f }, { 1.5f, -6.0f, -6.0f }, { 2.0f, -9.0f, 0.0f }
} };
inline constexpr LevelCurve legatoSlideLevel
{ {
    { 0.0f, 1.5f, 0.0f }, { 0.25f, 1.5f, -6.0f }, { 0.5f, 0.0f, -3.0f },
    { 1.0f, -1.5f, -3.0f }, { 1.5f, -3.0f, -6.0f }, { 2.0f, -6.0f, 0.0f }
} };
inline constexpr LevelCurve hammerPullLevel
{ {
    { 0.0f, 1.5f, 0.0f }, { 0.25f, 1.5f, -6.0f }, { 0.5f, 0.0f, -6.0f },
    { 1.0f, -3.0f, -6.0f }, { 1.5f, -6.0f, -6.0f }, { 2.0f, -9.0f, 0.0f }
} };
// clang-format on

/** Of the scratch that a hand leaves on its way to a chord or along the neck. The key for scratches plays them whole. */
inline constexpr float movingHandLevel = 0.025f;

}
