#pragma once

#include "amp/fx/QvCompressorV1.h"
#include "amp/fx/QvDelayV1.h"
#include "amp/fx/QvEQV1.h"
#include "amp/fx/QvReverbV1.h"

namespace norx
{

/** The effects rack at the end of the signal path: compressor and equaliser in series, then echo and reverb as sends.
    The echo also feeds the reverb. setEnabled() is the master switch.

    Rack and units are set on the audio thread, between blocks; what the units offer to displays says so itself. */
class QvFxModuleV1 final : public SwitchableAmpProcessor
{
private:
    FxWorker worker;

public:
    QvFxModuleV1();
    ~QvFxModuleV1() override;

    /** While no audio runs; before the first block, and when the engine's rate has changed. */
    void prepare (double rate);

    /** Audio thread: blocks of any length. */
    void process (const Block&) override;

    /** Audio thread: false while a unit holds sound for later, recovers, takes up something new or feeds a display. */
    bool isAtRest() const;
    /** Audio thread: in place of a silent block while the rack is at rest, time passes. */
    void skip (int numSamples);

    /** While no audio runs: all that was changed is in force when this returns, and nothing rings any more. Two renders
        that start here are equal. */
    void finishChanges();

    /** Audio thread: while a song is exported, blocks wait for what is being built. */
    void setOffline (bool isOffline) { offline = isOffline; }

    QvCompressorV1 compressor { worker };
    QvEQV1 equaliser;
    QvDelayV1 echo { worker };
    QvReverbV1 reverb { worker };

private:
    using Buffer = std::array<std::array<float, maxBlockSize>, 2>;

    void run (const Block&) override;

    bool offline = false;
    Buffer echoReturn, reverbInput, reverbReturn;
    std::array<float, maxBlockSize> secondChannel; // of a mono signal
};

}
