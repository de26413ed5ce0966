#include "ui/riff/maps/panes/RowLayouts.h"

#include <juce_audio_basics/juce_audio_basics.h>

namespace norx
{

namespace
{

enum PitchClass { c, cSharp, d, dSharp, e, f, fSharp, g, gSharp, a, aSharp, b };

/** Equal shares by pitch class; the pixels that are left over go to the first ones named. */
std::array<int, 12> shareOut (int pixels, std::initializer_list<PitchClass> order)
{
    const int count = (int) order.size();
    int spare = pixels % count;
    std::array<int, 12> heights {};

    for (const auto pitchClass : order)
        heights[pitchClass] = pixels / count + (spare-- > 0 ? 1 : 0);

    return heights;
}

}

bool isWhiteKey (int note) { return ! juce::MidiMessage::isMidiNoteBlack (note); }

PianoKeyLayout layoutPianoKeys (float scale)
{
    const int octave = (int) (scale * 144.0f);
    const auto rowHeights = shareOut (octave, { f, g, b, d, e, a, c, aSharp, gSharp, fSharp, dSharp, cSharp });
    const auto whiteHeights = shareOut (octave - 7, { f, g, b, e, a, c, d });

    // One octave from B downwards: white keys a pixel apart, black keys a pixel larger than their rows.
    std::array<RowSpan, 12> rows, keys;

    for (int pitchClass = b, rowTop = 0, whiteTop = 1; pitchClass >= c; --pitchClass)
    {
        rows[pitchClass] = RowSpan::withStartAndLength (rowTop, rowHeights[pitchClass]);
        keys[pitchClass] = rows[pitchClass].expanded (1);
        rowTop = rows[pitchClass].getEnd();

        if (isWhiteKey (pitchClass))
        {
            keys[pitchClass] = RowSpan::withStartAndLength (whiteTop, whiteHeights[pitchClass]);
            whiteTop = keys[pitchClass].getEnd() + 1;
        }
    }

    // The keyboard begins with the whole of its top key, a D, which reaches higher than its row.
    static_assert (highestRiffNote % 12 == d);
    const int top = keys[d].getStart() - 1;

    PianoKeyLayout layout;
    layout.semitoneHeight = (float) octave / 12.0f;

    for (int note = lowestRiffNote; note <= highestRiffNote; ++note)
    {
        const int offset = (highestRiffNote / 12 - note / 12) * octave - top;
        layout.rows[note - lowestRiffNote] = rows[note % 12] + offset;
        layout.keys[note - lowestRiffNote] = keys[note % 12] + offset;
    }

    return layout;
}

StringRowLayout layoutStringRows (float scale)
{
    const int top = (int) (30.0f * scale - 6.0f), step = (int) (20.0f * scale);
    StringRowLayout layout;

    for (int string = 0; string < numRiffStrings; ++string)
        layout.rows[string] =
            RowSpan::withStartAndLength (top + (numRiffStrings - 1 - string) * step, StringRowLayout::rowHeight);

    layout.height = layout.getCentre (0) + 1 + (int) (30.0f * scale);
    return layout;
}

AuxRowLayout layoutAuxRows (float scale)
{
    const int total = (int) (scale * 48.0f), border = (total + 1) / 2;
    return { { RowSpan (0, border), RowSpan (border, total) } };
}

}
