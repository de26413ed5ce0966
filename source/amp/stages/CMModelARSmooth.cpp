#include "amp/stages/CMModelARSmooth.h"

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
    limit (numSamples, channels[0], channels[1]);
    lowPass.processStereo (numSamples, channels);
}

void CMModelARSmooth::processMono (int numSamples, float* samples)
{
    limit (numSamples, samples, samples);
    lowPass.processMono (numSamples, samples);
}

/** The two sides may be the same one. */
void CMModelARSmooth::limit (int numSamples, float* left, float* right)
{
    auto levels = envelopes;
    for (int i = 0; i < numSamples; ++i)
    {
        const auto l = left[i], r = right[i];
        levels = follower.next (levels, StereoSample { std::abs (l), std::abs (r) });
        left[i] = l * gainAt (static_cast<float> (levels[0]));
        if (right != left)
            right[i] = r * gainAt (static_cast<float> (levels[1]));
    }
    envelopes = levels;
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
    envelopes = StereoSample {};
}

} // namespace norx
