#pragma once

#include "amp/fx/SpectrumAnalyser.h"
#include "amp/fx/SpectrumFifo.h"
#include "dsp/LevelHistories.h"

#include <array>
#include <atomic>
#include <mutex>
#include <span>

namespace norx
{

/** What the equaliser's editor shows beside the curves: the spectra before and after the filters, and the output level.

    While it captures, the audio thread queues 15 windows of sound a second; the transforms are the display's work.
    Everything public is for the message thread. */
class QvEQHistory
{
public:
    enum class Side { input, output };

    static constexpr int numPoints = 501;
    static constexpr float uiRate = 50.0f, frameRate = 15.0f;

    /** On while the editor is visible. Starts without what was left from the last time. */
    void setCaptureEnabled (bool isVisible);

    /** The next frame: linear magnitudes at 501 frequencies from 20 to 20000 Hz, evenly spaced to the ear, which rise
        fast and fall slowly. Empty while there is none. */
    std::span<const float> readSpectrumFrame (Side side);

    /** The rate at which the equaliser runs. */
    float getHistoryRate()
    {
        const std::scoped_lock guard (displayLock);
        return historyRate;
    }

    /** The peak since the last point, in dB. */
    QvWaveHistory levelLeft { uiRate, -70.0f, 44100.0f }, levelRight { uiRate, -70.0f, 44100.0f };
    auto getLevels() { return std::tie (levelLeft, levelRight); }

    /** Angular frequencies from 20 to 20000 Hz, evenly spaced to the ear: where the curves are drawn. */
    static std::vector<float> frequencyGrid (int count, float sampleRate);

protected:
    /** While no audio runs. */
    void setHistoryRate (float rate);
    /** Audio thread. */
    bool isCapturing() const { return captureEnabled.load (std::memory_order_acquire); }
    void capture (Side side, int numSamples, const float* const* channels);

private:
    void prepareWindows();

    struct Spectrum
    {
        SpectrumFifo windows;
        std::vector<float> smoothed;
    };

    std::array<Spectrum, 2> spectra;
    std::atomic<bool> captureEnabled { false };

    std::mutex displayLock; // not the audio thread's: the rate may change while the editor is open
    SpectrumAnalyser analyser;
    float historyRate = 44100.0f;
    bool hasWindows = false; // no editor, no memory
};

}
