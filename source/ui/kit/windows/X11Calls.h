#pragma once

// For files that speak X11 themselves. It comes before all other headers.
#ifndef _WIN32
#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1
#endif
#include <juce_gui_basics/juce_gui_basics.h>

#if JUCE_LINUX

namespace norx
{

inline const juce::X11Symbols& getX11() { return *juce::X11Symbols::getInstance(); }
inline ::Display* getDisplay() { return juce::XWindowSystem::getInstance()->getDisplay(); }
inline ::Window getRoot() { return getX11().xDefaultRootWindow (getDisplay()); }
inline const auto& getAtoms() { return juce::XWindowSystem::getInstance()->getAtoms(); }
inline ::Atom getAtom (const char* name)
{
    return juce::XWindowSystemUtilities::Atoms::getCreating (getDisplay(), name);
}

/** The receiver may listen for the window that is meant. */
inline void sendMessage (::Window receiver, ::Window meant, ::Atom message, const std::array<long, 5>& content)
{
    XEvent event {};
    event.xclient.type = ClientMessage;
    event.xclient.format = 32;
    event.xclient.window = meant;
    event.xclient.message_type = message;
    std::copy (content.begin(), content.end(), event.xclient.data.l);

    getX11().xSendEvent (getDisplay(), receiver, False, NoEventMask, &event);
    getX11().xFlush (getDisplay());
}

}

#endif
