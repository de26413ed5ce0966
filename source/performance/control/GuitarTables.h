#pragma once

#include <array>

namespace norx
{

inline constexpr int numStrings = 6;
inline constexpr int highestFret = 22;
inline constexpr int highestNote = 86;

/** Sample groups, one for each string: base - string. */
namespace Group
{
    inline constexpr int slideGuitar = 5, hammerOn = 12, naturalHarmonic = 18, pinchHarmonic = 24, palmMute = 30,
                         pullOff = 36, pop = 42, releaseNoise = 50, slideDown = 59, slideIn = 67, slideOut = 74,
                         slideUp = 85, sustain = 91;

    // Noises, one group each.
    inline constexpr int fretNoise = 6, silentPress = 43, raking = 44, scratch2 = 51, pickScrape = 52, scratch1 = 53,
                         slide1 = 60, slide2 = 61, slap = 68, silentStroke = 77;

    /** Whether a group belongs to the six that count down from a base. */
    constexpr bool isIn (int articulationId, int base)   { return base - 6 < articulationId && articulationId <= base; }

    constexpr bool isHammerOrPull (int id)               { return isIn (id, hammerOn) || isIn (id, pullOff); }
    constexpr bool isLegatoSlide (int id)                { return isIn (id, slideUp) || isIn (id, slideDown); }
}

struct Harmonic { int string, fret, correction; };

/** Where a played note is found as a natural harmonic, from note 40 on. It sounds one octave above the note; the
    correction is in semitones. */
inline constexpr std::array<Harmonic, 44> liveHarmonics { {
    { 0, 12, 0 }, { 0, 12, 1 }, { 0, 12, 2 }, { 1, 12, -2 }, { 1, 12, -1 }, { 1, 12, 0 },
    { 0, 7, -1 }, { 0, 7, 0 },  { 0, 7, 1 },  { 2, 12, -1 }, { 2, 12, 0 },  { 2, 12, 1 },
    { 1, 7, 0 },  { 1, 7, 1 },  { 3, 12, -1 }, { 3, 12, 0 }, { 0, 9, 0 },   { 2, 7, 0 },
    { 2, 7, 1 },  { 4, 12, 0 }, { 4, 12, 1 }, { 1, 9, 0 },   { 3, 7, 0 },   { 3, 7, 1 },
    { 5, 12, 0 }, { 5, 12, 1 }, { 4, 7, 0 },  { 3, 5, 0 },   { 3, 5, 1 },   { 2, 3, 0 },
    { 2, 3, 1 },  { 5, 7, 0 },  { 5, 7, 1 },  { 3, 3, -1 },  { 3, 3, 0 },   { 4, 9, 0 },
    { 5, 5, 0 },  { 5, 5, 1 },  { 4, 3, 0 },  { 4, 3, 1 },   { 5, 9, 0 },   { 5, 9, 1 },
    { 5, 3, -1 }, { 5, 3, 0 }
} };

struct NeckPlace { int string, fret; };

/** A harmonic asked for at frets 3, 5, 7, 9 and 12 of a string: the recording of the same pitch. */
inline constexpr std::array<std::array<NeckPlace, 5>, 6> harmonicSubstitutes { {
    { { { 4, 12 }, { 1, 7 }, { 0, 7 }, { 0, 9 }, { 0, 12 } } },
    { { { 5, 12 }, { 2, 7 }, { 1, 7 }, { 1, 9 }, { 1, 12 } } },
    { { { 2, 3 },  { 3, 7 }, { 2, 7 }, { 4, 7 }, { 2, 12 } } },
    { { { 3, 3 },  { 3, 5 }, { 3, 7 }, { 5, 7 }, { 3, 12 } } },
    { { { 4, 3 },  { 5, 7 }, { 4, 7 }, { 4, 9 }, { 4, 12 } } },
    { { { 5, 3 },  { 5, 5 }, { 5, 7 }, { 5, 9 }, { 5, 12 } } }
} };

/** The level of a transition falls with the time for which the earlier note has sounded: dB at the start of each
    stretch, and dB a second inside it. */
struct LevelStretch { float from, decibels, slope; };
using LevelCurve = std::array<LevelStretch, 6>;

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

}
