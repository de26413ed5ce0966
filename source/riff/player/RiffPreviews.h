#pragma once

#include "performance/generators/QvChordClock.h"
#include "performance/generators/QvStrumClock.h"
#include "riff/model/RiffContext.h"
#include "riff/player/RiffHost.h"

namespace norx
{

/** Lets a strum block or a chord sound once, at the riff's tempo. A new preview replaces one of its kind that still
    sounds. Message thread. */
class RiffPreviews
{
public:
    /** @param stepToUse  quarter notes a sample, as the player keeps them */
    RiffPreviews (EngineAccess& engineToUse, ParameterAccess& parameters, RiffHost& hostToUse,
                  const RiffContext& contextToUse, const double* stepToUse)
        : engine (engineToUse), host (hostToUse), context (contextToUse), step (stepToUse),
          strumClock (engine, parameters), chordClock (engine, parameters)
    {
    }

    void auditionStrumBlock (const QvRiffStrumBlock& block, bool muteAtEnd);
    void stopStrumAudition();

    void auditionChord (const ChordShape& chord);
    void stopChordAudition();
    bool isChordAuditionPlaying() const { return chordClock.isPlaying(); }

private:
    void start (QvClock& clock);
    void stopAndMute (QvClock& clock);

    EngineAccess& engine;
    RiffHost& host;
    const RiffContext& context;
    const double* const step;
    QvStrumClock strumClock;
    QvChordClock chordClock;
};

}
