#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** Under the neck: the note that sounded last, or the string that was tuned last. */
class NoteLabel : public juce::Component
{
public:
    /** Strings count from 0, the lowest. A note that was the last one already doesn't replace a tuning. */
    void setNote (int string, int fret, int note);
    void setTuning (int string, int semitones);

    const juce::String& getText() const noexcept { return text; }

    void paint (juce::Graphics&) override;
    std::unique_ptr<juce::AccessibilityHandler> createAccessibilityHandler() override;

private:
    void setText (const juce::String&);

    std::array<int, 3> lastNote { -1, -1, -1 };
    juce::String text { "--" };
};

}
