#pragma once

#include "base/engine/EngineAccess.h"

#include <algorithm>
#include <cmath>

namespace norx
{

/** Glides all voices up an octave, and slowly back once glideUp is off. Audio thread only. */
class QvOctaver : public QvClock
{
public:
    bool onTick() override
    {
        fireCount += 1.0;
        if (glideUp ? semitones >= 12.0 : semitones <= 0.0)
            return false;

        semitones = glideUp ? semitones + glideIncrement : std::max (0.0, semitones - 0.01);
        engine->setOctaveRatio (static_cast<float> (std::exp2 (semitones / 12.0)));
        return ! glideUp && semitones <= 0.0;
    }

    void stop() override
    {
        QvClock::stop();
        glideUp = false;
        semitones = 0.0;
        engine->setOctaveRatio (1.0f);
    }

    EngineAccess* engine = nullptr;
    bool glideUp = false;
    double semitones = 0.0;
    double glideIncrement = 0.0;
};

}
