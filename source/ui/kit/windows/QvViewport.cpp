#include "ui/kit/windows/QvViewport.h"

#include "ui/kit/looks/Palette.h"

namespace norx
{

namespace
{

constexpr int edgeZone = 10, waver = 8, usualMaximumStep = 30;

int getStart (const juce::ScrollBar* bar) { return bar != nullptr ? (int) bar->getCurrentRangeStart() : 0; }

void scrollTo (juce::ScrollBar* bar, int start, int contentLength, int visibleLength)
{
    if (bar != nullptr)
        bar->setCurrentRangeStart (juce::jlimit (0, std::max (0, contentLength - visibleLength), start),
                                   juce::sendNotificationSync);
}

/** Negative towards the start. What was pressed near the edge can be dragged along it: only further out it scrolls. */
int getScrollStep (int mouse, int pressed, int viewLength, int maximumStep)
{
    const int first = std::min (edgeZone, pressed - waver), last = std::max (viewLength - edgeZone, pressed + waver);
    return juce::jlimit (-maximumStep, maximumStep, mouse < first ? mouse - first : std::max (0, mouse - last));
}

}

QvViewPortContentComponent::QvViewPortContentComponent() { setOpaque (true); }

QvViewport* QvViewPortContentComponent::getViewport() const noexcept
{
    return dynamic_cast<QvViewport*> (getParentComponent());
}

void QvViewPortContentComponent::setViewPositionX (int x)
{
    if (auto* viewport = getViewport())
        if (auto* bar = viewport->getHorizontalScrollBar())
            scrollTo (bar, x, getWidth(), bar->getWidth());
}

void QvViewPortContentComponent::setViewPositionY (int y)
{
    if (auto* viewport = getViewport())
        if (auto* bar = viewport->getVerticalScrollBar())
            scrollTo (bar, y, getHeight(), bar->getHeight());
}

//==============================================================================
QvViewport::QvViewport (QvViewPortContentComponent& shown, juce::ScrollBar* horizontal, juce::ScrollBar* vertical)
    : content (&shown), horizontalBar (horizontal), verticalBar (vertical)
{
    setOpaque (true);
    setInterceptsMouseClicks (false, true);
    setViewedComponent (shown);

    for (auto* bar : { horizontalBar, verticalBar })
        if (bar != nullptr)
            bar->addListener (this);
}

QvViewport::~QvViewport()
{
    for (auto* bar : { horizontalBar, verticalBar })
        if (bar != nullptr)
            bar->removeListener (this);
}

void QvViewport::setViewedComponent (QvViewPortContentComponent& shown)
{
    removeChildComponent (std::exchange (content, &shown));
    content->setTopLeftPosition (-getStart (horizontalBar), -getStart (verticalBar));
    addAndMakeVisible (content);
}

void QvViewport::autoScroll (int x, int y)
{
    autoScrollHorizontally (x);
    autoScrollVertically (y, usualMaximumStep);
}

void QvViewport::autoScrollHorizontally (int x)
{
    scrollBy (horizontalBar, getScrollStep (x, getPressPosition().x, getWidth(), usualMaximumStep), content->getWidth(),
              getWidth());
}

void QvViewport::autoScrollVertically (int y, int maximumStep)
{
    scrollBy (verticalBar, getScrollStep (y, getPressPosition().y, getHeight(), maximumStep), content->getHeight(),
              getHeight());
}

juce::Point<int> QvViewport::getPressPosition() const
{
    if (const auto* mouse = juce::Desktop::getInstance().getDraggingMouseSource (0))
        return getLocalPoint (nullptr, mouse->getLastMouseDownPosition()).roundToInt();

    return getLocalBounds().getCentre();
}

void QvViewport::scrollBy (juce::ScrollBar* bar, int step, int contentLength, int visibleLength)
{
    const int before = getStart (bar);

    if (step != 0)
        scrollTo (bar, before + step, contentLength, visibleLength);

    if (getStart (bar) != before)
        startTimer (50);            // slow enough to stop at a row
}

void QvViewport::timerCallback()
{
    stopTimer();

    if (auto* mouse = juce::Desktop::getInstance().getDraggingMouseSource (0))
        mouse->triggerFakeMove();
}

void QvViewport::scrollBarMoved (juce::ScrollBar* bar, double)
{
    content->setTopLeftPosition (bar == horizontalBar ? -getStart (bar) : content->getX(),
                                 bar == verticalBar ? -getStart (bar) : content->getY());
}

void QvViewport::paint (juce::Graphics& g)
{
    if (isOpaque())
        g.fillAll (Palette::darkGround);
}

}
