#ifdef __linux__
#include <gtest/gtest.h>        // X11's headers define names that it uses

#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1
#include <juce_gui_basics/juce_gui_basics.h>

#include <juce_events/native/juce_linux_EventLoopInternal.h>

#include "support/ui/Messages.h"
#include "ui/kit/Screen.h"

namespace norx
{
namespace
{

/** A window of a host's, with one of ours in it. */
struct HostedPage : juce::Component
{
    explicit HostedPage (juce::Point<int> place)
    {
        host.setBounds (place.x, place.y, 200, 100);
        showOnDesktop (host);
        setSize (200, 100);
        setVisible (true);
        addToDesktop (0, host.getWindowHandle());
        pumpMessages();
    }

    ~HostedPage() override { removeFromDesktop(); } // before the window that it lies in

    void mouseDown (const juce::MouseEvent&) override { ++presses; }
    void mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails&) override { ++notches; }

    void use()
    {
        constexpr auto mouse = juce::MouseInputSource::InputSourceType::mouse;
        const auto now = juce::Time::currentTimeMillis();

        for (const auto keys : { 0, (int) juce::ModifierKeys::leftButtonModifier, 0 })
            getPeer()->handleMouseEvent (mouse, { 50.0f, 50.0f }, keys, 0.0f, 0.0f, now);
        getPeer()->handleMouseWheel (mouse, { 50.0f, 50.0f }, now, { 0.0f, 0.2f, false, false, false });
    }

    juce::Component host;
    int presses = 0, notches = 0;
};

TEST (HostedWindowsOnScreen, TheMouseWorksInTheOneThatItIsOn)
{
    for (const auto& place : { juce::Point (500, 100), { 150, 120 } })      // beside the first, and over it
    {
        HostedPage first ({ 100, 100 }), second (place);

        for (auto* page : { &first, &second, &first })
            page->use();
        EXPECT_EQ (std::pair (first.presses, first.notches), std::pair (2, 2)) << place.x;
        EXPECT_EQ (std::pair (second.presses, second.notches), std::pair (1, 1)) << place.x;
    }
}

// While a file is dragged out: what lies under the pointer, and what it has been told.
::Window underPointer;
juce::StringArray told;

int listen (::Display* display, ::Window window, int, long, XEvent* event)
{
    const auto message = juce::XWindowSystemUtilities::Atoms::getName (display, event->xclient.message_type);
    told.add (window == underPointer ? message : message + " elsewhere");
    return 1;
}

int tellWhatLiesUnderPointer (::Display*, ::Window, ::Window*, ::Window* child, int*, int*, int*, int*, unsigned int*)
{
    *child = underPointer;
    return 1;
}

int allowGrab (::Display*, ::Window, int, unsigned int, int, int, ::Window, ::Cursor, ::Time) { return GrabSuccess; }

TEST (FilesDraggedOutOnScreen, AWindowIsToldWhereverThePointerGoesInItAndWhenItComesBack)
{
    juce::Component source, track;
    for (auto* window : { &source, &track })
    {
        window->setSize (100, 100);
        showOnDesktop (*window);
    }
    pumpMessages();

    auto& x11 = *juce::X11Symbols::getInstance();
    const auto send = x11.xSendEvent;
    const juce::ScopedValueSetter sending (x11.xSendEvent, listen);
    const juce::ScopedValueSetter grabbing (x11.xGrabPointer, allowGrab);
    const juce::ScopedValueSetter asking (x11.xQueryPointer, tellWhatLiesUnderPointer);

    underPointer = (::Window) source.getWindowHandle();
    ASSERT_TRUE (juce::DragAndDropContainer::performExternalDragDropOfFiles ({ "/riff.mid" }, false, &source));

    auto* display = juce::XWindowSystem::getInstance()->getDisplay();
    const auto deliver = [&] (XEvent event) {
        told.clear();
        event.xany.window = (::Window) source.getWindowHandle();
        send (display, event.xany.window, 0, 0, &event);
        x11.xSync (display, 0);
        juce::LinuxEventLoopInternal::invokeEventLoopCallbackForFd (x11.xConnectionNumber (display));
        return told.joinIntoString (", ");
    };
    const auto movePointerTo = [&] (::Window window) {
        underPointer = window;
        XEvent event {};
        event.xmotion.type = MotionNotify;
        event.xmotion.state = Button1Mask;
        return deliver (event);
    };
    const auto answer = [&] {
        XEvent event {};
        event.xclient.type = ClientMessage;
        event.xclient.format = 32;
        event.xclient.message_type = juce::XWindowSystem::getInstance()->getAtoms().XdndStatus;
        return deliver (event);
    };

    const auto target = (::Window) track.getWindowHandle();
    EXPECT_EQ (movePointerTo (target), "XdndLeave elsewhere, XdndEnter, XdndPosition");
    EXPECT_EQ (movePointerTo (None), "XdndLeave elsewhere");        // a toolbar, say, before the track has answered
    EXPECT_EQ (movePointerTo (None), "");
    EXPECT_EQ (movePointerTo (target), "XdndEnter, XdndPosition");

    EXPECT_EQ (movePointerTo (target), "");                         // one question at a time
    EXPECT_EQ (answer(), "XdndPosition");
    EXPECT_EQ (answer(), "");
}

}
}
#endif
