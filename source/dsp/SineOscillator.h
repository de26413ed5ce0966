/*
 * Produces a sine by adding a fixed phase step after each sample, derived from frequency and
 * sample rate whenever either changes. A new frequency keeps the phase, so the wave goes on
 * without a jump.
 */
#pragma once

#include <cmath>

namespace norx
{

/** A sine for slow movements such as vibrato, one call a sample. */
class SineOscillator
{
public:
    float next() noexcept
    {
        const auto result = std::sin ((float) phase);
        phase += increment;

        while (phase >= period)
            phase -= period;

        return result;
    }

    void reset() noexcept { phase = 0.0; }
    /* 5 Hz at 44100 Hz gives about 0.00071 radians a sample. */
    double updateIncrement() noexcept { return increment = frequency * period / sampleRate; }
    void setSampleRate (double rate) noexcept
    {
        sampleRate = rate;
        updateIncrement();
    }

    void setFrequency (double hertz) noexcept
    {
        if (hertz != frequency)
        {
            frequency = hertz;
            updateIncrement();
        }
    }

private:
    static constexpr double period = 6.283185307179586;
    double frequency = 0.0, phase = 0.0, sampleRate = 44100.0, increment = 0.0;
};

}
