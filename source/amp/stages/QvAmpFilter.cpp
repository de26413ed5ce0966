/*
 * Runs audio through one filter whose frequency, gain and Q are base values plus what the bound
 * knobs add. setup() stores the base values and creates the filter object. Binding a knob or
 * moving one recomputes the three current values from the bases, then design() passes them to the
 * filter. Since process(), design() and reset() dereference that object, setup() has to come
 * first.
 */
#include "amp/stages/QvAmpFilter.h"

#include "amp/stages/QvAmpPassFilters.h"

#include <algorithm>
#include <numbers>

namespace norx
{

namespace
{
// The class made here must match the cast that design() makes for the same type; a type moved to
// another case has to move in both switches.
std::unique_ptr<RBJFilter> makeFilter (FilterType type)
{
    switch (type)
    {
        case FilterType::highPass: return std::make_unique<QvAmpHPF>();
        case FilterType::lowPass: return std::make_unique<QvAmpLPF>();
        default: return std::make_unique<BiquadFilter>();
    }
}
}

void QvAmpFilter::setupLowPass (float rate, float newFrequency, float newQ, int newOrder)
{
    setup (FilterType::lowPass, rate, newFrequency, newQ, 0.0f, newOrder);
}

void QvAmpFilter::setup (FilterType newType, float rate, float newFrequency, float newQ, float newGainDb, int newOrder)
{
    type = newType;
    sampleRate = rate;
    // The base values stay as set here while the current ones follow the knobs, so repeated knob
    // moves never accumulate.
    baseFrequency = frequency = newFrequency;
    baseQ = q = newQ;
    baseGain = gain = newGainDb;
    order = newOrder;
    // Has to precede design(), which casts the new object according to the type stored above.
    filter = makeFilter (type);
    design();
}

void QvAmpFilter::design()
{
    switch (type)
    {
        // The pass filters take the order but no gain; the other types take the gain but no order.
        case FilterType::highPass:
        case FilterType::lowPass: static_cast<QvAmpLHPFilter&> (*filter).setup (sampleRate, frequency, order, q); break;

        default: static_cast<BiquadFilter&> (*filter).glideTo (type, sampleRate, frequency, q, gain);
    }
}

//==============================================================================
void QvAmpFilter::addFrequencyControl (SingleValueControl& knob, const KnobCurve& curve)
{
    frequencyControls.add (knob, curve);
    knob.addListener (*this);
    knobMoved();
}

void QvAmpFilter::addGainControl (SingleValueControl& knob, const KnobCurve& curve)
{
    // Made relative here because sum() adds curve outputs as they are. Frequency and Q curves are
    // bound unchanged, since sumDb() subtracts their middle output itself.
    gainControls.add (knob, makeRelativeKnobCurve (curve));
    knob.addListener (*this);
    knobMoved();
}

void QvAmpFilter::addQControl (SingleValueControl& knob, const KnobCurve& curve)
{
    qControls.add (knob, curve);
    knob.addListener (*this);
    knobMoved();
}

void QvAmpFilter::knobMoved()
{
    // Contributions add in Hz, so several knobs could leave the audible range: a base of 100 with
    // a sum of -90 gives 10 and is held at 20.
    frequency = std::clamp (baseFrequency + frequencyControls.sumDb(), 20.0f, 20000.0f);
    gain = baseGain + gainControls.sum();
    q = baseQ + qControls.sumDb();
    design();
}

//==============================================================================
float QvAmpFilter::getMagnitudeDb (float atFrequency) const
{
    std::vector<float> response;
    // The filter expects radians per sample, so 12000 Hz at a rate of 48000 becomes pi / 2. One
    // frequency goes in, and front() relies on one value coming back.
    filter->getMagnitudeResponseDb ({ 2.0f * std::numbers::pi_v<float> * atFrequency / sampleRate }, response);
    return response.front();
}

void QvAmpFilter::process (const Block& block) { filter->processStereo (block.numSamples, block.channels); }

void QvAmpFilter::rateChanged()
{
    // The coefficients depend on the sample rate, so they are computed anew before the filter is
    // reset.
    design();
    filter->reset();
}

void QvAmpFilter::reset() { filter->reset(); }

}
