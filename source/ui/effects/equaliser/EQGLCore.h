#pragma once

#include "amp/fx/QvEQHistory.h"
#include "ui/effects/common/TraceDisplay.h"

namespace norx
{

/** The spectra before and after the equaliser, behind its curves: 0 dB at the top of the frame, -90 dB at its bottom.
    Message thread. */
class EQGLCore
{
public:
    explicit EQGLCore (TraceDisplay&);

    /** Shows the next frame of each side, where one waits. */
    void readFrames (QvEQHistory&);

    /** Nothing is drawn until the next frame comes. */
    void reset();

private:
    TraceDisplay& display;
    std::vector<Trace> spectra { Trace::forInput(), Trace::forOutput (1.0f) };
};

}
