#include "ui/kit/windows/X11Calls.h"

#include "ui/kit/windows/DropProxy.h"

namespace norx
{

#if JUCE_LINUX

namespace
{

::Atom getProxyName() { return getAtom ("XdndProxy"); }

void write (::Window window, ::Atom name, ::Atom type, const std::vector<unsigned long>& values)
{
    getX11().xChangeProperty (getDisplay(), window, name, type, 32, PropModeReplace,
                              reinterpret_cast<const unsigned char*> (values.data()), (int) values.size());
}

/** On the screen; empty for one that isn't shown. */
juce::Rectangle<int> getBounds (::Window window)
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

int getArea (::Window window)
{
    const auto bounds = getBounds (window);
    return bounds.getWidth() * bounds.getHeight();
}

/** Transparent: under GNOME it is shown. Where there is no transparency, it never needs to be. */
::Window createProxy()
{
    XVisualInfo wanted {};
    wanted.depth = 32;
    int numFound = 0;
    auto* found = getX11().xGetVisualInfo (getDisplay(), VisualDepthMask, &wanted, &numFound);

    if (found == nullptr)
        return getX11().xCreateWindow (getDisplay(), getRoot(), -10, -10, 1, 1, 0, 0, InputOnly, nullptr, 0, nullptr);

    XSetWindowAttributes clear {};
    clear.colormap = getX11().xCreateColormap (getDisplay(), getRoot(), found->visual, AllocNone);
    const auto window = getX11().xCreateWindow (getDisplay(), getRoot(), -10, -10, 1, 1, 0, wanted.depth, InputOutput,
                                                found->visual, CWBackPixel | CWBorderPixel | CWColormap, &clear);
    getX11().xFree (found);
    return window;
}

bool exists (const char* atom) { return juce::XWindowSystemUtilities::Atoms::getIfExists (getDisplay(), atom) != None; }
bool isGnome() { return exists ("_MUTTER_VERSION"); }
bool isKde() { return exists ("_KDE_FIRST_IN_WINDOWLIST"); }

/** X11 programs find the proxy by themselves. Other compositors might give it a frame or the keys. The windows of one
    program have neighbouring numbers. */
bool isDraggedByCompositor()
{
    const auto source = getX11().xGetSelectionOwner (getDisplay(), getAtoms().XdndSelection);
    const auto compositor = X11Connection::readNumber (getRoot(), getAtom ("_NET_SUPPORTING_WM_CHECK"));
    return source != None && (source ^ compositor) >> 21 == 0 && (isGnome() || isKde());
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
    for (::Window window = host, child = None;; window = std::exchange (child, None))
    {
        int localX = 0, localY = 0;
        getX11().xTranslateCoordinates (getDisplay(), getRoot(), window, x, y, &localX, &localY, &child);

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

    proxy = createProxy();
    write (proxy, getProxyName(), XA_WINDOW, { proxy });    // shows other programs that it is still there

    // Neither has a frame, nor the keys when it appears. KDE puts a frame around the second, GNOME doesn't know the first.
    write (proxy, getAtoms().windowType, XA_ATOM,
           { getAtom ("_KDE_NET_WM_WINDOW_TYPE_TOPMENU"), getAtom ("_NET_WM_WINDOW_TYPE_TOOLBAR") });
    XSizeHints hints {};
    hints.flags = USPosition;                               // or KDE would choose one
    getX11().xSetWMNormalHints (getDisplay(), proxy, &hints);
    getX11().xSelectInput (getDisplay(), proxy, PointerMotionMask);

    using Select = void (*) (::Display*, ::Window, ::Atom, unsigned long);
    static juce::DynamicLibrary library ("libXfixes.so.3");      // the display needs it until it is closed
    constexpr auto newOwners = 1ul;

    if (const auto select = reinterpret_cast<Select> (library.getFunction ("XFixesSelectSelectionInput")))
        select (getDisplay(), proxy, getAtoms().XdndSelection, newOwners);

    X11Connection::eventListeners.add (this);
    startTimer (500);                                       // a host may choose another window, or prepare it late
}

DropProxy::~DropProxy()
{
    if (proxy == None)
        return;

    X11Connection::eventListeners.remove (this);
    leaveHost();

    if (drop != Drop::none)
        sendMessage ((::Window) enter[0], (::Window) enter[0], getAtoms().XdndFinished, { (long) proxy });

    XWindowAttributes attributes {};
    getX11().xGetWindowAttributes (getDisplay(), proxy, &attributes);
    getX11().xDestroyWindow (getDisplay(), proxy);

    if (attributes.colormap != None)            // not earlier: KDE couldn't show the window without it
        getX11().xFreeColormap (getDisplay(), attributes.colormap);

    getX11().xFlush (getDisplay());
}

void DropProxy::timerCallback()
{
    const auto window = findHost();

    if (drop == Drop::waitsForPlace)        // the mouse has gone at once
        dropAt (juce::XWindowSystem::getInstance()->getCurrentMousePosition().toInt());

    if (isOnGuitar)
    {
        if (getBounds ((::Window) guitar.getWindowHandle()).isEmpty())
            leaveGuitar();

        askSource();
    }
    else if ((! isOffered || window == None) && drop == Drop::none)
        getX11().xUnmapWindow (getDisplay(), proxy);

    if (window != host)
        leaveHost();

    if (window == None || X11Connection::findDropProxy (window) != None)
        return;

    constexpr auto newestVersion = 5ul;
    const auto version = X11Connection::readNumber (window, getAtoms().XdndAware);
    hostListens = version != 0;

    if (! hostListens || getArea (window) < 2 * getArea ((::Window) guitar.getWindowHandle()))
    {
        write (proxy, getAtoms().XdndAware, XA_ATOM, { hostListens ? version : newestVersion });
        write (window, getProxyName(), XA_WINDOW, { proxy });
        host = window;
    }
}

DropProxy::Window DropProxy::findHost() const
{
    const auto* peer = guitar.getPeer();
    return peer != nullptr ? X11Connection::watchHostWindow (*peer) : None;
}

void DropProxy::leaveHost()
{
    if (host != None && X11Connection::findDropProxy (host) == proxy)
        getX11().xDeleteProperty (getDisplay(), host, getProxyName());

    host = None;
}

/** The compositor keeps it above the host's window, and hides the two together. */
void DropProxy::layOnGuitar()
{
    const auto window = findHost();
    const auto bounds = getBounds (window).getIntersection (getBounds ((::Window) guitar.getWindowHandle()));

    if (bounds.isEmpty())
    {
        leaveGuitar();
        return;
    }

    write (proxy, XA_WM_TRANSIENT_FOR, XA_WINDOW, { window });
    getX11().xMoveResizeWindow (getDisplay(), proxy, bounds.getX(), bounds.getY(), (unsigned int) bounds.getWidth(),
                                (unsigned int) bounds.getHeight());
    getX11().xMapWindow (getDisplay(), proxy);

    // Not above what other programs show there.
    constexpr auto byUser = 2l;
    const auto compositor = getX11().xGetSelectionOwner (getDisplay(), getAtoms().XdndSelection);
    sendMessage (compositor, proxy, getAtom ("_NET_RESTACK_WINDOW"), { byUser, (long) window, Below });
    isOnGuitar = true;
}

/** The window itself goes later: KDE's compositor still speaks to one that has gone, and waits for it to take what was
    dropped there. */
void DropProxy::leaveGuitar()
{
    getX11().xResizeWindow (getDisplay(), proxy, 1, 1);
    isOnGuitar = false;
    startTimer (getTimerInterval());
}

/** Once the drag has ended, the answer is that there is nothing. KDE's compositor says so, too, while no X11 program has the
    keys. */
void DropProxy::askSource() const
{
    getX11().xConvertSelection (getDisplay(), getAtoms().XdndSelection, getAtoms().targets, getAtoms().targets, proxy,
                                CurrentTime);
}

/** What other programs say is meant for the host's window, or for the proxy while that lies on the guitar. A guitar
    answers the proxy. */
void DropProxy::eventArrived (XEvent& event)
{
    const auto& message = event.xclient;

    if (event.type == MotionNotify && (isOffered || isOnGuitar))       // the mouse is free again
    {
        isOffered = false;
        leaveGuitar();
    }
    else if (event.type == FocusIn && isOffered && event.xfocus.window == findHost())
    {
        layOnGuitar();          // KDE gives the host the keys when something is dragged to it
        askSource();
    }

    if (message.window != proxy && (message.window != host || host == None))
        return;

    if (event.type >= LASTEvent)
    {
        isOffered = isDraggedByCompositor();

        if (isOffered)
            layOnGuitar();
    }
    else if (event.type == SelectionNotify && event.xselection.property == None)
        leaveGuitar();

    if (drop == Drop::waitsForPlace && event.type == MotionNotify)
        dropAt ({ event.xmotion.x_root, event.xmotion.y_root });

    if (event.type != ClientMessage)
        return;

    Content content;
    std::copy (std::begin (message.data.l), std::end (message.data.l), content.begin());

    if (message.message_type == getAtoms().XdndStatus && (::Window) content[0] != target)
        return;                 // late: it would be taken for the answer of the window that the mouse is on by now

    if (message.message_type == getAtoms().XdndStatus || message.message_type == getAtoms().XdndFinished)
    {
        const auto source = (::Window) enter[0];
        content[0] = (long) addressee;
        sendMessage (source, source, message.message_type, content);

        if (message.message_type == getAtoms().XdndFinished)
            drop = Drop::none;
    }
    else if (message.message_type == getAtoms().XdndEnter)
    {
        enter = content;
        addressee = message.window;
        target = None;
        drop = Drop::none;

        // GNOME says where the mouse is only when that moves again, and drops nothing before it has an answer.
        if (addressee == proxy && isGnome())
        {
            constexpr auto accepts = 1l;
            const auto source = (::Window) enter[0];
            sendMessage (source, source, getAtoms().XdndStatus,
                         { (long) proxy, accepts, 0, 0, (long) getAtoms().XdndActionCopy });
        }
    }
    else if (message.message_type == getAtoms().XdndDrop && addressee == proxy && target == None)
    {
        drop = Drop::waitsForPlace;         // X11 knows where the mouse is in a moment, when that is free
        startTimer (getTimerInterval());
    }
    else
    {
        if (message.message_type == getAtoms().XdndPosition)
            turnTo (addressee == proxy ? (::Window) guitar.getWindowHandle()
                                       : findTarget (host, (int) (content[2] >> 16), (int) (content[2] & 0xffff)));

        tellTarget (message.message_type, content);

        if (message.message_type == getAtoms().XdndDrop && addressee == proxy)
            drop = Drop::waitsForGuitar;
        if (message.message_type == getAtoms().XdndLeave || message.message_type == getAtoms().XdndDrop)
            target = None;
    }
}

void DropProxy::dropAt (juce::Point<int> place)
{
    drop = Drop::waitsForGuitar;
    turnTo ((::Window) guitar.getWindowHandle());
    tellTarget (getAtoms().XdndPosition,
                { enter[0], 0, place.x << 16 | place.y, CurrentTime, (long) getAtoms().XdndActionCopy });
    tellTarget (getAtoms().XdndDrop, { enter[0] });
    target = None;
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
            sendMessage (source, source,
                         message == getAtoms().XdndDrop ? getAtoms().XdndFinished : getAtoms().XdndStatus, { (long) host });
        return;
    }

    // The host answers by itself. A guitar would do so in its own name, which the other program doesn't know. But it is
    // there that it reads what is offered.
    if (target != host && message != getAtoms().XdndEnter)
        content[0] = (long) proxy;

    sendMessage (target, target, message, content);
}

#else

DropProxy::DropProxy (juce::Component& windowInHosts) : guitar (windowInHosts) {}
DropProxy::~DropProxy() = default;
void DropProxy::timerCallback() {}
void DropProxy::eventArrived (::_XEvent&) {}

#endif

}
