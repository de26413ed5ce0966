#include "riff/model/ChordBlock.h"

#include "performance/chords/ChordTables.h"
#include "riff/model/RiffContext.h"

namespace norx
{

int chordTypeFromComponents (int basicKind, int extension, int alteration)
{
    int type = 0;
    while (type < ChordShape::userType
           && chordComponentsOfType (type) != ChordComponents { basicKind, extension, alteration })
        ++type;
    return type;
}

ChordComponents chordComponentsOfType (int type)
{
    const auto& row = chordTypes[juce::isPositiveAndBelow (type, ChordShape::userType) ? type : ChordShape::userType];
    return { row.quality, row.extension, row.alteration };
}

ChordBlock::ChordBlock (int basicKind, int root, int beginTick, int endTick) : begin (beginTick), end (endTick)
{
    constexpr ChordComponents plain;
    chord.set (chordTypeFromComponents (basicKind, plain.extension, plain.alteration), root);
}

ChordBlockPtr ChordBlock::clone (RiffContext& context) const
{
    auto copy = context.makeChordBlock (chord.quality, chord.root, { begin, end });
    copy->chord = chord;
    return copy;
}

}
