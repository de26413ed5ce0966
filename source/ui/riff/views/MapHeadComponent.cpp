#include "ui/riff/views/MapHeadComponent.h"

namespace norx
{

MapHeadComponent::MapHeadComponent (RiffEditorContext& contextToUse, PlayFollower& positionToSet)
    : RiffHorizontalComponent (contextToUse), position (positionToSet)
{
}

TickRange MapHeadComponent::getLoop() const
{
    return drag.has_value() ? drag->loop : TickRange { context.riff.loopStart, context.riff.loopEnd };
}

int MapHeadComponent::snap (int tick) const
{
    const int inside = juce::jlimit (0, context.riff.getLengthInTicks(), tick);
    return context.riffer.snapToGrid
             ? std::min (context.riffer.getGrid().quantizeTick (inside), context.riff.getLengthInTicks())
             : inside;
}

//==== hover
MapHeadComponent::Target MapHeadComponent::findTarget (juce::Point<int> point) const
{
    if (position.isLocked())
        return Target::none;

    if (! loopRow.contains (point.y))
        return playRow.contains (point.y) ? Target::playPosition : Target::none;

    if (const auto loop = getLoop(); loop.getLength() > 0)
    {
        constexpr float reach = 5.0f;
        const auto endX = std::min ((float) getWidth() - 1.0f, tickToX (loop.last));

        if (const auto edge = findNearEdge ((float) point.x, tickToX (loop.first), endX, reach); edge != Edge::none)
            return edge == Edge::first ? Target::loopStart : Target::loopEnd;
    }

    return Target::newLoop;
}

void MapHeadComponent::setTarget (Target newTarget)
{
    if (drag.has_value() || std::exchange (target, newTarget) == newTarget)
        return;

    setMouseCursor (makeToolCursor (target == Target::none           ? EditTool::Select
                                    : target == Target::playPosition ? EditTool::Move
                                    : target == Target::newLoop      ? EditTool::Draw
                                                                     : EditTool::LengthDrag));
    repaint (0, loopRow.getStart(), getWidth(), loopRow.getLength());
}

void MapHeadComponent::mouseMove (const juce::MouseEvent& e) { setTarget (findTarget (e.getPosition())); }

//==== dragging
void MapHeadComponent::mouseDown (const juce::MouseEvent& e)
{
    cancelGesture();
    mouseMove (e);

    if (target == Target::none)
        return;

    const auto loop = getLoop();
    const int tick = target == Target::loopStart ? loop.first
                   : target == Target::loopEnd   ? loop.last
                                                 : snap (tickAt (e.x));
    drag = Drag { e.x, tick, loop, loop, tick };

    if (target == Target::playPosition)
        dragTo (tick);
}

void MapHeadComponent::mouseDrag (const juce::MouseEvent& e)
{
    if (! drag.has_value() || ! e.mouseWasDraggedSinceMouseDown())
        return;

    if (position.isLocked())
        return cancelGesture();

    const int xInView = e.x + getX();
    drag->side = xInView < 0 ? -1 : xInView > getParentWidth() ? 1 : 0;

    if (drag->side == 0)
    {
        stopTimer();

        const bool grabbedEdge = target == Target::loopStart || target == Target::loopEnd;
        const int tick = grabbedEdge ? drag->pressTick + (int) widthToTicks (e.x - drag->pressX) : tickAt (e.x);
        dragTo (e.x == drag->pressX ? drag->pressTick : snap (tick));
    }
    else if (! isTimerRunning())
    {
        startTimer (20);
    }
}

void MapHeadComponent::dragTo (int tick)
{
    auto& loop = drag->loop;
    drag->tick = tick;

    if (target == Target::playPosition)
        return position.hold (std::min (tick, context.riff.getLengthInTicks() - 1));

    if (tick == drag->pressTick)
        loop = drag->pressedLoop;
    else if (target == Target::loopStart)
        drag->tick = loop.first = std::min (tick, loop.last);
    else if (target == Target::loopEnd)
        drag->tick = loop.last = std::max (tick, loop.first);
    else
        loop = { std::min (tick, drag->pressTick), std::max (tick, drag->pressTick) };

    repaint();
}

void MapHeadComponent::timerCallback()
{
    const int step = std::max (25, (int) gridWidth() + 1);
    const int tick = drag->tick + drag->side * juce::roundToInt (widthToTicks (step));

    if (target == Target::playPosition)
    {
        dragTo (std::max (0, tick));
    }
    else
    {
        context.stopFollowingPlayback();
        dragTo (snap (tick));
    }

    scrollToEdge (drag->tick, drag->side);
}

/** Only ever towards that side: a pointer that left in a leap has left its tick behind, in the middle of the view. */
void MapHeadComponent::scrollToEdge (int tick, int side)
{
    const int x = juce::roundToInt (tickToX (tick));

    if (side != 0)
        setViewPositionX (side < 0 ? std::min (-getX(), x - RiffZoom::margin)
                                   : std::max (-getX(), x + RiffZoom::margin - getParentWidth()));
}

void MapHeadComponent::mouseUp (const juce::MouseEvent& e)
{
    if (drag.has_value() && ! position.isLocked())
    {
        scrollToEdge (drag->tick, drag->side);

        if (target == Target::playPosition)
            position.locate (context.playPosition);
        else if (drag->loop != TickRange { context.riff.loopStart, context.riff.loopEnd })
            context.riffer.setLoopRange (drag->loop);
    }

    cancelGesture();
    mouseMove (e);
}

void MapHeadComponent::cancelGesture()
{
    stopTimer();

    if (std::exchange (drag, std::nullopt).has_value())
    {
        position.release();
        repaint();
    }
}

}
