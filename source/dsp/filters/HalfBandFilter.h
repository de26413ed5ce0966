#pragma once

#include "dsp/Lanes.h"

#include <array>
#include <cstddef>

namespace norx
{

/** Doubles or halves the rate of a stereo signal: two chains of all-passes, each of which makes or takes every other
    sample. Both chains of both sides run at once. One filter serves one direction. */
class HalfBandFilter
{
public:
    /** The width of the transition as a part of the higher rate. Designing allocates, copying doesn't. */
    HalfBandFilter (float transitionWidth, float stopBandDb);

    /** The number of samples is that at the lower rate. Input and output are different arrays. */
    void doubleRate (int numSamples, const float* const* input, float* const* output);
    void halveRate (int numSamples, const float* const* input, float* const* output);

    void reset();

private:
    static constexpr std::size_t chainLength = 5;
    using Chain = std::array<FourFloats, chainLength>;      // lanes: first and second chain left, the same right

    FourFloats pass (FourFloats x, Chain& memory) const;

    Chain coefficients, states {};
    std::size_t numAllPasses;
    FourFloats lastOutput {};
};

}
