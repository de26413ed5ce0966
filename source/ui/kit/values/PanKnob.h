#pragma once

#include "ui/kit/values/Knobs.h"

namespace norx
{

/** A knob that rests in the middle: its ring is lit from there to the pointer, not from the left end. */
class PanKnob : public QvKnob
{
public:
    using QvKnob::QvKnob;

    void paint (juce::Graphics&) override;
};

}
