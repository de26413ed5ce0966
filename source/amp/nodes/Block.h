#pragma once

#include <algorithm>

namespace norx
{

/** The sound that a stage works on, in place: one or two channels. */
struct Block
{
    Block (int sampleCount, float* const* samples, int channelCount = 2)
        : numSamples (sampleCount), numChannels (channelCount), channels { samples[0], samples[channelCount - 1] }
    {
    }

    Block part (int start, int length) const
    {
        float* const samples[] { channels[0] + start, channels[1] + start };
        return { length, samples, numChannels };
    }

    /** The returned block is the copy. */
    Block copyTo (float* left, float* right) const
    {
        float* const copies[] { left, right };
        for (int c = 0; c < numChannels; ++c)
            std::copy_n (channels[c], numSamples, copies[c]);
        return { numSamples, copies, numChannels };
    }

    int numSamples, numChannels;
    float* channels[2];     // a single channel is both sides
};

}
