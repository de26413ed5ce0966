#pragma once

#include "amp/convolution/StereoSpectrum.h"

#include <array>
#include <span>

namespace norx
{

/** A short impulse response, ready for ConvolutionProcessor: its first block as samples, the others as spectra.
    Built on any thread but the audio thread, then only read. */
struct ConvolutionResponse
{
    static constexpr int blockSize = 128;

    explicit ConvolutionResponse (std::span<const float> samples);

    std::array<float, blockSize> head {};
    std::vector<StereoSpectrum> tail;           // the same on both sides
};

}
