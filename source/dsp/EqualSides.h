#pragma once

#include <cstring>

namespace norx
{

/** Tells when one side of a sound can stand for both: while they are equal, as a single pickup makes them, and no
    filter or capacitor knows any more that they weren't. */
class EqualSides
{
public:
    explicit EqualSides (float sampleRate) : memoryLength ((int) (2.0f * sampleRate)) {}

    /** Call it for every block. */
    bool update (int numSamples, const float* left, const float* right) noexcept
    {
        if (std::memcmp (left, right, sizeof (float) * (std::size_t) numSamples) != 0)
            samplesUntilEqual = memoryLength;
        else if (samplesUntilEqual > 0)
            samplesUntilEqual -= numSamples;

        return areEqual();
    }

    bool areEqual() const noexcept { return samplesUntilEqual <= 0; }
    void reset() noexcept { samplesUntilEqual = 0; }

private:
    int memoryLength, samplesUntilEqual = 0;
};

}
