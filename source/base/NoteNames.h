#pragma once

#include <juce_core/juce_core.h>

namespace norx
{

/** Notes as texts, with 60 as C3, and the notes of the strings in standard tuning. */

inline constexpr int openStringNotes[] = { 40, 45, 50, 55, 59, 64 };        // low E string first

juce::String getNoteNameWithOctave (int note);       // "C#3"
juce::String getNoteNameWithNumber (int note);       // "C#3(61)"

/** "String 6, Fret 5, A1"; string index 0 is the low E string, which players call string 6. */
juce::String getStringFretDescription (bool chinese, int note, int stringIndex, int fret);

/** Semitones from the open string to the harmonic at a fret; 0 where there is none. */
constexpr int harmonicSemitoneOffset (int fret) noexcept
{
    switch (fret)
    {
        case 3: return 31;
        case 5: return 24;
        case 7: return 19;
        case 9: return 28;
        case 12: return 12;
        default: return 0;
    }
}

constexpr int getNaturalHarmonicNote (int stringIndex, int fret) noexcept
{
    return openStringNotes[stringIndex] + harmonicSemitoneOffset (fret);
}

}
