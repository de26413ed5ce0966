#pragma once

#include "ui/kit/values/ValueLabels.h"

namespace norx
{

/** The amp page's one read-out: the value of the knob or fader that was touched last. A click lets the user type it. */
class ValueLabel : public QvSliderAndKnobLabel
{
public:
    explicit ValueLabel (Bounds);

    /** The knob that it shows has left the page. */
    void clear();

    /** True while a typed number is being given to the knob. */
    bool isApplyingTypedValue() const noexcept { return applyingTypedValue; }

private:
    void paint (juce::Graphics&) override;
    void editorShown (juce::TextEditor*) override;
    void textWasEdited() override;

    bool applyingTypedValue = false;
};

}
