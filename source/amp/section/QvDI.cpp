#include "amp/section/QvDI.h"

#include <utility>

namespace norx
{

namespace
{
constexpr float longestDelayMs = 5.0f;
constexpr int delayFadeSamples = 512;
}

void QvDI::setDelayMs (float ms)
{
    delayMs = ms > 0.0f ? std::min (ms, longestDelayMs) : 0.0f;
    delay = std::min (static_cast<int> (delayMs * 0.001f * sampleRate), lineLength - 1);
}

void QvDI::processEffect (int numSamples, float* const* buffers)
{
    for (int i = 0; i < numSamples; ++i)
    {
        if (fadeRemaining == 0 && playingDelay != delay)
        {
            fadingDelay = std::exchange (playingDelay, delay);
            fadeRemaining = delayFadeSamples;
        }

        const auto oldPart = static_cast<float> (fadeRemaining) / delayFadeSamples;
        for (std::size_t side = 0; side < 2; ++side)
        {
            const auto read = [&] (int samples)
            {
                return line[side][static_cast<std::size_t> ((position - samples) & (lineLength - 1))];
            };
            line[side][static_cast<std::size_t> (position)] = buffers[side][i];
            buffers[side][i] = read (playingDelay) + oldPart * (read (fadingDelay) - read (playingDelay));
        }
        fadeRemaining = std::max (0, fadeRemaining - 1);
        position = (position + 1) & (lineLength - 1);
    }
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

    sampleRate = rate;
    setDelayMs (delayMs);
}

void QvDI::reset()
{
    MixableChannel::reset();
    for (auto& side : line)
        side.fill (0.0f);
    playingDelay = delay;
    fadeRemaining = 0;
}

} // namespace norx
