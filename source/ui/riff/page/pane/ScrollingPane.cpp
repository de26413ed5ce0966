#include "ui/riff/page/pane/ScrollingPane.h"

#include "ui/riff/views/RiffScrollBar.h"

namespace norx
{

ScrollingPane::ScrollingPane (QvViewPortContentComponent& column) : viewport (column, nullptr, &bar)
{
    setInterceptsMouseClicks (false, true);
    addAndMakeVisible (viewport);
    addAndMakeVisible (bar);
}

void ScrollingPane::resized()
{
    viewport.setBounds (0, 0, getWidth() - 20, getHeight());
    bar.setBounds (getWidth() - 13, 0, 6, getHeight());
    updateRange();
}

void ScrollingPane::updateRange()
{
    const auto total = std::max (getHeight(), viewport.getViewedComponent().getHeight());

    bar.setRangeLimits (0.0, total, juce::sendNotificationSync);
    bar.setCurrentRange (bar.getCurrentRangeStart(), getHeight(), juce::sendNotificationSync);
}

void ScrollingPane::scroll (const juce::MouseWheelDetails& wheel) { scrollByWheel (bar, wheel); }

}
