#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** Hears every key that comes to a part's window and that none of its controls has used, whichever of them has the
    focus. Often none has: the framework gives it to nobody when a text was typed or a control goes. Message thread. */
class UnusedKeys final : private juce::KeyListener, private juce::ComponentListener
{
public:
    using Handler = std::function<bool (const juce::KeyPress&)>;        // true: the key was used

    UnusedKeys (juce::Component& partOfWindow, Handler);
    ~UnusedKeys() override;

private:
    using juce::KeyListener::keyPressed;

    bool keyPressed (const juce::KeyPress& key, juce::Component*) override { return handler (key); }
    void componentParentHierarchyChanged (juce::Component&) override { listenTo (part.getTopLevelComponent()); }
    void listenTo (juce::Component* newWindow);

    juce::Component& part;
    const Handler handler;
    juce::Component::SafePointer<juce::Component> window;
};

}
