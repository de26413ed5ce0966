#pragma once

#include "support/ui/Messages.h"
#include "ui/kit/windows/X11Connection.h"

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

// For gestures with keys held.
inline constexpr int shift = juce::ModifierKeys::shiftModifier, ctrl = juce::ModifierKeys::ctrlModifier,
                     alt = juce::ModifierKeys::altModifier;

/** The latest that is open. */
template <typename Window>
Window* findWindow()
{
    const auto& desktop = juce::Desktop::getInstance();

    for (int i = desktop.getNumComponents(); --i >= 0;)
        if (auto* window = dynamic_cast<Window*> (desktop.getComponent (i)); window != nullptr && window->isVisible())
            return window;

    return nullptr;
}

/** Uses a component as a user does: a control, a page or the whole editor. Declare it after the component.

    Events enter where the system's would, so the framework routes them: hit tests, disabled and modal components,
    enter and exit, listeners, keyboard focus. Positions are the component's own; each gesture pumps messages.

    No display is needed, except for windows, OpenGL and menus that don't go through Questions. Tests of those stand in
    suites whose name ends in OnScreen; there the component gets a real window, or keeps the one that it is or lies in.
    By hand: tools/host/with-display.sh PROGRAM.

    KeyPress::isKeyCurrentlyDown stays the real keyboard's, so button shortcuts don't fire.
*/
class PageDriver
{
public:
    using Point = juce::Point<int>;
    using Keys = juce::ModifierKeys;    // such as Keys::ctrlModifier; the left button unless another is named

    explicit PageDriver (juce::Component& page);
    ~PageDriver();

    /** Null when it has gone: any gesture may close a window, and so may the messages that the constructor pumps. */
    juce::Component* getPage() const { return page; }

    void moveTo (Point, Keys = {});
    void click (Point, Keys = {});
    void doubleClick (Point, Keys = {});
    void rightClick (Point, Keys = {});

    void press (Point, Keys = {});
    void pressAgain (Point, Keys = {}); // so soon that it makes a double click
    void dragTo (Point, int steps = 4);
    void release();
    void drag (Point from, Point to, Keys = {});

    /** These two leave the pointer and its buttons as they are: for the middle of a drag. */
    void holdKeys (Keys);
    void turnWheel (float deltaY, float deltaX = 0.0f);

    /** Positive is away from the user, or to the left; a notch of a wheel is about 0.2. */
    void wheel (Point, float deltaY, Keys = {}, float deltaX = 0.0f);
    void dropFiles (Point, const juce::StringArray& paths);

    /** True if the key was used. */
    bool pressKey (int keyCode, Keys = {});
    void type (const juce::String& text);

    /** Chooses an entry as the box's menu would, without opening it. */
    void select (juce::ComboBox&, const juce::String& text);

    Point centreOf (const juce::Component& part) const;

    /** What the framework gives an event at this place to. Null while another window lies there: a new one may have to
        wait for the window manager to put it in its place, and the one before it to take it away. */
    juce::Component* findPartAt (Point) const;

    /** Clicks a part's centre, once nothing else is in the way; the test fails if that never happens. */
    void click (juce::Component& part, Keys = {});

    /** The showing parts of a type, in the order of the children; with a label, only those that have it as ID, name,
        title, tooltip or button text. */
    template <typename Type = juce::Component>
    std::vector<Type*> findAll (const juce::String& label = {}) const
    {
        std::vector<Type*> found;

        for (auto* part : findParts (label))
            if (auto* typed = dynamic_cast<Type*> (part))
                found.push_back (typed);

        return found;
    }

    /** The first of them; without one the test ends. */
    template <typename Type = juce::Component>
    Type& find (const juce::String& label = {}) const
    {
        const auto found = findAll<Type> (label);

        if (found.empty())
            throw std::runtime_error ("Not showing: \"" + label.toStdString() + "\" of type " + typeid (Type).name());

        return *found.front();
    }

    /** Without what OpenGL draws. */
    juce::Image takePicture (float scale = 1.0f) const;

    /** Takes the picture, and stores it as NAME.png if the environment variable NORX_PICTURES names a folder. */
    juce::Image savePicture (const juce::String& name, float scale = 1.0f) const;

private:
    class Holder;

    juce::ComponentPeer* getPeer() const;
    void send (juce::Point<float> onScreen, Keys);
    bool sendKey (int keyCode, Keys, juce::juce_wchar);
    juce::Point<float> toScreen (Point) const;
    std::vector<juce::Component*> findParts (const juce::String& label) const;

    const juce::SharedResourcePointer<X11Connection> x11; // as every window of the instrument has
    juce::Component::SafePointer<juce::Component> page;
    std::unique_ptr<Holder> holder;
    juce::Point<float> pointer; // on the screen: a dragged page moves under it
    Keys held;
};

}
