#pragma once

#include "performance/chords/ChordShape.h"
#include "riff/model/RiffElement.h"

namespace norx
{

/** A chord type as the chord selector shows it: rows of chordQualityNames and its two siblings. */
struct ChordComponents
{
    int basicKind = 0, extension = 5, alteration = 9;    // 5 and 9: none

    bool operator== (const ChordComponents&) const = default;
};

int chordTypeFromComponents (int basicKind, int extension, int alteration);      // the user type when none has them
ChordComponents chordComponentsOfType (int type);

/** A stretch of the chord lane. Made by a RiffContext. After a change of begin the riff must sort its blocks. */
class ChordBlock
{
public:
    enum class Property { basicKind, root, extension, alteration, voicing, bass, begin, end };

    /** The plain chord of a kind, in its first voicing. */
    ChordBlock (int basicKind, int root, int beginTick, int endTick);

    int begin, end;
    bool selected = false;
    ChordShape chord;
    TieRank rank = 0;
    std::shared_ptr<void> attachment;                    // the editor's: what it has open for this block

    TickRange getSpan() const                            { return makeTickRange (begin, end); }
    int getLength() const                                { return end - begin; }
    bool contains (int tick) const                       { return getSpan().contains (tick); }
    bool overlaps (TickRange range) const                { return range.overlaps ({ begin, end }); }

    bool sameChord (const ChordBlock& other) const       { return chord.sameChord (other.chord); }
    int getProperty (Property id) const;

    /** These two take the chord and the span, nothing else. */
    void assignFrom (const ChordBlock& other);
    ChordBlockPtr clone (RiffContext& context) const;

    JUCE_DECLARE_NON_COPYABLE (ChordBlock)
};

}
