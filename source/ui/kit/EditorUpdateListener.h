#pragma once

#include "base/engine/EditorUpdate.h"

namespace norx
{

/** How news from the engine reach the screen. The window hands every update to each page, guitar and side window that
    it has built, shown or not; each picks what concerns it and passes it on to its own parts. Message thread.

    An update carries no data: the listener reads the new state from its context, as it did when it was built. Some
    come at every frame, so a hidden page does no more than it needs to be right when it shows again. That it is shown
    or hidden, a page hears as any component does. */
class EditorUpdateListener
{
public:
    virtual ~EditorUpdateListener() = default;
    virtual void editorUpdated (EditorUpdate) = 0;
};

}
