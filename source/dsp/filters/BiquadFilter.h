#pragma once

#include "dsp/filters/RBJBiquad.h"
#include "dsp/filters/RBJFilter.h"

#include <array>

namespace norx
{

/** The filter types of the equaliser, the amplifiers and the pedals, with the numbers that parameters use. */
enum class FilterType { highPass = 0, lowShelf = 1, peak = 2, highShelf = 3, lowPass = 4, bandPass = 5 };

/** A stereo pair of cookbook sections. */
class BiquadFilter final : public RBJFilter
{
public:
    /** Every type but the band-pass. What can't be designed (a rate or Q that isn't positive, a negative frequency,
        values that are not finite) leaves the filter as it was. */
    void setup (FilterType type, float sampleRate, float frequency, float q, float gainDb);

    /** The same, reached in a glide while the filter sounds. Before the first block, and until the next one after a
        reset, it holds at once. */
    void glideTo (FilterType type, float sampleRate, float frequency, float q, float gainDb);
    static constexpr int glideSamples = 2048;

    void processStereo (int numSamples, float* const* channels) override;
    void processMono (int numSamples, float* samples) override;

    void getMagnitudeResponseDb (const std::vector<float>& angularFrequencies,
                                 std::vector<float>& response) const override;
    void reset() override;
    float mapQ (float q) const override { return q * 0.7071f; }

private:
    bool design (FilterType type, float sampleRate, float frequency, float q, float gainDb);
    void endGlide();
    void glideOneSample();

    RBJBiquad target; // the latest design
    std::array<RBJBiquad, numChannels> sections;
    int glideRemaining = 0;
    bool hasSounded = false;
};

}
