/*
 * Draws a fixed logarithmic grid over the equaliser's frame. It maps frequencies by the limits of
 * EqBand, as the curves do, and lets the mouse through.
 */
#pragma once

#include "ui/effects/equaliser/EqGeometry.h"

namespace norx
{

/** The upright lines behind the equaliser's curves: nine in each decade. */
class FrequencyLines : public juce::Component
{
public:
    FrequencyLines()
    {
        setBounds (EqGeometry::frame);
        setInterceptsMouseClicks (false, false);
    }

    void paint (juce::Graphics& g) override
    {
        g.setColour (juce::Colour (0x0fffffff));

        for (auto hz = EqBand::lowestHz, step = 10.0f; hz <= EqBand::highestHz; hz += step)
        {
            const auto x = (float) getWidth() * juce::mapFromLog10 (hz, EqBand::lowestHz, EqBand::highestHz);
            g.fillRect (x - 0.5f, 0.0f, 1.0f, (float) getHeight() - 1.0f);

            /* At 100 Hz the step grows from 10 to 100, so the next line is 200. */
            if (hz == 10.0f * step)
                step = hz;
        }
    }
};

}
