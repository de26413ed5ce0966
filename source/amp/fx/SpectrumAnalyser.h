#pragma once

#include <juce_dsp/juce_dsp.h>

#include <memory>
#include <vector>

namespace norx
{

/** Turns windows of sound into magnitudes at frequencies that are evenly spaced to the ear. For displays. */
class SpectrumAnalyser
{
public:
    void prepare (float sampleRate, int numPoints);

    /** One linear magnitude a point; the window has as many samples as the transform. */
    const std::vector<float>& analyse (const float* window);

    static int fftSizeForRate (float rate);
    /** From 20 to 20000 Hz, both included. */
    static std::vector<float> logFrequencies (int count);

private:
    static constexpr float splineCutoffHz = 5000.0f;    // below it the points are closer than the bins

    std::unique_ptr<juce::dsp::FFT> fft;
    double binWidthHz = 1.0;
    std::vector<float> windowTable, pointFrequencies, result, work;
    std::vector<double> lowBins;
};

}
