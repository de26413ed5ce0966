/*
 * Shapes the way from a lane point to the next: handleFor() turns the two stored proportions into
 * a handle, and the curve and the drawn handle build on it. Whatever goes through getHandle()
 * dereferences next, so it needs a point that has a successor.
 */
#include "riff/model/ControlPoint.h"

#include "riff/model/RiffContext.h"

namespace norx
{

ControlPointPtr ControlPoint::clone (RiffContext& context) const
{
    auto copy = context.makeControlPoint (laneIndex, tick, value, curveType);
    copy->curveTickProportion = curveTickProportion;
    copy->curveValueProportion = curveValueProportion;
    return copy;
}

ControlValue ControlPoint::handleFor (ControlValue target) const
{
    if (curveType != curve)
        return { (int) (((juce::int64) tick + target.tick) / 2), value };

    return { (int) ((float) (target.tick - tick) * curveTickProportion + (float) tick),
             (target.value - value) * curveValueProportion + value };
}

bool ControlPoint::showsHandle() const
{
    return next != nullptr && next->tick >= tick + 4 && std::abs (value - next->value) > 2.0f;
}

ControlValue ControlPoint::curveAt (float x) const
{
    // The handle takes the place of both inner points, so their weights are added: at x = 0.5 it
    // counts 0.75 and each end 0.125.
    const float u = 1.0f - x, w = 3.0f * (u * x * x + u * u * x);
    const auto blend = [=] (float from, float via, float to) { return w * via + u * u * u * from + x * x * x * to; };
    const auto handle = getHandle();

    return { (int) blend ((float) tick, (float) handle.tick, (float) next->tick),
             blend (value, handle.value, next->value) };
}

ControlValue ControlPoint::handleDisplayPoint() const
{
    if (curveType != curve)
        return getHandle();

    // Two points on one tick would divide by zero, so the middle of the curve is taken for them.
    const float x = next->tick > tick ? (float) (getHandle().tick - tick) / (float) (next->tick - tick) : 0.5f;
    return curveAt (std::clamp (x, 0.1f, 0.9f));
}

}
