#pragma once

#include "ui/kit/values/QvSliderAndKnob.h"

namespace norx
{

/** The fader of the effect pages: it is gripped by its thumb, a single picture, which stays under the mouse. */
class FXSlider : public QvSliderAndKnob
{
public:
    FXSlider (ControlContext, const ControlSpec&);

    int valueToThumbY (float value) const;

    void paint (juce::Graphics&) override;

protected:
    void pressed (const juce::MouseEvent&) override;
    void dragged (const juce::MouseEvent&) override;
    void released (const juce::MouseEvent&) override;

private:
    int getTrackLength() const;

    double valueAtMouseDown = 0.0;
};

}
