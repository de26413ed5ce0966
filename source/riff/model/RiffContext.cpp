/*
 * Answers which pitches and frets the strings can play in the present tuning, and makes new
 * elements from the pools. The tuning is asked for at each call, so the answers follow a retuning
 * at once, but notes already made keep their pitch until someone sets it again.
 */
#include "riff/model/RiffContext.h"

#include "base/NoteNames.h"

namespace norx
{

void RiffContext::requestRegenerationFor (RiffElementKind changed)
{
    // Strum blocks, legato marks and plain notes have no narrower flag here, so they ask for
    // everything.
    requestRegeneration (changed == RiffElementKind::fxNote     ? RiffRegenerationFlag::fxLane
                         : changed == RiffElementKind::toneNote ? RiffRegenerationFlag::notes
                                                                : RiffRegenerationFlag::everything);
}

//==== the neck
int RiffContext::openStringPitch (int string) const
{
    return juce::isPositiveAndBelow (string, numRiffStrings) ? getOpenStringPitches()[string] : openStringNotes[0];
}

int RiffContext::getMaxFret (int string, bool alternateRange) const
{
    return alternateRange ? 49 : string == numRiffStrings - 1 ? highestRiffNote - openStringPitch (string) : 22;
}

bool RiffContext::isFretPlayable (int string, int fret, bool alternateRange) const
{
    if (! juce::isPositiveAndBelow (string, numRiffStrings))
        return false;
    if (alternateRange)
        return fret >= 2 && fret <= 45;

    // The lowest string may have frets below 0: tuned two semitones above the riff's lowest note,
    // it starts at -2. The other strings start at the open string.
    return fret >= (string == 0 ? lowestRiffNote - openStringPitch (0) : 0) && fret <= getMaxFret (string);
}

bool RiffContext::canPlayPitch (int string, int pitch) const
{
    // A string that doesn't exist gets a stand-by pitch from openStringPitch(), but
    // isFretPlayable() still refuses it.
    return isFretPlayable (string, pitch - openStringPitch (string));
}

int RiffContext::getIntervalPitch (int string, int position) const
{
    return openStringPitch (string) + harmonicSemitoneOffset (position) - 12;
}

//==== new elements
ToneNotePtr RiffContext::makeToneNote (int velocity, int offVelocity, int articulation, int begin, int end)
{
    return pools.toneNotes.make (velocity, offVelocity, articulation, begin, end);
}

ToneNotePtr RiffContext::makeToneNoteOnString (int tick, int velocity, int string, int fret)
{
    // Neither string nor fret is checked here; callers see to that. The end is one tick on until
    // the caller sets another.
    auto note = makeToneNote (velocity, 65, RiffArticulation::sustain, tick, tick + 1);
    note->setMidiNote (openStringPitch (string) + fret, string);
    note->fret = fret;
    return note;
}

std::shared_ptr<QvRiffLegatoNote> RiffContext::makeLegatoNote (int legatoType, int velocity, int begin, int end)
{
    // The pool takes velocity first, this method the type. Both are ints, so a mix-up would still
    // compile.
    return pools.legatoNotes.make (velocity, legatoType, begin, end);
}

std::shared_ptr<QvRiffFXNote> RiffContext::makeFXNote (int velocity, int fxArticulation, int begin, int end)
{
    return pools.fxNotes.make (velocity, fxArticulation, begin, end);
}

ChordBlockPtr RiffContext::makeChordBlock (int basicKind, int root, TickRange span)
{
    return pools.chordBlocks.make (basicKind, root, span.first, span.last);
}

ControlPointPtr RiffContext::makeControlPoint (int laneIndex, int tick, float value, int curveType)
{
    return pools.controlPoints.make (ControlPoint { laneIndex, tick, value, curveType });
}

}
