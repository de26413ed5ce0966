#pragma once

#include "amp/stages/QvAmpGain.h"
#include "amp/stages/knobs/SingleValueControl.h"

namespace norx
{

/** A gain that follows one or more knobs. */
class QvAmpGainWrap final : public AmpProcessor, public KnobListener
{
public:
    /** The gain is the curve's output, in dB. */
    QvAmpGainWrap (SingleValueControl& knob, const KnobCurve& curve);

    /** Adds what the curve gives beyond the knob's middle position. */
    void addControl (SingleValueControl& knob, const KnobCurve& curve);
    /** Exchanges the law of the first knob. */
    void setFirstCurve (const KnobCurve& relativeCurve);

    void update();
    void knobMoved() override { update(); }
    float getGainDb() const { return gain.getGainDb(); }

private:
    const float baseGain;
    ControlBindings controls;
    QvAmpGain gain { 0.0f };
};

}
