/*
 * Computes the coefficients of a second-order section, moves them towards those of another and
 * runs two sections side by side. Coefficients and history are separate: designing, copying and
 * approaching change the former alone, so that a sounding filter can be altered without losing its
 * past samples. The response is worked out from the coefficients and leaves the history alone.
 */
#include "dsp/filters/RBJBiquad.h"

#include "dsp/Decibels.h"
#include "dsp/Lanes.h"

#include <algorithm>
#include <complex>
#include <numbers>
#include <utility>

namespace norx
{

void RBJBiquad::design (Design type, double frequency, double sampleRate, double q, double gainDb, bool bandwidthMode)
{
    constexpr auto halfLn2 = std::numbers::ln2 / 2.0;
    constexpr auto widestPeak = 1.0e4;      // a wider one holds for ever what a change leaves in it
    constexpr auto highest = 0.49;          // of the rate: from half of it on, a filter bursts
    // At a rate of 44100 Hz a frequency of 30000 Hz would be 0.68 of it and is held at 0.49.
    const auto w = 2.0 * std::numbers::pi * std::min (frequency / sampleRate, highest);
    const auto s = std::sin (w);
    const auto c = std::cos (w);
    // The square root of the linear gain, hence 40 and not 20: 12 dB give about 2, and the filters
    // reach A * A, about 4.
    const auto A = std::pow (10.0, gainDb / 40.0);
    const auto t = std::sqrt (A) * s / q;
    auto alpha = s / (2.0 * q);
    auto a0 = 1.0;

    switch (type)
    {
        case Design::lowPass:
        case Design::highPass: {
            if (bandwidthMode)
                alpha = s * std::sinh (halfLn2 * q * w / s);

            // The middle coefficient is twice the outer ones, with its sign deciding where the
            // double zero lies: at half the rate for the low-pass, at 0 Hz for the high-pass.
            const auto edge = type == Design::lowPass ? 1.0 - c : -(1.0 + c);
            b0 = b2 = std::abs (edge) / 2.0;
            b1 = edge;
            a0 = 1.0 + alpha;
            a1 = -2.0 * c;
            a2 = 1.0 - alpha;
            break;
        }

        case Design::peak:
            // 1 / q is the bandwidth in octaves, so that a q of 2 spans half an octave. At 0 Hz w
            // / s is not a number, and std::min passes that on because it is the first argument.
            if (bandwidthMode)
                alpha = std::min (s * std::sinh (halfLn2 / q * w / s), widestPeak);

            // With 0 dB A is 1, numerator and denominator are equal and the sound passes
            // unchanged.
            b0 = 1.0 + alpha * A;
            b1 = a1 = -2.0 * c;
            b2 = 1.0 - alpha * A;
            a0 = 1.0 + alpha / A;
            a2 = 1.0 - alpha / A;
            break;

        case Design::lowShelf:
            // The gain is A * A at 0 Hz and 1 at half the rate.
            b0 = A * ((A + 1.0) - (A - 1.0) * c + t);
            b1 = 2.0 * A * ((A - 1.0) - (A + 1.0) * c);
            b2 = A * ((A + 1.0) - (A - 1.0) * c - t);
            a0 = (A + 1.0) + (A - 1.0) * c + t;
            a1 = -2.0 * ((A - 1.0) + (A + 1.0) * c);
            a2 = (A + 1.0) + (A - 1.0) * c - t;
            break;

        case Design::highShelf:
            // Mirrors the low shelf by turning the sign of c, so that A * A is reached at half the
            // rate and 1 at 0 Hz.
            b0 = A * ((A + 1.0) + (A - 1.0) * c + t);
            b1 = -2.0 * A * ((A - 1.0) + (A + 1.0) * c);
            b2 = A * ((A + 1.0) + (A - 1.0) * c - t);
            a0 = (A + 1.0) - (A - 1.0) * c + t;
            a1 = 2.0 * ((A - 1.0) - (A + 1.0) * c);
            a2 = (A + 1.0) - (A - 1.0) * c - t;
            break;
    }

    // The section has no field for a0; processing and response count on its being 1.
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
    // Compares exactly and leaves the histories out.
    return b0 == other.b0 && b1 == other.b1 && b2 == other.b2 && a1 == other.a1 && a2 == other.a2;
}

void RBJBiquad::approach (const RBJBiquad& other, double part)
{
    // A part of 1 covers the whole distance, but for rounding. Between two stable sections the
    // ones on the way are stable too, as the stable pairs of a1 and a2 form a triangle.
    b0 += (other.b0 - b0) * part;
    b1 += (other.b1 - b1) * part;
    b2 += (other.b2 - b2) * part;
    a1 += (other.a1 - a1) * part;
    a2 += (other.a2 - a2) * part;
}

void RBJBiquad::processPair (RBJBiquad& first, RBJBiquad& second, int numSamples, float* const* channels)
{
    StereoSample in1 { first.x1, second.x1 }, in2 { first.x2, second.x2 };
    StereoSample out1 { first.y1, second.y1 }, out2 { first.y2, second.y2 };
    for (int i = 0; i < numSamples; ++i)
    {
        const StereoSample x { channels[0][i], channels[1][i] };
        // The first section's coefficients serve both lanes, so the second must have the same
        // ones. Both channels are read before either is written, so they may be one array.
        const auto y = first.b0 * x + first.b1 * in1 + first.b2 * in2 - first.a2 * out2 - first.a1 * out1;
        // Each exchange moves the latest value back by one sample before the new one takes its
        // place.
        in2 = std::exchange (in1, x);
        out2 = std::exchange (out1, y);
        channels[0][i] = (float) y[0];
        channels[1][i] = (float) y[1];
    }

    // The histories ran in local registers and return to their sections, one lane each.
    const auto keep = [&] (RBJBiquad& section, int side) {
        section.x1 = in1[side];
        section.x2 = in2[side];
        section.y1 = out1[side];
        section.y2 = out2[side];
    };
    keep (first, 0);
    keep (second, 1);
}

float RBJBiquad::magnitudeDbAt (float angularFrequency) const
{
    // This is z^-1 on the unit circle, for an angular frequency in radians a sample: pi is half
    // the rate.
    const auto z1 = std::polar (1.0, -(double) angularFrequency);
    const auto z2 = z1 * z1;
    return decibelsFromGain ((float) std::abs ((b0 + b1 * z1 + b2 * z2) / (1.0 + a1 * z1 + a2 * z2)));
}

void RBJBiquad::getMagnitudeDb (const std::vector<float>& angularFrequencies, std::vector<float>& response) const
{
    response.resize (angularFrequencies.size());
    for (std::size_t i = 0; i < response.size(); ++i)
        response[i] = magnitudeDbAt (angularFrequencies[i]);
}

}
