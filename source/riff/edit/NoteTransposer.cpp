#include "riff/edit/NoteTransposer.h"

#include "base/SharedTables.h"
#include "performance/chords/ChordTables.h"
#include "riff/model/Fingering.h"

namespace norx
{

static int shorterWay (int delta) { return delta > 6 ? delta - 12 : delta < -6 ? delta + 12 : delta; }
static int otherOctave (int delta) { return delta <= 0 ? delta + 12 : delta - 12; }
static bool isHarmonic (const NoteState* n) { return n->articulation == RiffArticulation::naturalHarmonic; }

static const std::array<int, 7>& scaleOf (int chordType)
{
    return chordTypes[std::clamp (chordType, 0, ChordShape::userType)].degreeOffsets;
}

Changes<QvRiffNote> NoteTransposer::transpose (const NoteList& notes, Harmony from, Harmony to) const
{
    Changes<QvRiffNote> changes;
    for (const auto& note : notes)
        if (note->isToneNote())
            changes.push_back ({ note, stateOf (*note), stateOf (*note) });

    Group all;
    for (auto& change : changes)
        all.push_back (&change.after);

    if (from.chordType != to.chordType)
        changeScale (all, from, to.chordType);
    if (from.root != to.root)
        changeRoot (all, shorterWay (to.root - from.root));
    if (to.bass >= 0 && (from.bass != from.root || to.bass != to.root) && ! all.empty())
        changeBass (all, to.bass);

    return changes;
}

void NoteTransposer::changeScale (const Group& notes, Harmony from, int toType) const
{
    const auto &before = scaleOf (from.chordType), &after = scaleOf (toType);

    for (auto* note : notes)
    {
        const int aboveRoot = juce::negativeAwareModulo (note->place.getPitch() - from.root, 12);

        for (size_t degree = 0; degree < before.size(); ++degree)
            if (before[degree] != after[degree] && aboveRoot == majorScale[degree] + before[degree])
                moveSingly ({ note }, after[degree] - before[degree]);
    }
}

void NoteTransposer::changeRoot (const Group& notes, int delta) const
{
    moveHarmonics (notes, delta);

    auto fretted = notes;
    std::erase_if (fretted, isHarmonic);

    if (fretted.empty() || (std::abs (delta) <= 4 && moveAcross (fretted, 0, delta))
        || moveShiftingStrings (fretted, delta))
        return;

    for (auto* note : fretted)
        if (! moveAcross ({ note }, 0, delta))
            moveToNearestString (*note, delta);
}

void NoteTransposer::changeBass (const Group& notes, int bass) const
{
    const auto pitchOf = [] (const NoteState* note) { return note->place.getPitch(); };
    const int lowest = pitchOf (std::ranges::min (notes, {}, pitchOf));

    Group bassNotes;
    int ceiling = 48, lowestSoFar = pitchOf (notes.front());     // the bass is to stay below the other notes

    for (auto* note : notes)
    {
        if (const int pitch = pitchOf (note); pitch < lowestSoFar)
            ceiling = std::exchange (lowestSoFar, pitch);
        else if (pitch > lowestSoFar)
            ceiling = std::min (ceiling, pitch);

        if (pitchOf (note) == lowest)
            bassNotes.push_back (note);
    }

    if (const int delta = shorterWay (bass - lowest % 12); delta != 0)
        moveSingly (bassNotes, lowest + delta > ceiling && lowest + delta - 12 >= lowestRiffNote ? delta - 12 : delta);
}

//==== ways to move
void NoteTransposer::moveSingly (const Group& notes, int delta) const
{
    moveHarmonics (notes, delta);

    for (auto* note : notes)
        if (! isHarmonic (note))
            moveToNearestString (*note, delta);
}

/** Once one has had to change the octave, those after it do too. */
void NoteTransposer::moveHarmonics (const Group& notes, int delta) const
{
    for (auto* note : notes)
    {
        if (! isHarmonic (note))
            continue;

        if (! context.isFretPlayable (0, note->place.pitchLane + delta, true))
            delta = otherOctave (delta);
        note->place = placeHarmonic (std::clamp (note->place.pitchLane + delta, 0, RiffLane::numPitches - 1));
    }
}

void NoteTransposer::moveToNearestString (NoteState& note, int delta) const
{
    for (const int tried : { delta, otherOctave (delta) })
    {
        const int string = fitToString (context, note.place.string, note.place.getPitch() + tried, tried);
        if (string >= 0 && moveAcross ({ &note }, string - note.place.string, tried))
            return;
    }
}

/** The whole passage to other strings, in the fingering that it has. */
bool NoteTransposer::moveShiftingStrings (const Group& notes, int delta) const
{
    return std::ranges::any_of (std::array { delta, otherOctave (delta) }, [&] (int tried) {
        const int shift = stringShiftFor (notes.front()->place, tried);
        return shift != 0 && moveAcross (notes, shift, tried);
    });
}

/** All of them or none. */
bool NoteTransposer::moveAcross (const Group& notes, int stringShift, int delta) const
{
    std::vector<NotePlace> places;

    for (const auto* note : notes)
    {
        const int string = note->place.string + stringShift;
        const int fret = note->place.getPitch() + delta - context.openStringPitch (string);
        const auto place = placeOnFret (context, string, fret);

        if (! place || ! context.isFretPlayable (string, fret))
            return false;
        places.push_back (*place);
    }

    for (size_t i = 0; i < notes.size(); ++i)
        notes[i]->place = places[i];
    return true;
}

/** A guess at how many strings the hand should cross; 0 for none. moveAcross() finds out whether it can. */
int NoteTransposer::stringShiftFor (NotePlace place, int delta) const
{
    const int limit = delta <= 0 ? place.string - 1 : numRiffStrings - 1 - place.string;

    for (int shift = 1; shift <= limit && place.string + delta > 0; ++shift)
        if (context.canPlayPitch (shift, place.getPitch() + delta))
            return delta <= 0 ? -shift : shift;
    return 0;
}

}
