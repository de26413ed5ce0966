#pragma once

#include "amp/nodes/AmpProcessor.h"
#include "amp/section/MixableChannelGain.h"
#include "dsp/QvFade.h"

#include <array>

namespace norx
{

/** A channel of the amp section's mixer: it is fed a block, runs its own effect on a copy and adds that to the mix.
    It fades in and out when it is switched, and costs nothing while it is off. Blocks of at most 512 samples. */
class MixableChannel : public AmpProcessor, public MixableChannelGain
{
public:
    void setActive (bool shouldBeActive);
    bool isActive() const { return active; }

    void feed (int numSamples, const float* const* input);
    virtual void addToMix (int numSamples, float* const* output);

    void reset() override;

protected:
    void rateChanged() override;

    virtual void processEffect (int numSamples, float* const* buffers) = 0;

    /** Whether the buffers hold a block to add. */
    bool hasOutput() const { return outputReady; }
    std::array<float*, 2> getBuffers() { return { left.data(), right.data() }; }

private:
    void copyInput (int numSamples, const float* const* input);

    QvFadeOut fadeOut { 0.1f };
    QvFadeIn fadeIn { 0.1f };
    bool active = false;
    bool outputReady = false;
    bool wasReset = false;
    std::array<float, maxBlockSize> left {}, right {};
};

}
