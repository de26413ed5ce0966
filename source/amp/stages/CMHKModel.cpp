#include "amp/stages/CMHKModel.h"

namespace norx
{

CMHKModel::CMHKModel (float ceilingDb) : QvAmpCompressorBasic (ceilingDb)
{
    CMHKModel::setSampleRate (sampleRate);
}

void CMHKModel::processStereo (int numSamples, float* const* channels)
{
    // While the ceiling moves, both channels share its steps.
    int i = 0;
    for (; i < numSamples && ceiling.isSmoothing(); ++i)
    {
        const auto limit = ceiling.getNextValue();
        channels[0][i] = juce::jlimit (-limit, limit, channels[0][i]);
        channels[1][i] = juce::jlimit (-limit, limit, channels[1][i]);
    }

    const auto limit = ceiling.getTargetValue();
    for (int channel = 0; channel < 2; ++channel)
        juce::FloatVectorOperations::clip (channels[channel] + i, channels[channel] + i, -limit, limit, numSamples - i);
}

void CMHKModel::processMono (int numSamples, float* samples)
{
    int i = 0;
    for (; i < numSamples && ceiling.isSmoothing(); ++i)
    {
        const auto limit = ceiling.getNextValue();
        samples[i] = juce::jlimit (-limit, limit, samples[i]);
    }

    const auto limit = ceiling.getTargetValue();
    juce::FloatVectorOperations::clip (samples + i, samples + i, -limit, limit, numSamples - i);
}

void CMHKModel::setSampleRate (float rate)
{
    QvAmpCompressorBasic::setSampleRate (rate);
    ceiling.reset (static_cast<int> (rate * 0.2f));
}

} // namespace norx
