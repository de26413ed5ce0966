#include "ui/riff/views/RiffScrollBar.h"

#include "ui/kit/looks/Palette.h"

namespace norx
{

juce::Range<float> getThumbPixelRange (const juce::ScrollBar& bar)
{
    const auto length = bar.isVertical() ? bar.getHeight() : bar.getWidth();
    const auto scale = length / std::max (1.0, bar.getMaximumRangeLimit());
    return { (float) (bar.getCurrentRangeStart() * scale), (float) (bar.getCurrentRange().getEnd() * scale) };
}

void scrollByWheel (juce::ScrollBar& bar, const juce::MouseWheelDetails& wheel)
{
    if (wheel.deltaY != 0.0f)
        bar.setCurrentRangeStart (bar.getCurrentRangeStart() + (wheel.deltaY > 0.0f ? -50 : 50),
                                  juce::sendNotificationSync);
}

juce::Colour getThumbColour (const juce::ScrollBar& bar)
{
    return juce::Colours::white.withAlpha (bar.isMouseOverOrDragging() ? 0.2f : 0.12f);
}

//==============================================================================
RiffScrollBar::RiffScrollBar (bool upright) : ScrollBar (upright)
{
    setAutoHide (false);
    setOpaque (true);
}

void RiffScrollBar::paint (juce::Graphics& g)
{
    const auto thumb = getThumbPixelRange (*this);
    const auto area = getLocalBounds().toFloat();

    g.fillAll (isVertical() ? Palette::darkGround : juce::Colour (0xff1e1e1e));
    g.setColour (getThumbColour (*this));
    g.fillRect (isVertical() ? area.withY (thumb.getStart()).withHeight (thumb.getLength())
                             : area.withX (thumb.getStart()).withWidth (thumb.getLength()).reduced (1.0f));
}

Edge RiffScrollBar::findEdge (const juce::MouseEvent& e) const
{
    const auto thumb = getThumbPixelRange (*this);
    const auto isNear = [&] (float edge) { return std::abs (along (e.getPosition()) - juce::roundToInt (edge)) <= 4; };
    return isNear (thumb.getStart()) ? Edge::first : isNear (thumb.getEnd()) ? Edge::last : Edge::none;
}

void RiffScrollBar::mouseMove (const juce::MouseEvent& e)
{
    setMouseCursor (findEdge (e) == Edge::none ? juce::MouseCursor::NormalCursor
                    : isVertical()             ? juce::MouseCursor::UpDownResizeCursor
                                               : juce::MouseCursor::LeftRightResizeCursor);
}

void RiffScrollBar::mouseDown (const juce::MouseEvent& e)
{
    draggedEdge = findEdge (e);
    draggingThumb = false;
    thumbAtPress = getThumbPixelRange (*this);
    visibleStartAtPress = getCurrentRangeStart();

    if (draggedEdge != Edge::none)
        return;

    const auto position = (float) along (e.getPosition());

    if (e.getNumberOfClicks() == 2)
    {
        if (thumbAtPress.contains (position) && onDoubleClick != nullptr)
            onDoubleClick();
    }
    else if (thumbAtPress.contains (position))
    {
        draggingThumb = true;
    }
    else
    {
        const auto page = getCurrentRangeSize();
        scrollTo (visibleStartAtPress + (position < thumbAtPress.getStart() ? -page : page));
    }
}

void RiffScrollBar::mouseDrag (const juce::MouseEvent& e)
{
    const auto distance = (float) along (e.getOffsetFromDragStart());
    const auto travel = getLength() - thumbAtPress.getLength();

    if (draggedEdge != Edge::none)
    {
        dragEdge (distance);
    }
    else if (draggingThumb && travel > 0.0f)
    {
        const auto hidden = getMaximumRangeLimit() - getCurrentRangeSize();
        scrollTo (visibleStartAtPress + hidden * distance / travel);
    }
}

void RiffScrollBar::scrollTo (double newStart)
{
    juce::NullCheckedInvocation::invoke (onUserScroll);
    setCurrentRangeStart (newStart, juce::sendNotificationSync);
}

void RiffScrollBar::dragEdge (float distance)
{
    constexpr float shortest = 8.0f;
    auto start = thumbAtPress.getStart(), end = thumbAtPress.getEnd();

    if (draggedEdge == Edge::first)
        start = std::max (0.0f, std::min (start + distance, end - shortest));
    else
        end = std::min (getLength(), std::max (end + distance, start + shortest));

    if (onEdgeDrag != nullptr)
        onEdgeDrag ({ start / getLength(), end / getLength() }, draggedEdge == Edge::first);
}

void RiffScrollBar::mouseUp (const juce::MouseEvent&)
{
    draggedEdge = Edge::none;
    draggingThumb = false;
}

void RiffScrollBar::mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails& wheel)
{
    if (wheel.deltaY != 0.0f)
        juce::NullCheckedInvocation::invoke (onUserScroll);

    scrollByWheel (*this, wheel);
}

bool RiffScrollBar::keyPressed (const juce::KeyPress& key)
{
    if (key != juce::KeyPress::upKey && key != juce::KeyPress::downKey)
        return ScrollBar::keyPressed (key);

    if (keyStep != nullptr)
        scrollTo (getCurrentRangeStart() + (key == juce::KeyPress::upKey ? keyStep() : -keyStep()));

    return true;
}

}
