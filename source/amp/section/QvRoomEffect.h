#pragma once

#include "amp/convolution/Convolver.h"
#include "amp/section/CabinetResponses.h"
#include "amp/section/MicChannel.h"

#include <juce_core/juce_core.h>

namespace norx
{

/** The room channel: what the microphone channels play, heard from the other end of the studio. The first reset()
    computes its response. */
class QvRoomEffect final : public MicChannel
{
public:
    void reset() override;

private:
    void rateChanged() override;
    void processEffect (int numSamples, float* const* buffers) override;

    juce::SharedResourcePointer<CabinetResponses> responses;
    Convolver convolver;
    bool isLoaded = false;
};

}
