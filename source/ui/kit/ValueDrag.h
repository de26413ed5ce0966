#pragma once

#include <algorithm>
#include <cmath>

namespace norx
{

/** The arithmetic of dragging a value: made at the press, then asked with the distance from there. Distances are in
    pixels and positive towards the maximum. */
struct ValueDrag
{
    double start = 0.0, minimum = 0.0, maximum = 1.0;
    double extent = 100.0;          // the distance that crosses the whole range
    bool logarithmic = false;       // equal distances are equal factors; a range that reaches 0 is dragged linearly
    double skew = 1.0;              // of a slider: below 1, its lower values take more of the way

    bool movesByFactors() const noexcept { return logarithmic && minimum > 0.0; }

    /** What the distance adds, or the factor that it stands for, whether or not the range has room for it. */
    double getChange (double distance) const noexcept
    {
        const auto share = extent > 0.0 ? distance / extent : 0.0;
        return movesByFactors() ? std::pow (maximum / minimum, share) : (maximum - minimum) * share;
    }

    double getValue (double distance) const noexcept
    {
        if (skew != 1.0 && ! movesByFactors() && extent > 0.0)
        {
            const auto place = std::pow ((start - minimum) / (maximum - minimum), skew) + distance / extent;
            return minimum + (maximum - minimum) * std::pow (std::clamp (place, 0.0, 1.0), 1.0 / skew);
        }

        const auto moved = movesByFactors() ? start * getChange (distance) : start + getChange (distance);
        return std::max (minimum, std::min (moved, maximum));
    }
};

}
