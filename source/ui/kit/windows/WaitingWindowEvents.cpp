#ifndef _WIN32
 #define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1
#endif
#include <juce_gui_basics/juce_gui_basics.h>

#include "ui/kit/windows/WaitingWindowEvents.h"

#if JUCE_LINUX
 #include <juce_events/native/juce_linux_EventLoopInternal.h>
#endif

namespace norx
{

#if JUCE_LINUX
WaitingWindowEvents::WaitingWindowEvents()      { startTimerHz (10); }

void WaitingWindowEvents::timerCallback()
{
    const auto* system = juce::XWindowSystem::getInstanceWithoutCreating();

    if (auto* display = system != nullptr ? system->getDisplay() : nullptr)
        if (const auto& x11 = *juce::X11Symbols::getInstance(); x11.xEventsQueued (display, QueuedAlready) > 0)
            juce::LinuxEventLoopInternal::invokeEventLoopCallbackForFd (x11.xConnectionNumber (display));
}
#else
WaitingWindowEvents::WaitingWindowEvents() = default;
void WaitingWindowEvents::timerCallback() {}
#endif

}
