/*
 * Searches and changes a plain list of steps that stands in order of insertion, not of time. A new
 * stroke pushes others aside, whereas a lengthened one stops before them.
 */
#include "ui/performance/strum/StepEditing.h"

#include "performance/generators/StrumGrid.h"

namespace norx
{

namespace
{

constexpr int firstStringLane = 8;

// A note without a lane counts as no string, because an empty optional compares below every
// number.
bool areSingleStrings (int note, int otherNote)
{
    return findStrumLane (note) >= firstStringLane && findStrumLane (otherNote) >= firstStringLane;
}

}

std::optional<int> findStrumLane (int note)
{
    const auto lane = std::ranges::find (strumLanes, note, &StrumLane::note);
    return lane != strumLanes.end() ? std::optional ((int) (lane - strumLanes.begin())) : std::nullopt;
}

std::optional<size_t> findStep (const StrumSteps& steps, int note, int column)
{
    for (size_t index = 0; index < steps.size(); ++index)
        if (const auto& step = steps[index]; step.note == note && step.begin <= column && column <= step.end)
            return index;
    return {};
}

// The caller first makes sure that the note has no step in this column, as single strings don't
// displace even themselves.
void insertStep (StrumSteps& steps, int note, int column, int velocity)
{
    // Removing comes first, so that the cut below leaves at least one column: a stroke from 2 to 6
    // ends at 3 when another is inserted at 4.
    std::erase_if (steps, [=] (auto& step) { return step.begin == column && ! areSingleStrings (note, step.note); });

    for (auto& step : steps)
        if (step.begin < column && column <= step.end && ! areSingleStrings (note, step.note))
            step.end = column - 1;

    steps.push_back ({ note, velocity, column, column });
}

void setStepEnd (StrumSteps& steps, size_t index, int column)
{
    auto& step = steps[index];
    const auto isInTheWay = [&] (const StrumStep& other) {
        const auto mayOverlap = other.note != step.note && areSingleStrings (other.note, step.note);
        return step.begin < other.begin && other.begin <= column && ! mayOverlap;
    };

    // Shortening needs no check. With a stroke at 6 in its way, a step from 2 may end at 5, while
    // 6 leaves its end unchanged.
    if (column >= step.begin && (column < step.end || std::ranges::none_of (steps, isInTheWay)))
        step.end = column;
}

}
