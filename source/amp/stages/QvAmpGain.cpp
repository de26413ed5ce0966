#include "amp/stages/QvAmpGain.h"

#include "dsp/Decibels.h"

namespace norx
{

using Vector = juce::FloatVectorOperations;

QvAmpGain::QvAmpGain (float decibels) : gain (gainFromDecibels (decibels)), gainDb (decibels)
{
    setSampleRate (44100.0f);
}

void QvAmpGain::setGainDb (float decibels)
{
    gainDb = decibels;
    if (hasSounded)
        gain.setTargetValue (gainFromDecibels (decibels));
    else
        gain.setCurrentAndTargetValue (gainFromDecibels (decibels));
}

void QvAmpGain::processStereo (int numSamples, float* const* channels)
{
    apply (numSamples, 2, channels);
}

void QvAmpGain::processMono (int numSamples, float* samples)
{
    apply (numSamples, 1, &samples);
}

void QvAmpGain::apply (int numSamples, int numChannels, float* const* channels)
{
    hasSounded = true;

    if (gain.isSmoothing())
    {
        for (int i = 0; i < numSamples; ++i)
        {
            const auto value = gain.getNextValue();
            for (int channel = 0; channel < numChannels; ++channel)
                channels[channel][i] *= value;
        }
    }
    else if (gain.getTargetValue() != 1.0f)
    {
        for (int channel = 0; channel < numChannels; ++channel)
            Vector::multiply (channels[channel], gain.getTargetValue(), numSamples);
    }
}

void QvAmpGain::addTo (int numSamples, int numChannels, const float* const* input, float* const* output)
{
    hasSounded = true;

    if (gain.isSmoothing())
    {
        for (int i = 0; i < numSamples; ++i)
        {
            const auto value = gain.getNextValue();
            for (int channel = 0; channel < numChannels; ++channel)
                output[channel][i] += input[channel][i] * value;
        }
        return;
    }

    for (int channel = 0; channel < numChannels; ++channel)
        Vector::addWithMultiply (output[channel], input[channel], gain.getTargetValue(), numSamples);
}

void QvAmpGain::setSampleRate (float rate)
{
    gain.reset (static_cast<int> (rate * 0.1f));
}

void QvAmpGain::reset()
{
    gain.setCurrentAndTargetValue (gain.getTargetValue());
    hasSounded = false;
}

} // namespace norx
