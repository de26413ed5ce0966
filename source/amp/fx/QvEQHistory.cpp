/*
 * Turns the equaliser's sound into spectra and level points for its display. The audio thread
 * queues windows and peaks; the display takes a window, transforms it and smooths the result. The
 * queues are sized under a lock that the audio thread doesn't take, so the capture flag is what
 * tells it that they are ready.
 */
#include "amp/fx/QvEQHistory.h"

#include "dsp/EnvelopeDetectors.h"

#include <numbers>

namespace norx
{

std::vector<float> QvEQHistory::frequencyGrid (int count, float sampleRate)
{
    auto grid = SpectrumAnalyser::logFrequencies (count);
    for (auto& frequency : grid)
        frequency *= 2.0f * std::numbers::pi_v<float> / sampleRate;
    return grid;
}

void QvEQHistory::setHistoryRate (float rate)
{
    const std::scoped_lock guard (displayLock);
    if (rate == historyRate)
        return;

    historyRate = rate;
    // levelRight needs no rate, as the ticks of levelLeft clock both.
    levelLeft.setSampleRate (rate);
    if (hasWindows)
        prepareWindows();
}

void QvEQHistory::setCaptureEnabled (bool isVisible)
{
    const std::scoped_lock guard (displayLock);
    if (isVisible)
    {
        if (! hasWindows)
            prepareWindows();
        for (auto& spectrum : spectra)
            spectrum.windows.clear();
        drain (getLevels());
    }
    // Comes last: an audio thread that sees true also finds the windows sized and emptied.
    captureEnabled = isVisible;
}

void QvEQHistory::prepareWindows()
{
    const auto size = SpectrumAnalyser::fftSizeForRate (historyRate);
    for (auto& spectrum : spectra)
        spectrum.windows.setSize (size, std::max (size, (int) (historyRate / frameRate)));
    analyser.prepare (historyRate, numPoints);
    hasWindows = true;
}

void QvEQHistory::capture (Side side, int numSamples, const float* const* channels)
{
    spectra[(std::size_t) side].windows.write (numSamples, channels[0]);
    if (side == Side::input)
        return;

    for (int i = 0; i < numSamples; ++i)
    {
        levelLeft.feed (channels[0][i]);
        levelRight.feed (channels[1][i]);
        if (levelLeft.tick())
            pushPoints (getLevels());
    }
}

std::span<const float> QvEQHistory::readSpectrumFrame (Side side)
{
    const std::scoped_lock guard (displayLock);
    auto& [windows, smoothed] = spectra[(std::size_t) side];
    const auto* window = hasWindows ? windows.read() : nullptr;
    if (window == nullptr)
        return {};

    const auto& magnitudes = analyser.analyse (window);
    // Not before the transform, which still reads the window.
    windows.release();

    // Each frame counts as one sample here, so the 0.2 ms of the fall, 8.82 samples at 44100 Hz,
    // stand for about 9 frames.
    EnvelopeDetectorV1 rise (historyRate), fall (historyRate);
    rise.setTimeMs (0.01);
    fall.setTimeMs (0.2);
    smoothed.resize (magnitudes.size());
    for (std::size_t i = 0; i < smoothed.size(); ++i)
    {
        const auto& detector = magnitudes[i] > smoothed[i] ? rise : fall;
        smoothed[i] = (float) detector.follow (smoothed[i], magnitudes[i]);
    }
    return smoothed;
}

}
