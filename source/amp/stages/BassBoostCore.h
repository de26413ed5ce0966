#pragma once

#include "amp/nodes/QvOverSamplingProcessor.h"
#include "amp/stages/QvAmpCompressorWrap.h"
#include "dsp/CircularBuffer.h"

namespace norx
{

/** The core of the parallel bass paths: a delay of 0.5 ms that keeps it in step with the main path, then an oversampled
    drive stage between fixed levels. */
class BassBoostCore final : public AmpProcessor
{
public:
    BassBoostCore (float inputLevelDb, float outputLevelDb, float initialDrive);

    /** For knobs to bind to: the levels around the drive stage. */
    QvAmpCompressorWrap& getDrive() { return drive; }

    void process (const Block&) override;
    void reset() override;

private:
    void rateChanged() override;

    CircularBufferStereo delay;
    QvAmpCompressorWrap drive;
    QvOverSamplingProcessor oversampler;
};

}
