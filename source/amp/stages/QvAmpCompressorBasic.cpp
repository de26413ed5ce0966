#include "amp/stages/QvAmpCompressorBasic.h"

#include "dsp/Decibels.h"

namespace norx
{

QvAmpCompressorBasic::QvAmpCompressorBasic (float thresholdDb) : ceiling (gainFromDecibels (thresholdDb)) {}

void QvAmpCompressorBasic::setThresholdDb (float decibels)
{
    ceiling.setTargetValue (gainFromDecibels (decibels));
}

void QvAmpCompressorBasic::reset()
{
    AmpProcessor::reset();
    inputGain.reset();
    outputGain.reset();
}

} // namespace norx
