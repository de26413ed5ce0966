#include "amp/stages/BassBoostCore.h"

#include "amp/stages/TovrinModel.h"

namespace norx
{

namespace
{
constexpr float delaySeconds = 0.0005f;
}

BassBoostCore::BassBoostCore (float inputLevelDb, float outputLevelDb, float initialDrive)
    : stereoDelay (delaySeconds, sampleRate),
      monoDelay (delaySeconds, sampleRate),
      drive (std::make_unique<TovrinModel> (initialDrive), inputLevelDb, outputLevelDb),
      oversampler (drive.getModel())
{
    addChild (oversampler);
}

void BassBoostCore::processStereo (int numSamples, float* const* channels)
{
    auto& model = drive.getModel();
    stereoDelay.process (numSamples, channels);
    model.inputGain.processStereo (numSamples, channels);
    oversampler.processStereo (numSamples, channels);
    model.outputGain.processStereo (numSamples, channels);
}

void BassBoostCore::processMono (int numSamples, float* samples)
{
    auto& model = drive.getModel();
    monoDelay.process (numSamples, samples);
    model.inputGain.processMono (numSamples, samples);
    oversampler.processMono (numSamples, samples);
    model.outputGain.processMono (numSamples, samples);
}

void BassBoostCore::setSampleRate (float rate)
{
    for (auto* delay : std::initializer_list<CircularBuffer*> { &monoDelay, &stereoDelay })
    {
        delay->setSampleRate (rate);
        delay->prepare();
    }
    oversampler.setSampleRate (rate);
}

void BassBoostCore::reset()
{
    monoDelay.clear();
    stereoDelay.clear();
    AmpProcessor::reset();
}

} // namespace norx
