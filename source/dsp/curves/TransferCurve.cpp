/*
 * Keeps the breakpoints in order of x and has the knee curve rebuilt after each new one, so that
 * tables can be sampled from it.
 */
#include "dsp/curves/TransferCurve.h"

#include <algorithm>

namespace norx
{

TransferCurve::TransferCurve (float xMin, float, float xMax, float, float kneeFactor, float step)
    : knee (xMin, xMax, kneeFactor, KneeCurve::Corners::merged), range { xMin, xMax, step }
{
}

void TransferCurve::addPoint (float x, float y)
{
    points.push_back ({ x, y });
    std::stable_sort (points.begin(), points.end(), [] (CurvePoint a, CurvePoint b) { return a.x < b.x; });
    knee.rebuild (points);
}

std::unique_ptr<CurveLookupTable> TransferCurve::sampleTable() const
{
    // Needs at least one point, since front() of an empty list is undefined.
    auto values = knee.sample (points.front(), range);
    values.insert (values.begin(), range.xMin);
    // Where the curve ends before the range, its last value holds. From -1 to 1 in steps of 0.5
    // there are 5 entries.
    values.resize (range.countEntries(), values.back());
    return std::make_unique<CurveLookupTable> (std::move (values), range.xMin, range.step);
}

std::unique_ptr<CurveLookupTable> TransferCurve::sampleGainTable() const
{
    return knee.sampleGains (points.front(), range);
}

}
