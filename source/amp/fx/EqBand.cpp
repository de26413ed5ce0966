/*
 * Keeps one band's settings within their ranges and works out which part of the spectrum it
 * covers. getRange() turns type, frequency and q into two edges, and makeSolo() builds from them a
 * band that passes just that part. set() doesn't compare the two edges of a band-pass; that takes
 * a call of keepEdgesApart() afterwards.
 */
#include "amp/fx/EqBand.h"

#include "amp/fx/FxValues.h"
#include "dsp/filters/ResonantButterworth.h"

namespace norx
{

void EqBand::set (Parameter parameter, float value)
{
    const auto on = value > 0.5f;

    switch (parameter)
    {
        case Parameter::filterType:
            // Goes through an int, so that only numbers from 0 to 5 are cast to a type.
            if (auto number = (int) type; takeValue (number, value, 0, 5))
                type = static_cast<FilterType> (number);
            break;

        case Parameter::frequency: takeValue (frequency, value, EqBand::lowestHz, EqBand::highestHz, 0.1f); break;

        case Parameter::upperFrequency:
            takeValue (upperFrequency, value, EqBand::lowestHz, EqBand::highestHz, 0.01f);
            break;

        case Parameter::q: takeValue (q, value, 0.1f, 40.0f, 0.01f); break;
        case Parameter::gain: takeValue (gainDb, value, -18.0f, 18.0f, 0.01f); break;
        case Parameter::order: takeValue (order, value, 1, ResonantButterworth::maxOrder); break;
        case Parameter::activated: activated = on; break;
        case Parameter::enabled: enabled = on; break;
    }
}

EqBand::Range EqBand::getRange() const
{
    switch (type)
    {
        case FilterType::highPass:
        case FilterType::lowShelf: return { lowestHz, frequency };
        case FilterType::highShelf:
        case FilterType::lowPass: return { frequency, highestHz };
        case FilterType::bandPass: return { frequency, upperFrequency };
        case FilterType::peak: break;
    }

    // The edges lie frequency / q apart, and evenly around the frequency to the ear.
    const auto width = frequency / q;
    // Solves high - low = width with low * high = frequency squared. At 1000 Hz and a width of
    // 1500 Hz the root is 2500, which gives 500 and 2000 Hz, an octave to either side.
    const auto low = (std::sqrt (width * width + 4.0f * frequency * frequency) - width) / 2.0f;
    return { low, std::min (frequency * frequency / low, highestHz) };
}

void EqBand::keepEdgesApart()
{
    // Divides by slightly more than the 1.2 it tests for, so that rounding can't make the next
    // call move the edge again. With edges at 1000 and 1100 Hz, the lower one goes to about 917
    // Hz.
    if (isBandPass() && upperFrequency < frequency * 1.2f)
        frequency = upperFrequency / 1.2001f;
}

EqBand EqBand::makeSolo() const
{
    const auto range = getRange();
    EqBand solo;
    solo.activated = solo.enabled = true;
    solo.order = isBandPass() ? order : 4;
    solo.frequency = range.low;
    solo.upperFrequency = range.high;
    solo.type = FilterType::bandPass;

    // The range of these types begins at the bottom of the spectrum, so one edge is enough.
    // Soloing a high-pass thus plays what it cuts away, not what it lets through.
    if (type == FilterType::highPass || type == FilterType::lowShelf)
    {
        solo.type = FilterType::lowPass;
        solo.frequency = range.high;
    }
    else if (type == FilterType::lowPass || type == FilterType::highShelf)
    {
        solo.type = FilterType::highPass;
    }
    return solo;
}

}
