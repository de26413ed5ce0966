/*
 * Takes nine windowed spectra from the first channel and raises or lowers them together. Levels
 * are gathered first, because the shift depends on the loudest bin of all nine.
 */
#include "ui/effects/reverb/ImpulseSpectrumAnalyser.h"

#include <juce_dsp/juce_dsp.h>

namespace norx::ImpulseSpectrumAnalyser
{

std::vector<CurveLookupTable> analyse (const ImpulseResponse& impulse)
{
    constexpr int order = 11, size = 1 << order;
    constexpr double silenceDb = -130.0, quietestPeakDb = -80.0, shownPeakDb = -25.0;

    const juce::dsp::FFT fft (order);
    juce::dsp::WindowingFunction<float> window (size, juce::dsp::WindowingFunction<float>::blackmanHarris);
    const auto length = impulse.samples.getNumSamples();

    std::array<std::vector<double>, numSlices> levels;
    auto peakDb = quietestPeakDb;
    auto start = 0;

    for (auto& slice : levels)
    {
        // With 48000 samples the slices start at 2400, 4800 and so on up to 21600, so start stays
        // within the response.
        start += length / 20;

        // The transform works in place and needs twice its size.
        std::vector<float> work (2 * size);         // a short response ends in silence
        std::copy_n (impulse.samples.getReadPointer (0) + start, std::min (size, length - start), work.begin());
        window.multiplyWithWindowingTable (work.data(), size);
        fft.performFrequencyOnlyForwardTransform (work.data(), true);

        for (size_t bin = 0; bin <= size / 2; ++bin)
            slice.push_back (juce::Decibels::gainToDecibels ((double) work[bin] / size, silenceDb));

        peakDb = std::max (peakDb, std::ranges::max (slice));
    }

    std::vector<CurveLookupTable> slices;

    for (auto& slice : levels)
    {
        // One shift for all keeps the decay visible: a peak of -40 dB adds 15 dB. Since peakDb is
        // at least -80, near silence is raised by 55 dB at most.
        for (auto& level : slice)
            level += shownPeakDb - peakDb;

        slices.emplace_back (std::move (slice), 0.0, impulse.sampleRate / size);
    }

    return slices;
}

}
