#pragma once

#include <cstddef>
#include <vector>

namespace norx
{

/** A curve in evenly spaced values, read by linear interpolation. */
class CurveLookupTable
{
public:
    CurveLookupTable (std::vector<double> tableValues, double firstPosition, double stepWidth);

    /** Beyond the ends the first and the last interval go on. */
    double interpolate (double x) const;
    /** Holds the last value beyond the end. */
    double interpolateHeld (double x) const;

    const std::vector<double>& getValues() const { return values; }
    double getStep() const { return 1.0 / inverseStep; }

private:
    double interpolateAt (std::size_t index, double x) const;

    std::vector<double> values;
    double firstX, inverseStep;
};

}
