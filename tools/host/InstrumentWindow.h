#pragma once

#include "ui/kit/windows/X11Connection.h"

#include <juce_audio_utils/juce_audio_utils.h>

namespace norx
{

/** A window with the instrument's editor. Message thread. */
class InstrumentWindow : public juce::DocumentWindow
{
public:
    /** The panel, when there is one, stands above the editor. */
    InstrumentWindow (juce::AudioProcessor& plugin, juce::Component* panel = nullptr);
    ~InstrumentWindow() override;

    bool hasEditor() const;

    /** Returns when the editor can be seen whole; false: it can't after a minute. */
    bool waitUntilPainted();

    /** Presses the display's own pointer at the line's start and releases it at its end. X11 only. */
    bool usePointer (juce::Line<int> path);

    /** Stores what the screen shows of the window, OpenGL and menus included, as PNG. */
    bool savePicture (const juce::File& file) const;

    void closeButtonPressed() override;
    void broughtToFront() override;
    void moved() override;
    void childBoundsChanged (juce::Component*) override;

private:
    class Content;

    void centreWithFrame();

    juce::Point<int> middle;        // its place before it has a frame

    /** Without it the window manager now and then leaves a window small and in the corner. */
    const juce::SharedResourcePointer<X11Connection> x11;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (InstrumentWindow)
};

}
