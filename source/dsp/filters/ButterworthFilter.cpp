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
        for (auto i = polynomial.size() - 1; i > 0; --i)
            polynomial[i] -= root * polynomial[i - 1];
    }
    return polynomial;
}

std::vector<double> realParts (const std::vector<Complex>& values)
{
    std::vector<double> result (values.size());
    std::transform (values.begin(), values.end(), result.begin(), [] (const Complex& value) { return value.real(); });
    return result;
}

/** The polynomial's value at z = 1 (0 Hz) or z = -1 (half the sample rate), up to a common sign. */
double valueAt (const std::vector<double>& polynomial, double z)
{
    return std::accumulate (polynomial.begin(), polynomial.end(), 0.0,
                            [z] (double sum, double coefficient) { return sum * z + coefficient; });
}
} // namespace

ButterworthFilter::ButterworthFilter (int channelCount) : histories (static_cast<std::size_t> (channelCount)) {}

void ButterworthFilter::designLowPass (double sampleRate, double cutoff, int order)
{
    design (sampleRate, cutoff, order, false);
}

void ButterworthFilter::designHighPass (double sampleRate, double cutoff, int order)
{
    design (sampleRate, cutoff, order, true);
}

void ButterworthFilter::design (double sampleRate, double cutoff, int order, bool highPass)
{
    const auto warped = std::tan (std::numbers::pi * cutoff / sampleRate);
    std::vector<Complex> poles, zeros (static_cast<std::size_t> (order), highPass ? 1.0 : -1.0);
    for (int k = 0; k < order; ++k)
    {
        const auto angle = (2 * k + 1) * std::numbers::pi / (2 * order);
        const Complex prototype { -std::sin (angle), std::cos (angle) };
        const auto pole = highPass ? warped / prototype : warped * prototype;
        poles.push_back ((1.0 + pole) / (1.0 - pole));
    }

    a = realParts (expandRoots (poles));
    b = realParts (expandRoots (zeros));

    const auto passBand = highPass ? -1.0 : 1.0;
    const auto scale = valueAt (a, passBand) / valueAt (b, passBand);
    for (auto& coefficient : b)
        coefficient *= scale;

    if (histories.front().inputs.size() != static_cast<std::size_t> (order))
        for (auto& history : histories)
        {
            history.inputs.assign (static_cast<std::size_t> (order), 0.0f);
            history.outputs.assign (static_cast<std::size_t> (order), 0.0f);
        }
}

float ButterworthFilter::processSample (int channel, float x)
{
    auto& [inputs, outputs] = histories[static_cast<std::size_t> (channel)];
    auto y = b[0] * x;
    for (std::size_t k = 0; k < inputs.size(); ++k)
        y += b[k + 1] * inputs[k] - a[k + 1] * outputs[k];

    if (! inputs.empty())
    {
        std::shift_right (inputs.begin(), inputs.end(), 1);
        std::shift_right (outputs.begin(), outputs.end(), 1);
        inputs[0] = x;
        outputs[0] = static_cast<float> (y);
    }
    return static_cast<float> (y);
}

void ButterworthFilter::processChannels (int numSamples, float* const* channels)
{
    for (int channel = 0; channel < static_cast<int> (histories.size()); ++channel)
        processInto (channel, channels[channel], channels[channel], numSamples);
}

void ButterworthFilter::processMono (int numSamples, float* samples)
{
    processInto (0, samples, samples, numSamples);
}

void ButterworthFilter::processInto (int channel, const float* input, float* output, int numSamples)
{
    for (int i = 0; i < numSamples; ++i)
        output[i] = processSample (channel, input[i]);
}

void ButterworthFilter::reset()
{
    for (auto& [inputs, outputs] : histories)
    {
        std::fill (inputs.begin(), inputs.end(), 0.0f);
        std::fill (outputs.begin(), outputs.end(), 0.0f);
    }
}

double ButterworthFilter::magnitudeDbAt (double angularFrequency) const
{
    constexpr auto floorDb = -130.0;
    const auto z = std::polar (1.0, angularFrequency);
    const auto evaluate = [z] (const std::vector<double>& polynomial)
    {
        return std::accumulate (polynomial.begin(), polynomial.end(), Complex {},
                                [z] (Complex sum, double coefficient) { return sum * z + coefficient; });
    };

    const auto magnitude = std::abs (evaluate (b) / evaluate (a));
    return magnitude > 0.0 ? std::max (floorDb, 20.0 * std::log10 (magnitude)) : floorDb;
}

void ButterworthFilter::getMagnitudeDb (const std::vector<double>& angularFrequencies,
                                        std::vector<double>& response) const
{
    response.resize (angularFrequencies.size());
    std::transform (angularFrequencies.begin(), angularFrequencies.end(), response.begin(),
                    [this] (double frequency) { return magnitudeDbAt (frequency); });
}

} // namespace norx
