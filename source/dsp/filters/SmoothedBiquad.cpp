#include "dsp/filters/SmoothedBiquad.h"

namespace norx
{

void SmoothedBiquad::Glide::glideTo (double value, int samples)
{
    if (samples <= 0)
        return set (value);

    target = value;
    remaining = samples;
    step = (target - current) / samples;
}

double SmoothedBiquad::Glide::next()
{
    // The step comes before the value is returned: from 0 to 1 in 4 samples gives 0.25, 0.5, 0.75
    // and exactly 1.
    if (remaining > 0)
        current = --remaining == 0 ? target : current + step;
    return current;
}

void SmoothedBiquad::setTargets (const std::array<double, 5>& coefficients, int glideSamples)
{
    for (std::size_t i = 0; i < values.size(); ++i)
        values[i].glideTo (coefficients[i], glideSamples);
}

double SmoothedBiquad::processSample (double x)
{
    auto& [b0, b1, b2, a1, a2] = values;
    const auto y = b0.next() * x + b1.next() * x1 + b2.next() * x2 - a1.next() * y1 - a2.next() * y2;
    x2 = x1;
    x1 = x;
    y2 = y1;
    y1 = y;
    return y;
}

double SmoothedBiquad::processMixed (double x)
{
    const auto wet = mix.next();
    // The section runs even at a mix of 0, which keeps its history and glides up to date.
    return (1.0 - wet) * x + wet * processSample (x);
}

void SmoothedBiquad::reset()
{
    for (auto& value : values)
        value.set (0.0);
    values[0].set (1.0);
    x1 = x2 = y1 = y2 = 0.0;
}

}
