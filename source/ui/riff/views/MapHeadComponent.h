#pragma once

#include "ui/kit/windows/QvViewport.h"
#include "ui/riff/common/RiffHorizontalComponent.h"
#include "ui/riff/views/PlayFollower.h"

namespace norx
{

/** What the time ruler does: its bottom row sets the play position, the row above it the loop. The player hears of
    either at the release. It lives in a viewport, which it scrolls when a drag leaves it. */
class MapHeadComponent : public QvViewPortContentComponent, public RiffHorizontalComponent, private juce::Timer
{
public:
    static constexpr int preferredHeight = 56;

    /** Another riff takes over. */
    void cancelGesture();

    void mouseEnter (const juce::MouseEvent& e) override { mouseMove (e); }
    void mouseMove (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override { setTarget (Target::none); }
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;

protected:
    static constexpr juce::Range<int> loopRow { 26, 41 }, playRow { 41, preferredHeight };

    MapHeadComponent (RiffEditorContext&, PlayFollower&);

    /** The one that is being dragged, or else the riff's. */
    TickRange getLoop() const;
    bool isLoopRowHovered() const { return target != Target::none && target != Target::playPosition; }

private:
    enum class Target { none, playPosition, newLoop, loopStart, loopEnd };

    struct Drag
    {
        int pressX = 0, pressTick = 0;          // the tick of the edge that was grabbed, if one was
        TickRange pressedLoop {}, loop {};
        int tick = 0;
        int side = 0;                           // -1 left of the viewport, 1 right of it
    };

    Target findTarget (juce::Point<int>) const;
    void setTarget (Target);
    int tickAt (int x) const { return juce::roundToInt (xToTick (x)); }
    int snap (int tick) const;
    void dragTo (int tick);
    void scrollToEdge (int tick, int side);
    void timerCallback() override;

    PlayFollower& position;
    Target target = Target::none;
    std::optional<Drag> drag;
};

}
