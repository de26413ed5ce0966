#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** While it exists, the display's window manager rests, as on a busy machine: new windows wait for their frame, their
    place and the keys. Linux only, for suites on the screen. */
class PausedWindowManager
{
public:
    PausedWindowManager();
    ~PausedWindowManager();

    /** Lets it work until it has framed the window, which then still waits for its place. */
    void letItFrame (juce::Component& window) const;

private:
    void pause() const;

    int process = 0;
};

}
