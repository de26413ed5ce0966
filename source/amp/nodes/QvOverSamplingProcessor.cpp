#include "amp/nodes/QvOverSamplingProcessor.h"

#include <algorithm>

namespace norx
{

const QvOverSamplingProcessor::Filters& QvOverSamplingProcessor::getDesigns()
{
    static const Filters designs { { 0.05f, -90.0f }, { 0.10f, -80.0f }, { 0.12f, -65.0f }, { 0.06f, -75.0f } };
    return designs;
}

QvOverSamplingProcessor::QvOverSamplingProcessor (AmpProcessor& innerNode) : inner (innerNode), filters (getDesigns())
{
    inner.setSampleRate (factor * sampleRate);
}

void QvOverSamplingProcessor::processStereo (int numSamples, float* const* channels)
{
    if (! sides.update (numSamples, channels[0], channels[1]))
        return process (numSamples, 2, channels);

    process (numSamples, 1, channels);
    std::copy_n (channels[0], numSamples, channels[1]);
}

void QvOverSamplingProcessor::processMono (int numSamples, float* samples)
{
    process (numSamples, 1, &samples);
}

void QvOverSamplingProcessor::process (int numSamples, int numChannels, float* const* channels)
{
    const auto hasRun = sleep.run (numSamples, numChannels, channels, true, [&]
    {
        for (int start = 0; start < numSamples; start += maxBlockSize / factor)
            oversample (std::min (maxBlockSize / factor, numSamples - start), numChannels,
                        channels[0] + start, channels[numChannels - 1] + start);
    });

    // What the knobs do from now on holds at once when the signal returns.
    if (hasRun && sleep.isDue())
        forgetSound();
}

/** A single channel is both sides to the filters. */
void QvOverSamplingProcessor::oversample (int numSamples, int numChannels, float* left, float* right)
{
    float twiceSamples[2][maxBlockSize / 2], fourTimesSamples[2][maxBlockSize];
    float* const original[] { left, right };
    float* const twice[] { twiceSamples[0], twiceSamples[1] };
    float* const fourTimes[] { fourTimesSamples[0], fourTimesSamples[numChannels - 1] };

    filters.toTwice.doubleRate (numSamples, original, twice);
    filters.toFourTimes.doubleRate (2 * numSamples, twice, fourTimes);
    if (numChannels == 2)
        inner.processStereo (factor * numSamples, fourTimes);
    else
        inner.processMono (factor * numSamples, fourTimes[0]);
    filters.fromFourTimes.halveRate (2 * numSamples, fourTimes, twice);
    filters.fromTwice.halveRate (numSamples, twice, original);
}

void QvOverSamplingProcessor::forgetSound()
{
    for (auto* filter : { &filters.toTwice, &filters.toFourTimes, &filters.fromFourTimes, &filters.fromTwice })
        filter->reset();
    inner.reset();
    sides.reset();
}

void QvOverSamplingProcessor::setSampleRate (float rate)
{
    if (rate != sampleRate)
    {
        sampleRate = rate;
        sleep.setSampleRate (rate);
        sides = EqualSides (rate);
        inner.setSampleRate (factor * rate);
    }
    reset();
}

void QvOverSamplingProcessor::reset()
{
    forgetSound();
    sleep.wake();
}

} // namespace norx
