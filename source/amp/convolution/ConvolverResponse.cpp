#include "amp/convolution/ConvolverResponse.h"

#include <algorithm>

namespace norx
{

ConvolverResponse::ConvolverResponse (const juce::AudioBuffer<float>& samples)
{
    const auto length = samples.getNumSamples();
    const auto* left = samples.getReadPointer (0);
    const auto* right = samples.getReadPointer (1);
    std::copy_n (left, std::min (length, ConvolverLayout::headSize), head[0].begin());
    std::copy_n (right, std::min (length, ConvolverLayout::headSize), head[1].begin());

    for (std::size_t i = 0; i < sections.size(); ++i)
    {
        const auto& layout = ConvolverLayout::sections[i];
        StereoTransform transform (layout.blockSize);
        for (auto start = layout.start; start < std::min (length, layout.end); start += layout.blockSize)
        {
            const auto count = std::min (layout.blockSize, length - start);
            const auto isSilent = [=] (const float* channel) {
                return std::all_of (channel + start, channel + start + count, [] (float x) { return x == 0.0f; });
            };
            auto& block = sections[i].emplace_back();
            if (isSilent (left) && isSilent (right))
                continue;   // the pre-delay costs nothing

            auto* window = transform.getWindow();
            std::fill_n (window, transform.getWindowSize(), StereoTransform::Frame {});
            for (int k = 0; k < count; ++k)
                window[k] = { left[start + k], right[start + k] };
            block = StereoSpectrum (layout.blockSize);
            transform.forward (block);
        }
    }
}

}
