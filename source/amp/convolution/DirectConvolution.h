#pragma once

#include <span>

namespace norx
{

/** Convolves sample by sample, for the beginning of a response, which has no time to wait for a block. The input has
    as many samples before it as the response is long. */
void convolveDirectly (int numSamples, const float* input, std::span<const float> response, float* output);

}
