#pragma once

#include "amp/fx/EqBand.h"
#include "dsp/filters/MITFilter.h"

#include <variant>

namespace norx
{

/** The filter of one equaliser band, whatever its type. Designing and copying allocate nothing. The audio thread plays
    them; a display makes its own to draw the curve. */
class EqFilter
{
public:
    /** A band that isn't heard passes its input. */
    EqFilter() = default;
    EqFilter (const EqBand& band, float rate);

    /** Whether the filter can become the band's by gliding. */
    bool fits (const EqBand& band) const;
    /** Glides to the settings of a band that it fits. */
    void tune (const EqBand& band);

    void processStereo (int numSamples, float* const* channels);

    /** In dB, at angular frequencies in radians per sample. */
    void getMagnitudeResponseDb (const std::vector<float>& angularFrequencies, std::vector<float>& response) const;

private:
    void designBiquad();

    EqBand band;
    float sampleRate = 44100.0f;

    // The passes glide by themselves, peaks and shelves from these values.
    struct Shape
    {
        float octave, gainDb, logQ;
    };
    Shape getShape() const;
    Shape shape {}, step {};
    int glideRemaining = 0;

    std::variant<std::monostate, BiquadFilter, HighPassFilter, LowPassFilter, BandPassFilter> filter;
};

}
