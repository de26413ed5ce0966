#pragma once

#include "amp/convolution/ConvolutionResponse.h"
#include "amp/convolution/ConvolverResponse.h"

#include <map>
#include <memory>
#include <mutex>

namespace norx
{

/** The sound of every cabinet through every microphone at one sample rate; index: cabinet * 8 + microphone. */
using CabinetResponseSet = std::vector<ConvolutionResponse>;

/** The responses that the build has computed. All instances share them, through juce::SharedResourcePointer.
    Not for the audio thread. */
class CabinetResponses
{
public:
    /** Prepares them when a rate is new. They stay as long as this object. */
    const CabinetResponseSet& getCabinets (float sampleRate);

    /** The studio, heard from its other end. */
    std::shared_ptr<const ConvolverResponse> getRoom (float sampleRate);

private:
    std::mutex lock;
    std::map<float, CabinetResponseSet> sets;
    std::map<float, std::shared_ptr<const ConvolverResponse>> rooms;
};

}
