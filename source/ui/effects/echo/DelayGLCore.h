#pragma once

#include "dsp/QvWaveSimple.h"
#include "ui/effects/common/TraceDisplay.h"

namespace norx
{

/** The level of the echoes in the last two seconds: for each side a half ring that hangs from the top of the page and
    is as thick as they were loud, the newest at its right end. Message thread. */
class DelayGLCore
{
public:
    static constexpr juce::Point<float> centres[] = { { 344.0f, 30.0f }, { 909.0f, 30.0f } };
    static constexpr float innerRadius = 24.0f, outerRadius = 176.0f;

    explicit DelayGLCore (TraceDisplay&);

    void pushLevels (QvWaveSend::Point left, QvWaveSend::Point right);

    /** Nothing is drawn until the next levels come. */
    void reset();

private:
    static constexpr size_t numPoints = 101;

    void pushLevel (size_t side, float peakDb, float sendDb);

    TraceDisplay& display;
    std::array<std::array<float, numPoints>, 2> radii;
    std::vector<Trace> rings;
};

}
