#pragma once

#include "ui/kit/values/QvTextSlider.h"

namespace norx
{

/** The number beside a knob on the guitar's body, in a frame that sets it off from the finish. */
class GuitarKnob : public QvTextSlider
{
public:
    GuitarKnob (ControlContext, const ControlSpec&);

    void paint (juce::Graphics&) override;
};

}
