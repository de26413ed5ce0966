/*
 * Decides whether a block is silent and writes the silence that a sleeping stage leaves behind. An
 * empty block counts as silent.
 */
#include "dsp/SleepTimer.h"

#include <juce_audio_basics/juce_audio_basics.h>

namespace norx
{

bool SleepTimer::isBelow (float limit, int numSamples, int numChannels, const float* const* channels)
{
    for (int channel = 0; channel < numChannels && numSamples > 0; ++channel)
    {
        // The negated comparison makes a NaN count as sound, since a NaN fails every comparison.
        if (! (std::abs (channels[channel][0]) <= limit))       // tells nearly every sound
            return false;

        const auto range = juce::FloatVectorOperations::findMinAndMax (channels[channel], numSamples);
        if (! (range.getStart() >= -limit && range.getEnd() <= limit))
            return false;
    }
    return true;
}

void SleepTimer::clear (int numSamples, int numChannels, float* const* channels)
{
    for (int channel = 0; channel < numChannels; ++channel)
        juce::FloatVectorOperations::clear (channels[channel], numSamples);
}

}
