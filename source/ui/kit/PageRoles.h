#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

#include <functional>

namespace norx
{

// To the window a page is a component: it hears in visibilityChanged that it is shown or hidden, and as an
// EditorUpdateListener what the engine does. One that needs more of the window takes on these roles. Message thread.

/** Hears Ctrl+S and, as "save as", Ctrl+Shift+S, whichever page shows; the riff page only when there is something to
    save. */
class SaveShortcutListener
{
public:
    virtual ~SaveShortcutListener() = default;

    /** Goes on when all is saved, or when the dialog that this takes has closed. */
    virtual void saveShortcutPressed (bool saveAs, std::function<void()> goOn) = 0;
};

/** A page with keys of its own. It gets those that no control of the window has used, whichever was used last. */
class KeyboardPage
{
public:
    virtual ~KeyboardPage() = default;

    /** True if it had a use for the key. */
    virtual bool useKey (const juce::KeyPress&) = 0;
};

/** A page that may draw with OpenGL. Where the user allows it, it is started a moment after the page has appeared. It
    is stopped before the page is hidden or deleted, started or not. */
class OpenGLPage
{
public:
    virtual ~OpenGLPage() = default;
    virtual void startOpenGL() = 0;
    virtual void stopOpenGL() = 0;
};

}
