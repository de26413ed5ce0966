#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** Lets a click choose who gets the keys, also in a window that lies inside a host's.

    There an X11 window manager takes the focus away for the host's frame at every press. The clicked control takes it
    back, but when the news of that arrives, the framework hands the keys to whoever had them before the click.

    A control that leaves the keys alone, as buttons and lists do, gives them to the part of the window around it.
    Message thread. */
class ClickFocusKeeper final : private juce::MouseListener, private juce::AsyncUpdater
{
public:
    explicit ClickFocusKeeper (juce::Component& windowToWatch);
    ~ClickFocusKeeper() override;

    /** For a window with parts that want no keys: they go to the page around such a part, also when a number was typed in
        it. The framework would hand them to the part's first button or list. */
    struct Traverser final : juce::KeyboardFocusTraverser
    {
        juce::Component* getDefaultComponent (juce::Component*) override { return nullptr; }
    };

private:
    void mouseDown (const juce::MouseEvent&) override;
    void handleAsyncUpdate() override;

    juce::Component& window;
    juce::Component::SafePointer<juce::Component> chosen;
};

}
