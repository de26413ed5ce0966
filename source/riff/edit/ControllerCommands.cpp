// RiffEditCommands: controller points.

#include "riff/edit/ElementActions.h"

namespace norx
{

/** The velocity lane has none. */
static bool holdsPoints (int lane) { return juce::isPositiveAndBelow (lane, ControllerLane::count); }

static ControlPointList thoseInLane (const QvRiff& riff, int lane, ControlPointList points)
{
    std::erase_if (points, [&] (const auto& point) { return point->laneIndex != lane || ! isPresent (riff, *point); });
    return points;
}

template <typename Edit>
static void changePoints (RiffEditCommands& commands, int lane, const ControlPointList& points, Merge merge, Edit edit)
{
    changeEach (commands, thoseInLane (commands.getRiff(), lane, points), merge,
                [&] (auto&, PointState& state) { edit (state); });
}

//==== coming and going
void RiffEditCommands::addCCPoint (int lane, const ControlPointPtr& point) { addCCPoints (lane, { point }); }
void RiffEditCommands::deleteCCPoint (int lane, const ControlPointPtr& point) { deleteCCPoints (lane, { point }); }

void RiffEditCommands::addCCPoints (int lane, const ControlPointList& points)
{
    if (! holdsPoints (lane))
        return;

    for (const auto& point : points)
        point->laneIndex = lane;
    addAll (*this, points);
}

ControlPointList RiffEditCommands::addCCCurve (int lane, int curveType, int lastCurveType,
                                               const std::vector<ControlValue>& values)
{
    ControlPointList points;
    for (const auto& at : values)
        points.push_back (
            context.makeControlPoint (lane, at.tick, at.value, &at == &values.back() ? lastCurveType : curveType));
    addCCPoints (lane, points);
    return points;
}

void RiffEditCommands::deleteCCPoints (int lane, const ControlPointList& points)
{
    deleteAll (*this, thoseInLane (riff, lane, points));
}

void RiffEditCommands::deleteCCPointsInRange (int lane, TickRange range)
{
    if (holdsPoints (lane))
        deleteAll (*this, riff.getController (lane)->pointsInRange (range.first, range.last));
}

void RiffEditCommands::keepCurvesBeside (int lane, const ControlPointList& coming)
{
    const auto &first = *coming.front(), &last = *coming.back();
    const auto& controller = *riff.getController (lane);
    const auto shapeOf = [] (const ControlPoint& point) {
        return std::tuple (point.value, point.curveType, point.curveTickProportion, point.curveValueProportion);
    };

    for (const auto& end : controller.pointsInRange (first.tick, first.tick))
        if (const auto* start = end->previous; start != nullptr && start->curveType != ControlPoint::step
                                               && start->tick < first.tick - 1 && end->value != first.value)
            moveCCPointsInTime (lane, { end }, -1);

    if (first.tick == last.tick)
        return;

    // The last of some steps is a step, too, and replaces another, unless it meets its own phrase.
    const bool endsCurve = coming[coming.size() - 2]->curveType != ControlPoint::step;
    for (const auto& start : controller.pointsInRange (last.tick, last.tick))
        if (start->next != nullptr && start->next->tick > last.tick + 1 && shapeOf (*start) != shapeOf (last)
            && (endsCurve || start->curveType != ControlPoint::step || start->value == first.value))
            moveCCPointsInTime (lane, { start }, 1);
}

int RiffEditCommands::pasteCCPoints (const ControlPointList& points, int tick, int lane,
                                     const std::set<int>& ticksToClear)
{
    if (points.empty() || ! holdsPoints (lane) || ! holdsPoints (points.front()->laneIndex))
        return 0;

    const auto &source = *riff.getController (points.front()->laneIndex), &target = *riff.getController (lane);
    const int offset = tick - points.front()->tick;

    for (const auto& point : points)
    {
        point->tick += offset;
        if (source.minValue != target.minValue || source.maxValue != target.maxValue)
            point->value =
                juce::jmap (point->value, source.minValue, source.maxValue, target.minValue, target.maxValue);
    }

    if (ticksToClear.empty())
    {
        keepCurvesBeside (lane, points);
        deleteCCPointsInRange (lane, makeTickRange (points.front()->tick, points.back()->tick));
    }
    else
    {
        auto inTheWay = target.getPoints();
        std::erase_if (inTheWay, [&] (const auto& point) { return ! ticksToClear.contains (point->tick); });
        deleteAll (*this, std::move (inTheWay));
    }

    addCCPoints (lane, points);
    return points.back()->tick;
}

//==== changing
void RiffEditCommands::moveCCPoint (int lane, const ControlPointPtr& point, ControlValue to)
{
    changePoints (*this, lane, { point }, Merge::position, [=] (PointState& state) {
        state.tick = to.tick;
        state.value = to.value;
    });
}

void RiffEditCommands::moveCCPointsInTime (int lane, const ControlPointList& points, int tickDelta)
{
    changePoints (*this, lane, points, Merge::time, [=] (PointState& state) { state.tick += tickDelta; });
}

void RiffEditCommands::moveCCAnchorPoint (int lane, const ControlPointPtr& point, ControlValue handle)
{
    changePoints (*this, lane, { point }, Merge::handle, [&] (PointState& state) {
        state.bendThrough (handle, (point->next != nullptr ? *point->next : *point).getPosition());
    });
}

void RiffEditCommands::shiftCCPointsValue (int lane, const ControlPointList& points, float change)
{
    changePoints (*this, lane, points, Merge::value, [&, controller = riff.getController (lane)] (PointState& state) {
        state.value = std::clamp (state.value + change, controller->minValue, controller->maxValue);
    });
}

void RiffEditCommands::resetCCPointsValue (int lane, const ControlPointList& points)
{
    changePoints (*this, lane, points, Merge::never, [] (PointState& state) { state.value = 0.0f; });
}

void RiffEditCommands::changeCCPointsCurve (int lane, const ControlPointList& points, int curveType)
{
    changePoints (*this, lane, points, Merge::never, [=] (PointState& state) { state.curveType = curveType; });
}

void RiffEditCommands::quantizeCCPoints (const ControlPointList& points, std::span<const int> groovePoints)
{
    if (points.empty())
        return;

    const int lane = points.front()->laneIndex;
    auto listed = thoseInLane (riff, lane, points);
    const auto grid = context.getGrid();
    const auto targetOf = [&] (auto& point) { return grid.quantizeTick (point.tick, groovePoints); };
    ControlPointList kept, lost;

    // Curves that meet a tick apart, one of them on its grid line, stay so.
    const auto isOnLine = [&] (const ControlPoint* other, int tick) {
        return other != nullptr && std::abs (other->tick - tick) == 1 && targetOf (*other) == other->tick;
    };
    std::erase_if (listed, [&] (const auto& point) {
        return isOnLine (point->previous, point->tick) || isOnLine (point->next, point->tick);
    });

    // Of those that land on one tick the last one wins, also over a point that lay there and wasn't asked to move.
    for (size_t i = 0; i < listed.size(); ++i)
    {
        const int target = targetOf (*listed[i]);
        const bool wins = i + 1 == listed.size() || targetOf (*listed[i + 1]) != target;
        (wins ? kept : lost).push_back (listed[i]);

        if (wins && target != listed[i]->tick)
            std::ranges::copy (riff.getController (lane)->pointsInRange (target, target), std::back_inserter (lost));
    }

    deleteAll (*this, std::move (lost));
    changePoints (*this, lane, kept, Merge::never, [&] (PointState& state) { state.tick = targetOf (state); });
}

}
