#pragma once

#include "base/engine/EngineAccess.h"

#include <algorithm>
#include <cmath>

namespace norx
{

/** Bends all voices up and back in a slow triangle until it is stopped. Audio thread only. */
class QvAutoModWheel : public QvClock
{
public:
    bool onTick() override
    {
        const int fire = static_cast<int> (fireCount);
        const int phase = fire % lfoPeriod, half = lfoPeriod / 2;
        const int rise = std::min (phase > half ? lfoPeriod - phase : phase, half);
        const float height = static_cast<float> (rise) / static_cast<float> (half);
        if (fire % 8 == 0)
            engine->setModulationRatio (std::exp2 (height * depthA * depthB / 12.0f));

        fireCount += 1.0;
        return false;
    }

    void stop() override
    {
        QvClock::stop();
        engine->setModulationRatio (1.0f);
    }

    EngineAccess* engine = nullptr;
    float depthA = 0.0f, depthB = 0.0f;      // semitones at the top are their product
    int lfoPeriod = 200;                     // fires, at least 2
};

}
