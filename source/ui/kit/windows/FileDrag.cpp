#include "ui/kit/windows/X11Calls.h"

#include "ui/kit/windows/FileDrag.h"
#include "ui/kit/windows/X11Connection.h"

namespace norx
{

#if JUCE_LINUX

namespace
{

/** A window that takes files. */
struct Target
{
    ::Window window = None, listener = None;        // another one may listen for it
    unsigned long version = 0;                      // of the protocol that both know
};

Target getTarget (::Window window)
{
    constexpr auto newestVersion = 5ul;
    const auto proxy = (::Window) X11Connection::findDropProxy (window);
    const auto listener = proxy != None ? proxy : window;
    const auto version =
        (unsigned long) std::max (X11Connection::readNumber (listener, getAtoms().XdndAware),
                                  X11Connection::readNumber (listener, getAtom (X11Connection::takesFiles)));

    return version != 0 ? Target { window, listener, std::min (version, newestVersion) } : Target();
}

/** The innermost one. Other programs ask the outermost, which speaks for all that lies in it; but a guitar takes files
    itself, also in a host that says it would and then refuses them, as MusE does. */
Target findTargetAt (juce::Point<int> place)
{
    const auto root = getRoot();
    Target innermost;

    for (::Window window = root, child = None; window != None; window = std::exchange (child, None))
    {
        if (const auto target = getTarget (window); target.window != None)
            innermost = target;

        int x = 0, y = 0;
        getX11().xTranslateCoordinates (getDisplay(), root, window, place.x, place.y, &x, &y, &child);
    }
    return innermost;
}

/** One drag by the protocol XDND, from the first motion until a target has the files.

    The mouse, the keys and all messages belong to a window of its own, which nobody sees. So the guitar's may close in the
    middle, and a slow target still finds the files when the next drag has begun. What happens is only noted; the timer
    acts on the newest of it: a fast mouse asks nobody about places that it has left. */
class FileDrag final : private juce::Timer,
                       private X11Connection::EventListener,
                       private juce::DeletedAtShutdown
{
public:
    FileDrag (::Window source, const juce::StringArray& paths) : page (source)
    {
        for (const auto& path : paths)
            files << juce::URL (juce::File (path)).toString (false) << "\r\n";

        XSetWindowAttributes attributes {};
        attributes.override_redirect = 1;           // or the window manager would frame it
        window = getX11().xCreateWindow (getDisplay(), getRoot(), -10, -10, 1, 1, 0, 0, InputOnly, nullptr,
                                         CWOverrideRedirect, &attributes);
        getX11().xMapWindow (getDisplay(), window);
        drags.add (this);
        X11Connection::eventListeners.add (this);
    }

    ~FileDrag() override
    {
        if (phase != Phase::dropped)
            turnTo ({});

        X11Connection::eventListeners.remove (this);
        drags.removeFirstMatchingValue (this);

        // The target of an earlier drag may still want its files.
        if (! drags.isEmpty() && getX11().xGetSelectionOwner (getDisplay(), getAtoms().XdndSelection) == window)
            drags.getLast()->ownSelection();

        getX11().xDestroyWindow (getDisplay(), window);
    }

    /** From then on it ends by itself. Answers no where another program holds the mouse. */
    bool start()
    {
        if (! grabMouse())
            return false;

        grabKeys();
        ownSelection();
        return true;
    }

private:
    enum class Phase
    {
        held,           // whoever lies under the pointer is asked whether it takes the files
        cancelled,      // but the button is still down
        released,       // the answer for the last place decides
        dropped         // the target fetches the files
    };

    enum class Answer { awaited, yes, no };

    void end() { delete this; }

    bool grabMouse() const
    {
        const auto& system = *juce::XWindowSystem::getInstance();
        const auto hand = system.createStandardMouseCursor (juce::MouseCursor::DraggingHandCursor);
        const auto result = getX11().xGrabPointer (getDisplay(), window, False, mouseEvents, GrabModeAsync, GrabModeAsync,
                                                   None, hand, CurrentTime);
        system.deleteMouseCursor (hand);
        return result == GrabSuccess;
    }

    /** For Escape, which the host would have else. The framework doesn't know this function. */
    void grabKeys() const
    {
        using Grab = int (*) (::Display*, ::Window, int, int, int, ::Time);
        juce::DynamicLibrary library ("libX11.so.6");

        if (const auto grab = reinterpret_cast<Grab> (library.getFunction ("XGrabKeyboard")))
            grab (getDisplay(), window, False, GrabModeAsync, GrabModeAsync, CurrentTime);
    }

    void ownSelection() const
    {
        getX11().xSetSelectionOwner (getDisplay(), getAtoms().XdndSelection, window, CurrentTime);
    }

    //==============================================================================
    void eventArrived (XEvent& event) override
    {
        constexpr int keyPressed = 2;           // X11's name for it is the framework's for something else
        const auto isHeld = phase == Phase::held || phase == Phase::cancelled;

        // The first motions, and the release of a quick hand, are still for the page.
        if (event.type == MotionNotify && isHeld)
            noteMouse (event.xmotion);
        else if (event.type == ButtonRelease && event.xbutton.button == Button1 && isHeld)
            letGo (event.xbutton);
        else if (event.xany.window != window)
            return;
        else if (event.type == keyPressed && phase == Phase::held)
            cancelIfEscape (event.xkey);
        else if (event.type == SelectionRequest)
            findAsked (event.xselectionrequest.time).handOver (event.xselectionrequest);
        else if (event.type == ClientMessage && (::Window) event.xclient.data.l[0] == target.window)
            hearTarget (event.xclient);
    }

    void noteMouse (const auto& event)
    {
        place = { event.x_root, event.y_root };
        time = event.time;

        if (! isTimerRunning())         // not before the mouse has said where it is
            startTimer (pause);
    }

    void letGo (XButtonEvent& release)
    {
        noteMouse (release);
        getX11().xUnmapWindow (getDisplay(), window);       // which gives back mouse and keys

        // The framework has to learn that the button is up.
        if (std::exchange (release.window, page) == window)
            getX11().xTranslateCoordinates (getDisplay(), release.root, page, place.x, place.y, &release.x, &release.y,
                                            &release.subwindow);

        if (phase == Phase::cancelled)
            return end();

        turnTo (findTarget());
        askedPlace.reset();
        phase = Phase::released;
    }

    void cancelIfEscape (const XKeyEvent& key)
    {
        if (getX11().xkbKeycodeToKeysym (getDisplay(), (::KeyCode) key.keycode, 0, 0) != XK_Escape)
            return;

        turnTo ({});
        phase = Phase::cancelled;
        getX11().xChangeActivePointerGrab (getDisplay(), mouseEvents, None, CurrentTime);       // no hand any more
    }

    void hearTarget (const XClientMessageEvent& message)
    {
        if (message.message_type == getAtoms().XdndFinished && phase == Phase::dropped)
            end();
        else if (message.message_type == getAtoms().XdndStatus && phase != Phase::dropped)
        {
            constexpr long isWelcome = 1;
            answer = (message.data.l[1] & isWelcome) != 0 ? Answer::yes : Answer::no;
            startTimer (pause);     // from here on: Ardour answers each question twice, and means the second answer
        }
    }

    /** The newest drag is asked for the files of all. A target names the time of its drop. */
    FileDrag& findAsked (::Time dropTime)
    {
        for (auto* drag : drags)
            if (drag->phase == Phase::dropped && drag->time == dropTime)
                return *drag;

        return *this;
    }

    void handOver (const XSelectionRequestEvent& request) const
    {
        XEvent event {};
        auto& reply = event.xselection;
        reply.type = SelectionNotify;
        reply.requestor = request.requestor;
        reply.selection = request.selection;
        reply.target = request.target;
        reply.time = request.time;

        const auto give = [&] (::Atom type, int numBits, const auto* data, int size) {
            reply.property = request.property;
            getX11().xChangeProperty (getDisplay(), request.requestor, request.property, type, numBits, PropModeReplace,
                                      reinterpret_cast<const unsigned char*> (data), size);
        };
        const auto fileType = getAtom (fileList);

        if (request.target == fileType)
            give (fileType, 8, files.toRawUTF8(), (int) files.getNumBytesAsUTF8());
        else if (request.target == getAtom ("TARGETS"))         // what there is: GNOME asks for its own programs
            give (XA_ATOM, 32, &fileType, 1);

        getX11().xSendEvent (getDisplay(), request.requestor, False, NoEventMask, &event);
    }

    //==============================================================================
    void timerCallback() override
    {
        act();
        X11Connection::takeUpEvents();          // this object may have gone
    }

    void act()
    {
        if (phase == Phase::dropped)
            end();                                          // its target never said that it has finished
        else if (phase == Phase::released)
            decide();
        else if (phase == Phase::held)
        {
            turnTo (findTarget());

            // Also while the mouse rests. GNOME opens a window for its own programs under it, and has given up at the
            // release if these haven't agreed by then.
            if (place != askedPlace || answer == Answer::no)
                ask();
        }
    }

    /** The page that the files come from is none. */
    Target findTarget() const
    {
        const auto found = findTargetAt (place);
        return found.window != page ? found : Target();
    }

    void turnTo (const Target& next)
    {
        if (next.window == target.window)
            return;

        if (target.window != None)
            tell (getAtoms().XdndLeave);

        target = next;
        answer = Answer::no;

        if (target.window != None)
            tell (getAtoms().XdndEnter, (long) target.version << 24, (long) getAtom (fileList));
    }

    void ask()
    {
        if (answer == Answer::awaited)                      // for an earlier place
            return;

        askedPlace = place;
        askTime = juce::Time::getMillisecondCounter();

        if (target.window != None)
        {
            tell (getAtoms().XdndPosition, 0, place.x << 16 | place.y, (long) time, (long) getAtoms().XdndActionCopy);
            answer = Answer::awaited;
        }
    }

    void decide()
    {
        constexpr juce::uint32 patience = 5000;
        constexpr int enoughRefusals = 4;

        if (target.window == None)
            end();
        else if (answer == Answer::awaited)
        {
            if (juce::Time::getMillisecondCounter() - askTime > patience)
                end();
        }
        else if (answer == Answer::yes && place == askedPlace)
            drop();
        else if (answer == Answer::no && ++numRefusals == enoughRefusals)
            end();
        else
            ask();          // again: file managers refuse until they know the files' names
    }

    void drop()
    {
        constexpr int tenMinutes = 600000;
        phase = Phase::dropped;
        tell (getAtoms().XdndDrop, 0, (long) time);
        startTimer (tenMinutes);
    }

    void tell (::Atom what, long first = 0, long second = 0, long third = 0, long fourth = 0) const
    {
        sendMessage (target.listener, target.window, what, { (long) window, first, second, third, fourth });
    }

    static constexpr auto* fileList = "text/uri-list";
    static constexpr unsigned int mouseEvents = PointerMotionMask | ButtonReleaseMask;
    static constexpr int pause = 15;
    static inline juce::Array<FileDrag*> drags;

    const juce::SharedResourcePointer<X11Connection> connection;
    const ::Window page;
    juce::String files;
    ::Window window = None;

    Phase phase = Phase::held;
    juce::Point<int> place;
    ::Time time = CurrentTime;

    Target target;
    std::optional<juce::Point<int>> askedPlace;
    juce::uint32 askTime = 0;
    Answer answer = Answer::no;
    int numRefusals = 0;            // since the release
};

}

void dragFilesOut (juce::Component& source, const juce::StringArray& paths)
{
    auto drag = std::make_unique<FileDrag> ((::Window) source.getWindowHandle(), paths);

    if (drag->start())
        std::ignore = drag.release();
}

#else

void dragFilesOut (juce::Component& source, const juce::StringArray& paths)
{
    juce::DragAndDropContainer::performExternalDragDropOfFiles (paths, false, &source);
}

#endif

}
