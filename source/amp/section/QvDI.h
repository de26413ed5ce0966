#pragma once

#include "amp/section/AmpHistory.h"
#include "amp/section/MixableChannel.h"
#include "amp/section/MixableChannelInversion.h"

namespace norx
{

/** The direct channel: the dry guitar, delayed by up to 5 ms against the microphones. Another delay is faded in. */
class QvDI final : public MixableChannel, public MixableChannelInversion, public AmpHistory
{
public:
    void setDelayMs (float ms);
    int getDelaySamples() const { return delay; }

    void addToMix (int numSamples, float* const* output) override;
    void setSampleRate (float rate) override;
    void reset() override;

private:
    void processEffect (int numSamples, float* const* buffers) override;

    static constexpr int lineLength = 1024;     // a power of two, beyond the longest delay at 192 kHz

    std::array<std::array<float, lineLength>, 2> line {};
    int position = 0;
    float delayMs = 0.0f;
    int delay = 0;                              // in samples, as all that follow
    int playingDelay = 0, fadingDelay = 0;      // what is heard, and what it takes over from
    int fadeRemaining = 0;
};

} // namespace norx
