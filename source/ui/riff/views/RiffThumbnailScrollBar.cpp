/*
 * Lays the riff's picture over a horizontal scroll bar and outlines the thumb on top of it, while
 * scrolling and zooming stay with the base class.
 */
#include "ui/riff/views/RiffThumbnailScrollBar.h"

#include "ui/riff/common/RiffZoom.h"

namespace norx
{

RiffThumbnailScrollBar::RiffThumbnailScrollBar (RiffEditCommands& commands)
    : RiffScrollBar (false), thumbnail (commands)
{
    addAndMakeVisible (thumbnail);

    // Tab reaches it. A click doesn't: the arrow keys must go on moving the selected notes.
    setWantsKeyboardFocus (true);
    setMouseClickGrabsKeyboardFocus (false);
}

void RiffThumbnailScrollBar::resized()
{
    RiffScrollBar::resized();

    // A width of 500 and a range limit of 2000 give a share of 0.25. The share can't pass 1, and
    // the 1.0 prevents a division by zero.
    const auto share = getWidth() / std::max ({ 1.0, (double) getWidth(), getMaximumRangeLimit() });
    thumbnail.setBounds (getLocalBounds().reduced (juce::roundToInt (RiffZoom::margin * share), 0));
    repaint();
}

void RiffThumbnailScrollBar::paintOverChildren (juce::Graphics& g)
{
    const auto thumb = getThumbPixelRange (*this);

    g.setColour (juce::Colours::white.withAlpha (isMouseOverOrDragging() ? 1.0f : 0.3f));
    g.drawRect (thumb.getStart(), 0.0f, std::max (2.0f, thumb.getLength()), (float) getHeight());
}

}
