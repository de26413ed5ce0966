/*
 * Filters two channels in place through a cascade of second-order sections that are worked out
 * from analog poles. setParameters() checks the wanted values and stores them as the target;
 * processStereo() then moves the current values towards it, with one redesign per sample, and runs
 * what is left of the block with fixed coefficients. Each design fills the sections from the front
 * and sets numSections, which picks the loop that runs. Sections, states and glide are shared
 * without a lock, so calls that design and calls that process must not overlap.
 */
#include "dsp/filters/ResonantButterworth.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>

namespace norx
{

namespace
{
constexpr auto pi = std::numbers::pi;

/** A conjugate pair of the analog prototype's poles: real part, positive imaginary part. The last pole of an odd order
    is real and stands alone. */
struct PolePair
{
    double re, im;
};

// Both branches meet at -1 +/- i for a resonance of 1. Above it the real part shrinks towards the
// imaginary axis, to about -0.079 at 40, which sharpens the peak; below it the imaginary part
// shrinks instead, to about 0.079 at 1/50, which damps the corner. The tangent stays finite only
// while the resonance is within 1/50 to 40, as setParameters() ensures.
PolePair resonantPair (double resonance)
{
    constexpr auto range = 0.225 * pi;
    if (resonance >= 1.0)
        return { -1.0 / std::tan (pi / 4.0 + (resonance - 1.0) / 39.0 * range), 1.0 };

    return { -1.0, std::tan (pi / 4.0 - (1.0 / resonance - 1.0) / 49.0 * range) };
}

/** The pairs after the first lie on a circle of radius sqrt (2): wider than Butterworth's, so that two neighbouring
    bands add up to a flat response instead of cancelling at their common edge. */
PolePair outerPair (int index, int order)
{
    // For order 4 and index 1 the angle is 7/8 pi, which gives about -1.307 and 0.541. The angles
    // lie between pi/2 and pi, so the real part is negative and the pole stable.
    const auto angle = pi / 2.0 + (2 * index + 1) * pi / (2 * order);
    return { std::numbers::sqrt2 * std::cos (angle), std::numbers::sqrt2 * std::sin (angle) };
}

// Order 1 has no pair at all, and an odd order leaves its real pole to the caller.
template <typename UsePair>
void forEachPair (int order, double resonance, UsePair&& usePair)
{
    for (int i = 0; i < order / 2; ++i)
        usePair (i == 0 ? resonantPair (resonance) : outerPair (i, order));
}

// Prewarps a frequency for the bilinear transform. The ratio stays below one half, where the
// tangent would run off to infinity, and above 0, where designPass() would divide by zero.
double clampedTan (double frequency, double sampleRate)
{
    return std::tan (pi * std::clamp (frequency / sampleRate, 1.0e-5, 0.4999));
}
}

void ResonantButterworth::setParameters (const Parameters& newParameters)
{
    const auto& p = newParameters;
    // A NaN or an infinity in one value makes the sum non-finite too, so one test covers all four.
    // The former design then stays in force.
    if (! std::isfinite (p.sampleRate + p.frequency + p.resonance + p.bandwidth) || p.sampleRate <= 0.0)
        return;

    auto wanted = p;
    wanted.order = std::clamp (wanted.order, 1, maxOrder);
    wanted.resonance = std::clamp (wanted.resonance, 1.0 / 50.0, 40.0);

    // Compares the clamped values, since the target holds clamped ones. Repeating a setting thus
    // doesn't restart the glide. The test of numSections lets the first call through even if it
    // asks for the defaults.
    if (wanted == target && numSections > 0)
        return;

    const auto rateChanges = wanted.sampleRate != target.sampleRate;
    target = wanted;

    if (! hasSounded || rateChanges)
    {
        glideRemaining = 0;
        current = target;
        design (current);
        return;
    }

    // A glide that is still under way is replaced: the new one starts from the values reached so
    // far and again takes the full length. From 2000 to 4048 Hz the step is 1 Hz per sample.
    glideRemaining = glideSamples;
    step.frequency = (target.frequency - current.frequency) / glideSamples;
    step.resonance = (target.resonance - current.resonance) / glideSamples;
    step.bandwidth = (target.bandwidth - current.bandwidth) / glideSamples;
    // The order can't glide, so it changes with the first redesign of the glide.
    current.order = target.order;
}

void ResonantButterworth::glideOneSample()
{
    if (--glideRemaining == 0)
    {
        // Taking the target itself ends the glide without the rounding errors of the added steps.
        current = target;
    }
    else
    {
        current.frequency += step.frequency;
        current.resonance += step.resonance;
        current.bandwidth += step.bandwidth;
    }
    design (current);
}

void ResonantButterworth::design (const Parameters& parameters)
{
    const auto oldSections = numSections;
    if (kind == Kind::bandPass)
        designBand (parameters);
    else
        designPass (parameters);

    // Sections that join the cascade start from silence. Without this they would go on from
    // whatever they held when they were last in use, for example after the order went from 6 to 2
    // and back.
    for (int i = oldSections; i < numSections; ++i)
        states[(std::size_t) i] = {};
}

void ResonantButterworth::designPass (const Parameters& parameters)
{
    // The bilinear transform of 1 / (s^2 + ...) for the low-pass and of s^2 / (s^2 + ...) for the high-pass, with s
    // scaled so that the cutoff falls on 1. The high-pass mirrors the prototype: every pole p becomes 1 / p.
    const auto highPass = kind == Kind::highPass;
    // At a quarter of the sample rate c is 1. A low-pass pair at -1 +/- i then has m = 2 and a0 =
    // 5, so b = 0.4, a1 = 0.4 and a2 = 0.2; its gain at 0 Hz is 4 * 0.4 / 1.6 = 1.
    const auto c = 1.0 / clampedTan (parameters.frequency, parameters.sampleRate);
    auto* section = sections.data();

    forEachPair (parameters.order, parameters.resonance, [&] (PolePair pole) {
        auto m = pole.re * pole.re + pole.im * pole.im;
        if (highPass)
        {
            pole.re /= m;
            m = 1.0 / m;
        }

        // The real part is negative, so all three terms are positive and a0 can't become zero.
        const auto a0 = c * c - 2.0 * pole.re * c + m;
        const auto b = (highPass ? c * c : m) / a0;
        *section++ = { b, highPass ? -2.0 * b : 2.0 * b, b, 2.0 * (m - c * c) / a0,
                       (c * c + 2.0 * pole.re * c + m) / a0 };
    });

    if (parameters.order % 2 != 0)
    {
        // The real pole lies at -1, which is its own reciprocal, so it serves both kinds. With b2
        // and a2 at 0 it runs in the same loop as the pairs.
        const auto b = (highPass ? c : 1.0) / (c + 1.0);
        *section++ = { b, highPass ? -b : b, 0.0, (1.0 - c) / (1.0 + c), 0.0 };
    }

    numSections = (int) (section - sections.data());
}

void ResonantButterworth::designBand (const Parameters& parameters)
{
    // The user's resonance plays no part here; this fixed one puts the first pair at about -1 +/-
    // 0.988i.
    constexpr auto bandResonance = 0.7071;
    const auto low = clampedTan (parameters.frequency - parameters.bandwidth / 2.0, parameters.sampleRate);
    // Keeps the upper edge above the lower one, even for a bandwidth of 0 or when both edges are
    // clamped to the same limit. With a width of 0 the gain would vanish and the poles would sit
    // on the unit circle.
    const auto high =
        std::max (clampedTan (parameters.frequency + parameters.bandwidth / 2.0, parameters.sampleRate), low * 1.0001);
    const auto width = high - low;
    const auto centre = low * high; // squared
    auto* section = sections.data();

    // s becomes (s^2 + centre) / (width * s), which makes two poles of every one: gain * s / (s^2 - sum * s + product).
    const auto add = [&section] (double gain, double sum, double product) {
        // The edges are already tangents, so the transform needs no further scaling. Its numerator
        // is gain * (1 - z^-2), hence the 0 and the opposite signs on which runSections() relies.
        const auto a0 = 1.0 - sum + product;
        *section++ = { gain / a0, 0.0, -gain / a0, 2.0 * (product - 1.0) / a0, (1.0 + sum + product) / a0 };
    };

    forEachPair (parameters.order, bandResonance, [&] (PolePair pole) {
        const std::complex<double> scaled { pole.re * width / 2.0, pole.im * width / 2.0 };
        // The two roots of s^2 - 2 * scaled * s + centre. Each of them forms a section with its
        // conjugate, which comes from the conjugate pole; that is why the coefficients are real
        // and one pair yields two sections.
        const auto root = std::sqrt (scaled * scaled - centre);
        const auto gain = 2.0 * std::abs (scaled);
        for (const auto& p : { scaled + root, scaled - root })
            add (gain, 2.0 * p.real(), std::norm (p));
    });

    if (parameters.order % 2 != 0)
        add (width, -width, centre);

    numSections = (int) (section - sections.data());
}

void ResonantButterworth::processStereo (int numSamples, float* const* channels)
{
    // From now on a new setting glides instead of jumping.
    hasSounded = true;
    int start = 0;
    // A glide may span several blocks: with 512 samples in each it lasts four.
    for (; glideRemaining > 0 && start < numSamples; ++start)
    {
        glideOneSample();
        run (1, channels[0] + start, channels[1] + start);
    }
    run (numSamples - start, channels[0] + start, channels[1] + start);
}

/** A loop for each number of sections: only then do their states stay in registers. */
void ResonantButterworth::run (int numSamples, float* left, float* right)
{
    using Self = ResonantButterworth;
    using Loop = void (Self::*) (int, float*, float*);
    // clang-format off
    static constexpr Loop passLoops[maxOrder / 2]
    {
        &Self::runSections<1, false>, &Self::runSections<2, false>, &Self::runSections<3, false>
    };
    // A band-pass needs one section per order, the other kinds half as many, rounded up; the
    // tables are sized to match.
    static constexpr Loop bandLoops[maxOrder]
    {
        &Self::runSections<1, true>, &Self::runSections<2, true>, &Self::runSections<3, true>,
        &Self::runSections<4, true>, &Self::runSections<5, true>, &Self::runSections<6, true>
    };
    // clang-format on

    if (numSections > 0)
        (this->*(kind == Kind::bandPass ? bandLoops : passLoops)[numSections - 1]) (numSamples, left, right);
}

// Transposed direct form II, with both channels in one StereoSample. The coefficients stay fixed
// during a call, which is why a glide calls it for one sample at a time.
template <std::size_t count, bool isBand>
void ResonantButterworth::runSections (int numSamples, float* left, float* right)
{
    std::array<State, count> delays;
    std::copy_n (states.begin(), count, delays.begin());

    for (int i = 0; i < numSamples; ++i)
    {
        // Both inputs are read before either output is written, so left and right may be the same
        // buffer.
        StereoSample x { left[i], right[i] };

#pragma GCC unroll 6
        for (std::size_t k = 0; k < count; ++k)
        {
            const auto& [b0, b1, b2, a1, a2] = sections[k];
            auto& [z1, z2] = delays[k];
            const auto scaled = b0 * x, y = scaled + z1;
            z1 = (isBand ? z2 : b1 * x + z2) - a1 * y; // in a band-pass b1 is 0 and b2 is -b0
            z2 = isBand ? -a2 * y - scaled : b2 * x - a2 * y;
            x = y;
        }
        left[i] = (float) x[0];
        right[i] = (float) x[1];
    }

    std::copy_n (delays.begin(), count, states.begin());
}

void ResonantButterworth::processMono (int numSamples, float* samples)
{
    // Both lanes compute the same signal, and the second write repeats the first.
    float* const bothSides[] { samples, samples };
    processStereo (numSamples, bothSides);
}

double ResonantButterworth::magnitudeAt (double frequency) const
{
    // Evaluates each section on the unit circle and multiplies the results. During a glide this is
    // the response of the moment, not that of the target.
    const auto z1 = std::polar (1.0, -2.0 * pi * frequency);
    const auto z2 = z1 * z1;
    std::complex<double> response = numSections > 0 ? 1.0 : 0.0;
    for (int k = 0; k < numSections; ++k)
    {
        const auto& [b0, b1, b2, a1, a2] = sections[(std::size_t) k];
        response *= (b0 + b1 * z1 + b2 * z2) / (1.0 + a1 * z1 + a2 * z2);
    }
    return std::abs (response);
}

void ResonantButterworth::reset()
{
    states = {};
    hasSounded = false;
    // A glide that was cut short ends at its target, so the next block starts with the latest
    // setting.
    if (glideRemaining > 0)
    {
        glideRemaining = 0;
        current = target;
        design (current);
    }
}

}
