/*
 * Delays the signal, then runs input gain, oversampled model and output gain in place. The model
 * belongs to the drive member, which must be declared before the oversampler that is built on it.
 */
#include "amp/stages/BassBoostCore.h"

#include "amp/stages/TovrinModel.h"

namespace norx
{

namespace
{
constexpr float delaySeconds = 0.0005f;
}

BassBoostCore::BassBoostCore (float inputLevelDb, float outputLevelDb, float initialDrive)
    : delay (delaySeconds, sampleRate),
      drive (std::make_unique<TovrinModel> (initialDrive), inputLevelDb, outputLevelDb), oversampler (drive.getModel())
{
    addChild (oversampler);
}

void BassBoostCore::process (const Block& block)
{
    // The gains run outside the oversampler, at the normal rate.
    auto& model = drive.getModel();
    delay.process (block.numSamples, block.channels);
    model.inputGain.process (block);
    oversampler.process (block);
    model.outputGain.process (block);
}

void BassBoostCore::rateChanged()
{
    delay.setSampleRate (sampleRate);
    delay.prepare();
}

void BassBoostCore::reset()
{
    // The delay isn't a child, so its rate and its contents are handled here by hand.
    delay.clear();
    AmpProcessor::reset();
}

}
