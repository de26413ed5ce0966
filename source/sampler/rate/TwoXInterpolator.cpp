#include "sampler/rate/TwoXInterpolator.h"

namespace norx
{

void TwoXInterpolator::process (const float* const* inputs, int inputFrames, float* const* outputs, int outputFrames,
                                int numChannels)
{
    for (int c = 0; c < numChannels; ++c)
    {
        auto channel = channels[(std::size_t) c];       // a local copy stays in registers
        auto* output = outputs[c];
        auto* const end = output + outputFrames;
        if (numPending > 0 && output != end)
            *output++ = channel.pending;

        for (int i = 0; i < inputFrames; ++i)
        {
            const auto x = inputs[c][i];
            const auto second = channel.b2.process (channel.b1.process (x));
            *output++ = channel.a2.process (channel.a1.process (x));
            if (output != end)
                *output++ = second;
            else
                channel.pending = second;
        }
        channels[(std::size_t) c] = channel;
    }
    if (outputFrames > 0)
        numPending = numPending + 2 * inputFrames - outputFrames;
}

void TwoXInterpolator::reset()
{
    channels = {};
    numPending = 0;
}

}
