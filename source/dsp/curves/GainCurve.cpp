/*
 * Keeps the points of a single-corner curve and passes them to the knee, which rounds and samples
 * them.
 */
#include "dsp/curves/GainCurve.h"

#include <algorithm>

namespace norx
{

GainCurve::GainCurve (float xMin, float, float xMax, float, float kneeFactor, float step)
    : knee (xMin, xMax, kneeFactor, KneeCurve::Corners::single), range { xMin, xMax, step }
{
}

void GainCurve::setPoint (int index, float x, float y, bool rebuildNow)
{
    const auto place = (std::size_t) index;
    points.resize (std::max (points.size(), place + 1));
    points[place] = { x, y };
    if (rebuildNow)
        rebuild();
}

std::unique_ptr<CurveLookupTable> GainCurve::sampleGainTable() const
{
    // Needs at least one point: sampling starts from the first.
    return knee.sampleGains (points.front(), range);
}

}
