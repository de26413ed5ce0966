#pragma once

#include "ui/riff/common/RiffEditorContext.h"
#include "ui/riff/common/TimeMarks.h"

namespace norx
{

/** The base of all that lies along the riff's time line: note maps, lanes and ruler. */
class RiffHorizontalComponent
{
public:
    explicit RiffHorizontalComponent (RiffEditorContext& contextToUse) : context (contextToUse) {}

    float tickToX (double tick) const { return (float) (tick * scale() + RiffZoom::margin); }
    float xToTick (double x) const { return (float) ((x - RiffZoom::margin) / scale()); }
    float ticksToWidth (double ticks) const { return (float) (ticks * scale()); }
    float widthToTicks (double width) const { return (float) (width / scale()); }

    float barWidth() const { return ticksToWidth (context.riffer.getTicksPerBar()); }
    float gridWidth() const { return ticksToWidth (context.riffer.getGridTicks()); }

    /** How far a drag moves a selection, by what lay at a tick when it was pressed: onto the grid, while that is on, and
        not out of the riff. A hand that goes up or down only wavers sideways, and moves nothing in time. */
    int getTicksDragged (int grabbedTick, TickRange selected, juce::Point<int> distance) const;

    /** The whole riff with both margins. */
    int getContentWidth() const;

    /** All that a paint has to look at: the ticks under the clip region, and as far to either side as an element's
        drawing may reach beyond its own ticks. Never negative. */
    TickRange getTicksToPaint (const juce::Graphics&, int reachInPixels = 0) const;

    /** The opposite, for a repaint: the pixels of a span, and so many more on all sides. */
    juce::Rectangle<int> getAreaOf (TickRange, juce::Range<int> rows, int reachInPixels = 0) const;

    TimeMarks getTimeMarks (TickRange) const;

    /** Step, beat and bar lines, throughout the clip region. */
    void paintGridLines (juce::Graphics&, const RiffColourScheme&) const;

protected:
    ~RiffHorizontalComponent() = default;

    RiffEditorContext& context;

private:
    double scale() const { return context.zoom.getPixelsPerTick(); }
};

}
