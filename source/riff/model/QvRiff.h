#pragma once

#include "riff/model/NoteOnVelocityController.h"
#include "riff/model/QvRiffNoteLane.h"
#include "riff/model/RiffContext.h"
#include "riff/model/RiffProperties.h"

#include <functional>

namespace norx
{

struct StringAndFret
{
    int string = -1, fret = -1;              // these: no string fits

    bool operator== (const StringAndFret&) const = default;
};

/** The riff document: notes, strum blocks, chords, controller lanes, and what describes them.

    THREADS. The riff belongs to the message thread: only that changes it, and it reads without a lock. Every change, of
    the riff, a lane or a field of an element in it, happens inside a ScopedEdit; the riff's own operations open one
    themselves. Any other thread (the generator, a host that saves) reads inside a ScopedRead, copies plain values and
    works on these. The audio thread never comes here. No callback is called and no other lock taken inside either.

    DERIVED VIEWS. Overlaps, the links along the strings and the velocity lane follow from the content. An edit only
    marks them stale; they are worked out when the message thread next asks. So nobody has to keep them up to date,
    and an edit of many notes pays for them once.

    COPIES share their elements with the original: they are the undo history's memory of which elements there were,
    not something to read on another thread. */
class QvRiff : public RiffProperties
{
public:
    explicit QvRiff (RiffContext& contextToUse);
    QvRiff (const QvRiff& other);
    QvRiff& operator= (const QvRiff& other);

    RiffContext& getContext() const { return context; }

    /** May be nested. */
    class ScopedEdit
    {
    public:
        explicit ScopedEdit (QvRiff& edited) : guard (edited.lock), riff (edited) { ++riff.revision; }
        ~ScopedEdit() { ++riff.revision; }

    private:
        const juce::ScopedLock guard;
        QvRiff& riff;
    };

    class ScopedRead
    {
    public:
        explicit ScopedRead (const QvRiff& riff) : guard (riff.lock) {}

    private:
        const juce::ScopedLock guard;
    };

    //==== the whole
    /** The description of a new riff, and no controller points. Notes and blocks stay. */
    void initNewRiff();

    /** No notes, blocks or points. The description stays. */
    void clear();
    bool isEmpty() const;                                // as clear() leaves it

    /** Keys are rows of chordRoots: 12 major, then 12 minor. The key chord is the major chord of the root in both. */
    void setKey (int newKey);
    int getKey() const { return key; }
    int getKeyRoot() const { return key % 12; }
    bool isMajorKey (int keyToTest = -1) const { return (keyToTest < 0 ? key : keyToTest) < 12; }
    const ChordShape& getKeyChord() const { return keyChord; }

    void setMeasures (int count); // 1 to 256
    int getMeasures() const { return measures; }

    /** As it is played. Shorter bars of a host's song cut nothing off: as far as there is something in it, the riff is as
        long as it was written. */
    int getLengthInTicks() const;
    static int getLengthInTicks (int measures, TimeSignature own, TimeSignature played, int contentEnd);
    int getContentEnd() const;

    /** Without force a riff whose bar count has changed since it was saved stays unsaved. */
    void setSavedState (bool nowSaved, bool force);
    bool isSaved() const { return saved; }

    //==== notes. A tone note lies in its pitch lane and in its string's lane, any other note in one lane.
    const QvRiffNoteLane& getLane (int index) const { return lanes[index]; }
    const QvRiffNoteLane& getStringLane (int string) const { return lanes[RiffLane::ofString (string)]; }
    bool isLaneEmpty (int index) const { return lanes[index].isEmpty(); }

    /** False for null, and for a tone note without a string or outside the pitch lanes: these are never added. */
    static bool canHold (const QvRiffNote* note);

    /** Each of these costs up to a walk along the note's lanes. The change may set any field; a note that isn't in the
        riff is left alone. */
    bool addNote (const NotePtr& note);
    void removeNote (NotePtr note);
    void changeNote (NotePtr note, const std::function<void()>& change);

    /** For many notes: each of these costs one sort of the riff. New notes of one tick keep the order of the list. */
    void addNotes (std::span<const NotePtr> notes);
    void removeNotes (std::span<const NotePtr> notes);
    void changeNotes (const std::function<void()>& change);

    NotePtr findNoteInLane (int lane, int tick) const { return lanes[lane].findNoteAtTick (tick); }

    /** On its string, if it has one: a unison on another string is no repetition. */
    NotePtr nextNoteInPitchLane (const QvRiffNote& note) const;

    /** The notes of the six strings, then those of the further lanes. */
    NoteList collectNotes (bool withMuted, bool sorted, const std::vector<int>& furtherLanes = {}) const;

    NoteList stringNotesInRange (TickRange range) const; // those that begin in it

    /** Where a guitarist would play a pitch at a tick, going by the chord there or by the notes around it. */
    StringAndFret chooseStringAndFret (int pitch, int tick, const QvRiffNote* exclude = nullptr) const;

