#pragma once

#include <vector>

namespace norx
{

/** One second-order section in direct form I, with the designs of the Audio EQ Cookbook. Silent until designed. */
class RBJBiquad
{
public:
    enum class Design { lowPass = 0, highPass = 1, peak = 6, lowShelf = 7, highShelf = 8 };

    /** Computes the coefficients and keeps the state. A frequency that the rate doesn't allow becomes the highest that
        it does. In bandwidth mode q is the bandwidth in octaves for the low- and high-pass, its inverse for the peak. */
    void design (Design type, double frequency, double sampleRate, double q, double gainDb, bool bandwidthMode);
    void copyCoefficients (const RBJBiquad& other);
    bool hasCoefficientsOf (const RBJBiquad& other) const;
    /** Goes a part of the way to another design. Every design on the way between two stable ones is stable. */
    void approach (const RBJBiquad& other, double part);
    void reset() { x1 = x2 = y1 = y2 = 0.0; }

    /** Runs two sections of the same design side by side, in place. */
    static void processPair (RBJBiquad& first, RBJBiquad& second, int numSamples, float* const* channels);

    float magnitudeDbAt (float angularFrequency) const;
    void getMagnitudeDb (const std::vector<float>& angularFrequencies, std::vector<float>& response) const;

    double b0 = 0.0, b1 = 0.0, b2 = 0.0, a1 = 0.0, a2 = 0.0;

private:
    double y1 = 0.0, y2 = 0.0, x1 = 0.0, x2 = 0.0;
};

}
