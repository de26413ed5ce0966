#pragma once

#include "base/files/UserSettings.h"

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** A window of its own that one of the tabs opens and closes; the tab is lit while it is open.

    The window sizes itself, and closes by hiding itself: it is then deleted, a moment later. Message thread. */
class SideWindow : private juce::ComponentListener, private juce::ChangeListener, private juce::AsyncUpdater
{
public:
    enum class Manner {
        fades,
        mayRefuseToClose        // its tab acts as its close button does, so that it can ask first
    };

    using Factory = std::function<std::unique_ptr<juce::Component>()>;

    SideWindow (juce::Button& tabOfWindow, const UserSettings&, Manner, Factory);
    ~SideWindow() override;

    juce::Component* get() const noexcept { return window.get(); }        // null while closed

    /** At once, and without a question. */
    void close();

    void applyAlwaysOnTop();

private:
    void tabClicked();
    void open();
    void fadeOut();
    bool isOpen() const { return window != nullptr && window->isVisible(); }

    void componentVisibilityChanged (juce::Component&) override { triggerAsyncUpdate(); }
    void handleAsyncUpdate() override;
    void changeListenerCallback (juce::ChangeBroadcaster*) override;

    juce::Button& tab;
    const UserSettings& settings;
    const Manner manner;
    const Factory createWindow;
    juce::ComponentAnimator animator;           // not the desktop's: a fading picture must not outlast the editor
    std::unique_ptr<juce::Component> window, fading;
};

}
