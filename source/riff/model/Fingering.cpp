/*
 * Finds the string and fret for notes that are new, transposed or moved to another string. The
 * searches walk the strings in one direction through nearestStringFor(), and placeOnFret() turns a
 * string and fret into a lane or refuses them.
 */
#include "riff/model/Fingering.h"

namespace norx
{

NotePlace placeHarmonic (int pitchLane)
{
    return { pitchLane, std::max (0, getHarmonicStrings (pitchLane).usual), pitchLane };
}

std::optional<NotePlace> placeOnFret (const RiffContext& context, int string, int fret)
{
    const int lane = context.openStringPitch (string) + fret - lowestRiffNote;
    if (! juce::isPositiveAndBelow (string, numRiffStrings) || ! juce::isPositiveAndBelow (lane, RiffLane::numPitches))
        return {};
    return NotePlace { lane, string, fret };
}

int nearestStringFor (const RiffContext& context, bool upwards, int string, int pitch)
{
    for (; juce::isPositiveAndBelow (string, numRiffStrings); string += upwards ? 1 : -1)
        if (context.canPlayPitch (string, pitch))
            return string;
    return -1;
}

std::optional<NotePlace> placeNearString (const RiffContext& context, int string, int pitch)
{
    // When no string is found, the -1 goes on to placeOnFret(), which returns nothing for it.
    const int found = nearestStringFor (context, pitch >= context.openStringPitch (string), string, pitch);
    return placeOnFret (context, found, pitch - context.openStringPitch (found));
}

int fitToString (const RiffContext& context, int string, int pitch, int delta)
{
    const int nearest = nearestStringFor (context, delta > 0, string, pitch), fourths = delta / 5;
    // With delta 7 from string 2, fourths is 1: if string 2 itself can play the pitch, string 3 is
    // aimed at and searched back downwards. A delta below five semitones gives no fourths, so the
    // nearest string is taken at once.
    if (nearest < 0 || std::abs (nearest - string) >= std::abs (fourths))
        return nearest;

    const int aim = std::clamp (string + fourths, 0, numRiffStrings - 1);
    const int across = nearestStringFor (context, fourths < 0, aim, pitch);
    return across >= 0 ? across : nearest;
}

std::vector<int> fitNotesToStrings (const RiffContext& context, const NoteList& notes, int delta)
{
    std::vector<int> strings;

    for (const auto& note : notes)
        strings.push_back (note->isToneNote() && ! note->isNaturalHarmonic()
                               ? fitToString (context, note->string, note->getMidiNote() + delta, delta)
                               : -1);
    return strings;
}

NotePlace moveToString (const RiffContext& context, NotePlace from, int string)
{
    int fret = context.openStringPitch (from.string) + from.fret - context.openStringPitch (string);

    if (! context.isFretPlayable (string, fret))
    {
        // An unplayable fret of -3 becomes 9, which has the same pitch class. Going to a higher
        // string number takes 9 itself; going to a lower one takes the highest octave that fits,
        // 21 where the last fret is 22.
        const int lowest = juce::negativeAwareModulo (fret, 12);
        fret = from.string < string ? lowest : lowest + (context.getMaxFret (string) - lowest) / 12 * 12;
    }
    return placeOnFret (context, string, fret).value_or (from);
}

}
