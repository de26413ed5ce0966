#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

union _XEvent;      // X11's own headers define names that others use

namespace norx
{

/** The plug-in's own connection to X11, and what we ask or change there beside the framework, but for files that are dragged
    (DropProxy, FileDrag). On other systems it does nothing and answers yes; readNumber and findDropProxy are Linux's alone.

    While a window of ours exists, one of these makes up for two things, shared through a SharedResourcePointer:
    - To X11 it is an error to speak of a window that has just gone, such as one that a riff was dragged across, and
      many hosts end at any error. Ours are dropped; how the host treats its own isn't touched.
    - X11's library reads events ahead while it waits for an answer, but the framework looks for them only when more
      arrive. Without a reminder, a menu that has closed would stay on the screen until the mouse moves.

    A host's window lies around those of ours that it shows, and is what the window manager moves, minimises and gives the
    keys to.

    Message thread. */
class X11Connection final : private juce::Timer
{
public:
    X11Connection();

    /** Whether transparent windows are shown as such. */
    static bool hasCompositor();

    /** Where this answers no, the framework would crash at its first OpenGL context. */
    static bool offersOpenGL();

    /** Whether the window is on the screen, minimised or on another desktop. No: its host has put it away. */
    static bool isInUse (const juce::ComponentPeer&);

    /** For a window that has just been shown: some window managers choose the place of a new one themselves, but obey
        when it moves. */
    static void insistOnPlace (const juce::ComponentPeer&);

    class HostFocusListener
    {
    public:
        virtual ~HostFocusListener() = default;
        virtual void hostGotFocus (juce::pointer_sized_uint hostWindow) = 0;
    };

    static inline juce::ListenerList<HostFocusListener> hostFocusListeners;

    /** Has every event before the framework, and may change it. */
    class EventListener
    {
    public:
        virtual ~EventListener() = default;
        virtual void eventArrived (::_XEvent&) = 0;
    };

    static inline juce::ListenerList<EventListener> eventListeners;

    /** The host's window around this one, or 0. From now on the listeners hear when it gets the keys. */
    static juce::pointer_sized_uint watchHostWindow (const juce::ComponentPeer&);

    /** Whether the pointer is in the host's window, but not on this one. */
    static bool isPointerOnHost (const juce::ComponentPeer&, juce::pointer_sized_uint hostWindow);

    /** The first number of a window's property, or 0. */
    static juce::pointer_sized_uint readNumber (juce::pointer_sized_uint window, juce::pointer_sized_uint property);

    /** By this property our windows in a host's know each other. */
    static constexpr auto* takesFiles = "NORX_TAKES_FILES";

    /** The window that listens for files in this one's place, or 0. */
    static juce::pointer_sized_uint findDropProxy (juce::pointer_sized_uint window);

    /** Hands the framework what has been read ahead. */
    static void takeUpEvents();

private:
    void timerCallback() override { takeUpEvents(); }
};

}
