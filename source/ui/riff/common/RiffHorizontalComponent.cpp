#include "ui/riff/common/RiffHorizontalComponent.h"

namespace norx
{

int RiffHorizontalComponent::getTicksDragged (int grabbedTick, TickRange selected, juce::Point<int> distance) const
{
    const auto grid = context.riffer.getGrid();
    const int wanted = (int) widthToTicks (distance.x), length = context.riff.getLengthInTicks();

    if (std::abs (distance.x) < std::abs (distance.y) && 2 * std::abs (wanted) < grid.step.ticks)
        return 0;

    if (! context.riffer.snapToGrid)
        return selected.limitMove (wanted, length);

    const int line = grid.quantizeTick (grabbedTick + wanted);
    const int limit = grabbedTick + selected.limitMove (line - grabbedTick, length);
    const int target = limit > line ? grid.ceilToGrid (limit) : limit < line ? grid.floorToGrid (limit) : line;
    return keepDirection (target - grabbedTick, wanted);
}

int RiffHorizontalComponent::getContentWidth() const
{
    // A riff that was zoomed to fit must not get one pixel to scroll from the rounding of its scale.
    constexpr double rounding = 0.01;
    return (int) std::ceil (context.riff.getLengthInTicks() * scale() - rounding) + 2 * RiffZoom::margin;
}

TickRange RiffHorizontalComponent::getTicksToPaint (const juce::Graphics& g, int reachInPixels) const
{
    const auto area = g.getClipBounds().expanded (reachInPixels, 0);
    return makeTickRange (std::max (0, (int) xToTick (area.getX())), (int) xToTick (area.getRight()) + 1);
}

juce::Rectangle<int> RiffHorizontalComponent::getAreaOf (TickRange span, juce::Range<int> rows, int reachInPixels) const
{
    return juce::Rectangle<int>::leftTopRightBottom ((int) std::floor (tickToX (span.first)), rows.getStart(),
                                                     (int) tickToX (span.last) + 2, rows.getEnd())
        .expanded (reachInPixels);
}

TimeMarks RiffHorizontalComponent::getTimeMarks (TickRange stretch) const
{
    return findTimeMarks (context.riffer.getGrid(), context.riff.getMeasures(), context.zoom.getPixelsPerTick(),
                          stretch);
}

void RiffHorizontalComponent::paintGridLines (juce::Graphics& g, const RiffColourScheme& colours) const
{
    const auto area = g.getClipBounds();
    const auto marks = getTimeMarks (getTicksToPaint (g, 1));

    const auto paintLines = [&] (const std::vector<int>& ticks, juce::Colour colour) {
        g.setColour (colour);

        for (const int tick : ticks)
            g.fillRect ((int) tickToX (tick), area.getY(), 1, area.getHeight());
    };

    paintLines (marks.steps, colours.stepLine);
    paintLines (marks.beats, colours.beatLine);
    paintLines (marks.bars, colours.barLine);
}

}
