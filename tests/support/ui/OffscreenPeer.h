#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** A window that the system doesn't know: its components are showing, take the keyboard focus and get events. */
class OffscreenPeer final : public juce::ComponentPeer
{
public:
    using ComponentPeer::ComponentPeer;

    /** From here on, the "real-time" modifier keys are those of the last event too. */
    static void ignoreRealKeyboard() { getNativeRealtimeModifiers = nullptr; }

    void* getNativeHandle() const override
    {
#if JUCE_WINDOWS
        return nullptr;                                 // it would be handed to the system
#else
        return const_cast<OffscreenPeer*> (this);       // the framework insists on one for the cursor
#endif
    }

    void setBounds (const juce::Rectangle<int>& area, bool) override { bounds = area; }
    juce::Rectangle<int> getBounds() const override { return bounds; }
    juce::Point<float> localToGlobal (juce::Point<float> p) override { return p + bounds.toFloat().getTopLeft(); }
    juce::Point<float> globalToLocal (juce::Point<float> p) override { return p - bounds.toFloat().getTopLeft(); }
    bool contains (juce::Point<int> p, bool) const override { return bounds.withZeroOrigin().contains (p); }
    OptionalBorderSize getFrameSizeIfPresent() const override { return {}; }
    juce::BorderSize<int> getFrameSize() const override { return {}; }
    juce::StringArray getAvailableRenderingEngines() override { return { "Software Renderer" }; }
    bool isFocused() const override { return true; }
    bool isMinimised() const override { return false; }
    bool isFullScreen() const override { return false; }
    bool setAlwaysOnTop (bool) override { return true; }

    void setVisible (bool) override {}
    void setTitle (const juce::String&) override {}
    void setMinimised (bool) override {}
    void setFullScreen (bool) override {}
    void setIcon (const juce::Image&) override {}
    void setAlpha (float) override {}
    void toFront (bool) override {}
    void toBehind (ComponentPeer*) override {}
    void grabFocus() override {}
    void repaint (const juce::Rectangle<int>&) override {}
    void performAnyPendingRepaintsNow() override {}
    void textInputRequired (juce::Point<int>, juce::TextInputTarget&) override {}

private:
    juce::Rectangle<int> bounds;
};

}
