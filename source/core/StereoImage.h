#pragma once

#include "base/engine/ParameterAccess.h"
#include "dsp/CircularBuffer.h"
#include "dsp/LevelSmoother.h"
#include "dsp/filters/BiquadFilter.h"
#include "dsp/filters/MITFilter.h"

namespace norx
{

/** Widens a guitar that plays in the middle, and sets the level of its pickup. Doubled notes and the mono mode stay as
    they were played. Audio thread. */
class StereoImage
{
public:
    explicit StereoImage (const ParameterAccess&);

    void setSampleRate (double);                 // while no audio runs
    void reset();                                // forgets what was played

    /** At most 512 samples. */
    void process (float* const* sides, int count);

private:
    void applyLevel (float* const* sides, int count);

    const ParameterAccess& parameters;
    LevelSmoother mainLevel, widthLevel;

    // The width signal: thin, bright and late. It is heard only when its filters and its delay are full.
    static constexpr float asPlayed = -0.5f;
    HighPassFilter highPass;
    BiquadFilter shelf;
    CircularBufferMono delay;
    float widening = asPlayed;       // from 0, both sides as they were played, to 1, the middle and its width
};

}
