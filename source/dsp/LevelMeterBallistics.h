#pragma once

#include "dsp/SleepTimer.h"

#include <atomic>
#include <cmath>

namespace norx
{

/** The level that an output meter shows: rises within 10 ms, falls within 300 ms. Written by the audio thread, read
    by any. */
class LevelMeterBallistics
{
public:
    void setSampleRate (double rate) noexcept
    {
        attackCoefficient = (float) (1.0 - std::exp (-2.2 / (rate * 0.01)));
        releaseCoefficient = (float) (1.0 - std::exp (-2.2 / (rate * 0.3)));
    }

    void process (const float* samples, int count) noexcept
    {
        auto current = getLevel();
        if (current < restingLevel && SleepTimer::isBelow (restingLevel, count, 1, &samples))
            return level.store (0.0f, std::memory_order_relaxed);

        for (int i = 0; i < count; ++i)
        {
            const auto input = std::abs (samples[i]);
            if (input >= current)
                current += (input - current) * attackCoefficient;
            else
                current -= current * releaseCoefficient;      // towards silence, so that short peaks stay readable
        }
        level.store (current, std::memory_order_relaxed);
    }

    float getLevel() const noexcept { return level.load (std::memory_order_relaxed); }

private:
    static constexpr float restingLevel = 1.0e-7f;

    float attackCoefficient = 0.0f, releaseCoefficient = 0.0f;
    std::atomic<float> level { 0.0f };
};

}
