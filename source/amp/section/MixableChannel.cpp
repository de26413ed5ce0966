#include "amp/section/MixableChannel.h"

namespace norx
{

using Vector = juce::FloatVectorOperations;

void MixableChannel::setActive (bool shouldBeActive)
{
    if (shouldBeActive == active)
        return;

    active = shouldBeActive;
    if (active)
    {
        // The first reset is dear and left to the owner: a host that only looks at the plug-in never asks for it.
        const auto level = fadeOut.getGain() * fadeIn.getGain(); // switched on again while it is still heard
        if (wasReset && ! fadeOut.isRunning())
            reset(); // nothing is heard of a glide's beginning, or of what sounded long ago
        fadeOut.stop();
        fadeIn.start ((int) (level * (float) fadeIn.getLength()));
    }
    else
    {
        fadeOut.start(); // a fade-in under way goes on beneath it, so that the level doesn't jump
    }
}

void MixableChannel::feed (int numSamples, const float* const* input)
{
    outputReady = active || fadeOut.isRunning();
    if (! outputReady)
        return;

    float* const buffers[] { left.data(), right.data() };
    copyInput (numSamples, input);
    processEffect (numSamples, buffers);

    if (fadeIn.isRunning())
        fadeIn.process (numSamples, buffers);
    if (! active)
        fadeOut.process (numSamples, buffers);
}

void MixableChannel::copyInput (int numSamples, const float* const* input)
{
    int i = 0;
    for (; i < numSamples && volume.isSmoothing(); ++i)
    {
        const auto gain = volume.getNextValue();
        left[(std::size_t) i] = input[0][i] * gain;
        right[(std::size_t) i] = input[1][i] * gain;
    }

    Vector::copyWithMultiply (left.data() + i, input[0] + i, volume.getTargetValue(), numSamples - i);
    Vector::copyWithMultiply (right.data() + i, input[1] + i, volume.getTargetValue(), numSamples - i);
}

void MixableChannel::addToMix (int numSamples, float* const* output)
{
    if (! outputReady)
        return;

    Vector::add (output[0], left.data(), numSamples);
    Vector::add (output[1], right.data(), numSamples);
}

void MixableChannel::rateChanged()
{
    fadeOut.setSampleRate (sampleRate);
    fadeIn.setSampleRate (sampleRate);
    setVolumeRate (sampleRate);
}

void MixableChannel::reset()
{
    wasReset = true;
    fadeOut.stop();
    settleVolume();
}

}
