/*
 * Stops and continues the display's window manager with signals, so that tests meet windows that
 * it hasn't handled yet. The constructor finds its process through a property of the root window
 * and stops it, letItFrame() continues it just until one window has a frame, and the destructor
 * lets it go on for good.
 */
#ifdef __linux__
#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1
#include <juce_gui_basics/juce_gui_basics.h>

#include "support/ui/PausedWindowManager.h"

#include <csignal>
#include <thread>

namespace norx
{

PausedWindowManager::PausedWindowManager()
{
    auto* display = juce::XWindowSystem::getInstance()->getDisplay();
    const auto& x11 = *juce::X11Symbols::getInstance();
    const juce::XWindowSystemUtilities::GetXProperty id (
        display, x11.xRootWindow (display, x11.xDefaultScreen (display)), x11.xInternAtom (display, "_OPENBOX_PID", 0),
        0, 1, false, XA_CARDINAL);
    // Throwing here keeps process from staying 0, which kill() takes as our own process group.
    if (! id.success || id.numItems != 1)
        throw std::runtime_error ("This display has no window manager that can be paused");

    process = (int) *reinterpret_cast<const unsigned long*> (id.data);
    pause();
}

PausedWindowManager::~PausedWindowManager() { kill (process, SIGCONT); }

/** At times it has the display to itself. Stopped then, it would stop us too, so it goes on until we get an answer. */
void PausedWindowManager::pause() const
{
    for (std::atomic<bool> isFree { false }; ! isFree;)
    {
        std::atomic<bool> isAnswered { false };
        isFree = true;
        kill (process, SIGSTOP);

        // xSync blocks this thread while another client holds the server, so a second one has to
        // send SIGCONT. After some 500 ms without an answer it clears isFree too, and the loop
        // tries again.
        std::thread rescuer ([&] {
            for (int ms = 0; ms < 500 && ! isAnswered; ++ms)
                juce::Thread::sleep (1);

            if (! isAnswered)
            {
                isFree = false;
                kill (process, SIGCONT);
            }
        });
        for (int i = 0; i < 5; ++i)         // what it asked for last may still wait for its turn
            juce::X11Symbols::getInstance()->xSync (juce::XWindowSystem::getInstance()->getDisplay(), 0);
        isAnswered = true;
        rescuer.join();
    }
}

void PausedWindowManager::letItFrame (juce::Component& window) const
{
    const auto isFramed = [&] {
        ::Window root = 0, parent = 0, *children = nullptr;
        unsigned int numChildren = 0;
        const auto& x11 = *juce::X11Symbols::getInstance();
        const auto isKnown =
            x11.xQueryTree (juce::XWindowSystem::getInstance()->getDisplay(), (::Window) window.getWindowHandle(),
                            &root, &parent, &children, &numChildren);
        if (children != nullptr)
            x11.xFree (children);
        // A frame is a window between this one and the root. A failed query counts as framed, or
        // the loop below would spin on.
        return isKnown == 0 || parent != root;
    };

    kill (process, SIGCONT);
    while (! isFramed()) {}
    pause();
}

}
#endif
