#pragma once

#include "amp/convolution/StereoSpectrum.h"

#include <array>

namespace norx
{

/** How a long response is cut: the first samples are convolved directly, the rest in sections whose blocks grow. Every
    section but the first starts two blocks late: one to collect the input, one to work on it. */
struct ConvolverLayout
{
    struct Section
    {
        int blockSize, start, end;
    };

    static constexpr int headSize = 128;
    static constexpr Section sections[] = { { 128, 128, 2048 }, { 1024, 2048, 8192 }, { 4096, 8192, 1 << 30 } };
    static constexpr int numSections = (int) std::size (sections);
};

/** A response as the convolver plays it. */
struct ConvolverResponse
{
    /** Not for the audio thread. */
    explicit ConvolverResponse (const juce::AudioBuffer<float>& samples);

    std::array<std::array<float, ConvolverLayout::headSize>, 2> head {};
    using Blocks = std::vector<StereoSpectrum>;
    std::array<Blocks, ConvolverLayout::numSections> sections;
};

}
