/*
 * Applies a smoothed gain, either to a block in place or while mixing one block into another.
 * setGainDb() sets the target, and process() and addTo() advance the same ramp, so using both for
 * one block would make it run twice as fast. Once the ramp has ended, both switch to vector
 * operations with a constant factor.
 */
#include "amp/stages/QvAmpGain.h"

#include "dsp/Decibels.h"

namespace norx
{

using Vector = juce::FloatVectorOperations;

QvAmpGain::QvAmpGain (float decibels) : gain (gainFromDecibels (decibels)), gainDb (decibels)
{
    // Gives the ramp its length from the start. The qualified name makes plain that no override
    // can be reached from a constructor.
    QvAmpGain::rateChanged();
}

void QvAmpGain::setGainDb (float decibels)
{
    gainDb = decibels;
    if (hasSounded)
        gain.setTargetValue (gainFromDecibels (decibels));
    else
        gain.setCurrentAndTargetValue (gainFromDecibels (decibels));
}

void QvAmpGain::process (const Block& block)
{
    hasSounded = true;

    if (gain.isSmoothing())
    {
        // Samples form the outer loop so that the ramp advances once per frame and the channels
        // share each gain value.
        for (int i = 0; i < block.numSamples; ++i)
        {
            const auto value = gain.getNextValue();
            for (int c = 0; c < block.numChannels; ++c)
                block.channels[c][i] *= value;
        }
    }
    else if (gain.getTargetValue() != 1.0f)
    {
        // At exactly unity the block is left untouched; a target of zero still multiplies and so
        // clears it.
        for (int c = 0; c < block.numChannels; ++c)
            Vector::multiply (block.channels[c], gain.getTargetValue(), block.numSamples);
    }
}

void QvAmpGain::addTo (const Block& input, const Block& output)
{
    hasSounded = true;

    if (gain.isSmoothing())
    {
        for (int i = 0; i < input.numSamples; ++i)
        {
            const auto value = gain.getNextValue();
            for (int c = 0; c < input.numChannels; ++c)
                output.channels[c][i] += input.channels[c][i] * value;
        }
        return;
    }

    // Unlike process(), this has no shortcut at unity, because the input must still be added.
    for (int c = 0; c < input.numChannels; ++c)
        Vector::addWithMultiply (output.channels[c], input.channels[c], gain.getTargetValue(), input.numSamples);
}

// The ramp is 4800 samples long at 48 kHz. Resetting it also ends a running glide at its target.
void QvAmpGain::rateChanged() { gain.reset ((int) (sampleRate * 0.1f)); }

void QvAmpGain::reset()
{
    gain.setCurrentAndTargetValue (gain.getTargetValue());
    hasSounded = false;
}

}
