// RiffEditCommands: another key or chord for what is there.

#include "base/SharedTables.h"
#include "riff/edit/ElementActions.h"
#include "riff/edit/NoteTransposer.h"

namespace norx
{

namespace
{

struct Degree
{
    int semitones;
    std::array<int, 2> chordTypes;                       // triad and seventh
};

constexpr Degree degreesOfMode[2][7] { { { 0, { 0, 3 } },
                                         { 2, { 1, 4 } },
                                         { 4, { 1, 4 } },
                                         { 5, { 0, 3 } },
                                         { 7, { 0, 2 } },
                                         { 9, { 1, 4 } },
                                         { 11, { 11, 34 } } },
                                       { { 0, { 1, 4 } },
                                         { 2, { 11, 34 } },
                                         { 3, { 0, 3 } },
                                         { 5, { 1, 4 } },
                                         { 7, { 1, 4 } },
                                         { 8, { 0, 3 } },
                                         { 10, { 0, 2 } } } };

int pitchClassOf (int semitones) { return juce::negativeAwareModulo (semitones, 12); }
Harmony harmonyOf (const ChordShape& chord) { return { chord.root, chord.type, chord.bass }; }

/** The chord of the same degree. A key's mode is its chord type: 0 major, 1 minor. */
Harmony inOtherKey (Harmony chord, Harmony oldKey, Harmony newKey)
{
    int delta = newKey.root - oldKey.root, type = chord.chordType;

    for (int degree = 0; degree < 7; ++degree)
    {
        const auto &before = degreesOfMode[oldKey.chordType][degree], &after = degreesOfMode[newKey.chordType][degree];
        if (before.semitones != pitchClassOf (chord.root - oldKey.root))
            continue;

        delta += after.semitones - before.semitones;
        for (size_t i = 0; i < before.chordTypes.size(); ++i)
            if (before.chordTypes[i] == chord.chordType)
                type = after.chordTypes[i];
    }

    return { pitchClassOf (chord.root + delta), type, chord.bass < 0 ? -1 : pitchClassOf (chord.bass + delta) };
}

/** Slides the hand along the neck, if the neck is long enough. */
bool shiftChordFrets (ChordShape& chord, int semitones)
{
    auto shifted = chord;
    for (int& fret : shifted.frets)
        if (fret >= 0 && (fret += semitones) < 0)
            return false;

    if (! shifted.fitsFretboard())
        return false;

    chord = shifted;
    chord.recogniseFromFrets();
    return true;
}

void reshape (ChordShape& chord, Harmony to)
{
    if (to.chordType == chord.type)
    {
        const int up = pitchClassOf (to.root - chord.root), nearer = up >= 7 ? up - 12 : up;
        if (up == 0 || shiftChordFrets (chord, nearer))
            return;

        // The tables have no voicing to put in the place of a hand-made one.
        if (chord.type == ChordShape::userType && shiftChordFrets (chord, nearer < 0 ? up : up - 12))
            return;
    }

    chord.setAll (to.root, to.chordType, chord.position < ChordShape::customPosition ? chord.position : 0, to.bass);
}

}

void RiffEditCommands::transposeNotes (const NoteList& notes, int oldRoot, int newRoot, int oldChordType,
                                       int newChordType, int oldBass, int newBass)
{
    recordChanges (*this, NoteTransposer (context).transpose (notes, { oldRoot, oldChordType, oldBass },
                                                              { newRoot, newChordType, newBass }));
}

void RiffEditCommands::transposeRiffKey (int oldKey, int newKey)
{
    const auto keyOf = [this] (int key) {
        return Harmony { key < 0 ? riff.getKeyRoot() : key % 12, riff.isMajorKey (key) ? 0 : 1 };
    };
    const auto from = keyOf (oldKey), to = keyOf (newKey);

    for (const auto& note : riff.collectNotes (true, false))
        note->transposedMark = false;

    // Each note moves once: with the first chord that it lies under, or else with its bar.
    Changes<QvRiffNote> noteChanges;
    const auto transposePassage = [&] (NoteList notes, Harmony before, Harmony after) {
        std::erase_if (notes, [] (const auto& note) { return std::exchange (note->transposedMark, true); });
        std::ranges::move (NoteTransposer (context).transpose (notes, before, after), std::back_inserter (noteChanges));
    };

    changeEach (*this, riff.getChordBlocks(), Merge::never, [&] (const ChordBlock& block, ChordState& state) {
        const auto target = inOtherKey (harmonyOf (block.chord), from, to);
        transposePassage (riff.stringNotesOf (block), harmonyOf (block.chord), target);
        reshape (state.chord, target);
    });

    for (int bar = 0, ticks = context.getTicksPerBar(); bar < riff.getMeasures(); ++bar)
        transposePassage (riff.stringNotesInRange ({ bar * ticks, (bar + 1) * ticks }), from, to);

    recordChanges (*this, std::move (noteChanges));

    changeEach (*this, riff.getStrumBlocks(), Merge::never, [&] (const QvRiffStrumBlock& block, StrumState& state) {
        state.takeChord (block, riff.chordForStrumBlock (block));
    });
}

}
