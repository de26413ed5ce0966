#include "amp/stages/CMModelARSmooth.h"

#include "dsp/Decibels.h"

namespace norx
{

CMModelARSmooth::CMModelARSmooth (float thresholdDb, float kneeFactor,
                                  float attackMs, float releaseMs, float lowPassFrequency)
    : CMModel (thresholdDb, kneeFactor)
{
    follower.setAttackMs (attackMs);
    follower.setReleaseMs (releaseMs);
    lowPass.setupLowPass (sampleRate, lowPassFrequency, 1.0f, 2);
}

void CMModelARSmooth::processStereo (int numSamples, float* const* channels)
{
    const auto& limit = takeLimit();
    limitChannel (limit, numSamples, channels[0], envelopeLeft);
    limitChannel (limit, numSamples, channels[1], envelopeRight);
    lowPass.processStereo (numSamples, channels);
}

void CMModelARSmooth::processMono (int numSamples, float* samples)
{
    limitChannel (takeLimit(), numSamples, samples, envelopeLeft);
    lowPass.processMono (numSamples, samples);
}

void CMModelARSmooth::limitChannel (const Limit& limit, int numSamples, float* samples, double& envelope) const
{
    for (int i = 0; i < numSamples; ++i)
    {
        envelope = follower.next (envelope, std::abs (samples[i]));
        const auto level = static_cast<float> (envelope);
        if (level >= 1.0f)
            samples[i] *= limit.ceiling / level;
        else if (level > 0.001f)
            samples[i] *= static_cast<float> (limit.gains.interpolateHeld (decibelsFromGain (level)));
    }
}

void CMModelARSmooth::setSampleRate (float rate)
{
    CMModel::setSampleRate (rate);
    follower.setSampleRate (rate);
    lowPass.setSampleRate (rate);
}

void CMModelARSmooth::reset()
{
    CMModel::reset();
    lowPass.reset();
    envelopeLeft = envelopeRight = 0.0;
}

} // namespace norx
