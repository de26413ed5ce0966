#pragma once

#include "amp/section/AmpHistory.h"
#include "amp/section/MixableChannel.h"
#include "amp/section/MixableChannelInversion.h"
#include "dsp/FadingDelay.h"

namespace norx
{

/** The direct channel: the dry guitar, delayed by up to 5 ms against the microphones. Another delay is faded in. */
class QvDI final : public MixableChannel, public MixableChannelInversion, public AmpHistory
{
public:
    using AmpProcessor::setSampleRate;

    void setDelayMs (float ms);
    int getDelaySamples() const { return lines[0].getDelay(); }

    void addToMix (int numSamples, float* const* output) override;
    void reset() override;

private:
    void rateChanged() override;
    void processEffect (int numSamples, float* const* buffers) override;

    static constexpr int longestDelay = 1000;   // in samples: 5 ms at 192 kHz

    std::array<FadingDelay, 2> lines { FadingDelay (longestDelay), FadingDelay (longestDelay) };
    float delayMs = 0.0f;
};

}
