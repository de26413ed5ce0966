#include "amp/convolution/ConvolutionProcessor.h"

#include "amp/convolution/DirectConvolution.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace norx
{

namespace
{
constexpr int fadeBlocks = 16;      // about 0.05 s
}

void ConvolutionProcessor::setResponses (std::span<const ConvolutionResponse> choice)
{
    responses = choice;
    std::size_t longest = 1;
    for (const auto& response : responses)
        longest = std::max (longest, response.tail.size());
    past = StereoSpectrum::makeMany (longest, blockSize);
    if (! transform)
        transform.emplace (blockSize);
    reset();
}

void ConvolutionProcessor::process (const Block& block)
{
    for (int start = 0; start < block.numSamples;)
    {
        if (position == 0)
            beginBlock();

        const auto count = std::min (block.numSamples - start, blockSize - position);
        float* const output[] { block.channels[0] + start, block.channels[1] + start };
        for (std::size_t side = 0; side < 2; ++side)
            std::copy_n (output[side], count, input[side].data() + blockSize + position);

        play (playing, count, output);
        if (previous.response != nullptr)
        {
            std::array<std::array<float, blockSize>, 2> old;
            float* const oldOutput[] { old[0].data(), old[1].data() };
            play (previous, count, oldOutput);
            for (int i = 0; i < count; ++i)
            {
                const auto share = (float) (fadeBlock * blockSize + position + i) / (fadeBlocks * blockSize);
                for (std::size_t side = 0; side < 2; ++side)
                    output[side][i] = oldOutput[side][i] + (output[side][i] - oldOutput[side][i]) * share;
            }
        }

        start += count;
        position += count;
        if (position == blockSize)
            finishBlock();
    }
}

void ConvolutionProcessor::beginBlock()
{
    if (previous.response != nullptr && ++fadeBlock == fadeBlocks)
        previous.response = nullptr;

    const auto* wanted = &responses[selected];
    if (wanted == playing.response || previous.response != nullptr)
        return;

    if (std::exchange (hasSounded, true))
    {
        previous = playing;
        fadeBlock = 0;
    }
    playing.response = wanted;
    computeTail (playing);
}

void ConvolutionProcessor::play (const Player& player, int numSamples, float* const* output) const
{
    const auto sidesAreEqual = std::memcmp (&input[0], &input[1], sizeof input[0]) == 0;
    std::array<float, blockSize> head;
    for (std::size_t side = 0; side < 2; ++side)
    {
        const auto* latest = input[side].data() + blockSize + position;
        if (side == 0 || ! sidesAreEqual)
            convolveDirectly (numSamples, latest, player.response->head, head.data());
        juce::FloatVectorOperations::add (output[side], player.tail[side].data() + position, head.data(), numSamples);
    }
}

void ConvolutionProcessor::finishBlock()
{
    for (std::size_t i = 0; i < input[0].size(); ++i)
        transform->getWindow()[i] = { input[0][i], input[1][i] };
    newest = (newest + 1) % past.size();
    transform->forward (past[newest]);

    for (auto& side : input)
        std::copy_n (side.data() + blockSize, blockSize, side.data());
    position = 0;

    computeTail (playing);
    if (previous.response != nullptr)
        computeTail (previous);
}

void ConvolutionProcessor::computeTail (Player& player)
{
    sum.clear();
    for (std::size_t age = 0; age < player.response->tail.size(); ++age)
        sum.addProduct (past[(newest + past.size() - age) % past.size()], player.response->tail[age]);

    const auto* frames = transform->inverse (sum) + blockSize;   // the first half is wrapped around
    for (std::size_t i = 0; i < blockSize; ++i)
    {
        player.tail[0][i] = frames[i].real();
        player.tail[1][i] = frames[i].imag();
    }
}

void ConvolutionProcessor::reset()
{
    playing = previous = {};
    hasSounded = false;
    position = 0;
    for (auto& side : input)
        side.fill (0.0f);
    for (auto& spectrum : past)
        spectrum.clear();
}

}
