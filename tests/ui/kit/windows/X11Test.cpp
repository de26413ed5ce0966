#ifdef __linux__
#include <gtest/gtest.h>        // X11's headers define names that it uses

#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1
#include <juce_gui_basics/juce_gui_basics.h>

#include <juce_events/native/juce_linux_EventLoopInternal.h>

#include "support/ui/Messages.h"
#include "support/ui/VirtualPointer.h"
#include "ui/kit/Screen.h"
#include "ui/kit/windows/DropProxy.h"
#include "ui/kit/windows/FileDrag.h"

namespace norx
{
namespace
{

/** Sends a window a message, as another program would, and lets the framework take it up. */
void deliver (::Window receiver, XEvent event)
{
    auto& x11 = *juce::X11Symbols::getInstance();
    auto* display = juce::XWindowSystem::getInstance()->getDisplay();
    event.xany.window = receiver;

    x11.xSendEvent (display, receiver, 0, 0, &event);
    x11.xSync (display, 0);
    juce::LinuxEventLoopInternal::invokeEventLoopCallbackForFd (x11.xConnectionNumber (display));
}

void deliver (::Window receiver, Atom type, std::array<long, 5> content)
{
    XEvent event {};
    event.xclient.type = ClientMessage;
    event.xclient.format = 32;
    event.xclient.message_type = type;
    std::copy (content.begin(), content.end(), event.xclient.data.l);
    deliver (receiver, event);
}

void deliver (const juce::Component& receiver, XEvent event)
{
    deliver ((::Window) receiver.getWindowHandle(), event);
}

void deliver (const juce::Component& receiver, Atom type, std::array<long, 5> content)
{
    deliver ((::Window) receiver.getWindowHandle(), type, content);
}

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

TEST (HostedWindowsOnScreen, AButtonThatWasHeldInAWindowThatClosedIsntHeldInTheNextOne)
{
    const auto press = [] (HostedPage& page) {
        XEvent event {};
        event.xmotion.type = MotionNotify;
        event.xmotion.x = event.xmotion.y = 50;
        deliver (page, event);
        event.xbutton.type = ButtonPress;
        event.xbutton.button = Button1;
        event.xbutton.x = event.xbutton.y = 50;
        deliver (page, event);
        return page.presses;
    };

    HostedPage stays ({ 500, 100 });
    EXPECT_EQ (press (*std::make_unique<HostedPage> (juce::Point (100, 100))), 1);
    EXPECT_EQ (press (stays), 1);

    XEvent release {};
    release.xbutton.type = ButtonRelease;
    release.xbutton.button = Button1;
    deliver (stays, release);
}

// While a file is dragged out: what lies under the pointer, what it has been told, and who told it.
::Window underPointer, dragged;
juce::StringArray told;
decltype (juce::X11Symbols::xSendEvent) reallySend;

int listen (::Display* display, ::Window window, int propagate, long mask, XEvent* event)
{
    const auto& atoms = juce::XWindowSystem::getInstance()->getAtoms();
    const auto& message = event->xclient;

    if (event->type != ClientMessage || message.message_type == atoms.XdndStatus
        || message.message_type == atoms.XdndFinished)
        return reallySend (display, window, propagate, mask, event);        // the test's own

    auto text = juce::XWindowSystemUtilities::Atoms::getName (display, message.message_type);
    if (message.message_type == atoms.XdndPosition)
        text << " " << (message.data.l[2] >> 16) << "," << (message.data.l[2] & 0xffff);
    told.add (window == underPointer ? text : text + " elsewhere");
    dragged = (::Window) message.data.l[0];
    return 1;
}

int tellWhatLiesUnderPointer (::Display*, ::Window root, ::Window window, int, int, int*, int*, ::Window* child)
{
    *child = window == root ? underPointer : None;
    return 1;
}

int allowGrab (::Display*, ::Window, int, unsigned int, int, int, ::Window, ::Cursor, ::Time) { return GrabSuccess; }

TEST (FilesDraggedOutOnScreen, TheyComeToThePlaceWhereTheyWereLetGo)
{
    juce::Component source, track;
    for (auto* window : { &source, &track })
    {
        window->setSize (100, 100);
        showOnDesktop (*window);
    }
    pumpMessages();

    auto& x11 = *juce::X11Symbols::getInstance();
    reallySend = x11.xSendEvent;
    const juce::ScopedValueSetter sending (x11.xSendEvent, listen);
    const juce::ScopedValueSetter grabbing (x11.xGrabPointer, allowGrab);
    const juce::ScopedValueSetter asking (x11.xTranslateCoordinates, tellWhatLiesUnderPointer);

    const auto page = (::Window) source.getWindowHandle(), target = (::Window) track.getWindowHandle();
    const auto& atoms = juce::XWindowSystem::getInstance()->getAtoms();

    const auto whatIsToldWhen = [&] (auto... happens) {
        told.clear();
        deliver (happens...);
        letTimersFire (50);
        return told.joinIntoString (", ");
    };
    const auto movePointerTo = [&] (::Window window, int x) {
        underPointer = window;
        XEvent event {};
        event.xmotion.type = MotionNotify;
        event.xmotion.x_root = x;
        event.xmotion.y_root = 7;
        return whatIsToldWhen (page, event);
    };
    const auto release = [&] (unsigned int button, int x) {
        XEvent event {};
        event.xbutton.type = ButtonRelease;
        event.xbutton.button = button;
        event.xbutton.time = (::Time) x;
        event.xbutton.x_root = x;
        event.xbutton.y_root = 7;
        return whatIsToldWhen (page, event);
    };
    const auto answer = [&] (bool isWelcome) {
        return whatIsToldWhen (dragged, atoms.XdndStatus, std::array<long, 5> { (long) target, isWelcome });
    };

    // It keeps the message thread until it has them, as a host may that shows the page.
    const auto fetch = [&] (const char* type, ::Time dropTime) {
        using namespace juce::XWindowSystemUtilities;
        auto* display = juce::XWindowSystem::getInstance()->getDisplay();
        const auto place = Atoms::getCreating (display, "NORX_FETCHED");
        x11.xConvertSelection (display, atoms.XdndSelection, Atoms::getCreating (display, type), place, target,
                               dropTime);

        XEvent reply {};
        for (int tries = 0; reply.type != SelectionNotify && tries < 1000; ++tries)
        {
            juce::Thread::sleep (5);
            x11.xCheckTypedWindowEvent (display, target, SelectionNotify, &reply);
        }
        EXPECT_EQ (reply.type, SelectionNotify) << type;

        const GetXProperty found (display, target, place, 0, 100, true, AnyPropertyType);
        return found.actualType == XA_ATOM ? Atoms::getName (display, *reinterpret_cast<const Atom*> (found.data))
                                           : juce::String::fromUTF8 ((const char*) found.data, (int) found.numItems);
    };
    const auto isOver = [&] (::Window drag) {
        XWindowAttributes attributes {};
        return x11.xGetWindowAttributes (juce::XWindowSystem::getInstance()->getDisplay(), drag, &attributes) == 0;
    };
    dragFilesOut (source, { "/riff 1.mid" });

    EXPECT_EQ (movePointerTo (page, 0), "");                            // no target for what it carries itself
    EXPECT_EQ (movePointerTo (target, 1), "XdndEnter, XdndPosition 1,7");
    EXPECT_EQ (movePointerTo (None, 2), "XdndLeave elsewhere");         // a toolbar, say, before the track has answered
    EXPECT_EQ (movePointerTo (None, 4), "");
    underPointer = target;
    letTimersFire (50);
    EXPECT_EQ (told.joinIntoString (", "), "XdndEnter, XdndPosition 4,7") << "a window that opens under the pointer";

    EXPECT_EQ (movePointerTo (target, 5), "");                          // one question at a time
    EXPECT_EQ (movePointerTo (target, 6), "");
    EXPECT_EQ (answer (false), "XdndPosition 6,7");
    EXPECT_EQ (answer (false), "XdndPosition 6,7");                     // it may learn only now what it is offered
    EXPECT_EQ (answer (true), "");
    EXPECT_EQ (release (Button3, 6), "");
    EXPECT_EQ (release (Button4, 6), "");

    // The button is released before the answers to the last two places are there.
    EXPECT_EQ (movePointerTo (target, 7), "XdndPosition 7,7");
    EXPECT_EQ (release (Button1, 8), "");
    movePointerTo (None, 9);
    underPointer = target;
    EXPECT_EQ (answer (true), "XdndPosition 8,7");
    EXPECT_EQ (answer (false), "XdndPosition 8,7");
    EXPECT_EQ (answer (true), "XdndDrop");
    EXPECT_EQ (answer (true), "");

    // It fetches the file only during the next drag.
    const auto slow = dragged;
    dragFilesOut (source, { "/riff 2.mid" });
    EXPECT_EQ (movePointerTo (target, 1), "XdndEnter, XdndPosition 1,7");
    EXPECT_NE (dragged, slow);
    EXPECT_EQ (fetch ("text/uri-list", 8), "file:///riff%201.mid\r\n");
    EXPECT_EQ (fetch ("text/uri-list", 1 << 16), "file:///riff%202.mid\r\n") << "the framework names no time";
    EXPECT_EQ (fetch ("TARGETS", 0), "text/uri-list");
    EXPECT_EQ (fetch ("text/plain", 0), "");

    // Nobody wants the second one.
    EXPECT_EQ (release (Button1, 2), "");
    for (int refusal = 0; refusal < 3; ++refusal)
        EXPECT_EQ (answer (false), "XdndPosition 2,7");
    EXPECT_EQ (answer (false), "XdndLeave");
    EXPECT_TRUE (isOver (dragged));

    // The first one's target fetches its file once more, and says only then that it has it.
    EXPECT_EQ (fetch ("text/uri-list", 8), "file:///riff%201.mid\r\n");
    EXPECT_FALSE (isOver (slow));
    EXPECT_EQ (whatIsToldWhen (slow, atoms.XdndFinished, std::array<long, 5> { (long) target }), "");
    EXPECT_TRUE (isOver (slow));

    // One that is still to be fetched when the program ends leaves nothing behind.
    dragFilesOut (source, { "/riff.mid" });
    EXPECT_EQ (movePointerTo (target, 3), "XdndEnter, XdndPosition 3,7");
    EXPECT_EQ (answer (true), "");
    EXPECT_EQ (release (Button1, 3), "XdndPosition 3,7");
    EXPECT_EQ (answer (true), "XdndDrop");
}

/** Takes riffs. */
struct Track : juce::Component, juce::FileDragAndDropTarget
{
    bool isInterestedInFileDrag (const juce::StringArray& files) override { return files[0].endsWith (".mid"); }
    void fileDragEnter (const juce::StringArray&, int, int) override { happened << "enter "; }
    void fileDragExit (const juce::StringArray&) override { happened << "exit "; }
    void filesDropped (const juce::StringArray& files, int, int) override
    {
        happened << files.joinIntoString ("|") << " ";
    }

