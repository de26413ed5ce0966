#pragma once

#include "ui/kit/windows/QvViewport.h"
#include "ui/riff/common/DragToSelectFeature.h"

namespace norx
{

/** One drag in a lane. The riff is whole after every call, so a gesture may be dropped without its release. */
class LaneGesture
{
public:
    virtual ~LaneGesture() = default;

    virtual void dragTo (juce::Point<int> pointer) = 0;
    virtual void release() {}
};

/** Draws the rubber band, and in the end tells what it covered, if that is anything. */
class LaneMarquee final : public LaneGesture
{
public:
    using Select = std::function<void (juce::Rectangle<int>)>;

    LaneMarquee (DragToSelectFeature& bandToDrag, juce::Point<int> pressed, Select selectInMarquee)
        : band (bandToDrag), from (pressed), select (std::move (selectInMarquee))
    {
    }

    ~LaneMarquee() override { band.clearMarquee(); }

    void dragTo (juce::Point<int> pointer) override { band.dragMarquee (from, pointer); }

    void release() override
    {
        if (! band.getMarquee().isEmpty())
            select (band.getMarquee());
    }

private:
    DragToSelectFeature& band;
    const juce::Point<int> from;
    const Select select;
};

/** Scrolls after a pointer that is dragged out of the view. */
inline void scrollLaneTowards (QvViewPortContentComponent& lane, int x)
{
    if (auto* viewport = lane.getViewport())
        viewport->autoScrollHorizontally (lane.getX() + x);
}

}
