/*
 * Sums the curves of its knobs into one decibel value and hands it to a child gain, again at each
 * knob move.
 */
#include "amp/stages/QvAmpGainWrap.h"

namespace norx
{

QvAmpGainWrap::QvAmpGainWrap (SingleValueControl& knob, const KnobCurve& curve) : baseGain (curve.outputMiddle)
{
    addChild (gain);
    addControl (knob, curve);
}

void QvAmpGainWrap::addControl (SingleValueControl& knob, const KnobCurve& curve)
{
    // With outputs { 0, -10, -60 } the base is -10 and the top adds 10, giving 0 dB.
    controls.add (knob, makeRelativeKnobCurve (curve));
    knob.addListener (*this);
    update();
}

void QvAmpGainWrap::setFirstCurve (const KnobCurve& relativeCurve)
{
    // The curve must already be relative to its middle, or baseGain would count twice. The
    // constructor guarantees a first binding.
    controls.front().curve = relativeCurve;
    update();
}

void QvAmpGainWrap::update() { gain.setGainDb (baseGain + controls.sum()); }

}
