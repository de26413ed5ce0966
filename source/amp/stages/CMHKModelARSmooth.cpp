#include "amp/stages/CMHKModelARSmooth.h"

namespace norx
{

CMHKModelARSmooth::CMHKModelARSmooth (float ceilingDb, float attackMs, float releaseMs, float lowPassFrequency)
    : CMHKModel (ceilingDb)
{
    follower.setAttackMs (attackMs);
    follower.setReleaseMs (releaseMs);
    if (lowPassFrequency > 0.0f)
        lowPass.emplace().setupLowPass (sampleRate, lowPassFrequency, 1.0f, 2);
}

float CMHKModelARSmooth::clip (float x, double& envelope, float limit) const
{
    envelope = follower.next (envelope, std::abs (x));
    return limit < envelope ? x * static_cast<float> (limit / envelope) : x;
}

void CMHKModelARSmooth::processStereo (int numSamples, float* const* channels)
{
    for (int i = 0; i < numSamples; ++i)
    {
        const auto limit = ceiling.getNextValue();
        channels[0][i] = clip (channels[0][i], envelopeLeft, limit);
        channels[1][i] = clip (channels[1][i], envelopeRight, limit);
    }

    if (lowPass)
        lowPass->processStereo (numSamples, channels);
}

void CMHKModelARSmooth::processMono (int numSamples, float* samples)
{
    for (int i = 0; i < numSamples; ++i)
        samples[i] = clip (samples[i], envelopeLeft, ceiling.getNextValue());

    if (lowPass)
        lowPass->processMono (numSamples, samples);
}

void CMHKModelARSmooth::setSampleRate (float rate)
{
    CMHKModel::setSampleRate (rate);
    follower.setSampleRate (rate);
    if (lowPass)
        lowPass->setSampleRate (rate);
}

void CMHKModelARSmooth::reset()
{
    CMHKModel::reset();
    if (lowPass)
        lowPass->reset();
    envelopeLeft = envelopeRight = 0.0;
}

} // namespace norx
