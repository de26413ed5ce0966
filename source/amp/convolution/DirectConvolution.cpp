/*
 * Each output sample is the sum of the response's weights times the input, read backwards from
 * that sample. Silent input is answered with zeros at once. Otherwise one routine runs in groups
 * of 32, of 4 and of single samples, each pass starting where the last one stopped. The output
 * must not overlap the input, which later groups still look back into.
 */
#include "amp/convolution/DirectConvolution.h"

#include "dsp/Lanes.h"

#include <algorithm>
#include <cstring>

namespace norx
{

namespace
{
/** Computes outputs in groups whose sums stay in registers, as far as whole groups go; returns how far that is. */
template <typename Number, int numSums>
int convolveGroups (int start, int end, const float* input, std::span<const float> response, float* output)
{
    constexpr int numLanes = sizeof (Number) / sizeof (float), groupSize = numLanes * numSums;
    for (; start + groupSize <= end; start += groupSize)
    {
        Number sums[numSums] {};
        const auto* delayed = input + start;
        for (const auto weight : response)
        {
#pragma GCC unroll 8
            for (int i = 0; i < numSums; ++i)
            {
                Number samples;
                // Copied, because delayed moves by one sample per weight and so is not aligned for
                // a whole Number.
                std::memcpy (&samples, delayed + i * numLanes, sizeof samples);
                sums[i] += weight * samples;
            }
            --delayed;
        }
        std::memcpy (output + start, sums, sizeof sums);
    }
    return start;
}
}

void convolveDirectly (int numSamples, const float* input, std::span<const float> response, float* output)
{
    if (std::all_of (input - response.size(), input + numSamples, [] (float sample) { return sample == 0.0f; }))
    {
        std::fill_n (output, numSamples, 0.0f);
        return;
    }

    // With 39 samples, the three passes stop at 32, 36 and 39.
    auto done = convolveGroups<FourFloats, 8> (0, numSamples, input, response, output);
    done = convolveGroups<FourFloats, 1> (done, numSamples, input, response, output);
    convolveGroups<float, 1> (done, numSamples, input, response, output);
}

}
