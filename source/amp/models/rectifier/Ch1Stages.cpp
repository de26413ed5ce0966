/*
 * Computes what channel 1 needs beyond its tube stages: the gain pot with the clipping behind it,
 * and the output tube's plate voltage as a plain function without memory. Ch1Gain runs a block in
 * three passes, circuit, knob and clipping, and Ch1V1b feeds the plate voltage into its load one
 * sample at a time.
 */
#include "amp/models/rectifier/Ch1Stages.h"

#include <cmath>

namespace norx::MesaDouble3CH
{

void Ch1Gain::process (int numSamples, float* samples)
{
    for (int i = 0; i < numSamples; ++i)
    {
        circuit.step (samples[i]);
        samples[i] = (float) Cnext.voltage();
    }

    // The knob has to come before the clipping, as its level decides how far the signal runs into
    // the curves.
    gain.process ({ numSamples, &samples, 1 });

    for (int i = 0; i < numSamples; ++i)
        samples[i] = clip (curves, samples[i]);
}

float Ch1Gain::clip (const ClipCurves& curves, float volts) noexcept
{
    // The curves take magnitudes only, so the negative half is mirrored. The limits continue the
    // last points of the curves: 15 V gives 10 V and 4 V gives 2.4 V. Change them together with
    // ClipCurves::get.
    if (std::signbit (volts))
        return volts < -15.0f ? -10.0f : -(float) curves.ch1GainNegative.interpolate (-volts);

    return volts > 4.0f ? 2.4f : (float) curves.ch1GainPositive.interpolate (volts);
}

float ch1OutputPlateVoltage (Ch1Voicing voicing, float x) noexcept
{
    // A straight line that leaves out the resting voltage: 0 V in gives 0 V out, and the clamp
    // limits the swing to between 150 and -135.6 V.
    if (voicing == Ch1Voicing::clean)
        return -30.0f * std::clamp (x, -5.0f, 4.52f);

    if (x < -10.0f)
        return 394.0f;

    if (x >= 25.0f)
        return 0.30736f * x + 16.992f;

    // a cubic for every 5 volts from -10 on
    static constexpr float coefficients[7][4] {
        { -0.15128f, 0.0f, -1.8036f, 394.91f },      { 0.063762f, -2.2692f, -13.15f, 366.98f },
        { 0.29501f, -1.3128f, -31.059f, 252.47f },   { -0.1798f, 3.1124f, -22.061f, 101.23f },
        { -0.018443f, 0.41543f, -4.4214f, 46.266f }, { -0.0057902f, 0.13878f, -1.6504f, 32.239f },
        { 0.0010328f, 0.051929f, -0.6968f, 26.733f }
    };
    // For 7 V the segment is 3, which starts at 5 V, so t is 2 and the result about 68.1 V. At
    // rest segment 2 gives 252.47 V. The clamp also catches a quotient that rounds up to 7 just
    // below 25 V.
    const auto segment = std::clamp ((int) ((x + 10.0f) / 5.0f), 0, 6);
    const auto t = x - (-10.0f + 5.0f * (float) segment);
    const auto& c = coefficients[segment];
    return ((c[0] * t + c[1]) * t + c[2]) * t + c[3];
}

}
