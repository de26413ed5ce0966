/*
 * Turns the voltages of the tube circuits into the clipped signal of channels 2 and 3. The two
 * triode stages run their circuit and clip what they read from it, and two functions without
 * memory stand for the following stage and the last tube. Voltages around 0 V go in, and the plate
 * voltage that comes out at the end has its resting value still in it.
 */
#include "amp/models/rectifier/Ch3Stages.h"

#include <algorithm>
#include <cmath>

namespace norx::MesaDouble3CH
{

void Ch3V1a::process (int numSamples, float* samples) noexcept
{
    stage.process (numSamples, samples, [this] { return clip (curves, (float) CpNext.voltage()); });
}

// Below -30 V the output stays at -21 V, the last point of the negative curve. The halves are
// uneven: the positive curve bends at 3 V, the negative one at 15 V.
float Ch3V1a::clip (const ClipCurves& curves, float volts) noexcept
{
    if (std::signbit (volts))
        return volts < -30.0f ? -21.0f : -(float) curves.ch3V1aNegative.interpolate (-volts);

    return (float) curves.ch3V1aPositive.interpolate (volts);
}

void Ch3V2a::process (int numSamples, float* samples) noexcept
{
    stage.process (numSamples, samples, [this] {
        // For -147.5 V across Rp the clipping gets 100 V.
        return clip (curves, (float) (-Rp.voltage()) * 1000.0f / 1475.0f);   // 1 M of the 1.475 M
    });
}

// Between -70 and 20 V the signal passes unchanged. The curves take over while still straight, as
// their corners lie at 80 V above and -100 V below.
float Ch3V2a::clip (const ClipCurves& curves, float volts) noexcept
{
    if (volts > 20.0f)
        return (float) curves.ch3V2aPositive.interpolate (volts);

    return volts < -70.0f ? -(float) curves.ch3V2aNegative.interpolate (-volts) : volts;
}

float ch3InterStageClip (const ClipCurves& curves, float volts) noexcept
{
    if (volts < 0.0f)
        return (float) curves.interStagePositive.interpolate (-volts);

    // Only this half is amplified: 10 V become -17 V, while -1 V becomes about 1 V. The curve is
    // used from -60 V on, ahead of its corner at 80 V.
    const auto inverted = -1.7f * volts;
    return inverted < -60.0f ? -(float) curves.interStageNegative.interpolate (-inverted) : inverted;
}

float ch3PlateVoltage (float gridVoltage) noexcept
{
    // from -6.5 to 4 V in steps of a quarter
    // clang-format off
    static constexpr float plate[]
    {
        359.6f, 359.4f, 359.09f, 358.64f, 357.98f, 357.08f, 355.87f, 354.24f, 352.19f, 349.71f, 346.71f, 343.41f,
        339.59f, 335.32f, 330.61f, 325.33f, 318.91f, 310.55f, 300.6f, 290.14f, 279.47f, 268.6f, 257.59f, 246.42f,
        235.03f, 223.57f, 211.87f, 200.01f, 188.05f, 175.82f, 163.6f, 151.4f, 139.24f, 127.2f, 115.45f, 104.12f,
        93.383f, 83.458f, 74.483f, 66.985f, 61.489f, 57.458f, 54.12f
    };
    // clang-format on
    static_assert (std::size (plate) == 43);

    // std::min returns its first argument when the comparison with a NaN fails, so a NaN becomes 4
    // V. Swapping the arguments would let it through to the index.
    const auto position = (std::max (-6.5f, std::min (4.0f, gridVoltage)) + 6.5f) * 4.0f;   // inside even for a NaN
    // At 4 V the position is 42, the last entry. Index 41 with a fraction of 1 reaches it without
    // reading past the end. At rest the position is 26 and gives 211.87 V, and 0.1 V gives about
    // 207.1 V.
    const auto index = std::min ((int) position, 41);
    return plate[index] + (position - (float) index) * (plate[index + 1] - plate[index]);
}

}
