/*
 * Follows the peak envelope of each side and turns the signal down by the ratio of ceiling to
 * envelope, then filters it if a low-pass was asked for. The envelopes carry over from block to
 * block until reset().
 */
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

void CMHKModelARSmooth::process (const Block& block)
{
    // The block needs two channel pointers, even if both lead to the same array.
    auto *left = block.channels[0], *right = block.channels[1];
    const StereoSample limit { ceiling, ceiling };
    auto levels = envelopes;
    for (int i = 0; i < block.numSamples; ++i)
    {
        // Both samples are read before either is written, so a shared array is scaled once, not
        // twice.
        const auto l = left[i], r = right[i];
        levels = follower.next (levels, StereoSample { std::abs (l), std::abs (r) });
        // Below the ceiling the gain is 1; with a ceiling of 0.5 an envelope of 2 gives 0.25.
        const auto gains = limit / (levels > limit ? levels : limit);      // silence mustn't divide by zero
        right[i] = r * (float) gains[1];
        left[i] = l * (float) gains[0];
    }
    envelopes = levels;

    if (lowPass)
        lowPass->process (block);
}

void CMHKModelARSmooth::rateChanged()
{
    follower.setSampleRate (sampleRate);
    if (lowPass)
        lowPass->setSampleRate (sampleRate);
}

void CMHKModelARSmooth::reset()
{
    CMHKModel::reset();
    if (lowPass)
        lowPass->reset();
    envelopes = StereoSample {};
}

}
