#ifdef __linux__
#include <gtest/gtest.h>        // before X11, which has macros for some of its names

#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1
#include <juce_gui_basics/juce_gui_basics.h>

#include "support/ui/Messages.h"
#include "ui/kit/Screen.h"
#include "ui/kit/windows/X11Connection.h"

#include <X11/keysym.h>

namespace norx
{

namespace
{

constexpr int keyPress = 2;

/** A host's window with a list of ours in it. */
struct HostedList
{
    HostedList()
    {
        host.setBounds (100, 100, 300, 200);
        showOnDesktop (host);
        list.addItemList ({ "Neck", "Bridge" }, 1);
        list.setBounds (20, 20, 100, 30);
        list.addToDesktop (0, host.getWindowHandle());
        list.setVisible (true);
        EXPECT_TRUE (waitUntil ([this] { return X11Connection::isInUse (*list.getPeer()); }));
        letTimersFire (200);        // it has its place
    }

    /** As the display does. Without a mask it goes to whoever made the window. */
    void send (::Window to, long mask, XEvent event) const
    {
        event.xany.display = system.getDisplay();
        x11.xSendEvent (system.getDisplay(), to, 0, mask, &event);
        x11.xSync (system.getDisplay(), 0);
        letTimersFire (100);
    }

    /** A click or a key, with the modifiers that are held. */
    void use (int type, unsigned int buttonOrKey, unsigned int modifiers = 0) const
    {
        XEvent event {};
        auto& input = event.xkey;       // a click is laid out alike
        input.type = type;
        input.window = (::Window) list.getWindowHandle();
        input.root = root;
        input.x = input.y = 10;
        input.state = modifiers;
        input.keycode = buttonOrKey;
        input.same_screen = 1;
        x11.xTranslateCoordinates (system.getDisplay(), input.window, root, input.x, input.y, &input.x_root,
                                   &input.y_root, &input.subwindow);
        send (input.window, NoEventMask, event);
    }

    const X11Connection connection;
    const juce::XWindowSystem& system = *juce::XWindowSystem::getInstance();
    const juce::X11Symbols& x11 = *juce::X11Symbols::getInstance();
    const ::Window root = x11.xRootWindow (system.getDisplay(), x11.xDefaultScreen (system.getDisplay()));
    juce::Component host;
    juce::ComboBox list;
};

}

TEST (HostedListOnScreen, StaysOpenWhenItsHostIsRaisedAndClosesWheneverThatMoves)
{
    HostedList hosted;
    auto& [connection, system, x11, root, host, list] = hosted;

    for (int x = 150; x <= 250; x += 50)
    {
        hosted.use (ButtonPress, Button1);
        hosted.use (ButtonRelease, Button1);
        EXPECT_TRUE (waitUntil ([&] { return list.isPopupActive(); }, 5.0));

        XEvent raised {};
        raised.xconfigure.type = ConfigureNotify;
        raised.xconfigure.event = root;
        raised.xconfigure.window = (::Window) host.getWindowHandle();
        hosted.send (root, SubstructureNotifyMask, raised);
        EXPECT_TRUE (list.isPopupActive());

        host.setTopLeftPosition (x, 100);
        EXPECT_TRUE (waitUntil ([&] { return ! list.isPopupActive(); }, 5.0)) << x;
    }
}

/** Not every window manager gives them back when the list goes. */
TEST (HostedListOnScreen, LeavesTheKeysWhereTheyWereWhenAnItemIsPressed)
{
    HostedList hosted;
    hosted.list.grabKeyboardFocus();
    hosted.list.showPopup();
    auto* items = juce::Component::getCurrentlyModalComponent();
    ASSERT_TRUE (items != nullptr && waitUntil ([&] { return X11Connection::isInUse (*items->getPeer()); }));

    items->getPeer()->toFront (true);       // as with every press
    EXPECT_TRUE (hosted.list.getPeer()->isFocused());
}

TEST (HostedListOnScreen, HearsWithAKeyWhichOthersAreHeld)
{
    struct Listener : juce::KeyListener
    {
        bool keyPressed (const juce::KeyPress& key, juce::Component*) override
        {
            modifiers = key.getModifiers().getRawFlags();
            return true;
        }
        int modifiers = -1;
    };

    using Keys = juce::ModifierKeys;
    HostedList hosted;
    Listener listener;
    hosted.list.addKeyListener (&listener);
    const auto codeOf = [&] (KeySym key) { return hosted.x11.xKeysymToKeycode (hosted.system.getDisplay(), key); };

    for (const auto& [held, heard] : { std::pair (0, 0),
                                       { ControlMask, (int) Keys::ctrlModifier },
                                       { ShiftMask | LockMask | Mod2Mask, (int) Keys::shiftModifier },
                                       { Mod1Mask, (int) Keys::altModifier } })
    {
        for (const auto key : { XK_Alt_L, XK_Control_L, XK_Shift_L })       // each is let go over another window
            hosted.use (keyPress, codeOf (key));

        hosted.use (keyPress, codeOf (XK_F5), (unsigned int) held);
        EXPECT_EQ (listener.modifiers, heard) << held;
    }

    hosted.use (keyPress, codeOf (XK_Control_L));
    EXPECT_EQ (Keys::currentModifiers.getRawFlags(), Keys::ctrlModifier);
    hosted.use (KeyRelease, codeOf (XK_Control_L), ControlMask);
    EXPECT_EQ (Keys::currentModifiers.getRawFlags(), 0);
}

}
#endif
