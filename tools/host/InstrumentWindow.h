#pragma once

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

    /** Stores what the screen shows of the window, OpenGL included, as PNG. */
    bool savePicture (const juce::File& file) const;

    void closeButtonPressed() override;

private:
    class Content;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (InstrumentWindow)
};

}
