#include "riff/edit/ElementStates.h"

#include <set>

namespace norx
{

/** Up to so many notes are filed one by one; for more, one pass over the whole riff is quicker. */
static constexpr size_t fewNotes = 64;

static bool isSameChord (const ChordShape& a, const ChordShape& b) { return a.sameChord (b) && a.sameFingering (b); }

template <typename Blocks, typename Block>
static bool holds (const Blocks& blocks, const Block& block)
{
    return std::any_of (firstBeginningFrom (blocks, block.begin), firstBeginningAfter (blocks, block.begin),
                        [&] (const auto& other) { return other.get() == &block; });
}

//==== notes
// clang-format off
static constexpr std::pair<RiffPropertyId, int NoteState::*> noteProperties[]
{
    { RiffPropertyId::begin, &NoteState::begin },
    { RiffPropertyId::end, &NoteState::end },
    { RiffPropertyId::velocity, &NoteState::velocity },
    { RiffPropertyId::offVelocity, &NoteState::offVelocity },
    { RiffPropertyId::legato, &NoteState::legato },
    { RiffPropertyId::articulation, &NoteState::articulation },
    { RiffPropertyId::fxArticulation, &NoteState::fxArticulation },
    { RiffPropertyId::legatoType, &NoteState::legatoType }
};
// clang-format on

NoteState stateOf (const QvRiffNote& note)
{
    NoteState state {};
    state.muted = note.muted;
    state.place = { note.pitchLane, note.string, note.propertyValue (RiffPropertyId::fret) };

    for (const auto& [id, field] : noteProperties)
        state.*field = note.propertyValue (id);
    return state;
}

/** Only what the edit changed: a host may have retuned the note since, and undoing a velocity must leave that be. */
static void write (const QvRiff& riff, const Change<QvRiffNote>& change, bool undoing)
{
    auto& note = *change.element;
    const auto& target = change.target (undoing);

    for (const auto& [id, field] : noteProperties)
        if (change.before.*field != change.after.*field)
            *note.propertyPointer (id) = target.*field;

    if (change.before.muted != change.after.muted)
        note.muted = target.muted;

    if (change.before.place != change.after.place)
    {
        note.pitchLane = target.place.pitchLane;
        note.string = target.place.string;
        *note.propertyPointer (RiffPropertyId::fret) = target.place.fret;
        riff.fitToTuning (note);
    }
}

template <typename List, typename KindOf>
static void requestForKinds (QvRiff& riff, const List& list, KindOf kindOf)
{
    std::set<RiffElementKind> kinds;
    for (const auto& item : list)
        kinds.insert (kindOf (item));
    for (const auto kind : kinds)
        riff.getContext().requestRegenerationFor (kind);
}

void applyChanges (QvRiff& riff, const Changes<QvRiffNote>& changes, bool undoing)
{
    const auto refiles = [] (const auto& change) {
        return change.before.begin != change.after.begin || change.before.place != change.after.place;
    };

    if ((size_t) std::ranges::count_if (changes, refiles) > fewNotes)
    {
        riff.changeNotes ([&] {
            for (const auto& change : changes)
                write (riff, change, undoing);
        });
    }
    else
    {
        const QvRiff::ScopedEdit edit (riff);
        for (const auto& change : changes)
        {
            if (refiles (change))
                riff.changeNote (change.element, [&] { write (riff, change, undoing); });
            else
                write (riff, change, undoing);
        }
    }

    requestForKinds (riff, changes, [] (const auto& change) { return change.element->kind; });
}

void setPresent (QvRiff& riff, const NoteList& notes, bool present)
{
    if (present)                                         // a string may have been tuned while they were away
        for (const auto& note : notes)
            riff.fitToTuning (*note);

    if (notes.size() > fewNotes)
    {
        present ? riff.addNotes (notes) : riff.removeNotes (notes);
    }
    else
    {
        const QvRiff::ScopedEdit edit (riff);
        rankBeforeAll (notes);
        for (const auto& note : notes)
            present ? (void) riff.addNote (note) : riff.removeNote (note);
    }

    requestForKinds (riff, notes, [] (const auto& note) { return note->kind; });
}

bool isPresent (const QvRiff& riff, const QvRiffNote& note)
{
    return QvRiff::canHold (&note)
        && riff.getLane (note.pitchLane).findNotePosition (note) != riff.getLane (note.pitchLane).end();
}

//==== strum blocks
StrumState stateOf (const QvRiffStrumBlock& block)
{
    return { block.begin, block.end, block.velocity, block.muted, block.getSettings() };
}

void StrumState::fitStrum (float tempo)
{
    end = std::max (end, begin + QvRiffStrumBlock::msToTicks ((float) settings.strumTime, tempo) + 10);
}

void StrumState::takeChord (const QvRiffStrumBlock& block, const ChordShape& chord)
{
    if (chord.sameFrets (block.getChord()))
        return;

    settings.setStrings (block.mapStringRangeToChord (chord));
    settings.chord = chord;
}

bool StrumState::operator== (const StrumState& other) const
{
    const auto fields = [] (const StrumState& state) {
        const auto& s = state.settings;
        return std::tie (state.begin, state.end, state.velocity, state.muted, s.strumType, s.strumTime,
                         s.velocityVariance, s.articulation, s.legato, s.releaseType, s.strings, s.strumCode);
    };
    return fields (*this) == fields (other) && isSameChord (settings.chord, other.settings.chord);
}

void applyChanges (QvRiff& riff, const Changes<QvRiffStrumBlock>& changes, bool undoing)
{
    {
        const QvRiff::ScopedEdit edit (riff);
        for (const auto& change : changes)
        {
            auto& block = *change.element;
            const auto& target = change.target (undoing);
            block.begin = target.begin;
            block.end = target.end;
            block.velocity = target.velocity;
            block.muted = target.muted;
            block.setSettings (target.settings);
        }
        riff.sortStrumBlocks();
    }
    riff.getContext().requestRegeneration (RiffRegenerationFlag::everything);
}

void setPresent (QvRiff& riff, const StrumBlockList& blocks, bool present)
{
    if (present)
    {
        const QvRiff::ScopedEdit edit (riff);
        for (const auto& block : blocks)                 // tempo and tuning may have changed while it was away
            block->refresh();
        riff.addStrumBlocks (blocks);
    }
    else
    {
        riff.removeStrumBlocks (blocks);
    }
    riff.getContext().requestRegeneration (RiffRegenerationFlag::everything);
}

bool isPresent (const QvRiff& riff, const QvRiffStrumBlock& block) { return holds (riff.getStrumBlocks(), block); }

//==== chord blocks
ChordState stateOf (const ChordBlock& block) { return { block.begin, block.end, block.chord }; }

bool ChordState::operator== (const ChordState& other) const
{
    return begin == other.begin && end == other.end && isSameChord (chord, other.chord);
}

void applyChanges (QvRiff& riff, const Changes<ChordBlock>& changes, bool undoing)
{
    {
        const QvRiff::ScopedEdit edit (riff);
        for (const auto& change : changes)
        {
            const auto& target = change.target (undoing);
            change.element->begin = target.begin;
            change.element->end = target.end;
            change.element->chord = target.chord;
        }
        riff.sortChordBlocks();
    }
    riff.getContext().requestRegeneration (RiffRegenerationFlag::chordMarkers);
}

void setPresent (QvRiff& riff, const ChordBlockList& blocks, bool present)
{
    if (present)
        riff.addChordBlocks (blocks);
    else
        for (const auto& block : blocks)
            riff.removeChordBlock (block);

    riff.getContext().requestRegeneration (RiffRegenerationFlag::chordMarkers);
}

bool isPresent (const QvRiff& riff, const ChordBlock& block) { return holds (riff.getChordBlocks(), block); }

//==== controller points
PointState stateOf (const ControlPoint& point)
{
    return { point.tick, point.value, point.curveType, point.curveTickProportion, point.curveValueProportion };
}

void PointState::bendThrough (ControlValue handle, ControlValue next)
{
    const auto share = [] (float part, float all) { return all != 0.0f ? std::clamp (part / all, 0.0f, 1.0f) : 0.5f; };

    curveType = ControlPoint::curve;
    curveTickProportion = share ((float) (handle.tick - tick), (float) (next.tick - tick));
    curveValueProportion = share (handle.value - value, next.value - value);
}

void applyChanges (QvRiff& riff, const Changes<ControlPoint>& changes, bool undoing)
{
    std::set<int> lanes;
    {
        const QvRiff::ScopedEdit edit (riff);
        for (const auto& change : changes)
        {
            auto& point = *change.element;
            const auto& target = change.target (undoing);
            point.tick = target.tick;
            point.value = target.value;
            point.curveType = target.curveType;
            point.curveTickProportion = target.curveTickProportion;
            point.curveValueProportion = target.curveValueProportion;
            lanes.insert (point.laneIndex);
        }

        for (const int lane : lanes)
            riff.getController (lane)->sortPoints();
    }

    for (const int lane : lanes)
        riff.getContext().requestRegeneration (RiffRegenerationFlag::controllerLane, lane);
}

void setPresent (QvRiff& riff, const ControlPointList& points, bool present)
{
    auto& lane = *riff.getController (points.front()->laneIndex);
    {
        const QvRiff::ScopedEdit edit (riff);
        if (points.size() == 1)
            present ? lane.insertPoint (points.front()) : lane.removePoint (points.front());
        else
            present ? lane.insertPoints (points) : lane.removePoints (points);
    }
    riff.getContext().requestRegeneration (RiffRegenerationFlag::controllerLane, lane.laneId);
}

bool isPresent (const QvRiff& riff, const ControlPoint& point)
{
    const auto* lane = riff.getController (point.laneIndex);
    return lane != nullptr && lane->findPoint (point) != lane->getPoints().end();
}

}
