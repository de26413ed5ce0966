#pragma once

#include "ui/kit/windows/X11Connection.h"

namespace norx
{

/** GNOME's compositor knows only the host's own window, and drops the files of its programs there: it doesn't ask whether
    another one listens for it, as the instrument's DropProxy does. While this exists, the instrument's window inside hears
    all of it in its place, and answers. */
class DragRelay final : private X11Connection::EventListener
{
public:
    DragRelay() { X11Connection::eventListeners.add (this); }
    ~DragRelay() override { X11Connection::eventListeners.remove (this); }

private:
    void eventArrived (::_XEvent&) override;

    juce::pointer_sized_uint source = 0, instrument = 0;        // of the last drag
};

}
