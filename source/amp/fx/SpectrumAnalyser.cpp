/*
 * Weights a window of samples, transforms it and reads the spectrum at logarithmically spaced
 * points. prepare() sizes the tables and must run before analyse(), whose window then has
 * fftSizeForRate() samples. Low points are interpolated between bins with a spline and higher ones
 * take a bin directly; both then give way to a louder bin within their reach.
 */
#include "amp/fx/SpectrumAnalyser.h"

#include <boost/math/interpolators/cardinal_cubic_b_spline.hpp>

#include <cmath>
#include <numbers>
#include <numeric>

namespace norx
{

int SpectrumAnalyser::fftSizeForRate (float rate)
{
    const auto is = [rate] (float usual) { return std::abs (rate - usual) <= 0.1f; };
    // The usual rates get bins 21.5 to 23.4 Hz wide: 44100 / 2048 is about 21.5.
    if (is (44100.0f) || is (48000.0f))
        return 2048;
    if (is (88200.0f) || is (96000.0f))
        return 4096;
    return rate < 44100.0f ? 1024 : 8192;
}

std::vector<float> SpectrumAnalyser::logFrequencies (int count)
{
    // Needs a count of at least 2, for it divides by count - 1. Four points lie at 20, 200, 2000
    // and 20000 Hz.
    std::vector<float> frequencies ((std::size_t) count);
    for (std::size_t i = 0; i < frequencies.size(); ++i)
        frequencies[i] = (float) (20.0 * std::pow (1000.0, (double) i / (count - 1)));
    return frequencies;
}

void SpectrumAnalyser::prepare (float sampleRate, int numPoints)
{
    const auto size = fftSizeForRate (sampleRate);
    fft = std::make_unique<juce::dsp::FFT> (juce::roundToInt (std::log2 (size)));
    binWidthHz = (double) sampleRate / size;
    pointFrequencies = logFrequencies (numPoints);
    result.assign (pointFrequencies.size(), 0.0f);
    // The transform works in place and needs two floats per sample.
    work.assign ((std::size_t) size * 2, 0.0f);
    // At 48000 Hz a bin is 23.4 Hz wide, so bins 0 to 213 feed the spline.
    lowBins.resize ((std::size_t) (splineCutoffHz / binWidthHz) + 1);

    // Blackman and Harris' four terms, so that a loud note doesn't hide the quiet ones beside it.
    windowTable.resize ((std::size_t) size);
    for (std::size_t i = 0; i < windowTable.size(); ++i)
    {
        const auto phase = 2.0 * std::numbers::pi * (double) i / (size - 1);
        windowTable[i] = (float) (0.35875 - 0.48829 * std::cos (phase) + 0.14128 * std::cos (2.0 * phase)
                                  - 0.01168 * std::cos (3.0 * phase));
    }
    // Scaled to a mean of 1, the window doesn't change the height of a steady tone that falls on a
    // bin.
    const auto sum = std::accumulate (windowTable.begin(), windowTable.end(), 0.0f);
    for (auto& value : windowTable)
        value *= (float) size / sum;
}

// The result is a member that the next call overwrites.
const std::vector<float>& SpectrumAnalyser::analyse (const float* window)
{
    std::fill (work.begin(), work.end(), 0.0f);
    for (std::size_t i = 0; i < windowTable.size(); ++i)
        work[i] = window[i] * windowTable[i];
    fft->performRealOnlyForwardTransform (work.data(), true);
    work[0] = 1.0e-14f;     // whatever DC there is says nothing about the sound

    // At low rates the display reaches further than the sound.
    const auto magnitudeOf = [this, last = windowTable.size() / 2] (std::size_t bin) {
        return bin <= last ? std::hypot (work[2 * bin], work[2 * bin + 1]) : 0.0f;
    };
    for (std::size_t i = 0; i < lowBins.size(); ++i)
        lowBins[i] = magnitudeOf (i);
    using Spline = boost::math::interpolators::cardinal_cubic_b_spline<double>;
    const Spline spline (lowBins.begin(), lowBins.end(), 0.0, binWidthHz);

    // The points grow by a constant ratio, so its square root leads halfway to the next one.
    const auto halfStep = std::sqrt (pointFrequencies[1] / pointFrequencies[0]);

    for (std::size_t i = 0; i < result.size(); ++i)
    {
        const auto frequency = pointFrequencies[i];
        result[i] = frequency <= splineCutoffHz ? (float) spline (frequency)
                                                : magnitudeOf ((std::size_t) (frequency / binWidthHz));

        // Where a point stands for several bins it shows the loudest, or a tone between two points would be missed.
        for (auto bin = std::ceil (frequency / halfStep / binWidthHz); bin * binWidthHz < frequency * halfStep; ++bin)
            result[i] = std::max (result[i], magnitudeOf ((std::size_t) bin));
    }
    return result;
}

}
