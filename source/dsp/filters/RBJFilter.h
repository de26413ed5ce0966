#pragma once

#include <vector>

namespace norx
{

/** A two-channel filter that works in place. Built and designed on one thread at a time: re-design it on the audio
    thread between blocks, or build a new one and hand it over. Processing never allocates. */
class RBJFilter
{
public:
    static constexpr int numChannels = 2;

    virtual ~RBJFilter() = default;

    virtual void processStereo (int numSamples, float* const* channels) = 0;
    /** A filter plays either one channel or two, until it is reset. */
    virtual void processMono (int numSamples, float* samples) = 0;

    /** The response in dB, not below -100, at angular frequencies in radians per sample. */
    virtual void getMagnitudeResponseDb (const std::vector<float>& angularFrequencies,
                                         std::vector<float>& response) const = 0;

    /** Clears the state and keeps the design. */
    virtual void reset() = 0;

    /** Turns the user's Q into that of the design. */
    virtual float mapQ (float q) const { return q; }
};

}
