/*
 * Turns the equaliser's spectrum frames into two traces for the shared display. The traces keep
 * their points between calls: readFrames() changes only their heights, so reset() must first have
 * laid them out, which the constructor sees to.
 */
#include "ui/effects/equaliser/EQGLCore.h"

#include "ui/effects/equaliser/EqGeometry.h"

namespace norx
{

namespace
{

using EqGeometry::frame;

// What is quieter than silenceDb is drawn alike, out of sight: a sound that has died away needs no more frames.
constexpr float floorDb = -90.0f, silenceDb = -100.0f;

// 0 dB gives y 44 and -45 dB gives 149.5; -100 dB lands near 278, below the frame's bottom at 255.
float levelToY (float decibels) { return frame.y + decibels / floorDb * frame.h; }

}

EQGLCore::EQGLCore (TraceDisplay& displayToUse) : display (displayToUse)
{
    display.setLowestRow (frame.bottom());
    reset();
}

void EQGLCore::readFrames (QvEQHistory& history)
{
    const auto fftLength = (float) SpectrumAnalyser::fftSizeForRate (history.getHistoryRate());
    auto hasNewFrame = false;

    for (const auto side : { QvEQHistory::Side::input, QvEQHistory::Side::output })
    {
        const auto magnitudes = history.readSpectrumFrame (side);
        auto& curve = spectra[(size_t) side].curve;
        hasNewFrame |= ! magnitudes.empty();

        for (size_t i = 0; i < magnitudes.size(); ++i)
            curve[i].y = levelToY (juce::Decibels::gainToDecibels (magnitudes[i] / fftLength, silenceDb));
    }

    // A side without a new frame keeps its last heights, so one new side is enough to show both.
    if (hasNewFrame)
        display.show (spectra);
}

void EQGLCore::reset()
{
    for (auto& spectrum : spectra)
        spectrum.layFlat (QvEQHistory::numPoints, frame.x, frame.right(), levelToY (silenceDb));

    display.clear();
}

}
