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

constexpr auto* fileList = "text/uri-list";

/** The files of all drags, and a thread that hands them over: a target may keep the message thread until it has them, as
    MusE does. X11 asks the connection that took the selection, whoever created the window. Its library isn't made for
    threads in every host, hence the lock. */
class DraggedFiles final : private juce::Thread
{
public:
    DraggedFiles() : juce::Thread ("Dragged Files")
    {
        if (display == nullptr)
            return;

        ignoreHarmlessErrors (display);
        startThread();
    }

    ~DraggedFiles() override { stopThread (-1); }

    /** Answers no where X11 takes no further connection. */
    bool offer (::Window drag, const juce::String& files)
    {
        if (display == nullptr)
            return false;

        const juce::ScopedLock sl (lock);
        offers.push_back ({ drag, files, std::nullopt });
        ownSelection();
        return true;
    }

    void noteDrop (::Window drag, ::Time time)
    {
        const juce::ScopedLock sl (lock);
        std::ranges::find (offers, drag, &Offer::drag)->dropTime = time;
    }

    void withdraw (::Window drag)
    {
        const juce::ScopedLock sl (lock);
        std::erase_if (offers, [drag] (const auto& offer) { return offer.drag == drag; });

        // The target of an earlier drag may still want its files.
        if (! offers.empty() && getX11().xGetSelectionOwner (display, getAtoms().XdndSelection) == drag)
            ownSelection();
    }

private:
    struct Offer
    {
        ::Window drag = None;
        juce::String files;
        std::optional<::Time> dropTime;
    };

    void ownSelection() const
    {
        getX11().xSetSelectionOwner (display, getAtoms().XdndSelection, offers.back().drag, CurrentTime);
        getX11().xSync (display, False);
    }

    void run() override
    {
        constexpr int shortest = 5, longest = 50;

        // A target that asks does so soon. Some never say that they have the files, which is then waited for in vain.
        for (int pause = shortest; ! wait (pause);)
            pause = answerRequests() ? shortest : std::min (pause + 1, longest);

        getX11().xCloseDisplay (display);
    }

    /** The newest drag is asked for the files of all. A target names the time of its drop. */
    bool answerRequests() const
    {
        const juce::ScopedLock sl (lock);
        XEvent event {};
        bool wasAsked = false;

        for (const auto& asked : offers)
            while (getX11().xCheckTypedWindowEvent (display, asked.drag, SelectionRequest, &event) != 0)
            {
                const auto dropped = std::ranges::find (offers, event.xselectionrequest.time, &Offer::dropTime);
                handOver (dropped != offers.end() ? dropped->files : asked.files, event.xselectionrequest);
                wasAsked = true;
            }

        return wasAsked;
    }

    void handOver (const juce::String& files, const XSelectionRequestEvent& request) const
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
            getX11().xChangeProperty (display, request.requestor, request.property, type, numBits, PropModeReplace,
                                      reinterpret_cast<const unsigned char*> (data), size);
        };

        if (request.target == fileType)
            give (fileType, 8, files.toRawUTF8(), (int) files.getNumBytesAsUTF8());
        else if (request.target == getAtoms().targets)          // what there is: GNOME asks for its own programs
            give (XA_ATOM, 32, &fileType, 1);

        getX11().xSendEvent (display, request.requestor, False, NoEventMask, &event);
    }

    ::Display* const display = getX11().xOpenDisplay (DisplayString (getDisplay()));
    const ::Atom fileType = getAtom (fileList);
    juce::CriticalSection lock;
    std::vector<Offer> offers;          // the newest last
};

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
        X11Connection::eventListeners.add (this);
    }

    ~FileDrag() override
    {
        if (phase != Phase::dropped)
            turnTo ({});

        X11Connection::eventListeners.remove (this);
        draggedFiles->withdraw (window);
        getX11().xDestroyWindow (getDisplay(), window);
    }

    /** From then on it ends by itself. Answers no where another program holds the mouse. */
    bool start()
    {
        if (! grabMouse())
            return false;

        grabKeys();
        return draggedFiles->offer (window, files);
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
        else if (event.type == ClientMessage && (::Window) event.xclient.data.l[0] == target.window)
            hearTarget (event.xclient);
    }

    void noteMouse (const auto& event)
    {
        constexpr ::Time instant = 20, silence = 100;
        constexpr int farthest = 20;        // that a hand moves it at once after a rest
        const auto lastPlace = std::exchange (place, { event.x_root, event.y_root });
        const auto passed = event.time - std::exchange (time, event.time);

        if (place != lastPlace || passed > instant)
            hasJumped = isTimerRunning() && passed > silence && place.getDistanceFrom (lastPlace) > farthest;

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

        // KDE's compositor (version 5) keeps a release over its own programs to itself, and they have the files. X11
        // hears of it together with the motion that brings the mouse back to one of its windows, wherever that is.
        if (phase == Phase::cancelled || (isKde() && hasJumped))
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
        draggedFiles->noteDrop (window, time);
        tell (getAtoms().XdndDrop, 0, (long) time);
        startTimer (tenMinutes);
    }

    void tell (::Atom what, long first = 0, long second = 0, long third = 0, long fourth = 0) const
    {
        sendMessage (target.listener, target.window, what, { (long) window, first, second, third, fourth });
    }

    static constexpr unsigned int mouseEvents = PointerMotionMask | ButtonReleaseMask;
    static constexpr int pause = 15;

    const juce::SharedResourcePointer<X11Connection> connection;
    const juce::SharedResourcePointer<DraggedFiles> draggedFiles;
    const ::Window page;
    juce::String files;
    ::Window window = None;

    Phase phase = Phase::held;
    juce::Point<int> place;
    ::Time time = CurrentTime;
    bool hasJumped = false;         // just now, after it wasn't heard for a while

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
