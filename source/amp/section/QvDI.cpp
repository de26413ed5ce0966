#include "amp/section/QvDI.h"

namespace norx
{

namespace
{
constexpr float longestDelayMs = 5.0f;
constexpr int longestDelaySamples = 960; // at 192 kHz
}

QvDI::QvDI()
{
    delay.reserve (longestDelaySamples);
}

void QvDI::setDelayMs (float ms)
{
    const auto held = ms > 0.0f ? std::min (ms, longestDelayMs) : 0.0f;
    const auto samples = std::min (static_cast<int> (held * 0.001f * delay.getSampleRate()), longestDelaySamples);
    if (samples != delay.getDelaySamples())
        delay.setDelaySamples (samples);
}

void QvDI::processEffect (int numSamples, float* const* buffers)
{
    delay.prepare();
    delay.process (numSamples, buffers);
}

void QvDI::addToMix (int numSamples, float* const* output)
{
    if (! hasOutput())
    {
        showSilentOutput (0);
        showSilentOutput (1);
        return;
    }

    const auto buffers = getBuffers();
    int i = 0;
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

void QvDI::setSampleRate (float rate)
{
    MixableChannel::setSampleRate (rate);
    setInversionRate (rate);
    AmpHistory::setSampleRate (rate);

    const auto isDelayed = delay.getDelaySamples() > 0;
    delay.setSampleRate (rate);
    if (! isDelayed)
        delay.setDelaySamples (0); // the line itself knows no delay below one sample
    delay.prepare();
}

void QvDI::reset()
{
    MixableChannel::reset();
    delay.clear();
}

} // namespace norx
