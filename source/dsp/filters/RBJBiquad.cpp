#include "dsp/filters/RBJBiquad.h"

#include "dsp/Decibels.h"

#include <complex>
#include <numbers>

namespace norx
{

void RBJBiquad::design (Design type, double frequency, double sampleRate, double q, double gainDb, bool bandwidthMode)
{
    constexpr auto halfLn2 = std::numbers::ln2 / 2.0;
    const auto w = 2.0 * std::numbers::pi * frequency / sampleRate;
    const auto s = std::sin (w);
    const auto c = std::cos (w);
    const auto A = std::pow (10.0, gainDb / 40.0);
    const auto t = std::sqrt (A) * s / q;
    auto alpha = s / (2.0 * q);
    auto a0 = 1.0;

    switch (type)
    {
        case Design::lowPass:
        case Design::highPass:
        {
            if (bandwidthMode)
                alpha = s * std::sinh (halfLn2 * q * w / s);

            const auto edge = type == Design::lowPass ? 1.0 - c : -(1.0 + c);
            b0 = b2 = std::abs (edge) / 2.0;
            b1 = edge;
            a0 = 1.0 + alpha;
            a1 = -2.0 * c;
            a2 = 1.0 - alpha;
            break;
        }

        case Design::peak:
            if (bandwidthMode)
                alpha = s * std::sinh (halfLn2 / q * w / s);

            b0 = 1.0 + alpha * A;
            b1 = a1 = -2.0 * c;
            b2 = 1.0 - alpha * A;
            a0 = 1.0 + alpha / A;
            a2 = 1.0 - alpha / A;
            break;

        case Design::lowShelf:
            b0 = A * ((A + 1.0) - (A - 1.0) * c + t);
            b1 = 2.0 * A * ((A - 1.0) - (A + 1.0) * c);
            b2 = A * ((A + 1.0) - (A - 1.0) * c - t);
            a0 = (A + 1.0) + (A - 1.0) * c + t;
            a1 = -2.0 * ((A - 1.0) + (A + 1.0) * c);
            a2 = (A + 1.0) + (A - 1.0) * c - t;
            break;

        case Design::highShelf:
            b0 = A * ((A + 1.0) + (A - 1.0) * c + t);
            b1 = -2.0 * A * ((A - 1.0) + (A + 1.0) * c);
            b2 = A * ((A + 1.0) + (A - 1.0) * c - t);
            a0 = (A + 1.0) - (A - 1.0) * c + t;
            a1 = 2.0 * ((A - 1.0) - (A + 1.0) * c);
            a2 = (A + 1.0) - (A - 1.0) * c - t;
            break;
    }

    for (auto* coefficient : { &b0, &b1, &b2, &a1, &a2 })
        *coefficient /= a0;
}

void RBJBiquad::copyCoefficients (const RBJBiquad& other)
{
    b0 = other.b0;
    b1 = other.b1;
    b2 = other.b2;
    a1 = other.a1;
    a2 = other.a2;
}

bool RBJBiquad::hasCoefficientsOf (const RBJBiquad& other) const
{
    return b0 == other.b0 && b1 == other.b1 && b2 == other.b2 && a1 == other.a1 && a2 == other.a2;
}

void RBJBiquad::approach (const RBJBiquad& other, double part)
{
    b0 += (other.b0 - b0) * part;
    b1 += (other.b1 - b1) * part;
    b2 += (other.b2 - b2) * part;
    a1 += (other.a1 - a1) * part;
    a2 += (other.a2 - a2) * part;
}

void RBJBiquad::processBlock (const float* input, float* output, int numSamples)
{
    auto section = *this; // a local copy stays in registers
    for (int i = 0; i < numSamples; ++i)
        output[i] = static_cast<float> (section.processSample (input[i]));
    *this = section;
}

void RBJBiquad::processPair (RBJBiquad& first, RBJBiquad& second, int numSamples, float* const* channels)
{
    // Each section waits for its own last output: two of them fill each other's pauses.
    auto left = first, right = second;
    auto* l = channels[0];
    auto* r = channels[1];
    for (int i = 0; i < numSamples; ++i)
    {
        l[i] = static_cast<float> (left.processSample (l[i]));
        r[i] = static_cast<float> (right.processSample (r[i]));
    }
    first = left;
    second = right;
}

float RBJBiquad::magnitudeDbAt (float angularFrequency) const
{
    const auto z1 = std::polar (1.0, -static_cast<double> (angularFrequency));
    const auto z2 = z1 * z1;
    return decibelsFromGain (static_cast<float> (std::abs ((b0 + b1 * z1 + b2 * z2) / (1.0 + a1 * z1 + a2 * z2))));
}

void RBJBiquad::getMagnitudeDb (const std::vector<float>& angularFrequencies, std::vector<float>& response) const
{
    response.resize (angularFrequencies.size());
    for (std::size_t i = 0; i < response.size(); ++i)
        response[i] = magnitudeDbAt (angularFrequencies[i]);
}

} // namespace norx
