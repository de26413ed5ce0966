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

/** The two sides may be the same one. */
void CMHKModelARSmooth::clip (int numSamples, float* left, float* right)
{
    const double limit = ceiling;
    auto levels = envelopes;
    for (int i = 0; i < numSamples; ++i)
    {
        const auto l = left[i], r = right[i];
        levels = follower.next (levels, StereoSample { std::abs (l), std::abs (r) });
        const auto gains = levels > limit ? limit / levels : StereoSample { 1.0, 1.0 };
        right[i] = r * static_cast<float> (gains[1]);
        left[i] = l * static_cast<float> (gains[0]);
    }
    envelopes = levels;
}

void CMHKModelARSmooth::processStereo (int numSamples, float* const* channels)
{
    clip (numSamples, channels[0], channels[1]);
    if (lowPass)
        lowPass->processStereo (numSamples, channels);
}

void CMHKModelARSmooth::processMono (int numSamples, float* samples)
{
    clip (numSamples, samples, samples);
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
    envelopes = StereoSample {};
}

} // namespace norx
