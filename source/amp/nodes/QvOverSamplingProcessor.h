#pragma once

#include "amp/nodes/AmpProcessor.h"
#include "dsp/EqualSides.h"
#include "dsp/SleepTimer.h"
#include "dsp/filters/HalfBandFilter.h"

namespace norx
{

/** Runs another stage at four times the sample rate. Its latency of a few samples stays in the signal.
    Once the signal has been silent for 0.1 s, the stage rests until it returns. While both sides are equal, it is given
    one of them. */
class QvOverSamplingProcessor final : public AmpProcessor
{
public:
    static constexpr int factor = 4;

    /** The inner stage belongs to the same owner and is built before this one. */
    explicit QvOverSamplingProcessor (AmpProcessor& innerNode);

    void process (const Block&) override;
    void reset() override;

private:
    void rateChanged() override;
    void run (const Block&);
    void oversample (const Block&);
    void forgetSound();

    AmpProcessor& inner;
    struct Filters
    {
        HalfBandFilter toTwice, toFourTimes, fromFourTimes, fromTwice;
    } filters;
    SleepTimer sleep { 0.1f, 1.0e-7f };
    EqualSides sides { sampleRate };

    static const Filters& getDesigns();
};

}
