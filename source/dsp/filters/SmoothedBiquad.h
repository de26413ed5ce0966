#pragma once

#include <array>

namespace norx
{

/** A second-order section whose coefficients and wet/dry mix glide linearly. Passes its input until told otherwise. */
class SmoothedBiquad
{
public:
    /** Coefficients in the order b0, b1, b2, a1, a2, reached after the given number of samples. */
    void setTargets (const std::array<double, 5>& coefficients, int glideSamples);
    void setMix (double newMix, int glideSamples) { mix.glideTo (newMix, glideSamples); }

    double processSample (double x);
    /** (1 - mix) of the input and mix of the filtered signal. */
    double processMixed (double x);

    void reset();

private:
    struct Glide
    {
        double current = 0.0, target = 0.0, step = 0.0;
        int remaining = 0;

        void set (double value)
        {
            current = target = value;
            remaining = 0;
        }
        void glideTo (double value, int samples);
        double next();
    };

    std::array<Glide, 5> values { Glide { 1.0, 1.0 }, {}, {}, {}, {} };
    Glide mix { 1.0, 1.0 };
    double x1 = 0.0, x2 = 0.0, y1 = 0.0, y2 = 0.0;
};

}
