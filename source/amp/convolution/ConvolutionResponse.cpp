#include "amp/convolution/ConvolutionResponse.h"

#include <algorithm>

namespace norx
{

ConvolutionResponse::ConvolutionResponse (std::span<const float> samples)
{
    const auto first = samples.first (std::min<std::size_t> (samples.size(), blockSize));
    std::copy (first.begin(), first.end(), head.begin());

    StereoTransform transform (blockSize);
    for (auto rest = samples.subspan (first.size()); ! rest.empty();)
    {
        const auto block = rest.first (std::min<std::size_t> (rest.size(), blockSize));
        rest = rest.subspan (block.size());

        std::fill_n (transform.getWindow(), transform.getWindowSize(), StereoTransform::Frame());
        for (std::size_t i = 0; i < block.size(); ++i)
            transform.getWindow()[i] = { block[i], block[i] };
        transform.forward (tail.emplace_back (blockSize));
    }
}

}
