#pragma once

#include "base/parameters/ParameterTable.h"

#include <array>
#include <atomic>
#include <bit>
#include <cstdint>

namespace norx
{

/** Parameters that changed since the audio thread last looked. The values stay in the parameter list, so that any
    number of changes of one parameter costs one update, and none is lost. */
class PendingParameters
{
public:
    /** Any thread; after the value was stored. */
    void mark (int index) noexcept
    {
        words[(size_t) index / 64].fetch_or (1ull << (index % 64), std::memory_order_release);
    }

    /** One thread at a time: visits every marked index, the lowest first. */
    template <typename Visit>
    void take (Visit&& visit)
    {
        for (size_t word = 0; word < words.size(); ++word)
        {
            if (words[word].load (std::memory_order_relaxed) == 0)
                continue;

            for (auto bits = words[word].exchange (0, std::memory_order_acquire); bits != 0; bits &= bits - 1)
                visit ((int) word * 64 + std::countr_zero (bits));
        }
    }

private:
    std::array<std::atomic<std::uint64_t>, (numParameters + 63) / 64> words {};
};

}
