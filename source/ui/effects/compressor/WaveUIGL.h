#pragma once

#include "ui/effects/common/TraceDisplay.h"
#include "ui/kit/Bounds.h"

namespace norx
{

/** The compressor's input, output and gain reduction of the last four seconds, moving to the left. Message thread. */
class WaveUIGL
{
public:
    /** 0 dB at its top, -60 dB at its bottom. */
    static constexpr Bounds area { 341, 45, 666, 209 };

    explicit WaveUIGL (TraceDisplay&);

    void pushValues (float inputDb, float outputDb, float gainReductionDb);

    /** Nothing is drawn until the next values come. */
    void reset();

private:
    TraceDisplay& display;
    std::vector<Trace> histories;
};

}
