/*
 * Finds what the pointer hits in a lane. findLaneHover hands the velocity lane to
 * velocityElementAt, which picks from a small rectangle around the pointer. In other lanes it
 * scans the points near the pointer from left to right and fills in the point and the segment
 * separately. A handle counts only where offersHandle finds room for it.
 */
#include "ui/riff/lanes/controllers/LaneHover.h"

namespace norx
{

bool offersHandle (const LaneGeometry& view, const ControlPoint& point)
{
    return point.showsHandle()
        && view.pointToScreen (point.getPosition()).getDistanceFrom (view.pointToScreen (point.next->getPosition()))
               > 25.0f;
}

static std::shared_ptr<QvRiffElementBase> velocityElementAt (const LaneGeometry& view, juce::Point<float> pointer)
{
    // Up is negative in pixels, so the negated reach gives a positive distance in values.
    const auto value = view.yToValue (pointer.y), reach = view.valueDeltaForPixels (-velocityHeadReach);
    const auto candidates = view.getContext().riff.getVelocityLane().elementsInRect (
        view.xToTick (pointer.x - velocityHeadReach), view.xToTick (pointer.x + velocityHeadReach), value - reach,
        value + reach);

    if (candidates.empty())
        return nullptr;

    // false sorts before true, so a selected element wins over a nearer unselected one; distance
    // decides among equals.
    auto* nearest = std::ranges::min (candidates, {}, [&] (const QvRiffElementBase* e) {
        return std::pair (! e->selected,
                          view.pointToScreen ({ e->begin, (float) e->velocity }).getDistanceFrom (pointer));
    });

    if (auto note = asNote (*nearest))
        return note;

    return asStrumBlock (*nearest);
}

LaneHover findLaneHover (const LaneGeometry& view, juce::Point<float> pointer)
{
    LaneHover hover;

    if (view.isVelocity())
    {
        hover.element = velocityElementAt (view, pointer);
        return hover;
    }

    constexpr float scanned = 4.0f, reach = 8.0f;
    const auto isNear = [&] (ControlValue at) { return view.pointToScreen (at).getDistanceFrom (pointer) < reach; };
    const auto& points = view.getController().getPoints();
    auto next = view.getController().lowerBound ((int) view.xToTick (pointer.x - scanned));

    if (next != points.begin())
        --next;                 // its segment reaches under the pointer

    for (; next != points.end() && view.tickToX ((*next)->tick) <= pointer.x + scanned; ++next)
    {
        const auto& point = *next;

        if (hover.point == nullptr && isNear (point->getPosition()))
            hover.point = point;

        // Later points overwrite earlier ones, so what remains is the last segment with a handle
        // that begins at or before the pointer, and overHandle belongs to it.
        if ((float) point->tick <= view.xToTick (pointer.x) && offersHandle (view, *point))
        {
            hover.segment = point;
            hover.overHandle = isNear (point->handleDisplayPoint());
        }
    }

    return hover;
}

}
