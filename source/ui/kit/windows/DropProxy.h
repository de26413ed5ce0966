#pragma once

#include "ui/kit/windows/X11Connection.h"

namespace norx
{

/** Brings files that are dropped on the guitar to it, also where the host's own window takes none, or says that it does and
    then refuses them.

    Other programs speak to the host's window, not to the guitar's. So an unseen one of ours listens for it, and a DragRelay
    passes on what it hears. Message thread. */
class DropProxy final
{
public:
    explicit DropProxy (juce::Component& windowInHosts);

private:
    std::unique_ptr<X11Connection::EventListener> window;       // under X11
};

}
