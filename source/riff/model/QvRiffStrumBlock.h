#pragma once

#include "performance/chords/ChordShape.h"
#include "riff/model/QvRiffNote.h"

namespace norx
{

struct StrumType
{
    enum { down, up, silentStroke, strokeNoise };        // the last two are noises without notes
};

/** How a strum block is played: with its times, velocity and mute mark, all that there is to know about it. */
struct StrumSettings
{
    int strumType = StrumType::down;
    int strumTime = 0;               // milliseconds from the first struck string to the last
    int velocityVariance = 0;        // from the lowest struck string to the highest
    int articulation = RiffArticulation::sustain;
    int legato = RiffLegato::none;
    int releaseType = 0;
    ChordShape chord;
    StringRange strings;             // those of the chord's strings that are struck
    int strumCode = 0;               // the same as a partial strum, for chords with another number of strings

    /** Bounds that cross mean all strings. */
    void setStrings (StringRange struck)
    {
        struck = { std::max (struck.first, -1), std::min (struck.end, numRiffStrings) };
        strings = struck.first < struck.end ? struck : StringRange();
    }
};

/** One strum of a chord. It owns a note for each struck string; these lie in no lane. Made by QvRiff::makeStrumBlock().

    Every setter brings notes, length and spans up to date. After a change of tempo, grid or tuning, or a direct write
    to the base's fields, refresh() does. After a change of begin the riff must sort its blocks. */
class QvRiffStrumBlock : public QvRiffElementBase, public std::enable_shared_from_this<QvRiffStrumBlock>
{
public:
    /** Ends on the first grid step that leaves room for the strum. */
    QvRiffStrumBlock (RiffContext& contextToUse, const StrumSettings& settingsToUse, int velocityToUse, int beginTick);

    void refresh();

    void setEnd (int tick)
    {
        end = tick;
        refresh();
    }
    void moveTo (int tick)
    {
        end += tick - begin;
        begin = tick;
        refresh();
    }

    void setSettings (const StrumSettings& all)
    {
        settings = all;
        refresh();
    }
    void setStrumType (int type)
    {
        settings.strumType = type;
        refresh();
    }
    void setReleaseType (int value) { settings.releaseType = value; }
    void setChord (const ChordShape& chord)
    {
        settings.chord = chord;
        refresh();
    }

    /** Both bounds are exclusive. The strum code follows. */
    void setStringRange (int lower, int upper);

    const StrumSettings& getSettings() const { return settings; }
    int getStrumType() const { return settings.strumType; }
    int getStrumTime() const { return settings.strumTime; }
    int getVelocityVariance() const { return settings.velocityVariance; }
    int getArticulation() const { return settings.articulation; }
    int getLegato() const { return settings.legato; }
    int getReleaseType() const { return settings.releaseType; }
    const ChordShape& getChord() const { return settings.chord; }
    int getLowerString() const { return settings.strings.first; }
    int getUpperString() const { return settings.strings.end; }

    /** Lowest and highest value, both included; (0, 0) for a property that is no slider. */
    static juce::Range<int> getPropertyRange (RiffPropertyId id);

    bool isStroke() const { return settings.strumType > StrumType::up; }

    //==== time
    static int msToTicks (float milliseconds, float quarterNotesPerMinute);

    /** The ticks that the strum needs: the shortest that the block may be. */
    int getLength() const { return length; }

    /** The host may play a riff faster than it was written for: then the strum takes more ticks than the block has. */
    int getPlayedEnd() const { return isStroke() ? end : std::max (end, begin + length); }

    /** When the last string is struck. */
    int getStrumEndTick() const;

    //==== notes, lowest string first
    const std::vector<ToneNotePtr>& getNotes() const { return notes; }
    ToneNotePtr getStringNote (int string) const; // null unless the string is struck

    /** Appends the notes as they are played: two ticks late, the first and last with their StrumMark. */
    void copyNotesForPlayback (std::vector<QvRiffToneNote>& copies) const;

    //==== where it is drawn; a noise has a string and a pitch lane of its own
    int getLowestNoteNumber() const;
    int getHighestNoteNumber() const;
    juce::Range<int> getStringSpan() const;

    /** The bounds that strike the same part of another chord. */
    StringRange mapStringRangeToChord (const ChordShape& newChord) const;

private:
    int strikeTick (int index, int count) const;
    int strikeVelocity (int index, int count) const;

    RiffContext& context;
    StrumSettings settings;
    std::array<ToneNotePtr, numRiffStrings> stringNotes;
    std::vector<ToneNotePtr> notes;
    int length = 0, lowestLane = 0, highestLane = 0;

    JUCE_DECLARE_NON_COPYABLE (QvRiffStrumBlock)
};

/** An element as what it is: one of the two is null. */
NotePtr asNote (QvRiffElementBase& element);
StrumBlockPtr asStrumBlock (QvRiffElementBase& element);

}
