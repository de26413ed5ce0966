/*
 * Draws a lane's curve, markers and labels, or the stems and heads of the velocity lane. For a
 * controller lane, collectPoints merges stored points with those of the preview into one list by
 * tick, from which drawCurve and drawMarkers work; drawLabels comes last, on top. Two tick ranges
 * steer this: ticksToPaint limits what is collected to the surroundings of the clip region, while
 * ticksInView decides on crowding and on which labels show. Slots other than the current one are
 * faint and have no rings or labels.
 */
#include "ui/riff/lanes/controllers/LanePainter.h"

namespace norx
{

/** With more points or heads in view than this, they run into each other and are drawn plainly. */
static constexpr int mostInDetail = 400;

// The initialisers build on each other: current gives alpha, alpha gives colour, and inView gives
// ticksInView. The members have to stay declared in that order, and slot needs an entry in the
// colour table.
LanePainter::LanePainter (juce::Graphics& graphics, const LaneGeometry& viewToUse, int slot, juce::Range<int> xInView)
    : g (graphics), view (viewToUse), current (slot == view.getContext().riff.topSlot), alpha (current ? 1.0f : 0.2f),
      colour (controllerSlotColours[slot].withAlpha (alpha)), inView (xInView),
      ticksInView { (int) view.xToTick (inView.getStart() - 4), (int) view.xToTick (inView.getEnd() + 4) + 1 },
      ticksToPaint (view.getTicksToPaint (g, reach))
{
}

void LanePainter::paint (const LaneHover& hover, const LanePreview& preview) const
{
    if (view.isVelocity())
        drawVelocityLane (hover.element.get());
    else if (current)
        drawPoints (hover, preview);
    else
        drawPoints ({}, {});
}

void LanePainter::drawDot (juce::Point<float> centre, float diameter, juce::Colour fill, juce::Colour ring) const
{
    const auto dot = juce::Rectangle<float> (diameter, diameter).withCentre (centre);

    // Two discs cost a fraction of a stroked ring.
    if (current)
    {
        g.setColour (ring);
        g.fillEllipse (dot.expanded (1.0f));
    }

    g.setColour (fill);
    g.fillEllipse (dot);
}

//==== controller lanes
/** Those to paint, and the nearest one beyond either end. */
LanePainter::Points LanePainter::collectPoints (const LanePreview& preview) const
{
    const auto& lane = view.getController();
    const auto stays = [&] (const ControlPoint& point) { return ! (preview.replaces && preview.replaces (point)); };
    Points points;

    const auto collect = [&] (auto begin, auto first, auto end, auto pointerOf, auto isShown) {
        // Steps back to the nearest shown point left of the range, so that a segment entering from
        // the left has its start. With points at 0, 10, 20, 30 and 40 and ticks 12 to 25 to paint,
        // the list gets 10, 20 and 30.
        while (first != begin && ! isShown (*pointerOf (*--first))) {}

        for (; first != end; ++first)
            if (isShown (*pointerOf (*first)) && points.emplace_back (pointerOf (*first))->tick > ticksToPaint.last)
                break;
    };

    collect (
        lane.getPoints().begin(), lane.lowerBound (ticksToPaint.first), lane.getPoints().end(),
        [] (const ControlPointPtr& point) { return point.get(); }, stays);
    const auto numOwn = (std::ptrdiff_t) points.size();

    collect (
        preview.points.begin(), std::ranges::lower_bound (preview.points, ticksToPaint.first, {}, &ControlPoint::tick),
        preview.points.end(), [] (const ControlPoint& point) { return &point; }, [] (auto&) { return true; });

    // The merge needs both halves in order of tick, so the preview has to come sorted. The list
    // only points into the lane and the preview; neither may change while it is in use.
    std::ranges::inplace_merge (points, points.begin() + numOwn, {}, &ControlPoint::tick);
    return points;
}

void LanePainter::drawPoints (const LaneHover& hover, const LanePreview& preview) const
{
    const auto points = collectPoints (preview);

    if (points.empty())
        return;

    const auto& lane = view.getController();
    const bool crowded = lane.lowerBound (ticksInView.last) - lane.lowerBound (ticksInView.first) > mostInDetail;
    drawCurve (points, crowded);
    drawMarkers (points, preview, crowded);

    if (hover.segment != nullptr && preview.points.empty() && offersHandle (view, *hover.segment))
        drawDot (view.pointToScreen (hover.segment->handleDisplayPoint()), 4.0f, Palette::darkGround, colour);

    if (current)
        drawLabels (hover, preview, crowded);
}

void LanePainter::drawCurve (const Points& points, bool crowded) const
{
    // In a lane whose values go below zero, the area is filled towards zero from either side, not
    // down to the bottom.
    const int thickness = current ? 2 : 1, baseline = view.valueToY (0.0f);
    const auto areaColour = colour.withAlpha (current ? 0.1f : 0.05f);
    auto at = view.pointToScreen (points.front()->getPosition());

    juce::Path line;
    float lineStart = 0.0f;

    // The line is stroked while still open and only then closed along the baseline and filled, so
    // that no outline runs down the sides. It reads at as the line's end, so it has to be called
    // before at moves on.
    const auto finishLine = [&] {
        if (line.isEmpty())
            return;

        g.setColour (colour);
        g.strokePath (line, juce::PathStrokeType ((float) thickness, juce::PathStrokeType::beveled));
        line.lineTo (at.x, (float) baseline);
        line.lineTo (lineStart, (float) baseline);
        line.closeSubPath();
        g.setColour (areaColour);
        g.fillPath (line);
        line.clear();
    };

    const auto lineTo = [&] (juce::Point<float> to, std::optional<juce::Point<float>> handle = {}) {
        if (line.isEmpty())
            line.startNewSubPath (lineStart = at.x, at.y);

        handle ? line.cubicTo (*handle, *handle, to) : line.lineTo (to);
        at = to;
    };

    // Where points crowd, a pixel column shows the range of its values: a path through all of them takes too long.
    std::optional<juce::Range<int>> column;

    const auto finishColumn = [&] (int endX) {
        // Clamping the baseline to the column finds the edge nearest to it. Where the column
        // crosses the baseline, the area has no height.
        const int x = (int) at.x, y = std::clamp (baseline, column->getStart(), column->getEnd());
        g.setColour (areaColour);
        g.fillRect (juce::Rectangle<int> ({ x, y }, { endX, baseline }));
        g.setColour (colour);
        g.fillRect (x, column->getStart() - thickness / 2, endX - x, column->getLength() + thickness);
        column.reset();
    };

    for (size_t i = 1; i < points.size(); ++i)
    {
        const auto &from = *points[i - 1], &next = *points[i];
        const auto to = view.pointToScreen (next.getPosition());

        if (crowded && to.x - at.x < 8.0f)
        {
            finishLine();
            // Points at x 10.2, 10.7 and 11.3 with y 50, 40 and 60 give one column at 10 that
            // reaches from 40 to 60. It takes in the y of the first point in the next column, so
            // that neighbouring columns join.
            column = column.value_or (juce::Range<int>::emptyRange ((int) at.y)).getUnionWith ((int) to.y);

            if ((int) to.x != (int) at.x)
                finishColumn ((int) to.x);

            at = to;
            continue;
        }

        // A longer gap goes back to the path, so a column that is still open has to be painted
        // first.
        if (column)
            finishColumn ((int) at.x + 1);

        // A step runs level to the next tick; the plain line further down then adds the jump.
        if (from.curveType == ControlPoint::step)
            lineTo (to.withY (at.y));

        // Asked of a copy, as a preview's points have other neighbours than the lane gave them.
        auto start = from, end = next;
        start.next = &end;

        if (from.curveType == ControlPoint::curve && start.showsHandle())
            lineTo (to, view.pointToScreen (start.getHandle()));
        else
            lineTo (to);
    }

    if (column)
        finishColumn ((int) at.x + 1);

    // The last value holds on to the right edge of the clip region, which also gives a lane with a
    // single point its line.
    if (const auto end = (float) g.getClipBounds().getRight(); at.x < end)
        lineTo (at.withX (end));

    finishLine();
}

void LanePainter::drawMarkers (const Points& points, const LanePreview& preview, bool crowded) const
{
    juce::Point<int> lastSpeck (-1, -1);

    for (size_t i = 0; i < points.size(); ++i)
    {
        const auto& point = *points[i];

        // A stroke shows as a bare line: its own points lie in the range that it replaces and are
        // passed over here too. Whoever sets isStroke has to set replaces as well.
        if (preview.isStroke && preview.replaces (point))
            continue;

        // For the first point, i - 1 wraps round to the largest size_t, which is out of range and
        // so counts as apart.
        const auto isApart = [&] (size_t other) {
            return other >= points.size() || view.ticksToWidth (std::abs (points[other]->tick - point.tick)) >= 8.0f;
        };

        const auto at = view.pointToScreen (point.getPosition());
        const bool selected = current && point.selected;

        if (! crowded || (isApart (i - 1) && isApart (i + 1)))
        {
            drawDot (at, 6.0f, selected ? juce::Colours::white : colour, selected ? colour : Palette::darkGround);
        }
        else if (selected && std::exchange (lastSpeck, at.toInt()) != at.toInt())
        {
            // Selected points that follow each other on the same pixel are painted once, as the
            // exchange above remembers the last position.
            g.setColour (juce::Colours::white);
            g.fillRect (lastSpeck.x - 1, lastSpeck.y - 1, 2, 2);
        }
    }
}

void LanePainter::drawLabels (const LaneHover& hover, const LanePreview& preview, bool crowded) const
{
    std::optional<ControlValue> first = preview.grabbed;

    if (preview.points.empty() && hover.point != nullptr)
        first = hover.point->getPosition();

    if (first)
        drawPointLabel (*first);

    std::optional<juce::Point<float>> last;

    const auto label = [&] (const ControlPoint& point) {
        if (! point.selected || ! ticksInView.contains (point.tick))
            return;

        const auto at = view.pointToScreen (point.getPosition());

        if (last && (crowded ? at.x - last->x : at.getDistanceFrom (*last)) < 30.0f)
            return;

        // Set even for a point that has its label already, so that those after it keep 30 pixels
        // away from that label too.
        last = at;

        if (first != point.getPosition())
            drawPointLabel (point.getPosition());
    };

    if (! preview.points.empty())
        std::ranges::for_each (preview.points, label);
    else
        for (const auto& point : view.getSelectedPoints())
            label (*point);
}

void LanePainter::drawPointLabel (ControlValue point) const
{
    const auto at = view.pointToScreen (point).toInt();
    // 63.7 shows as 64 in the bend lane and as 63 elsewhere.
    const int shown = view.lane == ControllerLane::bend ? juce::roundToInt (point.value) : (int) point.value;
    g.setColour (juce::Colours::white);
    g.drawText (juce::String (shown), at.x + 6, std::max (0, at.y - 22), reach - 6, 16, juce::Justification::bottomLeft,
                false);
}

//==== the velocity lane
void LanePainter::drawVelocityLane (const QvRiffElementBase* hovered) const
{
    const auto& lane = view.getContext().riff.getVelocityLane();
    const auto elements = lane.elementsNear ((float) ticksToPaint.first, (float) ticksToPaint.last);
    const bool crowded = firstBeginningFrom (lane.getElements(), ticksInView.last)
                           - firstBeginningFrom (lane.getElements(), ticksInView.first)
                       > mostInDetail;
    if (crowded)
        drawCrowdedVelocities (elements);
    else
        for (const bool selected : { false, true })
            for (const auto* element : elements)
                if (element->selected == selected)
                    drawVelocityElement (*element);

    for (const auto* element : elements)
        if (current && (element == hovered || (element->selected && ! crowded))
            && ticksInView.contains (element->begin))
            drawVelocityLabel (*element);
}

/** One stem for each pixel column, the loudest, and small heads. */
void LanePainter::drawCrowdedVelocities (const Elements& elements) const
{
    const int bottom = view.height - LaneGeometry::margin;

    for (auto next = elements.begin(); next != elements.end();)
    {
        const int x = (int) view.tickToX ((*next)->begin);
        // Relies on elements in order of begin: those of one pixel column then stand side by side,
        // and next jumps from group to group.
        const auto end = std::find_if (next, elements.end(), [&] (const QvRiffElementBase* element) {
            return (int) view.tickToX (element->begin) != x;
        });

        const int loudest = (*std::ranges::max_element (next, end, {}, &QvRiffElementBase::velocity))->velocity;
        const int top = view.valueToY ((float) loudest);

        g.setColour (getVelocityColour (loudest).withAlpha (alpha * 0.75f));
        g.fillRect (x, top, 1, bottom - top);

        // Outside the current slot this loop doesn't run, so next still has to be set to end after
        // it.
        for (; current && next != end; ++next)
        {
            g.setColour ((*next)->selected ? juce::Colours::white : getVelocityColour ((*next)->velocity));
            g.fillRect (x - 1, view.valueToY ((float) (*next)->velocity) - 1, 2, 3);
        }

        next = end;
    }
}

void LanePainter::drawVelocityElement (const QvRiffElementBase& element) const
{
    const auto at = view.pointToScreen ({ element.begin, (float) element.velocity });
    const auto own = getVelocityColour (element.velocity).withAlpha (alpha);
    const bool selected = current && element.selected;

    // The stem starts 4 pixels below the centre of the head. Near the bottom nothing is left of
    // it: with height 112, value 0 lies at 106 and the length would be -4.
    if (const auto length = (float) (view.height - LaneGeometry::margin) - (at.y + 4.0f); length > 0.0f)
    {
        g.setColour (own);
        g.fillRect (at.x - 1.0f, at.y + 4.0f, 2.0f, length);
    }

    drawDot (at, 7.0f, selected ? juce::Colours::white : own, selected ? own : Palette::darkGround);
}

void LanePainter::drawVelocityLabel (const QvRiffElementBase& element) const
{
    const auto at = view.pointToScreen ({ element.begin, (float) element.velocity }).toInt();
    g.setColour (juce::Colours::white);
    // The right limit is that of the view, not of the clip region, so that a partial repaint puts
    // the number in the same place.
    g.drawText (juce::String (element.velocity), std::max (0, std::min (at.x + 5, inView.getEnd() - 20)),
                std::max (0, at.y - 16), 20, 16, juce::Justification::centred, false);
}

}
