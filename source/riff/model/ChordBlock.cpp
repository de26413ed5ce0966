/*
 * Finds the chord type that matches a set of components, and builds and copies chord blocks.
 */
#include "riff/model/ChordBlock.h"

#include "performance/chords/ChordTables.h"
#include "riff/model/RiffContext.h"

namespace norx
{

int chordTypeFromComponents (int basicKind, int extension, int alteration)
{
    // The search stops before the user type's row, so finding nothing yields exactly the index
    // userType.
    const auto rows = std::span (chordTypes).first (ChordShape::userType);
    return (int) (std::ranges::find_if (rows,
                                        [=] (const ChordType& row) {
                                            return row.quality == basicKind && row.extension == extension
                                                && row.alteration == alteration;
                                        })
                  - rows.begin());
}

ChordBlock::ChordBlock (int basicKind, int root, int beginTick, int endTick) : begin (beginTick), end (endTick)
{
    constexpr ChordComponents plain;
    chord.set (chordTypeFromComponents (basicKind, plain.extension, plain.alteration), root);
}

ChordBlockPtr ChordBlock::clone (RiffContext& context) const
{
    auto copy = context.makeChordBlock (chord.quality, chord.root, { begin, end });
    // The context builds a block from quality and root only; this brings over the rest of the
    // chord, such as its position and frets.
    copy->chord = chord;
    return copy;
}

}
