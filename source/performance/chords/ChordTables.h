#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>
#include <span>

namespace norx
{

/** The fixed data of the chord model: chord types, stored fingerings and the names that screens and files use. */

/** Bit k stands for k semitones above the root; 12 is the octave. */
using SemitoneMask = std::uint16_t;

constexpr SemitoneMask steps (std::initializer_list<int> semitones)
{
    int mask = 0;
    for (const int step : semitones)
        mask |= 1 << step;
    return static_cast<SemitoneMask> (mask);
}

struct ChordType
{
    const char* name;                      // key in riff and chord-bank files
    const char* suffix;                    // follows the root's name: "Cm7"
    const char* label;                     // shown where a type is chosen
    SemitoneMask intervals;                // what the chord contains besides its root
    int quality, extension, alteration;    // rows of the three display lists below
    std::array<int, 7> degreeOffsets;      // the chord's scale against the major scale, degree by degree
};

// clang-format off
inline constexpr std::array<ChordType, 42> chordTypes
{{
    { "Maj",         "",           "Maj",        steps ({ 4, 7 }),            0, 5, 9,  { 0, 0, 0, 0, 0, 0, 0 } },
    { "min",         "m",          "min",        steps ({ 3, 7 }),            1, 5, 9,  { 0, 0, -1, 0, 0, -1, -1 } },
    { "7",           "7",          "7",          steps ({ 4, 7, 10 }),        0, 0, 9,  { 0, 0, 0, 0, 0, 0, -1 } },
    { "M7",          "M7",         "M7",         steps ({ 4, 7, 11 }),        0, 1, 9,  { 0, 0, 0, 0, 0, 0, 0 } },
    { "m7",          "m7",         "m7",         steps ({ 3, 7, 10 }),        1, 0, 9,  { 0, 0, -1, 0, 0, -1, -1 } },
    { "sus2",        "sus2",       "sus2",       steps ({ 2, 7 }),            2, 5, 9,  { 0, 0, -2, 0, 0, 0, 0 } },
    { "sus4",        "sus4",       "sus4",       steps ({ 5, 7 }),            3, 5, 9,  { 0, 0, 1, 0, 0, 0, 0 } },
    { "6",           "6",          "6",          steps ({ 4, 7, 9 }),         0, 3, 9,  { 0, 0, 0, 0, 0, 0, 0 } },
    { "5",           "5",          "5",          steps ({ 7 }),               6, 5, 9,  { 0, 0, 0, 0, 0, 0, 0 } },
    { "oct",         "oct",        "oct",        steps ({ 12 }),              7, 5, 9,  { 0, 0, 0, 0, 0, 0, 0 } },
    { "aug",         "aug",        "aug",        steps ({ 4, 8 }),            4, 5, 9,  { 0, 0, 0, 0, 1, 0, 0 } },
    { "dim",         "dim",        "dim",        steps ({ 3, 6 }),            5, 5, 9,  { 0, 0, -1, 0, -1, 0, 0 } },
    { "madd11",      "madd11",     "madd11",     steps ({ 3, 5, 7 }),         1, 5, 5,  { 0, 0, -1, 0, 0, -1, -1 } },
    { "sus2add11",   "sus2add11",  "sus2add11",  steps ({ 2, 5, 7 }),         2, 5, 5,  { 0, 0, 0, 0, 0, 0, 0 } },
    { "add9",        "add9",       "add9",       steps ({ 2, 4, 7 }),         0, 2, 9,  { 0, 0, 0, 0, 0, 0, 0 } },
    { "add9add11",   "add9/11",    "add9add11",  steps ({ 2, 4, 5, 7 }),      0, 2, 5,  { 0, 0, 0, 0, 0, 0, 0 } },
    { "madd9add11",  "madd9/11",   "madd9add11", steps ({ 2, 3, 5, 7 }),      1, 2, 5,  { 0, 0, -1, 0, 0, -1, -1 } },
    { "6add11",      "6add11",     "6add11",     steps ({ 4, 5, 7, 9 }),      0, 3, 5,  { 0, 0, 0, 0, 0, 0, 0 } },
    { "madd9",       "madd9",      "madd9",      steps ({ 2, 3, 7 }),         1, 2, 9,  { 0, 0, -1, 0, 0, -1, -1 } },
    { "m9",          "m9",         "m9",         steps ({ 2, 3, 7, 10 }),     1, 0, 2,  { 0, 0, -1, 0, 0, -1, -1 } },
    { "add11",       "add11",      "add11",      steps ({ 4, 5, 7 }),         0, 5, 5,  { 0, 0, 0, 0, 0, 0, 0 } },
    { "m11",         "m7add11",    "m7add11",    steps ({ 3, 5, 7, 10 }),     1, 0, 5,  { 0, 0, -1, 0, 0, -1, -1 } },
    { "M9",          "M9",         "M9",         steps ({ 2, 4, 7, 11 }),     0, 1, 2,  { 0, 0, 0, 0, 0, 0, 0 } },
    { "M7b5",        "M7b5",       "M7b5",       steps ({ 4, 6, 11 }),        0, 1, 0,  { 0, 0, 0, 0, -1, 0, 0 } },
    { "M7add#11",    "M7add#11",   "M7add#11",   steps ({ 4, 6, 7, 11 }),     0, 1, 6,  { 0, 0, 0, 1, 0, 0, 0 } },
    { "M7add13",     "M7add13",    "M7add13",    steps ({ 4, 7, 9, 11 }),     0, 1, 7,  { 0, 0, 0, 0, 0, 0, 0 } },
    { "7#9",         "7#9",        "7#9",        steps ({ 3, 4, 7, 10 }),     0, 0, 3,  { 0, 1, 0, 0, 0, 0, -1 } },
    { "7b5",         "7b5",        "7b5",        steps ({ 4, 6, 10 }),        0, 0, 0,  { 0, 0, 0, 0, -1, 0, -1 } },
    { "7b9",         "7b9",        "7b9",        steps ({ 1, 4, 7, 10 }),     0, 0, 1,  { 0, -1, 0, 0, 0, 0, -1 } },
    { "7sus2",       "7sus2",      "7sus2",      steps ({ 2, 7, 10 }),        2, 0, 9,  { 0, 0, -2, 0, 0, 0, -1 } },
    { "7sus4",       "7sus4",      "7sus4",      steps ({ 5, 7, 10 }),        3, 0, 9,  { 0, 0, 1, 0, 0, 0, -1 } },
    { "9",           "9",          "9",          steps ({ 2, 4, 7, 10 }),     0, 0, 2,  { 0, 0, 0, 0, 0, 0, 0 } },
    { "m11real",     "m11",        "m11",        steps ({ 2, 3, 5, 7, 10 }),  1, 0, 4,  { 0, 0, -1, 0, 0, -1, -1 } },
    { "13",          "7add13",     "7add13",     steps ({ 4, 7, 9, 10 }),     0, 0, 7,  { 0, 0, 0, 0, 0, 0, 0 } },
    { "dim7",        "dim7",       "dim7",       steps ({ 3, 6, 9 }),         5, 0, 9,  { 0, 0, -1, 0, -1, 0, -2 } },
    { "m6",          "m6",         "m6",         steps ({ 3, 7, 9 }),         1, 3, 9,  { 0, 0, -1, 0, 0, 0, 0 } },
    { "m7b5",        "m7b5",       "m7b5",       steps ({ 3, 6, 10 }),        1, 0, 0,  { 0, 0, -1, 0, -1, -1, -1 } },
    { "mM7",         "mM7",        "mM7",        steps ({ 3, 7, 11 }),        1, 1, 9,  { 0, 0, -1, 0, 0, 0, 0 } },
    { "aug7",        "aug7",       "aug7",       steps ({ 4, 8, 10 }),        4, 0, 9,  { 0, 0, 0, 0, 1, 0, -1 } },
    { "7add11",      "7add11",     "7add11",     steps ({ 4, 5, 7, 10 }),     0, 0, 5,  { 0, 0, 0, 0, 0, 0, -1 } },
    { "6/9",         "6/9",        "6/9",        steps ({ 2, 4, 7, 9 }),      0, 3, 2,  { 0, 0, 0, 0, 0, 0, 0 } },
    { "User",        "User",       "User",       steps ({}),                  8, 5, 9,  { 0, 0, 0, 0, 0, 0, 0 } },
}};
// clang-format on

/** The types in the order in which recognition tries them: triads before the richer chords that contain them. */
inline constexpr const char* chordIntervalGroup0[] { "5" };
inline constexpr const char* chordIntervalGroup1[] {
    "Maj", "min", "sus2", "sus4", "aug", "dim", "7", "M7", "m7", "oct"
};
// clang-format off
inline constexpr const char* chordIntervalGroup2[]
{
    "6", "m6", "add9", "madd9", "7sus2", "7sus4", "aug7", "dim7", "7b5", "add11", "M7b5", "m7b5", "mM7", "madd11",
    "sus2add11", "M7add#11", "M7add13", "add9add11", "madd9add11", "6add11", "7b9", "7#9", "9", "M9", "m9", "m11",
    "7add11", "13", "6/9", "m11real"
};
// clang-format on
inline constexpr std::array<std::span<const char* const>, 3> chordIntervalGroups { chordIntervalGroup0,
                                                                                   chordIntervalGroup1,
                                                                                   chordIntervalGroup2 };

// Extension 5 and alteration 9 mean none.
inline constexpr std::array<const char*, 9> chordQualityNames { "Maj", "minor", "sus2", "sus4", "aug",
                                                                "dim", "5",     "oct",  "user" };
inline constexpr std::array<const char*, 9> chordQualityLabels { "Maj", "min", "sus2", "sus4", "aug",
                                                                 "dim", "5",   "oct",  "user" };
inline constexpr std::array<const char*, 6> chordExtensionNames { "7", "Maj7", "add9", "6", "null", "null" };
inline constexpr std::array<const char*, 10> chordAlterationNames { "b5",    "b9",     "9",     "#9",   "11",
                                                                    "add11", "add#11", "add13", "null", "null" };

/** Six frets, low E string first, -1 for a muted string. */
using StoredFrets = std::array<std::int8_t, 6>;

/** The stored fingerings: entry type * 36 + root * 3 + position. Made by tools/chords. */
extern const std::array<StoredFrets, 42 * 36> chordVoicingTable;

/** Where the hand of a stored fingering lies on a string: on one that it mutes, the fret of the nearest finger. */
int chordDampingFret (int voicingIndex, int string);

inline constexpr std::array<const char*, 12> chordChooserNoteNames { "C",  "C#", "D",  "D#", "E",  "F",
                                                                     "F#", "G",  "G#", "A",  "A#", "B" };

}
