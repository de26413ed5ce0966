#pragma once

#include <vector>

namespace norx
{

/** A textbook Butterworth low-pass of any order, as one transfer function. Designing may allocate. */
class ButterworthFilter
{
public:
    explicit ButterworthFilter (int channelCount);

    void designLowPass (double sampleRate, double cutoff, int order);

    float processSample (int channel, float x);
    void reset();                // keeps the design

private:
    struct History
    {
        std::vector<float> inputs, outputs;
    };

    std::vector<double> a { 1.0 }, b { 1.0 };
    std::vector<History> histories;
};

}
