#pragma once

#include <cstdint>

namespace norx
{

/** The dice of the whole instrument: every random choice of every instance takes the next number of one sequence.
    Any thread, no lock. */
std::uint32_t nextSharedRandom() noexcept;

/** An index below count, each as probable as its weight says. 0 when there is nothing to choose from. */
int pickWeightedRandomIndex (int count, const int* weights) noexcept;

}
