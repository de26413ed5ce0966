#pragma once

#include "amp/section/AmpHistory.h"
#include "amp/section/MixableChannel.h"
#include "amp/section/MixableChannelInversion.h"
#include "amp/section/Panning.h"

namespace norx
{

/** What microphone and room channels share: a level behind their effect, a balance, a polarity switch and a meter. */
class MicChannel : public MixableChannel, public Panning, public MixableChannelInversion, public AmpHistory
{
public:
    using AmpProcessor::setSampleRate;

    void addToMix (int numSamples, float* const* output) final;

protected:
    void rateChanged() override;

    MicChannel();
    void setEffectGainDb (float decibels);

private:
    juce::SmoothedValue<float> effectGain { 1.0f };
};

}
