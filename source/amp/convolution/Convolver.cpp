#include "amp/convolution/Convolver.h"

#include "amp/convolution/DirectConvolution.h"
#include "dsp/SleepTimer.h"

#include <algorithm>

namespace norx
{

void Convolver::load (std::shared_ptr<const ConvolverResponse> response)
{
    if (memory == nullptr)
        memory = std::make_unique<Memory>();

    auto delivery = std::make_unique<Delivery>();
    delivery->response = std::move (response);
    for (std::size_t i = 0; i < historySizes.size(); ++i)
    {
        const auto& layout = ConvolverLayout::sections[i];
        const auto usualBlocks = (std::min (layout.end, usualLength) - layout.start) / layout.blockSize;
        const auto usual = (std::size_t) std::max (1, usualBlocks);
        if (const auto needed = std::max (usual, delivery->response->sections[i].size()); needed > historySizes[i])
            delivery->histories[i] = StereoSpectrum::makeMany (needed, layout.blockSize);
    }
    deliveries.publish (std::move (delivery));
}

bool Convolver::isSettled() const
{
    return current == nullptr
        || (headFadeRemaining == 0 && std::ranges::all_of (memory->sections, &ConvolverSection::isSettled));
}

bool Convolver::isAtRest() const
{
    if (current == nullptr)
        return true;

    // Beside its history a section holds two blocks of input and two of output.
    constexpr auto longestBlock = ConvolverLayout::sections[ConvolverLayout::numSections - 1].blockSize;
    const auto remembered = (memory->sections.back().getHistorySize() + 4) * longestBlock;
    return isSettled() && numSilentSamples > remembered;
}

void Convolver::takeUpResponse()
{
    if (! isSettled() || ! deliveries.update())
        return;

    // The one before the previous response goes back with the delivery.
    auto& delivery = *deliveries.get();
    std::swap (previous, current);
    std::swap (current, delivery.response);
    headFadeRemaining = headFadeLength;
    auto& sections = memory->sections;
    for (std::size_t i = 0; i < sections.size(); ++i)
    {
        sections[i].extendHistory (delivery.histories[i]);
        sections[i].setResponse (&current->sections[i]);
        historySizes[i] = sections[i].getHistorySize();
    }
}

void Convolver::reset()
{
    const auto endFades = [this] {
        headFadeRemaining = 0;
        if (current != nullptr)
            for (auto& section : memory->sections)
                section.reset();
    };
    endFades();
    takeUpResponse();
    endFades();

    if (current != nullptr)
        memory->past.clear();
    numSilentSamples = 0;
    for (auto& channel : recent)
        channel.fill (0.0f);
}

void Convolver::process (int numSamples, const float* const* input, float* const* output)
{
    takeUpResponse();
    if (current == nullptr)
    {
        std::fill_n (output[0], numSamples, 0.0f);
        std::fill_n (output[1], numSamples, 0.0f);
        return;
    }

    const auto isSilent = SleepTimer::isBelow (SleepTimer::silentInput, numSamples, 2, input);
    numSilentSamples = isSilent ? numSilentSamples + (std::size_t) numSamples : 0;

    auto& [sections, past] = *memory;
    for (int start = 0; start < numSamples;)
    {
        const auto count = std::min (numSamples - start, headSize - past.getPosition() % headSize);
        const float* const in[] { input[0] + start, input[1] + start };
        float* const out[] { output[0] + start, output[1] + start };
        past.write (count, in);
        playHead (count, in, out);
        for (auto& section : sections)
            section.play (count, out);
        for (auto& section : sections)
            section.work (count, past);
        start += count;
    }
}

void Convolver::playHead (int numSamples, const float* const* input, float* const* output)
{
    for (std::size_t channel = 0; channel < 2; ++channel)
    {
        auto* latest = recent[channel].data() + headSize;
        std::copy_n (input[channel], numSamples, latest);
        convolveDirectly (numSamples, latest, current->head[channel], output[channel]);

        if (headFadeRemaining > 0)
        {
            std::array<float, headSize> old {};
            if (previous != nullptr)
                convolveDirectly (numSamples, latest, previous->head[channel], old.data());
            for (int i = 0; i < numSamples; ++i)
                output[channel][i] += (old[(std::size_t) i] - output[channel][i])
                                    * (float) std::max (0, headFadeRemaining - i) / headFadeLength;
        }
        std::copy_n (recent[channel].data() + numSamples, headSize, recent[channel].data());
    }
    headFadeRemaining = std::max (0, headFadeRemaining - numSamples);
}

}
