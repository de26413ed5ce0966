#pragma once

#include "amp/stages/knobs/SingleValueControl.h"
#include "dsp/filters/BiquadFilter.h"

#include <memory>

namespace norx
{

/** A filter of one of five types whose frequency, gain and Q may follow knobs.
    Set it up before anything else; set-up allocates, everything later doesn't. */
class QvAmpFilter final : public AmpProcessor, public KnobListener
{
public:
    /** Any type but the band-pass; the gain and the order matter only to the types that have them. */
    void setup (FilterType newType, float rate, float newFrequency, float newQ, float newGainDb, int newOrder);

    void setupLowPass (float rate, float newFrequency, float newQ, int newOrder);

    /** A knob at its middle position adds nothing to the filter's own value. */
    void addFrequencyControl (SingleValueControl& knob, const KnobCurve& curve);
    void addGainControl (SingleValueControl& knob, const KnobCurve& curve);
    void addQControl (SingleValueControl& knob, const KnobCurve& curve);

    void knobMoved() override;

    float getFrequency() const { return frequency; }
    float getGainDb() const { return gain; }
    float getQ() const { return q; }
    /** The response in dB at a frequency in Hz. */
    float getMagnitudeDb (float atFrequency) const;

    void process (const Block&) override;
    void reset() override;

private:
    void rateChanged() override;
    void design();

    std::unique_ptr<RBJFilter> filter;
    FilterType type = FilterType::peak;
    float frequency = 100.0f;
    float q = 1.0f;
    float gain = 0.0f;
    int order = 2;
    float baseFrequency = 0.0f, baseGain = 0.0f, baseQ = 0.0f;
    ControlBindings frequencyControls, gainControls, qControls;
};

}
