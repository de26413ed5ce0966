#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** Tells a component when it comes onto the screen or leaves it, also where the cause is one of its parents: the
    moments to start and stop its timers. Declare it after all that the callback uses. */
class ShowingWatcher : private juce::ComponentMovementWatcher
{
public:
    ShowingWatcher (juce::Component& watched, std::function<void (bool showing)> callback)
        : ComponentMovementWatcher (&watched), onChange (std::move (callback))
    {
    }

    /** Unlike the component's own answer, this one doesn't ask the window system. */
    bool isShowing() const noexcept { return showing; }

private:
    using ComponentMovementWatcher::componentMovedOrResized;
    using ComponentMovementWatcher::componentVisibilityChanged;

    void componentMovedOrResized (bool, bool) override {}
    void componentPeerChanged() override {}

    void componentVisibilityChanged() override
    {
        showing = getComponent()->isShowing();
        onChange (showing);
    }

    const std::function<void (bool)> onChange;
    bool showing = false;
};

}
