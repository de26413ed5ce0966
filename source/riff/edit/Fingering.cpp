#include "riff/edit/Fingering.h"

namespace norx
{

HarmonicStrings getHarmonicStrings (int pitchLane)
{
    struct Row { int highestNote; HarmonicStrings strings; };

    static constexpr Row rows[]
    {
        { 39, {} },    { 42, { 0 } },    { 45, { 1 } },    { 48, { 0 } },    { 51, { 2 } },    { 52, { 1, 0 } },
        { 53, { 1 } }, { 55, { 3 } },    { 56, { 0, 1 } }, { 57, { 2, 1 } }, { 60, { 4 } },    { 61, { 1, 2 } },
        { 62, { 3, 2 } }, { 64, { 5 } }, { 66, { 4 } },    { 68, { 3 } },    { 70, { 2 } },    { 71, { 5, 4 } },
        { 72, { 5 } }, { 74, { 3 } },    { 75, { 4, 5 } }, { 77, { 5 } },    { 79, { 4 } },    { 83, { 5 } }
    };

    const auto row = std::ranges::lower_bound (rows, pitchLane + lowestRiffNote, {}, &Row::highestNote);
    return row != std::end (rows) ? row->strings : HarmonicStrings();
}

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
    const int found = nearestStringFor (context, pitch >= context.openStringPitch (string), string, pitch);
    return placeOnFret (context, found, pitch - context.openStringPitch (found));
}

int fitToString (const RiffContext& context, int string, int pitch, int delta)
{
    const int nearest = nearestStringFor (context, delta > 0, string, pitch), fourths = delta / 5;
    if (nearest < 0 || std::abs (nearest - string) >= std::abs (fourths))
        return nearest;

    const int aim = std::clamp (string + fourths, 0, numRiffStrings - 1);
    const int across = nearestStringFor (context, fourths < 0, aim, pitch);
    return across >= 0 ? across : nearest;
}

std::vector<int> fitNotesToStrings (const RiffContext& context, const NoteList& notes, int delta,
                                    const std::function<int (const QvRiffNote&, int)>& stringSource,
                                    const std::function<int (const QvRiffNote&, int, int)>& pitchSource)
{
    std::vector<int> strings (notes.size(), -1);

    for (int i = 0; i < (int) notes.size(); ++i)
        if (const auto& note = *notes[i]; note.isToneNote() && ! note.isNaturalHarmonic())
            strings[i] = fitToString (context, stringSource (note, i), pitchSource (note, i, delta), delta);
    return strings;
}

NotePlace moveToString (const RiffContext& context, NotePlace from, int string)
{
    int fret = context.openStringPitch (from.string) + from.fret - context.openStringPitch (string);

    if (! context.isFretPlayable (string, fret))
    {
        const int lowest = juce::negativeAwareModulo (fret, 12);
        fret = from.string < string ? lowest : lowest + (context.getMaxFret (string) - lowest) / 12 * 12;
    }
    return placeOnFret (context, string, fret).value_or (from);
}

}
