#include "ui/kit/windows/DragRelay.h"

#if JUCE_LINUX

#include "ui/kit/windows/X11Connection.h"

namespace norx
{

void DragRelay::listenFor (::Window window)
{
    const auto name = getAtom ("XdndProxy");

    if (host != None && host != window)
    {
        if (X11Connection::findDropProxy (host) == proxy)
            getX11().xDeleteProperty (getDisplay(), host, name);

        host = None;
    }

    if (window == None || X11Connection::findDropProxy (window) != None)
        return;

    constexpr auto newestVersion = 5ul;
    const auto version = X11Connection::readNumber (window, getAtoms().XdndAware);
    const auto whole = getBounds (window), part = getBounds ((::Window) guitar.getWindowHandle());
    hostListens = version != 0;

    if (! hostListens || whole.getWidth() * whole.getHeight() < 2 * part.getWidth() * part.getHeight())
    {
        setProperty (proxy, getAtoms().XdndAware, XA_ATOM, { hostListens ? version : newestVersion });
        setProperty (proxy, name, XA_WINDOW, { proxy });        // shows other programs that it is still there
        setProperty (window, name, XA_WINDOW, { proxy });
        host = window;
    }
}

void DragRelay::pass (::Window receiver, ::Atom message, const Content& content)
{
    if (receiver != proxy && (receiver != host || host == None))
        return;

    const auto& atoms = getAtoms();

    if (message == atoms.XdndEnter)
    {
        enter = content;
        addressee = receiver;
        target = None;
        drop = Drop::none;

        // GNOME says where the mouse is only when that moves again, and drops nothing before it has an answer.
        constexpr auto accepts = 1l;
        if (addressee == proxy && isGnome())
            tellSource (atoms.XdndStatus, { 0, accepts, 0, 0, (long) atoms.XdndActionCopy });
    }
    else if (message == atoms.XdndPosition)
    {
        turnTo (addressee == proxy ? (::Window) guitar.getWindowHandle()
                                   : findTarget ((int) (content[2] >> 16), (int) (content[2] & 0xffff)));
        tellTarget (message, content);
    }
    else if (message == atoms.XdndLeave)
        turnTo (None);
    else if (message == atoms.XdndDrop)
    {
        if (addressee == proxy)
            drop = target == None ? Drop::waitsForPlace : Drop::waitsForGuitar;

        tellTarget (message, content);
        target = None;
    }
    else if (message == atoms.XdndStatus && (::Window) content[0] == target)
        tellSource (message, content);      // a late one would be taken for the answer of another window
    else if (message == atoms.XdndFinished)
    {
        tellSource (message, content);
        drop = Drop::none;
    }
}

void DragRelay::dropAt (juce::Point<int> place)
{
    if (drop != Drop::waitsForPlace)
        return;

    pass (proxy, getAtoms().XdndPosition,
          { enter[0], 0, place.x << 16 | place.y, CurrentTime, (long) getAtoms().XdndActionCopy });
    pass (proxy, getAtoms().XdndDrop, { enter[0] });
}

void DragRelay::end()
{
    listenFor (None);

    if (isDropping())
        tellSource (getAtoms().XdndFinished, {});
}

/** The guitar's window at this place of the screen, or else the host's. There may be several guitars in it. */
::Window DragRelay::findTarget (int x, int y) const
{
    for (::Window window = host, child = None;; window = std::exchange (child, None))
    {
        int localX = 0, localY = 0;
        getX11().xTranslateCoordinates (getDisplay(), getRoot(), window, x, y, &localX, &localY, &child);

        if (child == None)
            return host;
        if (X11Connection::readNumber (child, getAtom (X11Connection::takesFiles)) != 0)
            return child;
    }
}

void DragRelay::turnTo (::Window next)
{
    if (next == target)
        return;

    tellTarget (getAtoms().XdndLeave, { enter[0] });
    target = next;
    tellTarget (getAtoms().XdndEnter, enter);
}

void DragRelay::tellTarget (::Atom message, Content content) const
{
    if (target == None)
        return;

    // The host answers by itself. A guitar would do so in its own name, which the other program doesn't know. But it is
    // there that it reads what is offered.
    if (target != host && message != getAtoms().XdndEnter)
        content[0] = (long) proxy;

    if (target != host || hostListens)
        sendMessage (target, target, message, content);
    else if (message == getAtoms().XdndPosition)        // it would wait for an answer
        tellSource (getAtoms().XdndStatus, {});
    else if (message == getAtoms().XdndDrop)
        tellSource (getAtoms().XdndFinished, {});
}

void DragRelay::tellSource (::Atom message, Content content) const
{
    const auto source = (::Window) enter[0];
    content[0] = (long) addressee;
    sendMessage (source, source, message, content);
}

}

#endif
