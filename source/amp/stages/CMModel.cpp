#include "amp/stages/CMModel.h"

#include "dsp/Decibels.h"
#include "dsp/curves/TransferCurve.h"

namespace norx
{

CMModel::CMModel (float thresholdDb, float kneeFactor)
    : QvAmpCompressorBasic (thresholdDb), knee (kneeFactor), limits (makeLimit (thresholdDb, kneeFactor))
{
}

std::unique_ptr<CMModel::Limit> CMModel::makeLimit (float thresholdDb, float kneeFactor)
{
    TransferCurve curve (-60.0f, -60.0f, 0.0f, 0.0f, kneeFactor, 0.02f);
    curve.addPoint (-60.0f, -60.0f);
    curve.addPoint (thresholdDb, thresholdDb);
    curve.addPoint (0.0f, thresholdDb);
    return std::make_unique<Limit> (Limit { std::move (*curve.sampleGainTable()), gainFromDecibels (thresholdDb),
                                            thresholdDb < 0.0f });
}

void CMModel::setThresholdDb (float decibels)
{
    limits.publish (makeLimit (decibels, knee));
}

const CMModel::Limit& CMModel::takeLimit()
{
    limits.update();
    return *limits.get();
}

void CMModel::processStereo (int numSamples, float* const* channels)
{
    processMono (numSamples, channels[0]);
    processMono (numSamples, channels[1]);
}

void CMModel::processMono (int numSamples, float* samples)
{
    const auto& [gains, ceilingGain, isOn] = takeLimit();
    if (! isOn)
        return;

    for (int i = 0; i < numSamples; ++i)
    {
        const auto x = samples[i];
        const auto magnitude = std::abs (x);
        if (magnitude >= 1.0f)
            samples[i] = std::copysign (ceilingGain, x);
        else if (magnitude > 0.001f)
            samples[i] = x * static_cast<float> (gains.interpolateHeld (decibelsFromGain (magnitude)));
    }
}

} // namespace norx
