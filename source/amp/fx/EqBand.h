#pragma once

#include "dsp/filters/BiquadFilter.h"

#include <array>

namespace norx
{

/** The settings of one band of the equaliser. */
struct EqBand
{
    static constexpr float lowestHz = 20.0f, highestHz = 20000.0f;

    FilterType type = FilterType::peak;
    float frequency = lowestHz;
    float upperFrequency = highestHz;   // of a band-pass
    float gainDb = 0.0f;                // peak and shelves
    float q = 1.0f;                     // all but the band-pass
    int order = 2;                      // the passes
    bool activated = false;             // placed on the display
    bool enabled = false;               // switched on

    /** In the order of the numbers that the parameter router gives them. */
    enum class Parameter { filterType, q, gain, order, frequency, activated, enabled, upperFrequency };

    /** Takes over a value, held in its range; what isn't a number changes nothing. */
    void set (Parameter parameter, float value);

    bool isHeard() const { return activated && enabled; }
    bool isBandPass() const { return type == FilterType::bandPass; }
    bool isPassBand() const { return type == FilterType::highPass || type == FilterType::lowPass; }

    bool operator== (const EqBand&) const = default;

    /** The part of the spectrum that the band works on, in Hz. */
    struct Range
    {
        float low, high;
    };
    Range getRange() const;

    /** A band-pass whose edges lie too close together, or are crossed, would be silent: the lower one gives way. */
    void keepEdgesApart();

    /** The band that lets only this one's range pass: what is heard while it is soloed. */
    EqBand makeSolo() const;
};

using EqBands = std::array<EqBand, 8>;

}
