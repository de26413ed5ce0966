/*
 * Delays the dry guitar on two parallel lines and adds it to the mix with a polarity that glides
 * between its values. The delay is kept in milliseconds and turned into samples for the present
 * rate. addToMix() adds to what the output already holds and never clears it.
 */
#include "amp/section/QvDI.h"

namespace norx
{

namespace
{
constexpr float longestDelayMs = 5.0f;
}

void QvDI::setDelayMs (float ms)
{
    // Negative values and NaN become 0.
    delayMs = ms > 0.0f ? std::min (ms, longestDelayMs) : 0.0f;
    // The sample count is cut to a whole number: 5 ms at 44100 Hz are 220.5 samples, so 220.
    for (auto& line : lines)
        line.setDelay ((int) (delayMs * 0.001f * sampleRate));
}

void QvDI::processEffect (int numSamples, float* const* buffers)
{
    for (std::size_t side = 0; side < 2; ++side)
        lines[side].process (numSamples, buffers[side]);
}

void QvDI::addToMix (int numSamples, float* const* output)
{
    if (! hasOutput())
    {
        // Without output the meters of both sides are still told of the silence.
        showSilentOutput (0);
        showSilentOutput (1);
        return;
    }

    const auto buffers = getBuffers();
    int i = 0;
    // Only the samples within a polarity glide need their own factor; the rest share the target
    // value.
    for (; i < numSamples && polarity.isSmoothing(); ++i)
    {
        const auto sign = polarity.getNextValue();
        output[0][i] += buffers[0][i] * sign;
        output[1][i] += buffers[1][i] * sign;
    }

    for (std::size_t channel = 0; channel < 2; ++channel)
        juce::FloatVectorOperations::addWithMultiply (output[channel] + i, buffers[channel] + i,
                                                      polarity.getTargetValue(), numSamples - i);

    if (isMetering())
        measureStereo (Set::output, numSamples, buffers.data());
}

void QvDI::rateChanged()
{
    MixableChannel::rateChanged();
    setInversionRate (sampleRate);
    AmpHistory::setSampleRate (sampleRate);
    // The lines count in samples, so the same time needs a new count at a new rate.
    setDelayMs (delayMs);
}

void QvDI::reset()
{
    MixableChannel::reset();
    for (auto& line : lines)
        line.reset();
}

}
