#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** Lets a click choose who gets the keys, also in a window that lies inside a host's.

    There an X11 window manager takes the focus away for the host's frame at every press. The clicked control takes it
    back, but when the news of that arrives, the framework hands the keys to whoever had them before the click.
    Message thread. */
class ClickFocusKeeper final : private juce::MouseListener, private juce::AsyncUpdater
{
public:
    explicit ClickFocusKeeper (juce::Component& windowToWatch);
    ~ClickFocusKeeper() override;

private:
    void mouseDown (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override { rememberFocus(); }
    void rememberFocus();
    void handleAsyncUpdate() override;

    juce::Component& window;
    juce::Component::SafePointer<juce::Component> chosen;
};

}
