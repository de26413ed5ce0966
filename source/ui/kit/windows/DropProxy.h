#pragma once

#include "ui/kit/windows/X11Connection.h"

namespace norx
{

/** Brings files that are dropped on the guitar to it, also where the host's own window takes none, or says that it does and
    then refuses them.

    Under X11 other programs speak only to that window. So a window of ours listens for it: the guitar hears what is
    dragged across it, the host all else, as before. A host that has a listener already keeps it. One that shows the
    guitar as a small part of its main window gets none: what it drags there itself would seem to come from another
    program. Message thread. */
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
    void leaveHost();

    void eventArrived (::_XEvent&) override;
    void turnTo (Window);
    void tellTarget (unsigned long message, Content) const;

    juce::Component& guitar;
    Window proxy = 0;
    Window host = 0;            // while we listen for it
    bool hostListens = false;   // itself

    Content enter {};           // how the last drag introduced itself
    Window target = 0;          // a guitar's window or the host's, once that drag has said where it is
};

}