    /** One tick long and not yet added. Null only for a pitch that no string can play. */
    NotePtr makeNoteForLane (int tick, int velocity, int lane) const;

    //==== strum blocks, by begin
    /** With the chord that is in force; not yet added. */
    StrumBlockPtr makeStrumBlock (int strumType, int strumTime, int velocity, int velocityVariance, int articulation,
                                  int legato, int begin) const;

    const StrumBlockList& getStrumBlocks() const { return strumBlocks; }
    void addStrumBlock (const StrumBlockPtr& block);
    void addStrumBlocks (std::span<const StrumBlockPtr> blocks);
    void removeStrumBlocks (std::span<const StrumBlockPtr> blocks);
    void sortStrumBlocks();
    void refreshStrumBlocks(); // after a change of tempo

    StrumBlockPtr findStrumBlockIf (const std::function<bool (const QvRiffStrumBlock&)>& test) const;
    StrumBlockPtr previousStrumBlockBefore (int tick) const; // passes over noises
    StrumBlockList strumBlocksInRange (TickRange range) const; // those that begin in it

    /** The chord lane's chord, or else the key's. */
    const ChordShape& chordForStrumBlock (const QvRiffStrumBlock& block) const;

    /** Whether the block plays a part of the chord lane's chord. The result is written whenever the lane has one. */
    bool matchChordBlock (const QvRiffStrumBlock& block, ChordComparison& result) const;

    //==== chord blocks, by begin
    const ChordBlockList& getChordBlocks() const { return chordBlocks; }
    void addChordBlock (const ChordBlockPtr& block);
    void addChordBlocks (std::span<const ChordBlockPtr> blocks);
    void removeChordBlock (const ChordBlockPtr& block);
    void sortChordBlocks();

    ChordBlockPtr getChordBlockAt (int tick) const;

    /** What is played to a chord: also what begins a little before it, and a strum that ends in it. */
    ChordBlockPtr getChordBlockOf (const QvRiffStrumBlock& block, int ticksMoved = 0) const;
    StrumBlockList strumBlocksOf (const ChordBlock& block) const;
    NoteList stringNotesOf (const ChordBlock& block) const;

    ChordBlockPtr chordBlockAtOrAfter (int tick) const;
    ChordBlockPtr previousChordBlockBefore (int tick) const;
    ChordBlockList chordBlocksInRange (TickRange range) const; // without the selected ones

    //==== controller lanes: null for an id that none has. They stay where they are for the riff's life.
    MidiController* getController (int laneId);
    const MidiController* getController (int laneId) const;

    //==== tuning
    /** The string's notes keep their frets and take the pitches that these have now; natural harmonics stay. The strum
        blocks follow, and the notes are rendered again. */
    void applyTuning (int string);

    /** The same for one note that comes into the riff or to another string: it may have been away meanwhile. */
    void fitToTuning (QvRiffNote& note) const;

    //==== derived views: message thread only, good until the next edit
    const NoteOnVelocityController& getVelocityLane() const;

    /** Where two notes of a lane sound at once, those of strum blocks included. */
    const std::vector<TickRange>& getOverlapRanges (int lane) const;

    /** The note that cuts this one short on its string, and the one that it cuts; of a lane or of a strum block. */
    QvRiffToneNote* nextOnString (const QvRiffToneNote& note) const { return linkedNote (note, true); }
    QvRiffToneNote* previousOnString (const QvRiffToneNote& note) const { return linkedNote (note, false); }
    bool isLegatoFromPrevious (const QvRiffToneNote& note) const;

private:
    template <typename Value>
    struct Derived
    {
        Value value;
        std::uint64_t revision = 0; // of the content that it was worked out from
    };

    void copyContent (const QvRiff& other);
    void file (const NotePtr& note);
    bool takeIfStale (std::uint64_t& seen) const { return std::exchange (seen, revision) != revision; }
    QvRiffToneNote* linkedNote (const QvRiffToneNote& note, bool next) const;
    const ChordShape* laneChordFor (const QvRiffStrumBlock& block) const;
    ChordBlockPtr getChordBlockFor (TickRange played, int tick) const;

    RiffContext& context;
    juce::CriticalSection lock;

    int key = 0;
    ChordShape keyChord;
    int measures = 16, savedMeasures = 16;
    bool saved = true;

    std::array<QvRiffNoteLane, RiffLane::count> lanes;
    std::array<std::unique_ptr<MidiController>, ControllerLane::count> controllers;
    StrumBlockList strumBlocks;
    ChordBlockList chordBlocks;

    std::uint64_t revision = 1;
    mutable Derived<NoteOnVelocityController> velocityLane;
    mutable std::array<Derived<std::vector<TickRange>>, RiffLane::count> overlapRanges;
    mutable std::array<Derived<std::vector<QvRiffToneNote*>>, numRiffStrings> soundingOnString;
};

}
