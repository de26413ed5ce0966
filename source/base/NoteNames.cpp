#include "base/NoteNames.h"

#include "base/SharedTables.h"

namespace norx
{

juce::String getNoteNameWithOctave (int note)
{
    const auto pitchClass = juce::negativeAwareModulo (note, 12);
    const auto octave = (note - pitchClass) / 12 - 2;
    return noteNameTable[pitchClass] + juce::String (octave);
}

juce::String getNoteNameWithNumber (int note) { return getNoteNameWithOctave (note) + "(" + juce::String (note) + ")"; }

juce::String getStringFretDescription (bool chinese, int note, int stringIndex, int fret)
{
    const juce::String string (6 - stringIndex), fretText (fret), name = getNoteNameWithOctave (note);

    if (chinese)
        return string + juce::String::fromUTF8 ("弦, ") + fretText + juce::String::fromUTF8 ("品, ") + name;

    return "String " + string + ", Fret " + fretText + ", " + name;
}

}
