/*
 * Filters two channels with a pair of sections that share one design. A new design goes to the
 * target first, and the sections take it over at once or approach it sample by sample while they
 * sound. Both get the same coefficients in each step, which the paired processing relies on.
 */
#include "dsp/filters/BiquadFilter.h"

#include <cmath>

namespace norx
{

void BiquadFilter::setup (FilterType type, float sampleRate, float frequency, float q, float gainDb)
{
    if (design (type, sampleRate, frequency, q, gainDb))
        endGlide();
}

void BiquadFilter::glideTo (FilterType type, float sampleRate, float frequency, float q, float gainDb)
{
    // Repeating the same values must not start the glide anew, so the new design is compared with
    // the one before.
    const auto previous = target;
    if (! design (type, sampleRate, frequency, q, gainDb) || target.hasCoefficientsOf (previous))
        return;

    // A new target during a glide sets out from the coefficients reached so far, with the full
    // count again.
    if (hasSounded)
        glideRemaining = glideSamples;
    else
        endGlide();
}

/** Sets the target. False when there is no such design. */
bool BiquadFilter::design (FilterType type, float sampleRate, float frequency, float q, float gainDb)
{
    // Written so that a NaN is refused too.
    if (! (sampleRate > 0.0f && frequency >= 0.0f && q >= 1.0e-6f && std::isfinite (gainDb)))
        return false;

    using Design = RBJBiquad::Design;
    // Designed aside, so that a refusal leaves the target alone.
    RBJBiquad section;
    const auto designAs = [&] (Design design, bool bandwidthMode = false) {
        section.design (design, frequency, sampleRate, mapQ (q), gainDb, bandwidthMode);
    };

    switch (type)
    {
        case FilterType::highPass: designAs (Design::highPass); break;
        case FilterType::lowShelf: designAs (Design::lowShelf); break;
        case FilterType::peak: designAs (Design::peak, true); break;
        case FilterType::highShelf: designAs (Design::highShelf); break;
        case FilterType::lowPass: designAs (Design::lowPass); break;
        default: return false;
    }

    // Close to 0 Hz and to half the rate the peak's bandwidth leaves the range of numbers.
    if (! std::isfinite (section.b0 + section.b1 + section.b2 + section.a1 + section.a2))
        return false;

    target = section;
    return true;
}

void BiquadFilter::endGlide()
{
    glideRemaining = 0;
    for (auto& section : sections)
        section.copyCoefficients (target);
}

void BiquadFilter::glideOneSample()
{
    // Copying in the last step lands exactly on the target, with no rounding left over.
    if (glideRemaining == 1)
        return endGlide();

    // This makes equal steps: with 4 left, a quarter of the way is followed by a third of the
    // remaining three quarters, then by half of the rest.
    for (auto& section : sections)
        section.approach (target, 1.0 / glideRemaining);
    --glideRemaining;
}

void BiquadFilter::processStereo (int numSamples, float* const* channels)
{
    hasSounded = true;
    int start = 0;
    const auto run = [&] (int count) {
        float* const part[] { channels[0] + start, channels[1] + start };
        RBJBiquad::processPair (sections[0], sections[1], count, part);
        start += count;
    };

    // A glide needs new coefficients before each sample. What is left of the block after it runs
    // in one go.
    while (glideRemaining > 0 && start < numSamples)
    {
        glideOneSample();
        run (1);
    }
    run (numSamples - start);
}

void BiquadFilter::processMono (int numSamples, float* samples)
{
    // Both sections read a sample before either writes it, and the second one's result stays. Both
    // histories move on.
    float* const bothSides[] { samples, samples };
    processStereo (numSamples, bothSides);
}

void BiquadFilter::getMagnitudeResponseDb (const std::vector<float>& angularFrequencies,
                                           std::vector<float>& response) const
{
    // Shows where a glide will end, even while the sections are still on their way.
    target.getMagnitudeDb (angularFrequencies, response);
}

void BiquadFilter::reset()
{
    for (auto& section : sections)
        section.reset();
    // A reset amid a glide jumps to the target.
    endGlide();
    hasSounded = false;
}

}
