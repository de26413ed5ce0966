#include "amp/nodes/AmpProcessor.h"

namespace norx
{

void AmpProcessor::processStereo (int numSamples, float* const* channels)
{
    for (auto* child : children)
        child->processStereo (numSamples, channels);
}

void AmpProcessor::processMono (int numSamples, float* samples)
{
    for (auto* child : children)
        child->processMono (numSamples, samples);
}

void AmpProcessor::setSampleRate (float rate)
{
    if (rate == sampleRate)
        return;

    sampleRate = rate;
    for (auto* child : children)
        child->setSampleRate (rate);
}

void AmpProcessor::reset()
{
    for (auto* child : children)
        child->reset();
}

} // namespace norx
