#include "Audio.h"

#include <algorithm>
#include <numbers>
#include <utility>

namespace norx::audio
{

namespace
{
using std::numbers::pi;

/** A second-order filter section. */
struct Section
{
    double b0, b1, b2, a1, a2, s1 = 0, s2 = 0;

    double process (double x)
    {
        const auto y = b0 * x + s1;
        s1 = b1 * x - a1 * y + s2;
        s2 = b2 * x - a2 * y;
        return y;
    }

    static Section highPass (double frequency) { return make (frequency, -1.0); }
    static Section lowPass (double frequency) { return make (frequency, 1.0); }

    static Section bandPass (double frequency, double quality)
    {
        const auto w = 2.0 * pi * frequency / recordingRate;
        const auto alpha = std::sin (w) / (2.0 * quality), n = 1.0 / (1.0 + alpha);
        return { alpha * n, 0.0, -alpha * n, -2.0 * std::cos (w) * n, (1.0 - alpha) * n };
    }

private:
    /** Without a resonance; the sign tells which side passes. */
    static Section make (double frequency, double sign)
    {
        const auto w = 2.0 * pi * frequency / recordingRate, c = std::cos (w);
        const auto alpha = std::sin (w) / std::numbers::sqrt2, n = 1.0 / (1.0 + alpha), b = 0.5 * (1.0 - sign * c) * n;
        return { b, 2.0 * sign * b, b, -2.0 * c * n, (1.0 - alpha) * n };
    }
};

/** Between the entries of a table, and not beyond them. */
double valueAt (std::span<const double> values, double place)
{
    const auto before = std::min ((size_t) std::max (0.0, place), values.size() - 2);
    return std::lerp (values[before], values[before + 1], juce::jlimit (0.0, 1.0, place - (double) before));
}

/** How hard each stretch of a recording drives an amplifier. Before it distorts, that lifts the middle of the sound
    and thins out the bass. */
std::vector<double> driveOf (std::span<const float> recording, size_t stretch)
{
    auto middle = Section::bandPass (1100.0, 1.4), middleAgain = middle;
    auto withoutBass = Section::highPass (130.0), withoutTreble = Section::lowPass (2000.0);
    std::vector<double> drive (recording.size() / stretch);
    for (size_t i = 0; i < drive.size() * stretch; ++i)
        drive[i / stretch] += juce::square (middleAgain.process (middle.process (recording[i])))
                            + juce::square (0.11 * withoutTreble.process (withoutBass.process (recording[i])));
    for (auto& value : drive)
        value = std::sqrt (value / (double) stretch);
    return drive;
}
}

std::vector<float> render (const NoiseBurst& burst, juce::Random& random)
{
    auto highPass = Section::highPass (burst.lowFrequency), lowPass = Section::lowPass (burst.highFrequency);
    std::vector<float> noise ((size_t) toFrames (burst.attack + 5.0 * burst.decay));
    const auto bandGain = burst.level / std::sqrt ((burst.highFrequency - burst.lowFrequency) / 8000.0);
    for (size_t i = 0; i < noise.size(); ++i)
    {
        const auto t = (double) i / recordingRate;
        const auto envelope =
            t < burst.attack ? std::pow (t / burst.attack, 2.0) : std::exp ((burst.attack - t) / burst.decay);
        noise[i] = (float) (bandGain * envelope * lowPass.process (highPass.process (random.nextDouble() * 2.0 - 1.0)));
    }
    fadeOut (noise, burst.decay);
    return noise;
}

double loudness (std::span<const float> recording, int firstFrame, int numFrames)
{
    // Without an ear's weights: through a pickup the high notes are as strong as the low ones.
    auto highPass = Section::highPass (60.0);
    double sum = 0;
    const auto end = std::min (recording.size(), (size_t) (firstFrame + numFrames));
    for (size_t i = 0; i < end; ++i)
    {
        const auto x = highPass.process (recording[i]);
        if ((int) i >= firstFrame)
            sum += x * x;
    }
    return std::sqrt (sum / std::max (1, (int) end - firstFrame));
}

float highestPeak (std::span<const float> recording)
{
    float peak = 0;
    for (const auto sample : recording)
        peak = std::max (peak, std::abs (sample));
    return peak;
}

void scale (std::span<float> recording, double gain)
{
    for (auto& sample : recording)
        sample = (float) (sample * gain);
}

void removeRumble (std::span<float> recording, double cutoff)
{
    auto highPass = Section::highPass (cutoff);
    for (auto& sample : recording)
        sample = (float) highPass.process (sample);
}

void fadeIn (std::span<float> recording, double seconds)
{
    const auto frames = std::min (recording.size(), (size_t) (seconds * recordingRate));
    for (size_t i = 0; i < frames; ++i)
        recording[i] *= (float) (0.5 - 0.5 * std::cos (pi * (double) i / (double) frames));
}

void fadeOut (std::span<float> recording, double seconds)
{
    const auto frames = std::min (recording.size(), (size_t) (seconds * recordingRate));
    for (size_t i = 0; i < frames; ++i)
        recording[recording.size() - 1 - i] *= (float) (0.5 - 0.5 * std::cos (pi * (double) i / (double) frames));
}

void dieAway (std::span<float> recording)
{
    // The decibels of drive that may be left, at even steps back from the end. They leave the string's own fall gently
    // and then sink evenly: each amplifier lets go at a level of its own.
    constexpr double ceilings[] { -109, -104, -98, -92, -85, -77, -69, -61, -54, -47, -42, -34, -20 };
    constexpr double driveTime = 0.1;
    constexpr double onsetTime = 0.2; // a short note is still loud where this sets in

    // The long notes of the low strings have time for a slower end.
    const auto ceilingTime = 0.2 * std::sqrt (std::max (1.0, (double) recording.size() / toFrames (5.0)));
    const auto stretch = (size_t) toFrames (driveTime);
    const auto stretches = (size_t) juce::roundToInt ((double) (std::size (ceilings) - 1) * ceilingTime / driveTime);
    const auto tail = recording.last (std::min (recording.size() / stretch, stretches) * stretch);
    const auto drive = driveOf (tail, stretch);
    for (size_t i = 0; i < tail.size(); ++i)
    {
        const auto left = (double) (tail.size() - i) / recordingRate;
        const auto ceiling = std::exp (std::numbers::ln10 / 20.0 * valueAt (ceilings, left / ceilingTime));
        const auto grown = std::min (1.0, (double) i / onsetTime / recordingRate);
        const auto excess = grown * valueAt (drive, (double) i / (double) stretch - 0.5) / ceiling;
        tail[i] /= (float) std::sqrt (1.0 + excess * excess);
    }
    fadeOut (tail, 0.1);
}

void dither (std::span<float> recording, juce::Random& random)
{
    constexpr double steps = 32768.0;
    const auto ending = (double) toFrames (0.05);
    double error = 0, earlierError = 0;
    for (size_t i = 0; i < recording.size(); ++i)
    {
        const auto amount = std::min (1.0, (double) (recording.size() - i) / ending);
        const auto wanted = recording[i] * steps - amount * (1.8 * error - earlierError);
        const auto rounded = std::rint (wanted + amount * (random.nextDouble() - random.nextDouble()));
        earlierError = std::exchange (error, rounded - wanted);
        recording[i] = (float) (rounded / steps);
    }
}

}