    juce::String happened;
};

/** What the program from which files are dragged says when it is asked for them; a slow one's answers are held. */
std::string carried;
std::optional<std::vector<XEvent>> held;

void hand (::Display* display, Atom selection, Atom type, Atom property, ::Window requestor, ::Time time)
{
    auto& x11 = *juce::X11Symbols::getInstance();
    x11.xChangeProperty (display, requestor, property, type, 8, PropModeReplace, (const unsigned char*) carried.data(),
                         (int) carried.size());

    XEvent event {};
    event.xselection.type = SelectionNotify;
    event.xselection.requestor = requestor;
    event.xselection.selection = selection;
    event.xselection.target = type;
    event.xselection.property = carried.empty() ? None : property;
    event.xselection.time = time;

    if (held)
        held->push_back (event);
    else
        x11.xSendEvent (display, requestor, 0, 0, &event);
}

juce::String finished;

int hearTarget (::Display* display, ::Window window, int propagate, long mask, XEvent* event)
{
    const auto& atoms = juce::XWindowSystem::getInstance()->getAtoms();
    const auto& message = event->xclient;

    if (message.message_type == atoms.XdndStatus)
        EXPECT_EQ ((Atom) message.data.l[4], atoms.XdndActionCopy) << "who moves files may delete their own";
    else if (message.message_type == atoms.XdndFinished)
    {
        const auto isCopied = message.data.l[1] == 1 && (Atom) message.data.l[2] == atoms.XdndActionCopy;
        finished << (isCopied ? "copied " : "refused ");
    }

    return reallySend (display, window, propagate, mask, event);
}

TEST (FilesDraggedInOnScreen, OnlyWhatIsLetGoIsTakenAndEveryDropIsFinished)
{
    Track track;
    track.setSize (100, 100);
    showOnDesktop (track);
    pumpMessages();

    auto& x11 = *juce::X11Symbols::getInstance();
    reallySend = x11.xSendEvent;
    const juce::ScopedValueSetter sending (x11.xSendEvent, hearTarget);
    const juce::ScopedValueSetter asking (x11.xConvertSelection, hand);
    const auto& atoms = juce::XWindowSystem::getInstance()->getAtoms();
    const auto source = (long) track.getWindowHandle(), move = (long) atoms.allowedActions[0];
    const auto text = (long) atoms.allowedMimeTypes[0], files = (long) atoms.allowedMimeTypes[3];
    const auto place = track.getScreenPosition() + juce::Point (50, 50);

    const auto drag = [&] (const std::string& what, Atom end, long type) {
        carried = what;
        track.happened.clear();
        deliver (track, atoms.XdndEnter, { source, 5L << 24, type, type == text ? files : None });
        deliver (track, atoms.XdndPosition, { source, 0, place.x << 16 | place.y, 1, move });
        deliver (track, atoms.XdndPosition, { source, 0, (place.x + 1) << 16 | place.y, 2, move });
        if (end != None)
            deliver (track, end, { source, 0, 3 });
        pumpMessages();
        return track.happened;
    };

    EXPECT_EQ (drag ("file:///riff.mid", atoms.XdndDrop, files), "enter /riff.mid ");
    EXPECT_EQ (drag ("file:///named.mid", atoms.XdndDrop, text), "enter /named.mid ");
    EXPECT_EQ (drag ("", atoms.XdndDrop, files), "");                           // its source refuses
    EXPECT_EQ (drag ("red", atoms.XdndDrop, (long) atoms.XdndActionCopy), "");  // of a kind that nobody here knows
    EXPECT_EQ (finished, "copied copied refused refused ") << "a host may wait for it";

    EXPECT_EQ (drag ("# Two\r\nfile://studio/50%25%20+%20%C3%BC.mid\r\nfile:///2%20\r\n", atoms.XdndDrop, files),
               juce::String::fromUTF8 ("enter /50% + ü.mid|/2  "));
    EXPECT_EQ (drag ("file:///Mot%F6r%E9.mid", atoms.XdndDrop, files).toStdString(), "enter /Mot\xf6r\xe9.mid ");

    EXPECT_EQ (drag ("file:///across.mid", atoms.XdndLeave, files), "enter exit ");
    EXPECT_EQ (drag ("file:///cut.mid", None, files), "enter ");                // its source has ended
    EXPECT_EQ (drag ("", atoms.XdndLeave, files), "exit ");

    // What nobody wanted, dropped or not, is forgotten.
    for (const auto end : { atoms.XdndDrop, (Atom) None })
    {
        EXPECT_EQ (drag ("file:///letter.txt", end, files), "");
        EXPECT_EQ (drag ("file:///riff.mid", atoms.XdndDrop, files), "enter /riff.mid ");
    }

    // A slow source refuses the files for a place that the mouse has left, and then hands them out for the drop.
    held.emplace();
    EXPECT_EQ (drag ("file:///late.mid", atoms.XdndDrop, files), "");
    auto answers = *std::exchange (held, std::nullopt);
    ASSERT_EQ (answers.size(), 3u);
    answers[0].xselection.property = answers[1].xselection.property = None;
    for (const auto& answer : answers)
        deliver (track, answer);
    pumpMessages();
    EXPECT_EQ (track.happened, "enter /late.mid ");
}

/** Another program, and a host's window that a track of ours fills but for the right. What the two are told. */
::Window otherProgram, hostWindow;

int hearOthers (::Display* display, ::Window window, int propagate, long mask, XEvent* event)
{
    if (window != otherProgram && window != hostWindow)
        return reallySend (display, window, propagate, mask, event);

    const auto isFromHost = (::Window) event->xclient.data.l[0] == hostWindow;
    told.add ((window == hostWindow ? "host: " : isFromHost ? "from host: " : "from a stranger: ")
              + juce::XWindowSystemUtilities::Atoms::getName (display, event->xclient.message_type));
    return 1;
}

TEST (FilesDraggedInOnScreen, AHostHearsOfThoseThatArentForTheInstrumentInItsWindow)
{
    const juce::SharedResourcePointer<X11Connection> connection;
    auto& x11 = *juce::X11Symbols::getInstance();
    auto* display = juce::XWindowSystem::getInstance()->getDisplay();
    const auto& atoms = juce::XWindowSystem::getInstance()->getAtoms();
    const auto create = [&] {
        return x11.xCreateWindow (display, x11.xDefaultRootWindow (display), 100, 100, 200, 100, 0, 0, InputOutput,
                                  nullptr, 0, nullptr);
    };
    otherProgram = create();
    hostWindow = create();
    const unsigned long version = 5;
    x11.xChangeProperty (display, hostWindow, atoms.XdndAware, XA_ATOM, 32, PropModeReplace,
                         (const unsigned char*) &version, 1);
    x11.xMapWindow (display, hostWindow);

    Track track;
    track.setSize (150, 100);
    track.setVisible (true);
    track.addToDesktop (0, reinterpret_cast<void*> (hostWindow));
    auto first = std::make_unique<DropProxy> (track);
    ASSERT_TRUE (waitUntil ([] { return X11Connection::findDropProxy (hostWindow) != 0; }));
    const auto proxy = X11Connection::findDropProxy (hostWindow);

    reallySend = x11.xSendEvent;
    const juce::ScopedValueSetter sending (x11.xSendEvent, hearOthers);
    const juce::ScopedValueSetter asking (x11.xConvertSelection, hand);
    carried = "file:///riff.mid";
    const auto place = track.getScreenPosition();
    auto addressee = hostWindow;

    const auto whatIsToldOf = [&] (Atom type, int x = 0) {
        XEvent event {};
        event.xclient.type = ClientMessage;
        event.xclient.format = 32;
        event.xclient.window = addressee;
        event.xclient.message_type = type;
        const auto isEnter = type == atoms.XdndEnter;
        const std::array content { (long) otherProgram, isEnter ? (long) version << 24 : 0,
                                   isEnter ? (long) atoms.allowedMimeTypes[3] : (place.x + x) << 16 | (place.y + 50),
                                   1L, 0L };
        std::copy (content.begin(), content.end(), event.xclient.data.l);

        told.clear();
        reallySend (display, proxy, 0, 0, &event);
        x11.xSync (display, 0);
        letTimersFire (150);
        return told.joinIntoString (", ");
    };

    EXPECT_EQ (whatIsToldOf (atoms.XdndEnter), "");
    EXPECT_EQ (whatIsToldOf (atoms.XdndPosition, 180), "host: XdndEnter, host: XdndPosition");
    EXPECT_EQ (whatIsToldOf (atoms.XdndPosition, 50), "host: XdndLeave, from host: XdndStatus");
    EXPECT_EQ (whatIsToldOf (atoms.XdndPosition, 180), "host: XdndEnter, host: XdndPosition");
    EXPECT_EQ (whatIsToldOf (atoms.XdndPosition, 60), "host: XdndLeave, from host: XdndStatus");
    EXPECT_EQ (whatIsToldOf (atoms.XdndDrop), "from host: XdndFinished");
    EXPECT_EQ (track.happened, "enter /riff.mid ");

    // A compositor speaks only to a window under the mouse: while it offers something, the proxy lies there.
    const auto isOnTrack = [&] {
        XWindowAttributes attributes {};
        x11.xGetWindowAttributes (display, proxy, &attributes);
        return attributes.map_state == IsViewable && attributes.width == 150 && attributes.height == 100;
    };
    const auto root = x11.xDefaultRootWindow (display);
    const auto managerName = juce::XWindowSystemUtilities::Atoms::getCreating (display, "_NET_SUPPORTING_WM_CHECK");
    const auto setManager = [&] (unsigned long window) {
        x11.xChangeProperty (display, root, managerName, XA_WINDOW, 32, PropModeReplace,
                             (const unsigned char*) &window, 1);
    };
    const auto manager = X11Connection::readNumber (root, managerName);
    juce::XWindowSystemUtilities::Atoms::getCreating (display, "_MUTTER_VERSION");
    x11.xSetSelectionOwner (display, atoms.XdndSelection, otherProgram, CurrentTime);
    letTimersFire (200);
    EXPECT_FALSE (isOnTrack()) << "others ask for the proxy";

    setManager (otherProgram);
    x11.xSetSelectionOwner (display, atoms.XdndSelection, otherProgram, CurrentTime);
    EXPECT_TRUE (waitUntil (isOnTrack));
    addressee = proxy;
    track.happened.clear();
    whatIsToldOf (atoms.XdndEnter);
    whatIsToldOf (atoms.XdndPosition, 50);
    EXPECT_TRUE (whatIsToldOf (atoms.XdndDrop).endsWith ("XdndFinished"));
    EXPECT_EQ (track.happened, "enter /riff.mid ");
    EXPECT_TRUE (isOnTrack());
    carried.clear();                                                    // the drag has ended
    EXPECT_TRUE (waitUntil ([&] { return ! isOnTrack(); }));

    // KDE's offers nothing until it has given the host the keys.
    const auto tellOf = [&] (int type, unsigned long window) {
        XEvent event {};
        event.type = type;
        event.xany.window = window;
        reallySend (display, proxy, 0, 0, &event);
    };
    carried = "file:///riff.mid";
    tellOf (FocusIn, hostWindow);
    EXPECT_TRUE (waitUntil (isOnTrack));
    tellOf (MotionNotify, proxy);                                       // the mouse is free
    EXPECT_TRUE (waitUntil ([&] { return ! isOnTrack(); }));
    tellOf (FocusIn, hostWindow);
    letTimersFire (200);
    EXPECT_FALSE (isOnTrack());

    // GNOME may let files go before it has said where they are.
    placeVirtualPointer (place + juce::Point (50, 50));
    track.happened.clear();
    EXPECT_EQ (whatIsToldOf (atoms.XdndEnter), "from a stranger: XdndStatus");
    whatIsToldOf (atoms.XdndDrop);
    EXPECT_TRUE (waitUntil ([&] { return track.happened == "enter /riff.mid "; }));
    setManager (manager);

    // Another instrument in the same window leaves it to the first, and takes over from it.
    const DropProxy second (track);
    letTimersFire (600);
    EXPECT_EQ (X11Connection::findDropProxy (hostWindow), proxy);
    first.reset();
    EXPECT_EQ (X11Connection::findDropProxy (hostWindow), 0u);
    EXPECT_TRUE (waitUntil ([] { return X11Connection::findDropProxy (hostWindow) != 0; }));

    track.removeFromDesktop();
    x11.xDestroyWindow (display, hostWindow);
    x11.xDestroyWindow (display, otherProgram);
}

}
}
#endif
