/*
 * Turns the block that feed() left in the buffers into this channel's share of the mix: effect
 * gain, polarity and balance are applied in place, then the result is added and metered. Without
 * such a block, the output meters go to rest.
 */
#include "amp/section/MicChannel.h"

#include "dsp/Decibels.h"

#include <utility>

namespace norx
{

MicChannel::MicChannel() { effectGain.reset ((int) (44100.0f * 0.01f)); }

void MicChannel::setEffectGainDb (float decibels) { effectGain.setTargetValue (gainFromDecibels (decibels)); }

void MicChannel::addToMix (int numSamples, float* const* output)
{
    if (! hasOutput())
    {
        showSilentOutput (0);
        showSilentOutput (1);
        return;
    }

    const auto buffers = getBuffers();
    const auto isGliding = [this] {
        return panLeft.isSmoothing() || panRight.isSmoothing() || effectGain.isSmoothing() || polarity.isSmoothing();
    };
    int i = 0;
    for (; i < numSamples && isGliding(); ++i)
    {
        // Fetching a value advances its glide, so this product is fetched once per sample for both
        // sides.
        const auto gain = effectGain.getNextValue() * polarity.getNextValue();
        buffers[0][i] *= gain * panLeft.getNextValue();
        buffers[1][i] *= gain * panRight.getNextValue();
    }

    const auto gain = effectGain.getTargetValue() * polarity.getTargetValue();
    const float sideGains[] { gain * panLeft.getTargetValue(), gain * panRight.getTargetValue() };
    for (int side = 0; side < 2; ++side)
    {
        auto* samples = buffers[(std::size_t) side];
        // A side is skipped only if nothing glided in this block: when a glide to 0 ends at sample
        // 200, the samples before it still belong in the mix.
        if (i == 0 && sideGains[side] == 0.0f)
        {
            showSilentOutput (side);
            continue;
        }

        juce::FloatVectorOperations::multiply (samples + i, sideGains[side], numSamples - i);
        juce::FloatVectorOperations::add (output[side], samples, numSamples);
        if (isMetering())
            measure (Set::output, numSamples, samples, side);
    }
}

void MicChannel::rateChanged()
{
    MixableChannel::rateChanged();
    Panning::setSampleRate (sampleRate);
    AmpHistory::setSampleRate (sampleRate);
    setInversionRate (sampleRate);
    effectGain.reset ((int) (sampleRate * 0.01f));
}

}
