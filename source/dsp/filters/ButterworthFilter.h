#pragma once

#include <vector>

namespace norx
{

/** A textbook Butterworth low- or high-pass of any order, as one transfer function. Designing may allocate. */
class ButterworthFilter
{
public:
    explicit ButterworthFilter (int channelCount);

    void designLowPass (double sampleRate, double cutoff, int order);
    void designHighPass (double sampleRate, double cutoff, int order);

    float processSample (int channel, float x);
    void processChannels (int numSamples, float* const* channels);
    void processMono (int numSamples, float* samples);
    void processInto (int channel, const float* input, float* output, int numSamples);
    void reset();

    /** In dB, not below -130, at angular frequencies in radians per sample. */
    double magnitudeDbAt (double angularFrequency) const;
    void getMagnitudeDb (const std::vector<double>& angularFrequencies, std::vector<double>& response) const;

private:
    struct History { std::vector<float> inputs, outputs; };

    void design (double sampleRate, double cutoff, int order, bool highPass);

    std::vector<double> a { 1.0 }, b { 1.0 };
    std::vector<History> histories;
};

} // namespace norx
