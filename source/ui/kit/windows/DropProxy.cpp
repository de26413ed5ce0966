#ifndef _WIN32
#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1
#endif
#include <juce_gui_basics/juce_gui_basics.h>

#include "ui/kit/windows/DropProxy.h"

namespace norx
{

#if JUCE_LINUX

namespace
{

const juce::X11Symbols& getX11() { return *juce::X11Symbols::getInstance(); }
::Display* getDisplay() { return juce::XWindowSystem::getInstance()->getDisplay(); }
const auto& getAtoms() { return juce::XWindowSystem::getInstance()->getAtoms(); }
::Atom getProxyName() { return juce::XWindowSystemUtilities::Atoms::getCreating (getDisplay(), "XdndProxy"); }

void write (::Window window, ::Atom name, ::Atom type, unsigned long value)
{
    getX11().xChangeProperty (getDisplay(), window, name, type, 32, PropModeReplace,
                              reinterpret_cast<const unsigned char*> (&value), 1);
}

void send (::Window receiver, ::Window meant, ::Atom message, const std::array<long, 5>& content)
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

int getArea (::Window window)
{
    XWindowAttributes attributes {};
    getX11().xGetWindowAttributes (getDisplay(), window, &attributes);
    return attributes.width * attributes.height;
}

bool isOurs (::Window window)
{
    for (int i = juce::ComponentPeer::getNumPeers(); --i >= 0;)
        if ((::Window) juce::ComponentPeer::getPeer (i)->getNativeHandle() == window)
            return true;

    return false;
}

/** The guitar's window at this place of the screen, or else the host's. There may be several guitars in it. */
::Window findTarget (::Window host, int x, int y)
{
    const auto root = getX11().xDefaultRootWindow (getDisplay());

    for (::Window window = host, child = None;; window = std::exchange (child, None))
    {
        int localX = 0, localY = 0;
        getX11().xTranslateCoordinates (getDisplay(), root, window, x, y, &localX, &localY, &child);

        if (child == None)
            return host;
        if (isOurs (child))
            return child;
    }
}

}

DropProxy::DropProxy (juce::Component& windowInHosts) : guitar (windowInHosts)
{
    if (getDisplay() == nullptr)
        return;

    proxy = getX11().xCreateWindow (getDisplay(), getX11().xDefaultRootWindow (getDisplay()), -10, -10, 1, 1, 0, 0,
                                    InputOnly, nullptr, 0, nullptr);
    write (proxy, getProxyName(), XA_WINDOW, proxy);        // shows other programs that it is still there
    X11Connection::eventListeners.add (this);
    startTimer (500);                                       // a host may choose another window, or prepare it late
}

DropProxy::~DropProxy()
{
    if (proxy == None)
        return;

    X11Connection::eventListeners.remove (this);
    leaveHost();
    getX11().xDestroyWindow (getDisplay(), proxy);
    getX11().xFlush (getDisplay());
}

void DropProxy::timerCallback()
{
    const auto* peer = guitar.getPeer();
    const auto window = peer != nullptr ? (::Window) X11Connection::watchHostWindow (*peer) : None;

    if (window != host)
        leaveHost();

    if (window == None || X11Connection::findDropProxy (window) != None)
        return;

    constexpr auto newestVersion = 5ul;
    const auto version = X11Connection::readNumber (window, getAtoms().XdndAware);
    hostListens = version != 0;

    if (! hostListens || getArea (window) < 2 * getArea ((::Window) peer->getNativeHandle()))
    {
        write (proxy, getAtoms().XdndAware, XA_ATOM, hostListens ? version : newestVersion);
        write (window, getProxyName(), XA_WINDOW, proxy);
        host = window;
    }
}

void DropProxy::leaveHost()
{
    if (host != None && X11Connection::findDropProxy (host) == proxy)
        getX11().xDeleteProperty (getDisplay(), host, getProxyName());

    host = None;
}

/** What other programs say is meant for the host's window. A guitar answers the proxy. */
void DropProxy::eventArrived (XEvent& event)
{
    const auto& message = event.xclient;

    if (message.type != ClientMessage || host == None || (message.window != host && message.window != proxy))
        return;

    Content content;
    std::copy (std::begin (message.data.l), std::end (message.data.l), content.begin());

    if (message.window == proxy)
    {
        const auto source = (::Window) enter[0];
        content[0] = (long) host;
        send (source, source, message.message_type, content);
    }
    else if (message.message_type == getAtoms().XdndEnter)
    {
        enter = content;
        target = None;
    }
    else
    {
        if (message.message_type == getAtoms().XdndPosition)
            turnTo (findTarget (host, (int) (content[2] >> 16), (int) (content[2] & 0xffff)));

        tellTarget (message.message_type, content);
    }
}

void DropProxy::turnTo (Window next)
{
    if (next == target)
        return;

    tellTarget (getAtoms().XdndLeave, { enter[0] });
    target = next;
    tellTarget (getAtoms().XdndEnter, enter);
}

void DropProxy::tellTarget (unsigned long message, Content content) const
{
    if (target == None)
        return;

    if (target == host && ! hostListens)
    {
        const auto source = (::Window) enter[0];
        if (message == getAtoms().XdndPosition || message == getAtoms().XdndDrop)       // or it would wait for an answer
            send (source, source, message == getAtoms().XdndDrop ? getAtoms().XdndFinished : getAtoms().XdndStatus,
                  { (long) host });
        return;
    }

    // The host answers by itself. A guitar would do so in its own name, which the other program doesn't know. But it is
    // there that it reads what is offered.
    if (target != host && message != getAtoms().XdndEnter)
        content[0] = (long) proxy;

    send (target, target, message, content);
}

#else

DropProxy::DropProxy (juce::Component& windowInHosts) : guitar (windowInHosts) {}
DropProxy::~DropProxy() = default;
void DropProxy::timerCallback() {}
void DropProxy::eventArrived (::_XEvent&) {}

#endif

}
