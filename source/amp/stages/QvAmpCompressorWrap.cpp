/*
 * Sets a model's input and output gain, each as a fixed level plus the contributions of the knobs
 * bound to it. Binding a knob or moving one recomputes the sums.
 */
#include "amp/stages/QvAmpCompressorWrap.h"

namespace norx
{

QvAmpCompressorWrap::QvAmpCompressorWrap (std::unique_ptr<QvAmpCompressorBasic> ownedModel, float inputLevelDb,
                                          float outputLevelDb)
    : model (std::move (ownedModel)), inputLevel (inputLevelDb), outputLevel (outputLevelDb)
{
    // Both updates reach into the model, so it must not be null.
    updateInputGain();
    updateOutputGain();
}

void QvAmpCompressorWrap::addInputGainControl (SingleValueControl& knob, const KnobCurve& curve)
{
    inputGainControls.add (knob, makeRelativeKnobCurve (curve));
    knob.addListener (*this);
    // The knob may already stand away from its middle, so its share counts at once.
    updateInputGain();
}

void QvAmpCompressorWrap::addOutputGainControl (SingleValueControl& knob, const KnobCurve& curve)
{
    outputGainControls.add (knob, makeRelativeKnobCurve (curve));
    knob.addListener (*this);
    updateOutputGain();
}

// The sum is in decibels: a level of -6 with knobs giving 4 and -1 sets -3 dB.
void QvAmpCompressorWrap::updateInputGain() { model->inputGain.setGainDb (inputLevel + inputGainControls.sum()); }

void QvAmpCompressorWrap::updateOutputGain() { model->outputGain.setGainDb (outputLevel + outputGainControls.sum()); }

void QvAmpCompressorWrap::knobMoved()
{
    // The call doesn't say which knob moved, so both gains are set again.
    updateInputGain();
    updateOutputGain();
}

}
