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

    OctaveTable gains (0x1p-10f, 1.0f, [byDecibels = std::move (*curve.sampleGainTable())] (double level)
    {
        return level > 0.001 ? byDecibels.interpolateHeld (decibelsFromGain (static_cast<float> (level))) : 1.0;
    });
    return std::make_unique<Limit> (Limit { std::move (gains), gainFromDecibels (thresholdDb), thresholdDb < 0.0f });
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
        samples[i] = std::abs (x) < 1.0f ? x * gains (x) : std::copysign (ceilingGain, x);
    }
}

} // namespace norx
