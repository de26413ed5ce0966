// RiffEditCommands: notes.

#include "riff/edit/ElementActions.h"
#include "riff/model/Fingering.h"

namespace norx
{

using Id = RiffPropertyId;

//==== coming and going
void RiffEditCommands::addNote (const NotePtr& note) { addNotes ({ note }); }
void RiffEditCommands::deleteNote (const NotePtr& note) { deleteNotes ({ note }); }
void RiffEditCommands::addNotes (const NoteList& notes) { addAll (*this, notes); }
void RiffEditCommands::deleteNotes (const NoteList& notes) { deleteAll (*this, notes); }

static int startOfNewNote (const RiffEditContext& context, int tick)
{
    return context.isSnapToGridOn() ? context.getGrid().floorToGrid (tick) : tick;
}

static NotePtr addForOneGridStep (RiffEditCommands& commands, NotePtr note)
{
    if (! QvRiff::canHold (note.get()))
        return nullptr;

    note->setLength (commands.getRiff().getContext().getGridTicks());
    commands.addNote (note);
    return note;
}

NotePtr RiffEditCommands::addNoteAt (int lane, int tick)
{
    const int begin = startOfNewNote (context, tick);
    return addForOneGridStep (*this, riff.makeNoteForLane (begin, context.getDefaultVelocity(), lane));
}

NotePtr RiffEditCommands::addNoteOnString (int string, int fret, int tick)
{
    const int begin = startOfNewNote (context, tick);
    return addForOneGridStep (*this, context.makeToneNoteOnString (begin, context.getDefaultVelocity(), string, fret));
}

int RiffEditCommands::pasteNotes (const NoteList& notes, int tick)
{
    const int offset = notes.empty() ? 0 : tick - notes.front()->begin;
    int end = 0;

    for (const auto& note : notes)
    {
        shiftInTime (*note, offset);
        end = std::max (end, note->end);
    }

    addNotes (notes);
    return end;
}

//==== moving
void RiffEditCommands::moveNotes (const NoteList& notes, int tickDelta)
{
    moveNotesShiftingFxArticulation (notes, 0, tickDelta);
}

void RiffEditCommands::moveNotesShiftingFxArticulation (const NoteList& notes, int articulationStep, int tickDelta)
{
    changeEach (*this, notes, Merge::time, [=] (const QvRiffNote& note, NoteState& state) {
        shiftInTime (state, tickDelta);
        if (note.kind == RiffElementKind::fxNote)
            state.fxArticulation += articulationStep;
    });
}

static int laneAfterMove (const QvRiffNote& note, int pitchDelta)
{
    return std::clamp (note.pitchLane + pitchDelta, 0, RiffLane::numPitches - 1);
}

void RiffEditCommands::moveNotesInPitchToStrings (const NoteList& notes, const std::vector<int>& strings,
                                                  int pitchDelta, int tickDelta)
{
    size_t index = 0;

    changeEach (*this, notes, Merge::pitch, [&] (const QvRiffNote& note, NoteState& state) {
        const int given = index < strings.size() ? strings[index++] : -1, lane = laneAfterMove (note, pitchDelta);
        const int string = juce::isPositiveAndBelow (given, numRiffStrings) ? given : note.string;
        shiftInTime (state, tickDelta);

        if (note.isNaturalHarmonic())
            state.place = placeHarmonic (lane);
        else if (note.isToneNote())
            state.place = placeNearString (context, string, lowestRiffNote + lane).value_or (state.place);
    });
}

void RiffEditCommands::moveNotesOnStrings (const NoteList& notes, int stringStep, int tickStep)
{
    changeEach (*this, notes, Merge::string, [&] (const QvRiffNote& note, NoteState& state) {
        const int string = std::clamp (note.string + stringStep, 0, numRiffStrings - 1);
        shiftInTime (state, tickStep);

        if (note.isToneNote() && ! note.isNaturalHarmonic() && string != note.string)
            state.place = moveToString (context, state.place, string);
    });
}

void RiffEditCommands::forceStringAndFret (const NoteList& notes, const std::vector<int>& strings,
                                           const std::vector<int>& frets)
{
    size_t index = 0;
    const auto wanted = [&] (const std::vector<int>& list) {
        return list.size() == 1 ? list[0] : index < list.size() ? list[index] : -1;
    };

    changeEach (*this, notes, Merge::fingering, [&] (const QvRiffNote& note, NoteState& state) {
        const int string = wanted (strings), fret = wanted (frets);
        ++index;

        if (note.isNaturalHarmonic() ? getHarmonicStrings (note.pitchLane).includes (string)
                                     : note.isToneNote() && juce::isPositiveAndBelow (string, numRiffStrings))
            state.place = { note.pitchLane, string, fret >= 0 ? fret : state.place.fret };
    });
}

void RiffEditCommands::setNoteFret (const NotePtr& note, int fret)
{
    changeOne (*this, note, mergeBy (Id::fret), [&] (NoteState& state) {
        if (note->isToneNote() && fret != state.place.fret)
            state.place = placeOnFret (context, note->string, fret).value_or (state.place);
    });
}

//==== single properties
static void setProperty (RiffEditCommands& commands, const NotePtr& note, Id id, int NoteState::*field, int value)
{
    changeOne (commands, note, mergeBy (id), [=] (NoteState& state) { state.*field = value; });
}

void RiffEditCommands::setNoteEnd (const NotePtr& note, int tick)
{
    setProperty (*this, note, Id::end, &NoteState::end, tick);
}

void RiffEditCommands::shiftNotesBegin (const NoteList& notes, int delta)
{
    changeEach (*this, notes, mergeBy (Id::begin), [=] (auto&, NoteState& state) { state.begin += delta; });
}

void RiffEditCommands::shiftNotesEnd (const NoteList& notes, int delta)
{
    changeEach (*this, notes, mergeBy (Id::end), [=] (auto&, NoteState& state) { state.end += delta; });
}

void RiffEditCommands::setNoteMuted (const NotePtr& note, bool muted)
{
    if (note->muted != muted)
        toggleNotesMuted ({ note });
}

void RiffEditCommands::toggleNotesMuted (const NoteList& notes)
{
    changeEach (*this, notes, mergeBy (Id::muted), [] (auto&, NoteState& state) { state.muted = ! state.muted; });
}

void RiffEditCommands::setNoteVelocity (const NotePtr& note, int velocity)
{
    setProperty (*this, note, Id::velocity, &NoteState::velocity, velocity);
}

void RiffEditCommands::shiftNotesOffVelocity (const NoteList& notes, int delta)
{
    changeEach (*this, notes, mergeBy (Id::offVelocity), [=] (const QvRiffNote& note, NoteState& state) {
        if (note.isToneNote())
            state.offVelocity = std::clamp (state.offVelocity + delta, 0, 127);
    });
}

void RiffEditCommands::setNoteArticulation (const NotePtr& note, int articulation)
{
    if (! note->isToneNote())
        return;

    // In one change with its place: undone before the articulation, a harmonic's would be tuned as a fretted note's.
    changeOne (*this, note, mergeBy (Id::articulation), [&] (NoteState& state) {
        state.articulation = articulation;

        if (articulation == RiffArticulation::naturalHarmonic)
        {
            if (getHarmonicStrings (note->pitchLane).usual >= 0)
                state.place = placeHarmonic (note->pitchLane);
        }
        else if (note->isNaturalHarmonic())
        {
            if (const auto place = riff.chooseStringAndFret (note->getMidiNote(), note->begin, note.get());
                place.string >= 0)
                state.place = { note->pitchLane, place.string, place.fret };
        }
    });
}

void RiffEditCommands::setLegatoNoteType (const NotePtr& note, int type)
{
    if (note->kind == RiffElementKind::legatoNote)
        setProperty (*this, note, Id::legatoType, &NoteState::legatoType, type);
}

void RiffEditCommands::setFxNoteArticulation (const NotePtr& note, int articulation)
{
    if (note->kind == RiffElementKind::fxNote)
        setProperty (*this, note, Id::fxArticulation, &NoteState::fxArticulation, articulation);
}

void RiffEditCommands::setNoteLegato (const NotePtr& note, int legato)
{
    if (! note->isToneNote() || note->asToneNote()->legato == legato)
        return;

    // The guitarist only slides or hammers from a note that still sounds.
    constexpr int leastOverlap = 2, givenOverlap = 20;
    const auto next = riff.getStringLane (note->string).findNextNote (note->begin + 1);

    changeOne (*this, note, mergeBy (Id::legato), [&] (NoteState& state) {
        state.legato = legato;

        if (next != nullptr && legato > RiffLegato::none && state.end - next->begin < leastOverlap)
            state.end = next->begin + givenOverlap;
        else if (next != nullptr && legato == RiffLegato::none)
            state.end = std::min (state.end, next->begin);
    });
}

}
