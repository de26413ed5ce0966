/*
 * Holds the content of a riff and keeps its lanes in order through every edit. A tone note is
 * filed twice, in the lane of its pitch and in that of its string; the others have one lane.
 * Changing a note's position or pitch therefore goes through changeNote() or changeNotes(), which
 * file it anew. The velocity lane, the overlap ranges and the notes sounding on a string are
 * derived from this, and are rebuilt on request when takeIfStale() says so. Copies of a riff share
 * its elements.
 */
#include "riff/model/QvRiff.h"

#include "base/SharedTables.h"
#include "base/files/QvAppInfo.h"

#include <unordered_set>

namespace norx
{

static auto makeControllers()
{
    // Every id gets a controller, so loops over the array need no null check. The velocity lane is
    // not among them.
    std::array<std::unique_ptr<MidiController>, ControllerLane::count> controllers;
    controllers[ControllerLane::bend] = std::make_unique<BendController>();
    for (int id = 1; id < ControllerLane::count; ++id)
        controllers[id] = std::make_unique<CCController> (id);
    return controllers;
}

QvRiff::QvRiff (RiffContext& contextToUse) : context (contextToUse), controllers (makeControllers())
{
    initNewRiff();
    name.clear();       // until a riff is loaded or begun: translations are read after an instance was built
}

QvRiff::QvRiff (const QvRiff& other) : RiffProperties(), context (other.context), controllers (makeControllers())
{
    copyContent (other);
}

QvRiff& QvRiff::operator= (const QvRiff& other)
{
    const ScopedEdit edit (*this);
    copyContent (other);

    // The elements are shared, and may have been moved or given other neighbours since the copy was made. A string may
    // have been tuned.
    for (auto& controller : controllers)
        controller->sortPoints();
    // Fitting changes pitch lanes, so it must run inside changeNotes(), which then files the notes
    // under their new pitch.
    changeNotes ([this] {
        for (int string = 0; string < numRiffStrings; ++string)
            for (const auto& note : getStringLane (string))
                fitToTuning (*note);
    });
    sortStrumBlocks();
    sortChordBlocks();
    return *this;
}

void QvRiff::copyContent (const QvRiff& other)
{
    RiffProperties::operator= (other);
    key = other.key;
    keyChord = other.keyChord;
    measures = other.measures;
    savedMeasures = other.savedMeasures;
    saved = other.saved;
    lanes = other.lanes;
    strumBlocks = other.strumBlocks;
    chordBlocks = other.chordBlocks;

    // The controllers themselves stay, as their ids and ranges are constant; only the lists of
    // points are taken over, and the points in them are shared.
    for (int id = 0; id < ControllerLane::count; ++id)
        controllers[id]->points = other.controllers[id]->points;
}

//==== the whole
void QvRiff::initNewRiff()
{
    RiffProperties fresh;
    fresh.folder = getAppInfo().getRiffFolder().getFullPathName();
    fresh.name = TRANS ("__riffUntitledName");
    fresh.author = getAppInfo().getMakerName();

    const ScopedEdit edit (*this);
    RiffProperties::operator= (fresh);
    // Opens another ScopedEdit within this one, as changeNotes() does through addNotes(), so edits
    // have to nest.
    setKey (0);
    measures = 16;
    // Comes after the measures are set, because force takes their count as the saved one.
    setSavedState (true, true);

    for (auto& controller : controllers)
        controller->clearPoints();
}

// Empties the lanes and blocks but leaves the properties, the key and the measures.
void QvRiff::clear()
{
    const ScopedEdit edit (*this);
    lanes = {};
    strumBlocks.clear();
    chordBlocks.clear();

    for (auto& controller : controllers)
        controller->clearPoints();
}

bool QvRiff::isEmpty() const
{
    return strumBlocks.empty() && chordBlocks.empty()
        && std::ranges::all_of (lanes, [] (const auto& lane) { return lane.isEmpty(); })
        && std::ranges::all_of (controllers, [] (const auto& lane) { return lane->getPoints().empty(); });
}

void QvRiff::setKey (int newKey)
{
    const ScopedEdit edit (*this);
    key = std::clamp (newKey, 0, (int) std::size (chordRoots) - 1);
    // The key chord is derived from the key and must be renewed with it.
    keyChord = ChordShape (getKeyRoot(), 0);
}

int QvRiff::getLengthInTicks() const
{
    const auto played = context.getTimeSignature();
    // Only a shorter played bar can cut off written content; otherwise the content end needn't be
    // searched for and 0 leaves the plain length.
    const bool mayBeCut = played.getTicksPerBar() < timeSignature.getTicksPerBar();
    return getLengthInTicks (measures, timeSignature, played, mayBeCut ? getContentEnd() : 0);
}

int QvRiff::getLengthInTicks (int measures, TimeSignature own, TimeSignature played, int contentEnd)
{
    const int bar = played.getTicksPerBar(), asPlayed = measures * bar, asWritten = measures * own.getTicksPerBar();
    // Rounds the content up to whole played bars. With 4 measures written at 1920 ticks a bar,
    // played at 1440, and content up to 7000, that is 5 bars or 7200 ticks, more than the 5760 of
    // 4 played bars and within the 7680 written.
    const int barsWithContent = (std::min (contentEnd, asWritten) + bar - 1) / bar;
    return std::max (asPlayed, std::min (asWritten, barsWithContent * bar));
}

// Controller points don't count: a curve that runs on after the last note doesn't lengthen the
// riff.
int QvRiff::getContentEnd() const
{
    int end = 0;
    for (const auto& lane : lanes)
        end = std::max (end, lane.maxEndTick());
    for (const auto& block : strumBlocks)
        end = std::max (end, block->end);
    for (const auto& block : chordBlocks)
        end = std::max (end, block->end);
    return end;
}

void QvRiff::setMeasures (int count)
{
    const ScopedEdit edit (*this);
    measures = std::clamp (count, 1, maxRiffMeasures);
    // Another count makes the riff unsaved, and going back to the saved count here doesn't make it
    // saved again.
    saved = saved && measures == savedMeasures;
}

void QvRiff::setSavedState (bool nowSaved, bool force)
{
    const juce::ScopedLock guard (lock); // no edit: the derived views stay good
    // Without force, a riff counts as saved only while its measures match those last saved.
    if (nowSaved && force)
        savedMeasures = measures;
    saved = nowSaved && measures == savedMeasures;
}

MidiController* QvRiff::getController (int laneId)
{
    return const_cast<MidiController*> (std::as_const (*this).getController (laneId));
}

const MidiController* QvRiff::getController (int laneId) const
{
    // Handed out as it is, without a rebuild; getVelocityLane() is the one that brings it up to
    // date.
    if (laneId == ControllerLane::velocity)
        return &velocityLane.value;
    return juce::isPositiveAndBelow (laneId, ControllerLane::count) ? controllers[laneId].get() : nullptr;
}

//==== notes
/** The indices of the one or two lanes that a note lies in. */
static FixedList<int, 2> lanesOf (const QvRiffNote& note)
{
    FixedList<int, 2> indices;
    // The pitch lane comes first and the string lane second; changeNote() compares two such lists
    // place by place.
    indices.push (note.laneIndex (true));
    if (note.isToneNote())
        indices.push (note.laneIndex (false));
    return indices;
}

/** A change must leave a note where the riff can hold it; if one ever doesn't, the note is kept at the edge. */
static void keepInLanes (QvRiffNote& note)
{
    jassert (QvRiff::canHold (&note));

    if (note.isToneNote())
    {
        note.pitchLane = std::clamp (note.pitchLane, 0, RiffLane::numPitches - 1);
        note.string = std::clamp (note.string, 0, numRiffStrings - 1);
    }
    else
    {
        note.pitchLane = note.kind == RiffElementKind::fxNote ? RiffLane::fx : RiffLane::legato;
    }
}

// Guards the places where a note's own values index the lanes. Null is allowed and can't be held.
bool QvRiff::canHold (const QvRiffNote* note)
{
    if (note == nullptr)
        return false;
    if (! note->isToneNote())
        return note->pitchLane == (note->kind == RiffElementKind::fxNote ? RiffLane::fx : RiffLane::legato);

    return juce::isPositiveAndBelow (note->pitchLane, RiffLane::numPitches)
        && juce::isPositiveAndBelow (note->string, numRiffStrings);
}

bool QvRiff::addNote (const NotePtr& note)
{
    if (! canHold (note.get()))
        return false;

    const ScopedEdit edit (*this);
    rankBeforeAll (std::span (&note, 1));
    for (const int index : lanesOf (*note))
        lanes[index].insertNote (note);
    return true;
}

// The pointer is taken by value: a reference into a lane would show another note after the first
// erase, and the second lane would be searched for that one.
void QvRiff::removeNote (NotePtr note)
{
    if (! canHold (note.get()))
        return;

    const ScopedEdit edit (*this);
    for (const int index : lanesOf (*note))
        if (const auto place = lanes[index].findNotePosition (*note); place != lanes[index].end())
            lanes[index].notes.erase (place);
}

void QvRiff::changeNote (NotePtr note, const std::function<void()>& change)
{
    if (! canHold (note.get()))
        return;

    const auto before = lanesOf (*note);
    std::array<QvRiffNoteLane::Position, 2> places;

    // The places are looked up before the change, while the note still lies where its values say.
    // If it is missing from either lane, the change is not made at all.
    for (size_t i = 0; i < before.size(); ++i)
        if (places[i] = lanes[before[i]].findNotePosition (*note); places[i] == lanes[before[i]].end())
            return;

    const ScopedEdit edit (*this);
    // The change may alter the note but must not add or remove notes, or the places found above
    // would no longer hold.
    change();
    keepInLanes (*note);
    const auto after = lanesOf (*note);

    for (size_t i = 0; i < before.size(); ++i)
    {
        // A new pitch on the same string, for example, moves the note to another pitch lane but
        // only sorts it anew in its string lane. A pitch lane is never a string lane, so the first
        // pass leaves the second place valid.
        if (after[i] == before[i])
        {
            lanes[before[i]].moveToItsPlace (places[i]);
        }
        else
        {
            lanes[before[i]].notes.erase (places[i]);
            lanes[after[i]].insertNote (note);
        }
    }
}

/** Appends: the lanes must be sorted afterwards. */
void QvRiff::file (const NotePtr& note)
{
    for (const int index : lanesOf (*note))
        lanes[index].notes.push_back (note);
}

void QvRiff::addNotes (std::span<const NotePtr> notes)
{
    const ScopedEdit edit (*this);
    rankBeforeAll (notes);

    // Notes that can't be held are skipped silently. The rest are appended first, and each lane is
    // then sorted once instead of at every insertion.
    for (const auto& note : notes)
        if (canHold (note.get()))
            file (note);

    for (auto& lane : lanes)
        lane.sort();
}

void QvRiff::removeNotes (std::span<const NotePtr> notes)
{
    // Holds its own pointers, so the span may even view one of the lanes that are being erased
    // from. All lanes are searched by identity, whatever the notes' present values are.
    const std::unordered_set<NotePtr> gone (notes.begin(), notes.end());

    const ScopedEdit edit (*this);
    for (auto& lane : lanes)
        std::erase_if (lane.notes, [&] (const auto& note) { return gone.contains (note); });
}

void QvRiff::changeNotes (const std::function<void()>& change)
{
    const ScopedEdit edit (*this);
    change();

    // The string lanes with legato and fx contain each note exactly once, even when its pitch lane
    // is out of date. Muted notes must be included, since the lanes are emptied next and they
    // would be lost.
    const auto all = collectNotes (true, false, { RiffLane::legato, RiffLane::fx });
    for (auto& lane : lanes)
        lane.notes.clear();
    for (const auto& note : all)
        keepInLanes (*note);
    addNotes (all);
}

NotePtr QvRiff::nextNoteInPitchLane (const QvRiffNote& note) const
{
    if (! canHold (&note))
        return nullptr;

    const auto& lane = lanes[note.pitchLane];
    const auto place = lane.findNotePosition (note);
    // Notes of several strings share a pitch lane, so those of other strings are passed over. A
    // note that isn't in the lane starts the search at the end and gives null.
    const auto next = std::find_if (
        place, lane.end(), [&] (const auto& other) { return other.get() != &note && other->string == note.string; });
    return next != lane.end() ? *next : nullptr;
}

NoteList QvRiff::collectNotes (bool withMuted, bool sorted, const std::vector<int>& furtherLanes) const
{
    NoteList found;
    const auto take = [&] (const QvRiffNoteLane& lane) {
        std::ranges::copy_if (lane, std::back_inserter (found), [=] (auto& n) { return withMuted || ! n->muted; });
    };

    for (int string = 0; string < numRiffStrings; ++string)
        take (getStringLane (string));
    for (const int index : furtherLanes)
        take (lanes[index]);

    // Stable, so notes that begin together stay in the order of their strings, with those of the
    // further lanes last.
    if (sorted)
        std::ranges::stable_sort (found, {}, [] (const auto& note) { return note->begin; });
    return found;
}

NoteList QvRiff::stringNotesInRange (TickRange range) const
{
    NoteList found;
    for (int string = 0; string < numRiffStrings; ++string)
        getStringLane (string).forEachNoteFrom ([&] (const NotePtr& note) { found.push_back (note); }, range, false);
    return found;
}

//==== tuning
void QvRiff::applyTuning (int string)
{
    // The notes keep their frets and get new pitches. The string lane being walked doesn't change
    // meanwhile; the notes are filed anew only after the callback.
    changeNotes ([&] {
        for (const auto& note : getStringLane (string))
            fitToTuning (*note);
    });

    refreshStrumBlocks();
    context.requestRegeneration (RiffRegenerationFlag::notes);
}

// Moves the pitch lane to where string and fret now sound, without filing the note anew: callers
// run it inside changeNotes(). A natural harmonic is left alone, because its fret is its lane and
// doesn't follow the open string.
void QvRiff::fitToTuning (QvRiffNote& note) const
{
    // A note that would leave the lanes waits at their edge: whoever tunes gives it another fret.
    if (note.isToneNote() && ! note.isNaturalHarmonic())
        note.pitchLane = std::clamp (context.openStringPitch (note.string) + note.asToneNote()->fret - lowestRiffNote,
                                     0, RiffLane::numPitches - 1);
}

//==== derived views
const NoteOnVelocityController& QvRiff::getVelocityLane() const
{
    if (takeIfStale (velocityLane.revision))
        velocityLane.value.rebuild (*this);
    return velocityLane.value;
}

const std::vector<TickRange>& QvRiff::getOverlapRanges (int lane) const
{
    auto& ranges = overlapRanges[lane];
    if (! takeIfStale (ranges.revision))
        return ranges.value;

    std::vector<TickRange> spans;
    for (const auto& note : lanes[lane])
        spans.push_back (note->getSpan());

    // Lanes below the first string are compared by pitch, the others by string.
    const auto belongs = [lane] (const auto& note) { return note->laneIndex (lane < RiffLane::firstString) == lane; };

    // Only the first note of a block that belongs to the lane is taken, so two strings striking
    // the same pitch in one strum don't count as overlapping.
    if (lane != RiffLane::legato && lane != RiffLane::fx)
        for (const auto& block : strumBlocks)
            if (const auto note = std::ranges::find_if (block->getNotes(), belongs); note != block->getNotes().end())
                spans.push_back ((*note)->getSpan());

    return ranges.value = findOverlapRanges (std::move (spans));
}

QvRiffToneNote* QvRiff::linkedNote (const QvRiffToneNote& note, bool next) const
{
    if (! juce::isPositiveAndBelow (note.string, numRiffStrings))
        return nullptr;

    auto& [sounding, seen] = soundingOnString[note.string];
    // The list for a string is kept until the riff changes. It joins the lane's own notes with
    // those of the strum blocks, both without the muted ones, so a muted note has no neighbours.
    if (takeIfStale (seen))
    {
        sounding.clear();
        for (const auto& laneNote : getStringLane (note.string))
            if (! laneNote->muted)
                sounding.push_back (laneNote->asToneNote());
        for (const auto& block : strumBlocks)
            if (const auto blockNote = block->getStringNote (note.string); blockNote != nullptr && ! block->muted)
                sounding.push_back (blockNote.get());

        std::ranges::stable_sort (sounding, {}, [] (const auto* n) { return n->begin; });
    }

    const auto last = firstBeginningAfter (sounding, note.begin);
    // Several notes may begin on one tick, so the note is looked for by address among them.
    const auto place = std::find (firstBeginningFrom (sounding, note.begin), last, &note);
    // The check for a note that wasn't found comes first, which also covers an empty list before
    // its end is stepped back from.
    if (place == last || place == (next ? sounding.end() - 1 : sounding.begin()))
        return nullptr;

    auto* other = place[next ? 1 : -1];
    // If the earlier note ends at 480, a later one at 477 is linked to it and one at 478 is not.
    const auto &earlier = next ? note : *other, &later = next ? *other : note;

    // Notes are released two ticks early, so an overlap of no more than that is none.
    return later.begin == earlier.begin || later.begin + 2 < earlier.end ? other : nullptr;
}

bool QvRiff::isLegatoFromPrevious (const QvRiffToneNote& note) const
{
    const auto* previous = previousOnString (note);
    // The legato is kept by the note it starts from, so the previous note is asked and not this
    // one.
    return previous != nullptr && previous->legato != RiffLegato::none;
}

}
