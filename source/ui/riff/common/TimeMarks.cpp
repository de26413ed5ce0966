#include "ui/riff/common/TimeMarks.h"

namespace norx
{

namespace
{

constexpr float leastStepSpacing = 14.0f, leastBeatLabelSpacing = 36.0f;

std::vector<int> multiplesIn (int step, TickRange stretch)
{
    std::vector<int> ticks;

    for (int tick = (stretch.first + step - 1) / step * step; tick <= stretch.last; tick += step)
        ticks.push_back (tick);

    return ticks;
}

}

TimeMarks findTimeMarks (const RiffGrid& grid, int numBars, float pixelsPerTick, TickRange stretch)
{
    const int bar = grid.signature.getTicksPerBar(), length = numBars * bar;
    const auto widthOf = [pixelsPerTick] (int ticks) { return (float) ticks * pixelsPerTick; };
    stretch = { std::max (0, stretch.first), std::min (length, stretch.last) };

    const auto leastBarSpacing = std::min (30.0f, leastStepSpacing * (float) grid.signature.numerator);
    int barStep = bar;

    while (widthOf (barStep) < leastBarSpacing && barStep < length)
        barStep *= 2;

    TimeMarks marks;
    marks.bars = multiplesIn (barStep, stretch);

    if (stretch.first <= length && stretch.last == length && length % barStep != 0)
        marks.bars.push_back (length);

    int step = grid.step.ticks;

    while (widthOf (step) < leastStepSpacing && step < bar)
        step *= 2;

    if (step > bar || widthOf (step) < leastStepSpacing)
        return marks;

    int beatStep = grid.signature.getTicksPerBeat();

    while (beatStep / step < (grid.step.triplet ? 3 : 1))
        beatStep *= 2;

    marks.steps = multiplesIn (step, stretch);
    marks.beats = multiplesIn (beatStep, stretch);
    std::erase_if (marks.beats, [bar] (int tick) { return tick % bar == 0; });
    marks.showBeatLabels = widthOf (beatStep) >= leastBeatLabelSpacing && beatStep < barStep;
    return marks;
}

}
