/*
 * Plays mouse and keyboard for a test by handing events straight to the peer of the page's window.
 * A page without a window gets a Holder, whose peer is an OffscreenPeer unless the suite's name
 * asks for a real screen. Mouse gestures come down to send, which remembers pointer and held keys
 * for the steps that follow, so a drag is press, dragTo and release in that order. Messages are
 * pumped between steps, so that the page can react before the next one. An event may close the
 * window, hence the peer is asked for anew each time.
 */
#include "support/ui/PageDriver.h"
#include "support/ui/OffscreenPeer.h"
#include "support/ui/VirtualPointer.h"
#include "ui/kit/Screen.h"

#include <gtest/gtest.h>

#if JUCE_LINUX
#include <juce_events/native/juce_linux_EventLoopInternal.h>
#endif

namespace norx
{

namespace
{
constexpr auto mouse = juce::MouseInputSource::InputSourceType::mouse;

/** The events' own clock: on a busy machine too, a double click is one and two clicks are two. The real
    one, which stamps the moves that the framework makes up, never catches up with it. */
juce::int64 eventTime = (juce::Time::getCurrentTime() + juce::RelativeTime::days (1)).toMilliseconds();

// The end of the running suite's name decides; outside a test it is false.
bool isOnScreenSuite()
{
    const auto* suite = testing::UnitTest::GetInstance()->current_test_suite();
    return suite != nullptr && juce::String (suite->name()).endsWith ("OnScreen");
}

/** A knob that hides the pointer asks for the edges of its screen. There is still no main display. */
void provideScreenEdges()
{
    auto& displays = const_cast<juce::Displays&> (juce::Desktop::getInstance().getDisplays()).displays;

    if (displays.isEmpty())
    {
        juce::Displays::Display display {};
        display.totalArea = display.userArea = { 8000, 8000 };
        display.scale = 1.0;
        displays.add (display);
    }
}

juce::Point<float> toPeer (juce::ComponentPeer& peer, juce::Point<float> onScreen)
{
    // Screen positions are in scaled units, the peer's are not: at a global scale of 1.5, x 100
    // becomes 150 before the peer takes off its own corner.
    return peer.globalToLocal (onScreen * juce::Desktop::getInstance().getGlobalScaleFactor());
}

/** Events that come in with the answer to a question lie in X's library until more come. The news that a window
    has the focus must not wait there: it would take it from the control that the test has clicked meanwhile. */
void handleEventsAlreadyRead()
{
#if JUCE_LINUX
    for (const auto source : juce::LinuxEventLoopInternal::getRegisteredFds())
        juce::LinuxEventLoopInternal::invokeEventLoopCallbackForFd (source);
#endif
}

/** On a busy machine the pointer rests long enough for one, which then covers what the test looks for. */
void putOffTooltips()
{
    constexpr int anHour = 3600000;
    const auto* part = juce::Desktop::getInstance().getMainMouseSource().getComponentUnderMouse();

    // The tooltip window may be a child of any component above the one under the mouse, so the
    // whole chain of parents is searched.
    for (; part != nullptr; part = part->getParentComponent())
        for (auto* child : part->getChildren())
            if (auto* tooltips = dynamic_cast<juce::TooltipWindow*> (child))
                tooltips->setMillisecondsBeforeTipAppears (anHour);
}

bool takeFocus (juce::ComponentPeer& peer)
{
    peer.grabFocus();
    return peer.isFocused();
}

bool hasLabel (juce::Component& part, const juce::String& label)
{
    auto* tooltip = dynamic_cast<juce::TooltipClient*> (&part);
    auto* button = dynamic_cast<juce::Button*> (&part);

    return part.getComponentID() == label || part.getName() == label || part.getTitle() == label
        || (tooltip != nullptr && tooltip->getTooltip() == label)
        || (button != nullptr && button->getButtonText() == label);
}

void collect (juce::Component& parent, const juce::String& label, std::vector<juce::Component*>& found)
{
    // Parents come before their children. A hidden child is left out with all it contains, and an
    // empty label matches every visible part.
    for (auto* child : parent.getChildren())
    {
        if (! child->isVisible())
            continue;

        if (label.isEmpty() || hasLabel (*child, label))
            found.push_back (child);

        collect (*child, label, found);
    }
}
}

/** The window around a page; follows its size as a host's does. */
class PageDriver::Holder final : public juce::Component
{
public:
    explicit Holder (juce::Component& content)
    {
        setOpaque (true);
        addAndMakeVisible (content);
        setTopLeftPosition (100, 100);
        // The content has its size already, so nothing would announce it; the holder has to fit
        // before it gets its window.
        childBoundsChanged (&content);
        setVisible (true);
        addToDesktop (0);
    }

