/*
 * Gathers a freehand line as pixel heights keyed by tick and turns it into controller values.
 * extendTo feeds the map while the pointer moves, and getVisiblePoints converts the map to values.
 * getReducedPoints starts from those and, off the grid, thins them to the bends worth keeping.
 */
#include "ui/riff/lanes/controllers/CCLaneShape.h"

namespace norx
{

CCLaneShape::CCLaneShape (const LaneGeometry& viewToUse)
    : view (viewToUse), stairMode (view.getContext().riffer.snapToGrid)
{
}

void CCLaneShape::extendTo (juce::Point<int> pointer)
{
    const auto& context = view.getContext();
    const int tick = std::clamp ((int) view.xToTick (pointer.x), 0, context.riff.getLengthInTicks() - 1);

    if (stairMode)
    {
        heights[context.riffer.getGrid().floorToGrid (tick)] = pointer.y;
        return;
    }

    // Only ticks strictly between the two positions go: from 10 to 14 erases 11 to 13. With equal
    // ticks the two bounds would cross.
    if (! heights.empty() && tick != lastTick)
        heights.erase (heights.upper_bound (std::min (tick, lastTick)),
                       heights.lower_bound (std::max (tick, lastTick)));

    heights[lastTick = tick] = pointer.y;
}

std::vector<ControlValue> CCLaneShape::getVisiblePoints() const
{
    std::vector<ControlValue> points;

    for (const auto& [tick, y] : heights)
        points.push_back ({ tick, view.yToValue ((float) y) });

    return points;
}

std::vector<ControlValue> CCLaneShape::getReducedPoints() const
{
    const auto all = getVisiblePoints();

    if (stairMode || all.size() < 2)
        return all;

    std::vector<juce::Point<float>> stroke;

    for (const auto& [tick, y] : heights)
        stroke.push_back ({ view.tickToX (tick), (float) y });

    const auto directionAfter = [&] (size_t i) {
        return std::atan2 (stroke[i + 1].y - stroke[i].y, stroke[i + 1].x - stroke[i].x);
    };

    constexpr float leastTurn = 0.05f, leastDistance = 80.0f;
    std::vector<ControlValue> kept { all.front() };

    // A bend is kept if it turns at least 0.05 radians from the direction after the last kept
    // point and lies over 80 pixels away from it.
    for (size_t i = 1, last = 0; all.size() > 3 && i + 1 < all.size(); ++i)
        if (std::abs (directionAfter (i) - directionAfter (last)) >= leastTurn
            && stroke[i].getDistanceFrom (stroke[last]) > leastDistance)
            kept.push_back (all[last = i]);

    kept.push_back (all.back());
    return kept;
}

}
