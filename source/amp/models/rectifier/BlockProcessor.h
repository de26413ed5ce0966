#pragma once

#include "amp/nodes/AmpProcessor.h"

namespace norx
{

/** One or two channels of a block. */
struct Block
{
    int numSamples;
    float* const* channels;
    int numChannels;

    void runThrough (AmpProcessor& stage) const
    {
        if (numChannels == 2)
            stage.processStereo (numSamples, channels);
        else
            stage.processMono (numSamples, channels[0]);
    }
};

/** A stage that is written once for mono and stereo. */
class BlockProcessor : public AmpProcessor
{
public:
    virtual void process (const Block&) = 0;

    void processStereo (int numSamples, float* const* channels) final  { process ({ numSamples, channels, 2 }); }
    void processMono (int numSamples, float* samples) final            { process ({ numSamples, &samples, 1 }); }
};

}
