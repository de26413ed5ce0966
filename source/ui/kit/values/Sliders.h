#pragma once

#include "ui/kit/values/QvSliderAndKnob.h"

namespace norx
{

/** A thumb that travels along the control. Frames: at rest, pressed. */
class QvSlider : public QvSliderAndKnob
{
public:
    QvSlider (ControlContext, const ControlSpec&);

    bool vertical = true;
    bool showsPressedFrame = false;

    void paint (juce::Graphics&) override;
};

/** The fader of the effect pages: it is gripped by its thumb, a single picture, which stays under the mouse. */
class FXSlider : public QvSlider
{
public:
    FXSlider (ControlContext, const ControlSpec&);

    int valueToThumbY (float value) const;
    float valueDeltaForPixels (int dy) const;

    bool fadeOnHover = true;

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
