#pragma once

#include <juce_events/juce_events.h>

namespace norx
{

/** Delivers the events that X11's library has read ahead while it waited for an answer. The framework looks for events
    only when more arrive: without this, a menu that has closed would stay on the screen until the mouse moves.
    Does nothing on other systems. All open windows share one, through a SharedResourcePointer. Message thread. */
class WaitingWindowEvents final : private juce::Timer
{
public:
    WaitingWindowEvents();

private:
    void timerCallback() override;
};

}
