#include "ui/kit/windows/X11Calls.h"

#include <juce_opengl/juce_opengl.h>

#include "ui/kit/windows/X11Connection.h"

#if JUCE_LINUX
#include <juce_events/native/juce_linux_EventLoopInternal.h>
#endif

namespace norx
{

#if JUCE_LINUX

namespace
{

/** Null on a machine without a display, and before the framework has first looked for one. */
::Display* getConnection()
{
    const auto* system = juce::XWindowSystem::getInstanceWithoutCreating();
    return system != nullptr ? system->getDisplay() : nullptr;
}

/** Not when one of the windows in it gets the focus, nor when a key is grabbed. */
void tellOfHostsFocus (const XFocusChangeEvent& event)
{
    if (event.type == FocusIn && (event.mode == NotifyNormal || event.mode == NotifyWhileGrabbed)
        && (event.detail == NotifyAncestor || event.detail == NotifyInferior || event.detail == NotifyNonlinear))
        X11Connection::hostFocusListeners.call ([&event] (auto& listener) { listener.hostGotFocus (event.window); });
}

using NextEvent = decltype (juce::X11Symbols::xNextEvent);
NextEvent nextEvent;

int getNextEventFirst (::Display* display, XEvent* event)
{
    const auto result = nextEvent (display, event);
    tellOfHostsFocus (event->xfocus);
    X11Connection::eventListeners.call ([event] (auto& listener) { listener.eventArrived (*event); });
    return result;
}

void seeEventsFirst()
{
    if (auto& inUse = juce::X11Symbols::getInstance()->xNextEvent; inUse != getNextEventFirst)
        nextEvent = std::exchange (inUse, getNextEventFirst);
}

/** Window managers keep a note on each window that they manage, also while it is minimised or on another desktop. They
    drop it when its program hides it. */
bool isManaged (::Window window)
{
    return X11Connection::readNumber (window, juce::XWindowSystem::getInstance()->getAtoms().state) != WithdrawnState;
}

/** This window or the one around it that the window manager looks after; without any, the root. */
::Window findManagedWindow (::Display* display, const juce::ComponentPeer& peer)
{
    auto window = (::Window) peer.getNativeHandle();
    ::Window root = 0, parent = 0, *children = nullptr;
    unsigned int numChildren = 0;

    while (! isManaged (window)
           && getX11().xQueryTree (display, window, &root, &parent, &children, &numChildren) != 0)
    {
        if (children != nullptr)
            getX11().xFree (children);

        if (window == root)
            break;

        window = parent;
    }
    return window;
}

}

X11Connection::X11Connection()
{
    juce::XWindowSystem::getInstance();         // this may be the first window

    if (auto* display = getConnection())
    {
        ignoreHarmlessErrors (display);
        seeEventsFirst();
        startTimerHz (10);
    }
}

void X11Connection::takeUpEvents()
{
    if (auto* display = getConnection(); display != nullptr && getX11().xEventsQueued (display, QueuedAlready) > 0)
        juce::LinuxEventLoopInternal::invokeEventLoopCallbackForFd (getX11().xConnectionNumber (display));
}

/** A compositing manager owns this selection. The framework knows of none unless it is built with XRender. */
bool X11Connection::hasCompositor()
{
    auto* display = getConnection();

    if (display == nullptr)
        return false;

    const auto name = "_NET_WM_CM_S" + juce::String (getX11().xDefaultScreen (display));
    const auto selection = getX11().xInternAtom (display, name.toRawUTF8(), 0);
    return getX11().xGetSelectionOwner (display, selection) != 0;
}

bool X11Connection::offersOpenGL()
{
    auto* display = getConnection();
    const auto listFormats = reinterpret_cast<void* (*) (::Display*, int, int*)> (
        juce::OpenGLHelpers::getExtensionFunction ("glXGetFBConfigs"));

    if (display == nullptr || listFormats == nullptr)
        return false;

    int numFormats = 0;

    if (auto* formats = listFormats (display, getX11().xDefaultScreen (display), &numFormats))
        getX11().xFree (formats);

    return numFormats > 0;
}

bool X11Connection::isInUse (const juce::ComponentPeer& peer)
{
    auto* display = getConnection();
    XWindowAttributes attributes {};

    return display == nullptr
        || getX11().xGetWindowAttributes (display, (::Window) peer.getNativeHandle(), &attributes) == 0
        || attributes.map_state == IsViewable || findManagedWindow (display, peer) != attributes.root;
}

void X11Connection::insistOnPlace (const juce::ComponentPeer& peer)
{
    const auto bounds = juce::Desktop::getInstance().getDisplays().logicalToPhysical (peer.getBounds());

    if (auto* system = juce::XWindowSystem::getInstanceWithoutCreating();
        system != nullptr && getConnection() != nullptr)
        system->setBounds ((::Window) peer.getNativeHandle(), bounds, false);
}

juce::pointer_sized_uint X11Connection::watchHostWindow (const juce::ComponentPeer& peer)
{
    auto* display = getConnection();
    const auto window = display != nullptr ? findManagedWindow (display, peer) : None;
    XWindowAttributes attributes {};

    if (window == None || window == (::Window) peer.getNativeHandle()
        || getX11().xGetWindowAttributes (display, window, &attributes) == 0 || window == attributes.root)
        return 0;

    getX11().xSelectInput (display, window, attributes.your_event_mask | FocusChangeMask);
    return window;
}

bool X11Connection::isPointerOnHost (const juce::ComponentPeer& peer, juce::pointer_sized_uint hostWindow)
{
    auto* display = getConnection();
    const auto isOn = [display] (::Window window) {
        XWindowAttributes attributes {};
        ::Window root = 0, child = 0;
        int rootX = 0, rootY = 0, x = 0, y = 0;
        unsigned int buttons = 0;

        return getX11().xGetWindowAttributes (display, window, &attributes) != 0
            && getX11().xQueryPointer (display, window, &root, &child, &rootX, &rootY, &x, &y, &buttons) != 0
            && juce::Rectangle (attributes.width, attributes.height).contains (x, y);
    };

    return display != nullptr && isOn (hostWindow) && ! isOn ((::Window) peer.getNativeHandle());
}

juce::pointer_sized_uint X11Connection::readNumber (juce::pointer_sized_uint window, juce::pointer_sized_uint property)
{
    const juce::XWindowSystemUtilities::GetXProperty found (getConnection(), window, property, 0, 1, false,
                                                            AnyPropertyType);
    return found.success && found.actualFormat == 32 && found.numItems > 0
             ? *reinterpret_cast<const unsigned long*> (found.data)
             : 0;
}

/** One whose program has ended may still be named. */
juce::pointer_sized_uint X11Connection::findDropProxy (juce::pointer_sized_uint window)
{
    const auto name = juce::XWindowSystemUtilities::Atoms::getCreating (getConnection(), "XdndProxy");
    const auto proxy = readNumber (window, name);
    return proxy != None && readNumber (proxy, name) == proxy ? proxy : None;
}

#else

X11Connection::X11Connection() = default;
void X11Connection::takeUpEvents() {}
bool X11Connection::hasCompositor() { return true; }
bool X11Connection::offersOpenGL() { return true; }
bool X11Connection::isInUse (const juce::ComponentPeer&) { return true; }
void X11Connection::insistOnPlace (const juce::ComponentPeer&) {}
juce::pointer_sized_uint X11Connection::watchHostWindow (const juce::ComponentPeer&) { return 0; }
bool X11Connection::isPointerOnHost (const juce::ComponentPeer&, juce::pointer_sized_uint) { return true; }

#endif

}
