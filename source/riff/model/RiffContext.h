#pragma once

#include "riff/model/ChordBlock.h"
#include "riff/model/ControlPoint.h"
#include "riff/model/ElementPool.h"
#include "riff/model/QvRiffStrumBlock.h"
#include "riff/model/RiffGrid.h"

namespace norx
{

/** What must be rendered again. The numbers are the generator's kinds of change. */
// clang-format off
enum class RiffRegenerationFlag
{
    everything, notes, fxLane, chordMarkers, tempo, timeSignature, syncState, controllerLane
};
// clang-format on

/** What a riff needs of whoever plays it: the timing and the tuning in force, and a place for its elements.

    The riffer implements it. Its answers must be good on every thread that may read the riff, and take no lock. */
class RiffContext
{
public:
    virtual ~RiffContext() = default;

    /** Those of playback, which are the host's while the riff follows it. Quarter notes a minute. */
    virtual float getTempo() const = 0;
    virtual TimeSignature getTimeSignature() const = 0;
    virtual GridValue getGridValue() const = 0;

    /** The MIDI notes of the open strings as they are tuned now. */
    virtual std::array<int, numRiffStrings> getOpenStringPitches() const = 0;

    virtual void requestRegeneration (RiffRegenerationFlag what, int controllerLane = 0) = 0;
    void requestRegenerationFor (RiffElementKind changed);

    RiffGrid getGrid() const { return { getTimeSignature(), getGridValue() }; }
    int getTicksPerBar() const { return getTimeSignature().getTicksPerBar(); }
    int getTicksPerBeat() const { return getTimeSignature().getTicksPerBeat(); }
    int getGridTicks() const { return getGridValue().ticks; }

    //==== the neck
    int openStringPitch (int string) const;              // 40 for a string that doesn't exist

    /** The outer strings reach the riff's lowest and highest note in any tuning.
        The alternate range is that of the natural harmonics, which are counted in pitch lanes. */
    int getMaxFret (int string, bool alternateRange = false) const;
    bool isFretPlayable (int string, int fret, bool alternateRange = false) const;
    bool canPlayPitch (int string, int pitch) const;

    /** The note by which the natural harmonic at a fret is written: an octave below its sound. */
    int getIntervalPitch (int string, int position) const;

    //==== new elements, which are in no riff yet
    ToneNotePtr makeToneNote (int velocity, int offVelocity, int articulation, int begin, int end);
    ToneNotePtr makeToneNoteOnString (int tick, int velocity, int string, int fret);         // one tick long
    std::shared_ptr<QvRiffLegatoNote> makeLegatoNote (int legatoType, int velocity, int begin, int end);
    std::shared_ptr<QvRiffFXNote> makeFXNote (int velocity, int fxArticulation, int begin, int end);
    ChordBlockPtr makeChordBlock (int basicKind, int root, TickRange span);
    ControlPointPtr makeControlPoint (int laneIndex, int tick, float value, int curveType);

    struct Pools
    {
        ElementPool<QvRiffFXNote> fxNotes;
        ElementPool<QvRiffLegatoNote> legatoNotes;
        ElementPool<QvRiffToneNote> toneNotes;
        ElementPool<QvRiffStrumBlock> strumBlocks;
        ElementPool<ControlPoint> controlPoints;
        ElementPool<ChordBlock> chordBlocks;
    };

    Pools pools;
};

}
