/*
 * Applies the limiter's gain curve to a smoothed peak envelope instead of the sample itself,
 * separately for each side, and low-passes the result. The envelopes continue from one block to
 * the next, and reset() returns them to zero.
 */
#include "amp/stages/CMModelARSmooth.h"

namespace norx
{

CMModelARSmooth::CMModelARSmooth (float thresholdDb, float kneeFactor, float attackMs, float releaseMs,
                                  float lowPassFrequency)
    : CMModel (thresholdDb, kneeFactor)
{
    follower.setAttackMs (attackMs);
    follower.setReleaseMs (releaseMs);
    lowPass.setupLowPass (sampleRate, lowPassFrequency, 1.0f, 2);
}

void CMModelARSmooth::process (const Block& block)
{
    auto *left = block.channels[0], *right = block.channels[1];
    auto levels = envelopes;
    for (int i = 0; i < block.numSamples; ++i)
    {
        const auto l = left[i], r = right[i];
        levels = follower.next (levels, StereoSample { std::abs (l), std::abs (r) });
        // The gain comes from the envelope, so a peak faster than the attack can pass above the
        // ceiling. With a ceiling of 0.5 and an envelope of 2, the sample is multiplied by 0.25.
        left[i] = l * gainAt ((float) levels[0]);
        // When both sides share one array, the left has already written this sample.
        if (right != left)
            right[i] = r * gainAt ((float) levels[1]);
    }
    envelopes = levels;

    lowPass.process (block);
}

void CMModelARSmooth::rateChanged()
{
    follower.setSampleRate (sampleRate);
    lowPass.setSampleRate (sampleRate);
}

void CMModelARSmooth::reset()
{
    CMModel::reset();
    lowPass.reset();
    envelopes = StereoSample {};
}

}
