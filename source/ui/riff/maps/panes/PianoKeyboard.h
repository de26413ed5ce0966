#pragma once

#include "ui/riff/common/RiffEditorContext.h"
#include "ui/riff/maps/panes/RowLayouts.h"

namespace norx
{

/** The riff's pitches as an upright keyboard, with the open strings marked. A key sounds the louder the further right
    it is hit; with Ctrl it selects the notes of its pitch. It sizes itself. */
class PianoKeyboard final : public juce::Component
{
public:
    explicit PianoKeyboard (RiffEditorContext& contextToUse) : context (contextToUse) { layoutKeys (1.0f); }
    ~PianoKeyboard() override { releaseKey(); }

    void layoutKeys (float newScale);
    const PianoKeyLayout& getLayout() const { return layout; }

    void paint (juce::Graphics&) override;
    void mouseDown (const juce::MouseEvent& e) override { mouseDrag (e); }
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override { releaseKey(); }

private:
    /** Keys go by their MIDI note; -1 is none. */
    juce::Rectangle<int> getKeyBounds (int note) const;
    int keyAt (juce::Point<int>) const;
    void paintKey (juce::Graphics&, int note) const;
    void releaseKey();

    RiffEditorContext& context;
    PianoKeyLayout layout;
    float scale = 1.0f;
    int touchedKey = -1;
    bool sounds = false;
};

}
