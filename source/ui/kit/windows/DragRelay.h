#pragma once

#include "ui/kit/windows/X11Calls.h"

#if JUCE_LINUX

namespace norx
{

/** Passes on what another program says while it drags files across the guitar.

    It says that they have come (XdndEnter), again and again where they are (XdndPosition), and at last that they have left
    (XdndLeave) or been let go (XdndDrop). It speaks to the host's window, or to one that listens for that: the proxy. From
    there the guitar hears what is dragged across it, the host all else, as before. Whether a guitar wants the files
    (XdndStatus) and that it has them (XdndFinished) goes back the same way. Message thread. */
class DragRelay
{
public:
    using Content = std::array<long, 5>;

    DragRelay (juce::Component& windowInHosts, ::Window proxyWindow) : guitar (windowInHosts), proxy (proxyWindow) {}

    /** A host that has a listener already keeps it. One that shows the guitar as a small part of its main window gets none:
        what it drags there itself would seem to come from another program. */
    void listenFor (::Window window);

    /** What a program says is meant for the host's window, or for the proxy while that lies on the guitar. A guitar answers
        the proxy. */
    void pass (::Window receiver, ::Atom message, const Content&);

    /** Onto the proxy, from the moment when the files are let go until the guitar has them. */
    bool isDropping() const { return drop != Drop::none; }

    /** For files that were let go before it was said where they are. */
    void dropAt (juce::Point<int> placeOnScreen);

    /** While the proxy still exists. */
    void end();

private:
    ::Window findTarget (int x, int y) const;
    void turnTo (::Window);
    void tellTarget (::Atom message, Content) const;
    void tellSource (::Atom message, Content) const;

    juce::Component& guitar;
    const ::Window proxy;
    ::Window host = None;           // while we listen for it
    bool hostListens = false;       // itself

    Content enter {};               // how the last drag introduced itself
    ::Window addressee = None;      // the host's window or the proxy: to whom it speaks
    ::Window target = None;         // a guitar's window or the host's, once that drag has said where it is
    enum class Drop { none, waitsForPlace, waitsForGuitar } drop = Drop::none;      // onto the proxy
};

}

#endif
