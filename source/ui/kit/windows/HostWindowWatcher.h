#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** Some hosts only put the instrument's window away when the user closes it. The windows that were opened from it are
    then hidden too, as they would go with a window that is deleted. Minimising it or changing the desktop hides none.
    Does nothing where no host is known to do this: outside X11. Message thread. */
class HostWindowWatcher : private juce::Timer
{
public:
    explicit HostWindowWatcher (juce::Component& windowOfInstrument);

private:
    void timerCallback() override;

    juce::Component& window;
};

}
