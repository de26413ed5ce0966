// QvRiff: on which string a new note is played.

#include "riff/model/Fingering.h"
#include "riff/model/QvRiff.h"

namespace norx
{

/** The highest string on which the pitch lies at or above the hand that holds the chord. */
static int stringInChordPosition (const RiffContext& context, const ChordShape& chord, int pitch)
{
    int position = 0;
    if (std::ranges::max (chord.frets) >= 5)             // below that it is an open chord
        for (const int fret : chord.frets)
            if (fret >= 1 && fret <= 22 && (position == 0 || fret < position))
                position = fret;

    int string = numRiffStrings - 1;
    while (string > 0 && pitch < context.openStringPitch (string) + position)
        --string;
    return string;
}

/** The string on which the hand has least far to go; the higher of two. -1 when it can't be played there. */
static int stringNearestToFret (const RiffContext& context, int pitch, int handFret)
{
    const auto distance = [&] (int string) { return std::abs (pitch - context.openStringPitch (string) - handFret); };

    int nearest = 0;
    for (int string = 1; string < numRiffStrings; ++string)
        if (context.canPlayPitch (string, pitch) && distance (string) <= distance (nearest))
            nearest = string;

    return context.canPlayPitch (nearest, pitch) ? nearest : -1;
}

static int lowestStringFor (const RiffContext& context, int pitch)
{
    return nearestStringFor (context, true, 0, pitch);
}

static int chooseString (const QvRiff& riff, int pitch, int tick, const QvRiffNote* exclude)
{
    const auto& context = riff.getContext();

    if (pitch < context.openStringPitch (0))
        return 0;
    if (const auto block = riff.getChordBlockAt (tick))
        return stringInChordPosition (context, block->chord, pitch);

    NotePtr latest;

    // A melody stays on the string whose notes before and after enclose the pitch.
    for (int string = 0; string < numRiffStrings; ++string)
    {
        const auto& lane = riff.getStringLane (string);
        const auto previous = lane.findPreviousNote (tick + 1, true, exclude);
        const auto next = lane.findNextNote (tick - 1, true, exclude);
        const int before = previous != nullptr ? previous->getMidiNote() : context.openStringPitch (string);
        const int after = next != nullptr ? next->getMidiNote() : context.openStringPitch (string);

        if (std::min (before, after) <= pitch && pitch <= std::max (before, after))
            return string;
        if (previous != nullptr && (latest == nullptr || previous->begin > latest->begin))
            latest = previous;
    }

    bool barIsBusy = false;
    for (int string = 0; string < numRiffStrings && ! barIsBusy; ++string)
        barIsBusy = riff.getStringLane (string).intersects (tick - tick % context.getTicksPerBar(), tick + 1);

    if (! barIsBusy)
        if (const int highest = nearestStringFor (context, false, numRiffStrings - 1, pitch); highest >= 0)
            return highest;

    return latest != nullptr ? stringNearestToFret (context, pitch, latest->asToneNote()->fret)
                             : lowestStringFor (context, pitch);
}

StringAndFret QvRiff::chooseStringAndFret (int pitch, int tick, const QvRiffNote* exclude) const
{
    const int string = chooseString (*this, pitch, tick, exclude);
    return string < 0 ? StringAndFret() : StringAndFret { string, pitch - context.openStringPitch (string) };
}

NotePtr QvRiff::makeNoteForLane (int tick, int velocity, int lane) const
{
    constexpr int downstrokeNoise2 = 6;

    if (lane == RiffLane::legato)
        return context.makeLegatoNote (0, velocity, tick, tick + 1);
    if (lane == RiffLane::fx)
        return context.makeFXNote (velocity, downstrokeNoise2, tick, tick + 1);
    if (! juce::isPositiveAndBelow (lane, RiffLane::numPitches))
        return nullptr;

    const int pitch = lowestRiffNote + lane;
    int string = chooseString (*this, pitch, tick, nullptr);
    if (string < 0)                                      // better a leap of the hand than no note
        string = lowestStringFor (context, pitch);

    return string < 0 ? nullptr
                      : context.makeToneNoteOnString (tick, velocity, string, pitch - context.openStringPitch (string));
}

}
