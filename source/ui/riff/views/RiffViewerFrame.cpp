#include "ui/riff/views/RiffViewerFrame.h"

#include "ui/kit/looks/Palette.h"

namespace norx
{

namespace
{

constexpr int border = RiffViewerLayout::border, markerSize = 11;

}

RiffViewerFrame::RiffViewerFrame (const RiffViewerLayout& layoutToFrame) : layout (layoutToFrame)
{
    setInterceptsMouseClicks (false, false);

    constexpr float size = markerSize, half = size / 2;
    marker.startNewSubPath (0.0f, 0.0f);
    marker.lineTo (size, 0.0f);
    marker.lineTo (size, half);
    marker.lineTo (half, size);
    marker.lineTo (0.0f, half);
    marker.closeSubPath();
}

juce::Rectangle<int> RiffViewerFrame::getCursorArea() const
{
    const int left = cursorX - markerSize / 2, top = layout.ruler.getY() + 43;

    if (! layout.ruler.getHorizontalRange().contains (left))
        return {};

    return { left, top, markerSize, std::max (layout.map.getBottom(), layout.controllerLane.getBottom()) - top };
}

void RiffViewerFrame::repaintCursor() { repaint (getCursorArea().expanded (1)); }

void RiffViewerFrame::setPlayCursorX (int x)
{
    if (x == cursorX)
        return;

    repaintCursor();
    cursorX = x;
    repaintCursor();
}

void RiffViewerFrame::paint (juce::Graphics& g)
{
    paintBorders (g);

    if (const auto area = getCursorArea(); ! area.isEmpty())
    {
        g.setColour (Palette::red);
        g.fillPath (marker, juce::AffineTransform::translation (area.getPosition()));
        g.fillRect (area.withX (cursorX).withWidth (1));
    }
}

void RiffViewerFrame::paintBorders (juce::Graphics& g) const
{
    const int right = layout.map.getRight() + 31;
    const auto block = juce::Rectangle<int> (right, layout.map.getBottom() + border).reduced (border);

    const auto surround = [&] (juce::Rectangle<int> pane) {
        if (! pane.isEmpty())
            g.drawRoundedRectangle (pane.expanded (border / 2).toFloat(), 9.0f, (float) border);
    };

    g.setColour (juce::Colours::black);
    surround (block);
    surround (layout.controllerLane.withX (block.getX()).withWidth (block.getWidth()));
    surround (layout.rightPane);

    const int top = layout.ruler.getY() + 25;
    const int bottom = std::max (layout.map.getBottom(), layout.controllerLane.getBottom());
    g.fillRect (block.withY (top).withHeight (1));
    g.fillRect (layout.map.getX() - 1, top, 1, bottom - top);
    g.fillRect (layout.map.getRight(), top, 1, bottom - top);
    g.fillRect (RiffViewerLayout::leftOf (layout.chordLane).removeFromBottom (1));

    if (! layout.instrument.isEmpty())
        g.fillRect (block.withY (layout.instrument.getBottom()).withHeight (1));
}

}
