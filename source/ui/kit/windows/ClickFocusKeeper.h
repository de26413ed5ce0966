#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** When a control is clicked that leaves the keys alone, as buttons and lists do, the part of the window around it gets
    them, rather than whatever was used before. Message thread. */
class ClickFocusKeeper final : private juce::MouseListener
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

    juce::Component& window;
};

}
