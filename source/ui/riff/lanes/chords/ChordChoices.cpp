/*
 * Turns a click on a selector button into a change of a chord, and tells which buttons fit that
 * chord. One table says which alterations go with a quality and an extension. The test that
 * answers for the buttons also drops the parts that no longer fit after a change. A click that
 * changes something ends by voicing the chord anew and rebuilding its notes.
 */
#include "ui/riff/lanes/chords/ChordChoices.h"

#include "riff/model/ChordBlock.h"

namespace norx
{

namespace
{

// The order carries meaning: canChooseForChord compares with <= minor and <= diminished, so a new
// quality must go on the right side of both.
enum Quality { major, minor, sus2, sus4, augmented, diminished, fifth, octave, user };
enum Extension { seventh, majorSeventh, add9, sixth, noExtension = ChordComponents().extension };
enum Alteration {
    flat5,
    flat9,
    ninth,
    sharp9,
    eleventh,
    add11,
    addSharp11,
    add13,
    noAlteration = ChordComponents().alteration
};

// One bit per alteration: setOf (flat5, ninth) is 1 | 4 = 5.
constexpr unsigned setOf (auto... alterations) { return ((1u << alterations) | ...); }

struct Alterable
{
    int quality, extension;
    unsigned alterations;
};

// clang-format off
constexpr Alterable alterables[] = {
    { major, seventh,      setOf (flat5, flat9, ninth, sharp9, add11, add13) },
    { minor, seventh,      setOf (flat5, ninth, eleventh, add11) },
    { major, majorSeventh, setOf (flat5, ninth, addSharp11, add13) },
    { major, sixth,        setOf (ninth, add11) },
    { major, add9,         setOf (add11) },
    { minor, add9,         setOf (add11) },
    { major, noExtension,  setOf (add11) },
    { minor, noExtension,  setOf (add11) },
    { sus2,  noExtension,  setOf (add11) } };
// clang-format on

void leaveCustomPosition (ChordShape& chord)
{
    if (chord.quality != user && chord.position == ChordShape::customPosition)
        chord.position = 0;
}

// The extension is settled first, since alterations are looked up by it. A major chord with
// seventh and flat9 that turns minor keeps its seventh, but the minor row has no flat9, so the
// alteration goes.
void recomputeType (ChordShape& chord)
{
    if (! canChooseForChord (chord, ChordPart::extension, chord.extension))
        chord.extension = noExtension;

    if (! canChooseForChord (chord, ChordPart::alteration, chord.alteration))
        chord.alteration = noAlteration;

    chord.type = chordTypeFromComponents (chord.quality, chord.extension, chord.alteration);
    leaveCustomPosition (chord);
}

}

int getChordChoice (const ChordShape& chord, ChordPart part)
{
    // In the order of ChordPart, which indexes it.
    const int choices[] = { chord.root, chord.quality, chord.extension, chord.alteration, chord.bass, chord.position };
    return choices[(int) part];
}

bool canChooseForChord (const ChordShape& chord, ChordPart part, int index)
{
    if (part == ChordPart::quality)
        return index != user;

    // Major and minor take each extension, sus2 to diminished just the seventh, and fifth, octave
    // and user none.
    if (part == ChordPart::extension)
        return chord.quality <= minor || (chord.quality <= diminished && index == seventh);

    return part != ChordPart::alteration || std::ranges::any_of (alterables, [&] (const Alterable& row) {
               return row.quality == chord.quality && row.extension == chord.extension
                   && (row.alterations & setOf (index)) != 0;
           });
}

void chooseForChord (ChordShape& chord, ChordPart part, int index)
{
    // Read first, as the cases below overwrite what it compares.
    const bool again = index == getChordChoice (chord, part);

    switch (part)
    {
        case ChordPart::root:
            if (again)
                return;

            chord.root = chord.bass = index;
            leaveCustomPosition (chord);
            break;

        case ChordPart::quality:
            if (again)
                return;

            chord.quality = index;
            recomputeType (chord);
            break;

        case ChordPart::extension:
            chord.extension = again ? (int) noExtension : index;
            recomputeType (chord);
            break;

        case ChordPart::alteration:
            chord.alteration = again ? (int) noAlteration : index;
            recomputeType (chord);
            break;

        case ChordPart::bass:
            if (again && index == chord.root)
                return;

            // With root 0 and bass 7, a click on 7 puts the bass back to 0.
            chord.bass = again ? chord.root : index;

            if (chord.bass != chord.root)
                chord.position = ChordShape::customPosition;
            else
                leaveCustomPosition (chord);

            break;

        case ChordPart::position:
            if (again || chord.quality == user)
                return;

            chord.position = index;
            break;
    }

    // Clicks that change nothing have returned above and keep their voicing.
    chord.applyVoicing();
    chord.rebuildNotes();
}

}
