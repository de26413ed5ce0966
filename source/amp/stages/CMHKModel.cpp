#include "amp/stages/CMHKModel.h"

#include "dsp/Decibels.h"

namespace norx
{

CMHKModel::CMHKModel (float ceilingDb) : ceiling (gainFromDecibels (ceilingDb)) {}

void CMHKModel::processStereo (int numSamples, float* const* channels)
{
    processMono (numSamples, channels[0]);
    processMono (numSamples, channels[1]);
}

void CMHKModel::processMono (int numSamples, float* samples)
{
    juce::FloatVectorOperations::clip (samples, samples, -ceiling, ceiling, numSamples);
}

} // namespace norx
