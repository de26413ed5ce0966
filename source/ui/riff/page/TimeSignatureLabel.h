#pragma once

#include "ui/kit/ControlSpec.h"

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** "7/8", typed after a click. What the text means is the page's business. */
class TimeSignatureLabel final : public juce::Label
{
public:
    explicit TimeSignatureLabel (const ControlSpec&);

private:
    void paint (juce::Graphics&) override;
    juce::TextEditor* createEditorComponent() override;
    void editorShown (juce::TextEditor*) override;
};

}
