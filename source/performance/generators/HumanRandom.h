#pragma once

#include "base/SharedRandom.h"

namespace norx
{

/** A whole number from -range to range, each as probable. */
inline int randomDeviation (int range) noexcept
{
    return range <= 0 ? 0 : (int) (nextSharedRandom() % (2u * (unsigned) range + 1u)) - range;
}

}
