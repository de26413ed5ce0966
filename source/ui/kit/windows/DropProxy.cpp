#include "ui/kit/windows/DragRelay.h"

#include "ui/kit/windows/DropProxy.h"

namespace norx
{

#if JUCE_LINUX

namespace
{

/** Transparent: under GNOME it is shown. Where there is no transparency, it never needs to be. */
::Window createWindow()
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

/** X11 programs find the proxy by themselves. Other compositors might give it a frame or the keys. The windows of one
    program have neighbouring numbers. */
bool isDraggedByCompositor()
{
    const auto source = getX11().xGetSelectionOwner (getDisplay(), getAtoms().XdndSelection);
    const auto compositor = X11Connection::readNumber (getRoot(), getAtom ("_NET_SUPPORTING_WM_CHECK"));
    return source != None && (source ^ compositor) >> 21 == 0 && (isGnome() || isKde());
}

/** The unseen window to which other programs speak in the host's place.

    Under Wayland the compositor speaks for its own programs, and only to a window that the mouse is on. So this one lies on
    the guitar while one of them drags something. */
class ProxyWindow final : public X11Connection::EventListener,
                          private juce::Timer
{
public:
    explicit ProxyWindow (juce::Component& windowInHosts) : guitar (windowInHosts)
    {
        // Neither has a frame, nor the keys when it appears. KDE puts a frame around the second, GNOME doesn't know the first.
        setProperty (proxy, getAtoms().windowType, XA_ATOM,
                     { getAtom ("_KDE_NET_WM_WINDOW_TYPE_TOPMENU"), getAtom ("_NET_WM_WINDOW_TYPE_TOOLBAR") });
        XSizeHints hints {};
        hints.flags = USPosition;                           // or KDE would choose one
        getX11().xSetWMNormalHints (getDisplay(), proxy, &hints);
        getX11().xSelectInput (getDisplay(), proxy, PointerMotionMask);

        using Select = void (*) (::Display*, ::Window, ::Atom, unsigned long);
        static juce::DynamicLibrary library ("libXfixes.so.3");      // the display needs it until it is closed
        constexpr auto newOwners = 1ul;

        if (const auto select = reinterpret_cast<Select> (library.getFunction ("XFixesSelectSelectionInput")))
            select (getDisplay(), proxy, getAtoms().XdndSelection, newOwners);

        X11Connection::eventListeners.add (this);
        startTimer (500);                                   // a host may choose another window, or prepare it late
    }

    ~ProxyWindow() override
    {
        X11Connection::eventListeners.remove (this);
        relay.end();

        XWindowAttributes attributes {};
        getX11().xGetWindowAttributes (getDisplay(), proxy, &attributes);
        getX11().xDestroyWindow (getDisplay(), proxy);

        if (attributes.colormap != None)        // not earlier: KDE couldn't show the window without it
            getX11().xFreeColormap (getDisplay(), attributes.colormap);

        getX11().xFlush (getDisplay());
    }

private:
    void timerCallback() override
    {
        const auto host = findHost();
        relay.listenFor (host);

        if (relay.isDropping())                 // the mouse has gone at once
            relay.dropAt (juce::XWindowSystem::getInstance()->getCurrentMousePosition().toInt());

        if (isOnGuitar)
        {
            if (getBounds ((::Window) guitar.getWindowHandle()).isEmpty())
                leaveGuitar();

            askSource();
        }
        else if ((! isOffered || host == None) && ! relay.isDropping())
            getX11().xUnmapWindow (getDisplay(), proxy);
    }

    void eventArrived (XEvent& event) override
    {
        const auto isForProxy = event.xany.window == proxy;

        if (event.type == ClientMessage)
        {
            const auto& message = event.xclient;
            relay.pass (message.window, message.message_type, std::to_array (message.data.l));

            if (isForProxy && relay.isDropping())
                startTimer (getTimerInterval());        // X11 knows where only in a moment, when the mouse is free
        }
        else if (event.type == MotionNotify)            // the mouse is free again
        {
            if (std::exchange (isOffered, false) || isOnGuitar)
                leaveGuitar();
            if (isForProxy)
                relay.dropAt ({ event.xmotion.x_root, event.xmotion.y_root });
        }
        else if (event.type == FocusIn && isOffered && event.xfocus.window == findHost())
        {
            layOnGuitar();                              // KDE gives the host the keys when something is dragged to it
            askSource();
        }
        else if (event.type == SelectionNotify && isForProxy && event.xselection.property == None)
            leaveGuitar();                              // nothing is offered any more
        else if (event.type >= LASTEvent && isForProxy)     // something new is offered
        {
            isOffered = isDraggedByCompositor();

            if (isOffered)
                layOnGuitar();
        }
    }

    ::Window findHost() const
    {
        const auto* peer = guitar.getPeer();
        return peer != nullptr ? X11Connection::watchHostWindow (*peer) : None;
    }

    /** The compositor keeps it above the host's window, and hides the two together. */
    void layOnGuitar()
    {
        const auto host = findHost();
        const auto bounds = getBounds (host).getIntersection (getBounds ((::Window) guitar.getWindowHandle()));

        if (bounds.isEmpty())
            return leaveGuitar();

        setProperty (proxy, XA_WM_TRANSIENT_FOR, XA_WINDOW, { host });
        getX11().xMoveResizeWindow (getDisplay(), proxy, bounds.getX(), bounds.getY(), (unsigned int) bounds.getWidth(),
                                    (unsigned int) bounds.getHeight());
        getX11().xMapWindow (getDisplay(), proxy);

        // Not above what other programs show there.
        constexpr auto byUser = 2l;
        const auto compositor = getX11().xGetSelectionOwner (getDisplay(), getAtoms().XdndSelection);
        sendMessage (compositor, proxy, getAtom ("_NET_RESTACK_WINDOW"), { byUser, (long) host, Below });
        isOnGuitar = true;
    }

    /** The window itself goes later: KDE's compositor still speaks to one that has gone, and waits for it to take what was
        dropped there. */
    void leaveGuitar()
    {
        getX11().xResizeWindow (getDisplay(), proxy, 1, 1);
        isOnGuitar = false;
        startTimer (getTimerInterval());
    }

    /** Once the drag has ended, the answer is that there is nothing. KDE's compositor says so, too, while no X11 program has
        the keys. */
    void askSource() const
    {
        getX11().xConvertSelection (getDisplay(), getAtoms().XdndSelection, getAtoms().targets, getAtoms().targets,
                                    proxy, CurrentTime);
    }

    juce::Component& guitar;
    const ::Window proxy = createWindow();
    DragRelay relay { guitar, proxy };

    bool isOffered = false;         // something by one of the compositor's own programs, unless its drag has ended elsewhere
    bool isOnGuitar = false;
};

}

DropProxy::DropProxy (juce::Component& windowInHosts)
{
    if (getDisplay() != nullptr)
        window = std::make_unique<ProxyWindow> (windowInHosts);
}

#else

DropProxy::DropProxy (juce::Component&) {}

#endif

}
