#pragma once

#include "base/SharedRandom.h"

namespace norx
{

/** A whole number from -range to range, each as probable. */
inline int randomDeviation (int range) noexcept
{
    return range <= 0 ? 0 : static_cast<int> (nextSharedRandom() % (2u * static_cast<unsigned> (range) + 1u)) - range;
}

}
