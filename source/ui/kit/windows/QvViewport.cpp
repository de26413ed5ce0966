#include "ui/kit/windows/QvViewport.h"

#include "ui/kit/looks/Palette.h"

namespace norx
{

namespace
{

constexpr int edgeZone = 10, usualMaximumStep = 30;

int getStart (const juce::ScrollBar* bar)
{
    return bar != nullptr ? static_cast<int> (bar->getCurrentRangeStart()) : 0;
}

void scrollTo (juce::ScrollBar* bar, int start, int contentLength, int visibleLength)
{
    if (bar != nullptr)
        bar->setCurrentRangeStart (juce::jlimit (0, std::max (0, contentLength - visibleLength), start),
                                   juce::sendNotificationSync);
}

/** Negative towards the start. */
int getScrollStep (int mouse, int viewLength, int maximumStep)
{
    const auto depth = mouse < edgeZone ? mouse - edgeZone : std::max (0, mouse - (viewLength - edgeZone));
    return juce::jlimit (-maximumStep, maximumStep, depth);
}

}

QvViewPortContentComponent::QvViewPortContentComponent()
{
    setOpaque (true);
}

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
    if (const auto step = getScrollStep (x, getWidth(), usualMaximumStep); step != 0)
        scrollTo (horizontalBar, step - content->getX(), content->getWidth(), getWidth());
}

void QvViewport::autoScrollVertically (int y, int maximumStep)
{
    if (const auto step = getScrollStep (y, getHeight(), maximumStep); step != 0)
        scrollTo (verticalBar, step - content->getY(), content->getHeight(), getHeight());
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
