#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

class QvViewport;

/** What a QvViewport shows. Opaque, unless a subclass says otherwise. */
class QvViewPortContentComponent : public juce::Component
{
public:
    QvViewPortContentComponent();

    /** Scrolls this coordinate to the viewport's left or top edge, as far as the content reaches. */
    void setViewPositionX (int x);
    void setViewPositionY (int y);

    QvViewport* getViewport() const noexcept;           // null while none shows it
};

/** A view that follows scroll bars which its page owns and places, so that several views can share them. It listens
    to the bars by itself. Either may be null; they and the content outlive it. */
class QvViewport : public juce::Component, public juce::ScrollBar::Listener, private juce::Timer
{
public:
    QvViewport (QvViewPortContentComponent&, juce::ScrollBar* horizontal, juce::ScrollBar* vertical);
    ~QvViewport() override;

    void setViewedComponent (QvViewPortContentComponent&);
    QvViewPortContentComponent& getViewedComponent() const noexcept { return *content; }
    juce::ScrollBar* getHorizontalScrollBar() const noexcept { return horizontalBar; }
    juce::ScrollBar* getVerticalScrollBar() const noexcept { return verticalBar; }

    /** At every step of a drag, with the mouse in the viewport's coordinates: scrolls the faster the further it is out.
        While it does, the drag goes on by itself, though the mouse rests. */
    void autoScroll (int x, int y);
    void autoScrollHorizontally (int x);
    void autoScrollVertically (int y, int maximumStep = 30);

    void scrollBarMoved (juce::ScrollBar*, double newStart) override;
    void paint (juce::Graphics&) override;

private:
    juce::Point<int> getPressPosition() const;
    void scrollBy (juce::ScrollBar*, int step, int contentLength, int visibleLength);
    void timerCallback() override;

    QvViewPortContentComponent* content;
    juce::ScrollBar* const horizontalBar;
    juce::ScrollBar* const verticalBar;
};

}