    void paint (juce::Graphics& g) override { g.fillAll (juce::Colours::black); }

    void childBoundsChanged (juce::Component* content) override
    {
        // Right and bottom rather than width and height, so an offset of the content counts: x 10
        // and width 300 give 310.
        setSize (content->getBoundsInParent().getRight(), content->getBoundsInParent().getBottom());
    }

    juce::ComponentPeer* createNewPeer (int style, void* parent) override
    {
        return isOnScreenSuite() ? Component::createNewPeer (style, parent) : new OffscreenPeer (*this, style);
    }
};

PageDriver::PageDriver (juce::Component& pageToUse) : page (&pageToUse)
{
    // The display's own pointer starts where boxes open, and its events would break into our gestures.
    if (isOnScreenSuite())
        juce::Desktop::setMousePosition (getMainDisplayArea().getBottomRight() - Point (1, 1));

    provideScreenEdges();
    placeVirtualPointer ({});

    if (page->getPeer() == nullptr)
        holder = std::make_unique<Holder> (*page->getTopLevelComponent());

    // A real window is ready when the window manager has given it the focus. That is only a request.
    if (isOnScreenSuite() && page->isShowing()
        && (getPeer()->getStyleFlags() & juce::ComponentPeer::windowIgnoresKeyPresses) == 0)
    {
        std::ignore = waitUntil ([this] { return getPeer() == nullptr || takeFocus (*getPeer()); });
        handleEventsAlreadyRead();
    }

    pumpMessages();
}

PageDriver::~PageDriver()
{
    // The framework's mouse outlives the test: it must hold no button and lie over nothing.
    if (held.isAnyMouseButtonDown())
        release();

    send ({ -1000.0f, -1000.0f }, {});
}

juce::ComponentPeer* PageDriver::getPeer() const
{
    return holder != nullptr ? holder->getPeer() : page != nullptr ? page->getPeer() : nullptr;
}

juce::Point<float> PageDriver::toScreen (Point position) const
{
    // Without a page the pointer stays put, so a gesture whose window closed halfway can run to
    // its end.
    return page != nullptr ? page->localPointToGlobal (position.toFloat()) : pointer;
}

void PageDriver::send (juce::Point<float> onScreen, Keys keys)
{
    // Compared before held is overwritten. The modifiers are set and announced ahead of the mouse
    // event, so that handlers which ask for them see the new ones.
    const auto keysChanged = keys.withoutMouseButtons() != held.withoutMouseButtons();
    pointer = onScreen;
    held = keys;
    OffscreenPeer::ignoreRealKeyboard();
    juce::ModifierKeys::currentModifiers = keys;

    if (auto* peer = getPeer(); peer != nullptr && keysChanged)
        peer->handleModifierKeysChange();

    if (auto* peer = getPeer())
    {
        placeVirtualPointer (juce::Desktop::getInstance().getDisplays().logicalToPhysical (onScreen).roundToInt());
        peer->handleMouseEvent (mouse, toPeer (*peer, onScreen), keys, juce::MouseInputSource::defaultPressure,
                                juce::MouseInputSource::defaultOrientation, ++eventTime);
        putOffTooltips();
    }
}

void PageDriver::moveTo (Point position, Keys keys)
{
    send (toScreen (position), keys.withoutMouseButtons());
    pumpMessages();
}

// Adds the left button unless the caller names another. The press goes to the pointer that moveTo
// has stored, as hovering may have moved the page. The clock doesn't jump as it does in press, so
// a press soon after a click counts as the second of a double click.
void PageDriver::pressAgain (Point position, Keys keys)
{
    moveTo (position, keys);
    send (pointer, keys.isAnyMouseButtonDown() ? keys : keys.withFlags (Keys::leftButtonModifier));
    pumpMessages();
}

juce::Component* PageDriver::findPartAt (Point position) const
{
    auto* peer = getPeer();

    if (peer == nullptr || page == nullptr)
        return nullptr;

    auto& window = peer->getComponent();
    const auto inWindow = window.getLocalPoint (page, position);
    // contains asks the peer too, which has its own say on whether the point belongs to the
    // window; an OffscreenPeer just compares with its bounds.
    return window.contains (inWindow) ? window.getComponentAt (inWindow) : nullptr;
}

void PageDriver::press (Point position, Keys keys)
{
    EXPECT_TRUE (waitUntil ([&] { return getPeer() == nullptr || findPartAt (position) != nullptr; }))
        << position.toString() << " lies under another window";
    // Ten double-click times later, this press can't join up with the last one.
    eventTime += 10 * juce::MouseEvent::getDoubleClickTimeout();
    pressAgain (position, keys);
}

void PageDriver::dragTo (Point position, int steps)
{
    // Both ends are fixed on screen at the start, so a page that moves meanwhile doesn't bend the
    // path. Two steps from x 0 to 100 stop at 50 and 100; with no steps nothing is sent.
    const auto from = pointer, to = toScreen (position);

    for (int step = 1; step <= steps; ++step)
    {
        send (from + (to - from) * (float) step / (float) steps, held);
        pumpMessages();
    }
}

void PageDriver::release()
{
    // The button goes up while the modifiers are still held, so that the page sees them with the
    // release; they are let go afterwards.
    send (pointer, held.withoutMouseButtons());
    pumpMessages();
    send (pointer, {});
}

void PageDriver::click (Point position, Keys keys)
{
    press (position, keys);
    release();
}

void PageDriver::click (juce::Component& part, Keys keys)
{
    const auto isReachable = [&] {
        const auto* hit = findPartAt (centreOf (part));
        // A child of the part counts too, since it lies on top.
        return hit == &part || part.isParentOf (hit);
    };
    EXPECT_TRUE (waitUntil (isReachable))
        << "\"" << part.getName() << "\" can't be reached at " << centreOf (part).toString();
    click (centreOf (part), keys);
}

void PageDriver::doubleClick (Point position, Keys keys)
{
    click (position, keys);
    pressAgain (position, keys);
    release();
}

void PageDriver::rightClick (Point position, Keys keys)
{
    click (position, keys.withFlags (Keys::rightButtonModifier));
}

void PageDriver::drag (Point from, Point to, Keys keys)
{
    press (from, keys);
    dragTo (to);
    release();
}

void PageDriver::holdKeys (Keys keys)
{
    // Buttons stay as they are and the modifiers are replaced. The event at the same place lets a
    // running drag notice.
    send (pointer, held.withOnlyMouseButtons().withFlags (keys.getRawFlags()));
    pumpMessages();
}

void PageDriver::turnWheel (float deltaY, float deltaX)
{
    // The modifiers are those of the last send, and a held button stays down, so this works in the
    // middle of a drag; wheel moves there first and lets go of the keys afterwards.
    if (auto* peer = getPeer())
        peer->handleMouseWheel (mouse, toPeer (*peer, pointer), ++eventTime, { deltaX, deltaY, false, false, false });

    pumpMessages();
}

void PageDriver::wheel (Point position, float deltaY, Keys keys, float deltaX)
{
    moveTo (position, keys);
    turnWheel (deltaY, deltaX);
    send (pointer, {});
}

void PageDriver::dropFiles (Point position, const juce::StringArray& paths)
{
    if (auto* peer = getPeer())
        peer->handleDragDrop ({ paths, {}, peer->getComponent().getLocalPoint (page, position) });

    pumpMessages();
}

bool PageDriver::sendKey (int keyCode, Keys keys, juce::juce_wchar character)
{
    auto used = false;
    // The modifiers count for this key press alone and come on top of what the mouse gesture
    // holds. The result tells whether the key was used; it is false without a window.
    juce::ModifierKeys::currentModifiers = held.withFlags (keys.getRawFlags());

    if (auto* peer = getPeer())
        peer->handleKeyUpOrDown (true);

    if (auto* peer = getPeer())
        used = peer->handleKeyPress (keyCode, character);

    if (auto* peer = getPeer())
        peer->handleKeyUpOrDown (false);

    juce::ModifierKeys::currentModifiers = held;
    pumpMessages();
    return used;
}

bool PageDriver::pressKey (int keyCode, Keys keys)
{
    // Only codes from 32 to 126 bring a character: A writes, ctrl+A sends 0. Key codes depend on
    // the platform, so Delete is ruled out by name.
    const auto writes = keyCode >= ' ' && keyCode < 127 && ! keys.isCtrlDown() && ! keys.isAltDown()
                     && keyCode != juce::KeyPress::deleteKey;
    return sendKey (keyCode, keys, writes ? (juce::juce_wchar) keyCode : 0);
}

void PageDriver::type (const juce::String& text)
{
    for (const auto character : text)
        sendKey ((int) character, {}, character);
}

void PageDriver::select (juce::ComboBox& box, const juce::String& text)
{
    ASSERT_TRUE (box.isShowing() && box.isEnabled()) << "The box can't be used to choose " << text;

    for (int i = 0; i < box.getNumItems(); ++i)
    {
        if (box.getItemText (i) == text && box.isItemEnabled (box.getItemId (i)))
        {
            // The change is announced by a message, which has to be pumped before the test looks
            // at the result. Of equal texts the first enabled one is taken.
            box.setSelectedItemIndex (i);
            return pumpMessages();
        }
    }

    ADD_FAILURE() << "The box doesn't offer " << text;
}

PageDriver::Point PageDriver::centreOf (const juce::Component& part) const
{
    return page->getLocalPoint (&part, part.getLocalBounds().getCentre());
}

std::vector<juce::Component*> PageDriver::findParts (const juce::String& label) const
{
    std::vector<juce::Component*> found;
    collect (*page, label, found);
    return found;
}

juce::Image PageDriver::takePicture (float scale) const
{
    // In plain memory: the framework's own snapshot belongs to the display, if there is one.
    const auto area = (page->getLocalBounds().toFloat() * scale).getSmallestIntegerContainer();
    juce::Image picture (juce::Image::ARGB, area.getWidth(), area.getHeight(), true, juce::SoftwareImageType());
    juce::Graphics g (picture);
    g.addTransform (juce::AffineTransform::scale (scale));
    // The flag ignores the page's own transparency, so one that is fading in comes out whole.
    page->paintEntireComponent (g, true);
    return picture;
}

juce::Image PageDriver::savePicture (const juce::String& name, float scale) const
{
    const auto picture = takePicture (scale);

    // Without the variable nothing is written. A relative folder counts from the working
    // directory, and create makes the folders that are missing. A failed write fails the test, yet
    // the picture is returned.
    if (const auto folder = juce::SystemStats::getEnvironmentVariable ("NORX_PICTURES", {}); folder.isNotEmpty())
    {
        const auto file = juce::File::getCurrentWorkingDirectory().getChildFile (folder).getChildFile (name + ".png");
        juce::MemoryOutputStream png;
        EXPECT_TRUE (juce::PNGImageFormat().writeImageToStream (picture, png) && file.create().wasOk()
                     && file.replaceWithData (png.getData(), png.getDataSize()))
            << file.getFullPathName();
    }

    return picture;
}

}
