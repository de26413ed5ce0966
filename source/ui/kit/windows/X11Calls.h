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

inline bool isGnome() { return getX11().xInternAtom (getDisplay(), "_MUTTER_VERSION", True) != None; }
inline bool isKde() { return getX11().xInternAtom (getDisplay(), "_KDE_NET_WM_SCREEN_EDGE_SHOW", True) != None; }

inline void setProperty (::Window window, ::Atom name, ::Atom type, const std::vector<unsigned long>& values)
{
    getX11().xChangeProperty (getDisplay(), window, name, type, 32, PropModeReplace,
                              reinterpret_cast<const unsigned char*> (values.data()), (int) values.size());
}

/** On the screen; empty for one that isn't shown. */
inline juce::Rectangle<int> getBounds (::Window window)
{
    XWindowAttributes attributes {};
    ::Window child = None;
    int x = 0, y = 0;

    if (window == None || getX11().xGetWindowAttributes (getDisplay(), window, &attributes) == 0
        || attributes.map_state != IsViewable)
        return {};

    getX11().xTranslateCoordinates (getDisplay(), window, getRoot(), 0, 0, &x, &y, &child);
    return { x, y, attributes.width, attributes.height };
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

/** An error handler would be the whole process's. A filter belongs to the connection, and goes with it. */
inline void ignoreHarmlessErrors (::Display* display)
{
    using Filter = int (*) (::Display*, XErrorEvent*, void*);
    using SetFilter = Filter (*) (::Display*, int, Filter);

    juce::DynamicLibrary library ("libX11.so.6");

    if (const auto setFilter = reinterpret_cast<SetFilter> (library.getFunction ("XESetWireToError")))
        // BadMatch: it was hidden, not destroyed. BadAtom: the framework names a property that only window managers know.
        for (const int error : { BadWindow, BadDrawable, BadMatch, BadAtom })
            setFilter (display, error, [] (::Display*, XErrorEvent*, void*) { return 0; });
}

}

#endif
