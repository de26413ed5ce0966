/*
 * Reads a curve between its evenly spaced values, by turning x into an interval and a part of it.
 * Both ways of reading need at least two values.
 */
#include "dsp/curves/CurveLookupTable.h"

#include <algorithm>
#include <cmath>

namespace norx
{

CurveLookupTable::CurveLookupTable (std::vector<double> tableValues, double firstPosition, double stepWidth)
    : values (std::move (tableValues)), firstX (firstPosition), inverseStep (1.0 / stepWidth)
{
}

double CurveLookupTable::interpolate (double x) const
{
    const auto last = (double) values.size() - 2.0;
    // Stops at the last interval, so that index + 1 exists. With three values at 0, 1 and 2, x =
    // 2.5 gives index 1 and part 1.5.
    const auto index = std::clamp ((x - firstX) * inverseStep, 0.0, last);
    return interpolateAt ((std::size_t) index, x);
}

double CurveLookupTable::interpolateHeld (double x) const
{
    const auto position = (x - firstX) * inverseStep;
    if (position >= (double) (values.size() - 1))
        return values.back();

    return interpolateAt (position > 0.0 ? (std::size_t) position : 0, x);
}

double CurveLookupTable::interpolateAt (std::size_t index, double x) const
{
    const auto part = (x - firstX) * inverseStep - (double) index;
    return values[index] + part * (values[index + 1] - values[index]);
}

}
