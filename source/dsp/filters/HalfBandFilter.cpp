/*
 * Designs two chains of all-passes, lays their coefficients side by side in lanes and steps them
 * at the lower rate. When doubling, both chains get the same sample and make an even and an odd
 * one. When halving, they take the even and the odd sample, and the output is the mean of the two.
 * Histories are carried from block to block.
 */
#include "dsp/filters/HalfBandFilter.h"

#include <juce_dsp/juce_dsp.h>

namespace norx
{

HalfBandFilter::HalfBandFilter (float transitionWidth, float stopBandDb)
{
    using Design = juce::dsp::FilterDesign<float>;
    const auto design = Design::designIIRLowpassHalfBandPolyphaseAllpassMethod (transitionWidth, stopBandDb);
    numAllPasses = (std::size_t) design.directPath.size();
    jassert (numAllPasses <= chainLength);

    // The second chain begins with its delay, and may be shorter: an all-pass of 1 passes its input as it is.
    const auto coefficientOf = [] (auto allPass) { return allPass != nullptr ? allPass->coefficients[0] : 1.0f; };
    for (std::size_t i = 0; i < chainLength; ++i)
    {
        // Past the end of a path the array gives null, which becomes a 1.
        const auto first = coefficientOf (design.directPath[(int) i]);
        const auto second = coefficientOf (design.delayedPath[(int) i + 1]);
        coefficients[i] = FourFloats { first, second, first, second };
    }
}

inline FourFloats HalfBandFilter::pass (FourFloats x, Chain& memory) const
{
#pragma GCC unroll 5
    for (std::size_t i = 0; i < chainLength; ++i)
    {
        if (i == numAllPasses)
            break;

        // The all-pass (c + z^-1) / (1 + c * z^-1) with a single number of memory. With c = 1 and
        // an empty memory, y is x and the memory stays 0.
        const auto y = coefficients[i] * x + memory[i];
        memory[i] = x - coefficients[i] * y;
        x = y;
    }
    return x;
}

void HalfBandFilter::doubleRate (int numSamples, const float* const* input, float* const* output)
{
    auto memory = states;       // a local copy stays in registers
    for (int i = 0; i < numSamples; ++i)
    {
        const auto y = pass (FourFloats { input[0][i], input[0][i], input[1][i], input[1][i] }, memory);
        // An all-pass has a gain of 1 at 0 Hz, so both samples keep the level without a factor.
        output[0][2 * i] = y[0];
        output[0][2 * i + 1] = y[1];
        output[1][2 * i] = y[2];
        output[1][2 * i + 1] = y[3];
    }
    states = memory;
}

void HalfBandFilter::halveRate (int numSamples, const float* const* input, float* const* output)
{
    auto memory = states;
    auto last = lastOutput;
    for (int i = 0; i < numSamples; ++i)
    {
        const auto *left = input[0] + 2 * i, *right = input[1] + 2 * i;
        const auto y = pass (FourFloats { left[0], left[1], right[0], right[1] }, memory);
        // The second chain lags by one sample of the higher rate: output i joins the first chain
        // at sample 2i with the second at 2i - 1, which it took in the step before.
        output[0][i] = 0.5f * (y[0] + last[1]);
        output[1][i] = 0.5f * (y[2] + last[3]);
        last = y;
    }
    states = memory;
    // The first output of the next block needs it.
    lastOutput = last;
}

void HalfBandFilter::reset()
{
    states = {};
    lastOutput = FourFloats {};
}

}
