#ifndef _WIN32
#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1
#endif
#include <juce_gui_basics/juce_gui_basics.h>

#include "DragRelay.h"

namespace norx
{

#if JUCE_LINUX

namespace
{

const juce::X11Symbols& getX11() { return *juce::X11Symbols::getInstance(); }

/** The first window in this one that takes files, or None. */
::Window findTarget (::Display* display, ::Window window)
{
    const auto aware = juce::XWindowSystemUtilities::Atoms::getCreating (display, X11Connection::takesFiles);
    ::Window root = None, parent = None, target = None, *children = nullptr;
    unsigned int numChildren = 0;

    if (getX11().xQueryTree (display, window, &root, &parent, &children, &numChildren) == 0 || children == nullptr)
        return None;

    for (unsigned int i = 0; i < numChildren && target == None; ++i)
    {
        const juce::XWindowSystemUtilities::GetXProperty version (display, children[i], aware, 0, 1, false, XA_ATOM);
        target = version.success && version.numItems > 0 ? children[i] : findTarget (display, children[i]);
    }
    getX11().xFree (children);
    return target;
}

}

void DragRelay::eventArrived (XEvent& event)
{
    if (event.type != ClientMessage)
        return;

    auto& message = event.xclient;
    const auto& atoms = juce::XWindowSystem::getInstance()->getAtoms();
    const auto type = message.message_type;
    const auto isAnswer = type == atoms.XdndStatus || type == atoms.XdndFinished;

    if (type == atoms.XdndEnter)
    {
        source = (::Window) message.data.l[0];
        instrument = findTarget (message.display, message.window);
    }
    else if (! isAnswer && type != atoms.XdndPosition && type != atoms.XdndLeave && type != atoms.XdndDrop)
        return;

    if (instrument == None)
        return;

    // Each side hears only of the host's window. But what is offered, the instrument reads at its source.
    if (type != atoms.XdndEnter)
        message.data.l[0] = (long) message.window;

    message.window = isAnswer ? source : instrument;
    getX11().xSendEvent (message.display, message.window, False, NoEventMask, &event);
    message.message_type = None;        // the host itself takes no files
}

#else

void DragRelay::eventArrived (::_XEvent&) {}

#endif

}
