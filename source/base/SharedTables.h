#pragma once

#include <juce_core/juce_core.h>

#include <array>

namespace norx
{

/** Texts and numbers that several pages, players and files share. */

using Texts = const char* const;

inline constexpr Texts noteNameTable[] = { "C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B" };
inline constexpr Texts transpositions[] = { "+0", "+1", "+2", "+3", "+4", "+5", "+6", "+7", "+8", "+9", "+10", "+11" };
inline constexpr Texts noteNamesWithNone[] = { "C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B", "--" };
inline constexpr Texts chordRoots[] = { "C",  "C#",  "D",  "D#",  "E",  "F",  "F#",  "G",  "G#",  "A",  "A#",  "B",
                                        "Cm", "C#m", "Dm", "D#m", "Em", "Fm", "F#m", "Gm", "G#m", "Am", "A#m", "Bm" };
inline constexpr Texts chordPositions[] = { "1", "2", "3", "User" };
inline constexpr int majorScale[] = { 0, 2, 4, 5, 7, 9, 11 };

inline constexpr Texts noteValues[] = { "1/64", "1/32", "1/16", "1/8", "1/4", "1/2", "1/1" };
inline constexpr Texts timeSignatures[] = { "2/4", "3/4", "4/4", "6/8", "4/4Tri", "3/4Tri",
                                            "5/4", "6/4", "7/4", "8/4", "8/4Tri" };
inline constexpr Texts gridValues[] = { "1/1",   "1/2",    "1/4",    "1/8",    "1/16",    "1/32",    "1/64",
                                        "1/128", "1/2Tri", "1/4Tri", "1/8Tri", "1/16Tri", "1/32Tri", "1/64Tri" };

inline constexpr Texts genres[] = { "Rock", "Pop",     "Metal",       "Jazz",      "Blues",  "Funk", "Folk",
                                    "R&B",  "Country", "Alternative", "Classical", "Reggae", "Other" };

inline constexpr Texts assignmentModes[] = { "None", "StringAssignment", "Channel" };
inline constexpr Texts assignmentModeKeys[] = { "__RiffNone", "__RiffStrAss", "__RiffChannel" };
inline constexpr Texts noteLabelKeys[] = { "__RiffFret",   "__RiffPitch",   "__RiffPitchFret", "__RiffVel",
                                           "__RiffOffVel", "__RiffDispPos", "__RiffDispNone" };
inline constexpr Texts toolKeys[] = {
    "__RiffSel",      "__RiffMove",       "__RiffMute",  "__RiffDraw", "__RiffErase",
    "__RiffCopyMove", "__RiffLengthDrag", "__RiffSplit", "__RiffGlue", "__RiffStrum"
};
inline constexpr const char* riffFileExtension = ".lumo";

/** What the assignment window offers beside the MIDI controllers. */
inline constexpr Texts eventSourceNames[] = { "Note On Velocity", "Note Off Velocity", "Aftertouch" };
inline constexpr const char* rifferStrumName = "Riffer Strum";             // assignment target 122
inline constexpr const char* cycleResetName = "Cycle Reset (127)";         // assignment target 123

/** "Bend", then "number.name" for controllers 0 to 127; the compact form has no blanks. */
const juce::StringArray& midiControllerNames();
const juce::StringArray& midiControllerNamesCompact();

/** A table as the list that menus and boxes take. */
template <size_t size>
juce::StringArray toStringArray (Texts (&table)[size])
{
    return juce::StringArray (table, (int) size);
}

/** Between a table of names and the index that is kept; an index without a name is stored as an empty text. */
template <std::size_t size>
juce::String nameAt (const char* const (&names)[size], int index)
{
    return juce::isPositiveAndBelow (index, (int) size) ? names[index] : "";
}

template <std::size_t size>
int indexOf (const char* const (&names)[size], const juce::String& name, int whenMissing, std::size_t numNames = size)
{
    for (std::size_t i = 0; i < numNames; ++i)
        if (name == names[i])
            return (int) i;
    return whenMissing;
}

}
