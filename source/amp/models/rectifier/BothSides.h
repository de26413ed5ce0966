#pragma once

#include "amp/nodes/Block.h"
#include "dsp/EqualSides.h"

#include <algorithm>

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
        : left (sampleRate, arguments...), right (sampleRate, arguments...), sides (sampleRate)
    {
    }

    void process (const Block& block) noexcept
    {
        const auto count = block.numSamples;
        auto *first = block.channels[0], *second = block.channels[1];

        const auto wereEqual = sides.areEqual(), areEqual = sides.update (count, first, second);
        if (wereEqual && ! areEqual)
            right.takeStateOf (left);

        left.process (count, first);
        if (second == first)
            return;

        if (areEqual)
            std::copy_n (first, count, second);
        else
            right.process (count, second);
    }

    /** The circuit that stands for both sides from now on, for the caller to reset or settle. */
    Circuit& join() noexcept
    {
        sides.reset();
        return left;
    }

private:
    Circuit left, right;
    EqualSides sides;
};

}
