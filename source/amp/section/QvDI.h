#pragma once

#include "amp/section/AmpHistory.h"
#include "amp/section/MixableChannel.h"
#include "amp/section/MixableChannelInversion.h"
#include "dsp/CircularBuffer.h"

namespace norx
{

/** The direct channel: the dry guitar, delayed by up to 5 ms against the microphones. */
class QvDI final : public MixableChannel, public MixableChannelInversion, public AmpHistory
{
public:
    QvDI();

    void setDelayMs (float ms);
    int getDelaySamples() const { return delay.getDelaySamples(); }

    void addToMix (int numSamples, float* const* output) override;
    void setSampleRate (float rate) override;
    void reset() override;

private:
    void processEffect (int numSamples, float* const* buffers) override;

    CircularBufferStereo delay { 0.0f, 44100.0f };
};

} // namespace norx
