/*
 * Doubles the rate twice, runs the inner stage and comes back the same way. process() chooses
 * between one side and both, run() lets the sleep timer decide whether there is work to do, and
 * oversample() does the filtering. A new rate goes to the inner stage times four and ends in a
 * reset.
 */
#include "amp/nodes/QvOverSamplingProcessor.h"

#include <algorithm>

namespace norx
{

// The designs are built once, on first use, and copied into each instance, which then has its own
// filters to run.
const QvOverSamplingProcessor::Filters& QvOverSamplingProcessor::getDesigns()
{
    static const Filters designs { { 0.05f, -90.0f }, { 0.10f, -80.0f }, { 0.12f, -65.0f }, { 0.06f, -75.0f } };
    return designs;
}

QvOverSamplingProcessor::QvOverSamplingProcessor (AmpProcessor& innerNode) : inner (innerNode), filters (getDesigns())
{
    // setSampleRate() does nothing at an unchanged 44.1 kHz, so the inner stage gets its 176.4 kHz
    // here.
    inner.setSampleRate (factor * sampleRate);
}

void QvOverSamplingProcessor::process (const Block& block)
{
    if (block.numChannels == 1 || ! sides.update (block.numSamples, block.channels[0], block.channels[1]))
        return run (block);

    run ({ block.numSamples, block.channels, 1 });
    std::copy_n (block.channels[0], block.numSamples, block.channels[1]);
}

void QvOverSamplingProcessor::run (const Block& block)
{
    const auto hasRun = sleep.run (block.numSamples, block.numChannels, block.channels, true, [&] {
        // Four times 128 samples is 512, the longest block the inner stage may get: 300 samples
        // run as 128, 128 and 44.
        constexpr auto longest = maxBlockSize / factor;
        for (int start = 0; start < block.numSamples; start += longest)
            oversample (block.part (start, std::min (longest, block.numSamples - start)));
    });

    // What the knobs do from now on holds at once when the signal returns.
    if (hasRun && sleep.isDue())
        forgetSound();
}

void QvOverSamplingProcessor::oversample (const Block& block)
{
    const auto numSamples = block.numSamples;
    float twiceSamples[2][maxBlockSize / 2], fourTimesSamples[2][maxBlockSize];
    float* const twice[] { twiceSamples[0], twiceSamples[1] };
    // With one channel, both pointers name the same buffer.
    float* const fourTimes[] { fourTimesSamples[0], fourTimesSamples[block.numChannels - 1] };

    filters.toTwice.doubleRate (numSamples, block.channels, twice);
    filters.toFourTimes.doubleRate (2 * numSamples, twice, fourTimes);
    inner.process ({ factor * numSamples, fourTimes, block.numChannels });
    filters.fromFourTimes.halveRate (2 * numSamples, fourTimes, twice);
    filters.fromTwice.halveRate (numSamples, twice, block.channels);
}

void QvOverSamplingProcessor::forgetSound()
{
    for (auto* filter : { &filters.toTwice, &filters.toFourTimes, &filters.fromFourTimes, &filters.fromTwice })
        filter->reset();
    inner.reset();
    sides.reset();
}

void QvOverSamplingProcessor::rateChanged()
{
    sleep.setSampleRate (sampleRate);
    sides = EqualSides (sampleRate);
    inner.setSampleRate (factor * sampleRate);
    reset();
}

void QvOverSamplingProcessor::reset()
{
    forgetSound();
    sleep.wake();
}

}
