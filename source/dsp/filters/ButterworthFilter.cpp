/*
 * Places the poles and zeros of a low-pass, multiplies them out into the coefficients a and b, and
 * runs the difference equation with a history for each channel. Until there is a design, both
 * coefficients are 1 and the histories empty, so that samples pass unchanged.
 */
#include "dsp/filters/ButterworthFilter.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>
#include <numeric>

namespace norx
{

namespace
{
using Complex = std::complex<double>;

/** The coefficients of (z - root1)(z - root2)..., the highest power first. */
std::vector<Complex> expandRoots (const std::vector<Complex>& roots)
{
    std::vector<Complex> polynomial { 1.0 };
    for (const auto& root : roots)
    {
        polynomial.push_back (0.0);
        // Goes from the last down, since each step needs the old value of its neighbour. Roots 2
        // and 3 give 1, -2 and then 1, -5, 6.
        for (auto i = polynomial.size() - 1; i > 0; --i)
            polynomial[i] -= root * polynomial[i - 1];
    }
    return polynomial;
}

std::vector<double> realParts (const std::vector<Complex>& values)
{
    // The roots are real or come in conjugate pairs, so the imaginary parts dropped here are mere
    // rounding.
    std::vector<double> result (values.size());
    std::transform (values.begin(), values.end(), result.begin(), [] (const Complex& value) { return value.real(); });
    return result;
}

}

ButterworthFilter::ButterworthFilter (int channelCount) : histories ((std::size_t) channelCount) {}

void ButterworthFilter::designLowPass (double sampleRate, double cutoff, int order)
{
    // The bilinear transform bends the frequencies. The tangent makes up for it at the cutoff,
    // which has to lie below half the rate.
    const auto warped = std::tan (std::numbers::pi * cutoff / sampleRate);
    std::vector<Complex> poles, zeros ((std::size_t) order, -1.0);
    for (int k = 0; k < order; ++k)
    {
        // The poles lie evenly on the left half of the unit circle: order 2 has angles of 45 and
        // 135 degrees and poles at -0.707 + 0.707i and -0.707 - 0.707i.
        const auto angle = (2 * k + 1) * std::numbers::pi / (2 * order);
        const Complex prototype { -std::sin (angle), std::cos (angle) };
        const auto pole = warped * prototype;
        poles.push_back ((1.0 + pole) / (1.0 - pole));
    }

    a = realParts (expandRoots (poles));
    b = realParts (expandRoots (zeros));

    // At 0 Hz the gain is the sum of b over the sum of a, which this makes 1.
    const auto scale = std::accumulate (a.begin(), a.end(), 0.0) / std::accumulate (b.begin(), b.end(), 0.0);
    for (auto& coefficient : b)
        coefficient *= scale;

    // A new cutoff at the same order keeps the histories, so that the sound goes on; another order
    // clears them. There must be at least one channel.
    if (histories.front().inputs.size() != (std::size_t) order)
        for (auto& history : histories)
        {
            history.inputs.assign ((std::size_t) order, 0.0f);
            history.outputs.assign ((std::size_t) order, 0.0f);
        }
}

float ButterworthFilter::processSample (int channel, float x)
{
    auto& [inputs, outputs] = histories[(std::size_t) channel];
    auto y = b[0] * x;
    // Index 0 of a history is the sample before x. a[0] is 1 and so needs no division.
    for (std::size_t k = 0; k < inputs.size(); ++k)
        y += b[k + 1] * inputs[k] - a[k + 1] * outputs[k];

    if (! inputs.empty())
    {
        std::shift_right (inputs.begin(), inputs.end(), 1);
        std::shift_right (outputs.begin(), outputs.end(), 1);
        inputs[0] = x;
        outputs[0] = (float) y;
    }
    return (float) y;
}

void ButterworthFilter::reset()
{
    for (auto& history : histories)
        for (auto* samples : { &history.inputs, &history.outputs })
            std::ranges::fill (*samples, 0.0f);
}

}
