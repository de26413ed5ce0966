#pragma once

#include "ui/kit/windows/X11Connection.h"

namespace norx
{

/** Brings files that are dropped on the guitar to it, also where the host's own window takes none, or says that it does and
    then refuses them.

    Under X11 other programs speak only to that window. So a window of ours listens for it: the guitar hears what is
    dragged across it, the host all else, as before. A host that has a listener already keeps it. One that shows the
    guitar as a small part of its main window gets none: what it drags there itself would seem to come from another
    program.

    Under Wayland the compositor speaks for its own programs, and only to a window that the mouse is on. So the same window
    lies, unseen, on the guitar while one of them drags something. Message thread. */
class DropProxy final : private X11Connection::EventListener,
                        private juce::Timer
{
public:
    explicit DropProxy (juce::Component& windowInHosts);
    ~DropProxy() override;

private:
    using Window = juce::pointer_sized_uint;
    using Content = std::array<long, 5>;

    void timerCallback() override;
    Window findHost() const;
    void leaveHost();
    void layOnGuitar();
    void leaveGuitar();
    void askSource() const;

    void eventArrived (::_XEvent&) override;
    void dropAt (juce::Point<int> placeOnScreen);
    void turnTo (Window);
    void tellTarget (unsigned long message, Content) const;

    juce::Component& guitar;
    Window proxy = 0;
    Window host = 0;            // while we listen for it
    bool hostListens = false;   // itself

    bool isOffered = false;     // something by one of the compositor's own programs, unless its drag has ended elsewhere
    bool isOnGuitar = false;

    Content enter {};           // how the last drag introduced itself
    Window addressee = 0;       // the host's window or the proxy: to whom it speaks
    Window target = 0;          // a guitar's window or the host's, once that drag has said where it is
    enum class Drop { none, waitsForPlace, waitsForGuitar } drop = Drop::none;      // onto the proxy
};

}
