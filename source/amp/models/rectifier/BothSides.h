#pragma once

#include "amp/models/rectifier/BlockProcessor.h"

#include <algorithm>
#include <cstring>

namespace norx
{

/** A circuit for each side of the sound. While both sides are equal, as a single pickup makes them, only the left one
    is solved. The circuit has process (numSamples, samples) and takeStateOf (other). */
template <class Circuit>
class BothSides
{
public:
    template <class... Arguments>
    explicit BothSides (float sampleRate, const Arguments&... arguments)
        : left (sampleRate, arguments...), right (sampleRate, arguments...),
          memoryLength (static_cast<int> (2.0f * sampleRate)) {}

    void process (const Block& block) noexcept
    {
        const auto count = block.numSamples;
        auto *first = block.channels[0], *second = block.channels[block.numChannels - 1];

        if (std::memcmp (first, second, sizeof (float) * static_cast<std::size_t> (count)) != 0)
        {
            if (samplesUntilEqual <= 0)
                right.takeStateOf (left);
            samplesUntilEqual = memoryLength;
        }

        left.process (count, first);
        if (second == first)
            return;

        if (samplesUntilEqual > 0)
        {
            right.process (count, second);
            samplesUntilEqual -= count;
        }
        else
        {
            std::copy_n (first, count, second);
        }
    }

    /** The circuit that stands for both sides from now on, for the caller to reset or settle. */
    Circuit& join() noexcept
    {
        samplesUntilEqual = 0;
        return left;
    }

private:
    Circuit left, right;
    const int memoryLength;         // after this time no capacitor knows any more that the sides were different
    int samplesUntilEqual = 0;
};

}
