/*
 * Turns the settings of one strum into timed notes. The block makes a note for each string once;
 * refresh() then picks those that are struck and writes fret, pitch, times and velocities into
 * them from the settings and the context's tempo and tuning. Playback, drawing and the mapping to
 * another chord read what refresh() left, so it must run after whatever it depends on has changed.
 * Strokes have no notes and take fixed places instead.
 */
#include "riff/model/QvRiffStrumBlock.h"

#include "riff/model/RiffContext.h"

namespace norx
{

QvRiffStrumBlock::QvRiffStrumBlock (RiffContext& contextToUse, const StrumSettings& settingsToUse, int velocityToUse,
                                    int beginTick)
    : QvRiffElementBase { .begin = beginTick, .velocity = velocityToUse, .kind = RiffElementKind::strumBlock },
      context (contextToUse), settings (settingsToUse)
{
    // Fret 0 is only a placeholder: refresh() writes the real fret and pitch into each note that
    // is struck.
    for (int string = 0; string < numRiffStrings; ++string)
        stringNotes[string] = context.makeToneNoteOnString (begin, velocity, string, 0);

    // The first refresh is needed for the length from which the end is worked out. setEnd()
    // refreshes again, so that the notes get that end.
    refresh();
    setEnd (begin + context.getGrid().ceilToGrid (length));
}

void QvRiffStrumBlock::refresh()
{
    // A strum needs the time from first to last string and 10 ticks more, so the string struck
    // last still sounds for a moment.
    length = isStroke() ? context.getGridTicks() : 10 + getStrumEndTick() - begin;

    notes.clear();
    for (int string = 0; string < numRiffStrings; ++string)
        if (auto note = getStringNote (string))
            notes.push_back (std::move (note));

    // The bounds start crossed, so the first note sets both.
    lowestLane = RiffLane::numPitches - 1;
    highestLane = 0;

    for (int index = 0, count = (int) notes.size(); index < count; ++index)
    {
        // This writes to the shared notes themselves: whoever holds a pointer from getNotes() sees
        // the new values.
        auto& note = *notes[index];
        note.fret = settings.chord.frets[note.string];
        note.setMidiNote (context.openStringPitch (note.string) + note.fret, note.string);
        note.articulation = settings.articulation;
        note.legato = settings.legato;
        note.begin = strikeTick (index, count);
        note.end = getPlayedEnd();
        note.velocity = strikeVelocity (index, count);
        note.offVelocity = std::min (note.velocity, 60);
        note.muted = muted;

        lowestLane = std::min (lowestLane, note.pitchLane);
        highestLane = std::max (highestLane, note.pitchLane);
    }
}

void QvRiffStrumBlock::setStringRange (int lower, int upper)
{
    settings.setStrings ({ lower, upper });
    // The code is taken from the bounds as setStrings() left them, since it clips them and turns
    // crossed ones into all strings.
    settings.strumCode = settings.chord.strumCodeForRange (getLowerString(), getUpperString());
    refresh();
}

juce::Range<int> QvRiffStrumBlock::getPropertyRange (RiffPropertyId id)
{
    switch (id)
    {
        case RiffPropertyId::strumTime: return { 0, 1000 };
        case RiffPropertyId::strumType: return { 0, StrumType::strokeNoise };
        case RiffPropertyId::strumVelocity: return { 0, 127 };
        case RiffPropertyId::strumVelocityVariance: return { -100, 100 };
        case RiffPropertyId::strumArticulation: return { 0, RiffArticulation::pinchHarmonic };
        case RiffPropertyId::strumLegato: return { 0, RiffLegato::hammerOnPullOff };
        default: return {};
    }
}

//==== time
int QvRiffStrumBlock::msToTicks (float milliseconds, float quarterNotesPerMinute)
{
    // The fraction of a tick is cut off. At 120 quarter notes a minute, 500 ms are exactly one
    // quarter note.
    return (int) (((float) ticksPerQuarterNote * (quarterNotesPerMinute / 60.0f)) * (milliseconds * 0.001f));
}

int QvRiffStrumBlock::getStrumEndTick() const
{
    return isStroke() ? begin : begin + msToTicks ((float) settings.strumTime, context.getTempo());
}

int QvRiffStrumBlock::strikeTick (int index, int count) const
{
    if (count < 2)
        return begin;

    // The index counts from the lowest string, so an upstroke turns it round. With 4 notes over 90
    // ms, the lowest is struck at 0 ms in a downstroke and at 90 ms in an upstroke. A single note
    // has returned above, which keeps count - 1 from being zero.
    const int turn = settings.strumType == StrumType::up ? count - 1 - index : index;
    return begin + msToTicks ((float) turn * ((float) settings.strumTime / (float) (count - 1)), context.getTempo());
}

int QvRiffStrumBlock::strikeVelocity (int index, int count) const
{
    if (count < 2)
        return velocity;

    // The ramp follows the strings, not the order of striking. Velocity 100 with variance 20 gives
    // three notes 100, 110 and 120; with variance 100 the top one stops at 127.
    const int target = std::clamp (velocity + settings.velocityVariance, 1, 127);
    return (int) ((float) (index * (target - velocity)) / (float) (count - 1) + (float) velocity);
}

//==== notes
ToneNotePtr QvRiffStrumBlock::getStringNote (int string) const
{
    // The check of the string must stand before the chord's frets are indexed. Fret 0 is an open
    // string and counts as struck; a negative fret doesn't.
    const bool struck = ! isStroke() && juce::isPositiveAndBelow (string, numRiffStrings)
                     && settings.strings.contains (string) && settings.chord.frets[string] >= 0;
    return struck ? stringNotes[string] : nullptr;
}

void QvRiffStrumBlock::copyNotesForPlayback (std::vector<QvRiffToneNote>& copies) const
{
    auto struck = notes;                         // strings that are struck at one tick keep this order
    if (settings.strumType == StrumType::up)
        std::ranges::reverse (struck);

    for (const auto& note : struck)
    {
        // The shift and the marks go on a copy, so the block's own notes keep their ticks. A lone
        // note is both first and last and gets both marks. Only begin is shifted; the end stays.
        auto& copy = copies.emplace_back (*note);
        copy.begin += 2;
        if (note == struck.front())
            copy.cc118Value = settings.releaseType != 0 ? StrumMark::beginWithReleaseNoise : StrumMark::begin;
        copy.endsStrum = note == struck.back();
    }
}

//==== where it is drawn
static int stringOfNoise (int type) { return type == StrumType::silentStroke ? 1 : 0; }
static int laneOfNoise (int type) { return type == StrumType::silentStroke ? 4 : 3; }

int QvRiffStrumBlock::getLowestNoteNumber() const
{
    return lowestRiffNote + (isStroke() ? laneOfNoise (settings.strumType) : lowestLane);
}

int QvRiffStrumBlock::getHighestNoteNumber() const
{
    return lowestRiffNote + (isStroke() ? laneOfNoise (settings.strumType) : highestLane);
}

juce::Range<int> QvRiffStrumBlock::getStringSpan() const
{
    if (isStroke())
        return juce::Range<int>::withStartAndLength (stringOfNoise (settings.strumType), 1);

    // The notes run from the lowest string up, so the outer two bound the span, and unstruck
    // strings between them are covered too. The end is exclusive, hence + 1. Without notes it is
    // the whole neck.
    return notes.empty() ? juce::Range (0, numRiffStrings)
                         : juce::Range (notes.front()->string, notes.back()->string + 1);
}

StringRange QvRiffStrumBlock::mapStringRangeToChord (const ChordShape& newChord) const
{
    const auto from = settings.chord.soundingStrings(), to = newChord.soundingStrings();
    // Strings can be paired one to one only when both chords sound equally many; otherwise the
    // strum code finds the part.
    if (from.size() != to.size())
        return newChord.strumRangeForCode (settings.strumCode, settings.strumType == StrumType::down);

    StringRange mapped;
    for (size_t i = 0; i < from.size(); ++i)
    {
        // The bounds themselves aren't struck. From sounding strings 1 to 5 to 0 to 4, a lower
        // bound of 2 becomes 1, so strings 3 to 5 map to 2 to 4. A bound that no string reaches
        // keeps its default.
        if (from[i] <= settings.strings.first)
            mapped.first = to[i];
        if (from[i] >= settings.strings.end)
            mapped.end = std::min (mapped.end, to[i]);
    }
    return mapped;
}

//==== elements
static bool isStrumBlock (const QvRiffElementBase& element) { return element.kind == RiffElementKind::strumBlock; }

NotePtr asNote (QvRiffElementBase& element)
{
    // The kind alone decides the cast, so it must match the real type of the element.
    return isStrumBlock (element) ? nullptr : static_cast<QvRiffNote&> (element).shared_from_this();
}

StrumBlockPtr asStrumBlock (QvRiffElementBase& element)
{
    // A shared pointer must already own the block, or shared_from_this() throws.
    return isStrumBlock (element) ? static_cast<QvRiffStrumBlock&> (element).shared_from_this() : nullptr;
}

}
