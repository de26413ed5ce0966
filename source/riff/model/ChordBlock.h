#pragma once

#include "performance/chords/ChordShape.h"
#include "riff/model/RiffElement.h"

namespace norx
{

/** A chord type as the chord selector shows it: rows of chordQualityNames and its two siblings. */
struct ChordComponents
{
    int basicKind = 0, extension = 5, alteration = 9;    // 5 and 9: none
};

int chordTypeFromComponents (int basicKind, int extension, int alteration);      // the user type when none has them

/** A stretch of the chord lane. Made by a RiffContext. After a change of begin the riff must sort its blocks. */
class ChordBlock
{
public:
    /** The plain chord of a kind, in its first voicing. */
    ChordBlock (int basicKind, int root, int beginTick, int endTick);

    int begin, end;
    bool selected = false;
    ChordShape chord;
    TieRank rank = 0;

    TickRange getSpan() const { return makeTickRange (begin, end); }
    int getLength() const { return end - begin; }
    bool contains (int tick) const { return getSpan().contains (tick); }
    bool overlaps (TickRange range) const { return range.overlaps ({ begin, end }); }

    bool sameChord (const ChordBlock& other) const { return chord.sameChord (other.chord); }

    /** With the chord and the span, nothing else. */
    ChordBlockPtr clone (RiffContext& context) const;

    JUCE_DECLARE_NON_COPYABLE (ChordBlock)
};

}
