#ifdef __linux__
#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1
#include <juce_gui_basics/juce_gui_basics.h>

#include "support/ui/PausedWindowManager.h"

#include <csignal>

namespace norx
{

PausedWindowManager::PausedWindowManager()
{
    auto* display = juce::XWindowSystem::getInstance()->getDisplay();
    const auto& x11 = *juce::X11Symbols::getInstance();
    const juce::XWindowSystemUtilities::GetXProperty id (
        display, x11.xRootWindow (display, x11.xDefaultScreen (display)), x11.xInternAtom (display, "_OPENBOX_PID", 0),
        0, 1, false, XA_CARDINAL);
    if (! id.success || id.numItems != 1)
        throw std::runtime_error ("This display has no window manager that can be paused");

    process = (int) *reinterpret_cast<const unsigned long*> (id.data);
    kill (process, SIGSTOP);
}

PausedWindowManager::~PausedWindowManager() { kill (process, SIGCONT); }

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
        return isKnown == 0 || parent != root;
    };

    kill (process, SIGCONT);
    while (! isFramed()) {}
    kill (process, SIGSTOP);
}

}
#endif
