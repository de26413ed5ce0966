/*
 * Collects a peak for each set and channel and publishes it as a level once its window is full.
 * Peak and counter are plain values that the audio thread works on, while level, switch and run
 * number are atomic. So setMetering() leaves the peaks alone and starts a new run, which measure()
 * notices.
 */
#include "amp/section/AmpHistory.h"

#include "dsp/Decibels.h"

#include <juce_audio_basics/juce_audio_basics.h>

namespace norx
{

void AmpHistory::setMetering (bool shouldMeter)
{
    if (shouldMeter)
    {
        for (auto& set : meters)
            for (auto& meter : set)
                meter.level = restingDb;

        ++currentRun; // the audio thread starts its peaks anew
    }
    metering = shouldMeter;
}

float AmpHistory::getLevel (Set set, int channel) const
{
    const auto& meter = meters[(std::size_t) set][(std::size_t) channel];
    return metering ? meter.level.load() : restingDb;
}

void AmpHistory::setSampleRate (float rate)
{
    // The counters restart, as one left from a longer window could make the count in measure()
    // negative: 883 - 1500, say.
    window = (int) (rate / 50.0f);
    for (auto& set : meters)
        for (auto& meter : set)
            meter.counter = 0;
}

void AmpHistory::measure (Set set, int numSamples, const float* samples, int channel)
{
    auto& [level, peak, counter, run] = meters[(std::size_t) set][(std::size_t) channel];
    if (run != currentRun)
    {
        run = currentRun;
        peak = restingPeak;
        counter = 0;
    }

    while (numSamples > 0)
    {
        // A window closes after window + 1 samples, 883 at 44.1 kHz: the second block of 512 gives
        // 371 to it and 141 to the next.
        const auto count = std::min (numSamples, window + 1 - counter);
        const auto range = juce::FloatVectorOperations::findMinAndMax (samples, count);
        peak = std::max ({ peak, -range.getStart(), range.getEnd() });
        samples += count;
        numSamples -= count;
        counter += count;

        if (counter > window)
        {
            level = decibelsFromGain (peak);
            peak = restingPeak;
            counter = 0;
        }
    }
}

void AmpHistory::showSilentOutput (int channel)
{
    auto& meter = meters[(std::size_t) Set::output][(std::size_t) channel];
    meter.level.store (restingDb, std::memory_order_relaxed);
    meter.peak = restingPeak;
}

void AmpHistory::measureStereo (Set set, int numSamples, const float* const* channels)
{
    measure (set, numSamples, channels[0], 0);
    measure (set, numSamples, channels[1], 1);
}

}
