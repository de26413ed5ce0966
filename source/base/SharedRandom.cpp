#include "base/SharedRandom.h"

#include <atomic>

namespace norx
{

namespace
{
std::atomic<std::uint32_t> stateX { 123456789 }, stateY { 362436069 }, stateZ { 521288629 };
}

std::uint32_t nextSharedRandom() noexcept
{
    // Marsaglia's xorshift96. Threads that meet here only shuffle the sequence a little more.
    constexpr auto relaxed = std::memory_order_relaxed;
    auto t = stateX.load (relaxed);
    t ^= t << 16;
    t ^= t >> 5;
    t ^= t << 1;

    const auto x = stateY.load (relaxed), y = stateZ.load (relaxed);
    const auto z = t ^ x ^ y;
    stateX.store (x, relaxed);
    stateY.store (y, relaxed);
    stateZ.store (z, relaxed);
    return z;
}

int pickWeightedRandomIndex (int count, const int* weights) noexcept
{
    const auto random = nextSharedRandom();
    std::uint32_t total = 0;

    for (int i = 0; i < count; ++i)
        total += (std::uint32_t) weights[i];

    if (total == 0)
        return 0;

    const auto r = (int) (random % total);
    int sum = 0;

    for (int i = 0; i < count; ++i)
    {
        sum += weights[i];

        if (sum > r)
            return i;
    }

    return 0;
}

}
