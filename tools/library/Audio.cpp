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

    static Section highPass (double frequency)     { return make (frequency, -1.0); }
    static Section lowPass (double frequency)      { return make (frequency, 1.0); }

private:
    /** Without a resonance; the sign tells which side passes. */
    static Section make (double frequency, double sign)
    {
        const auto w = 2.0 * pi * frequency / recordingRate, c = std::cos (w);
        const auto alpha = std::sin (w) / std::numbers::sqrt2, n = 1.0 / (1.0 + alpha), b = 0.5 * (1.0 - sign * c) * n;
        return { b, 2.0 * sign * b, b, -2.0 * c * n, (1.0 - alpha) * n };
    }
};
}

std::vector<float> render (const NoiseBurst& burst, juce::Random& random)
{
    auto highPass = Section::highPass (burst.lowFrequency), lowPass = Section::lowPass (burst.highFrequency);
    std::vector<float> noise ((size_t) toFrames (burst.attack + 5.0 * burst.decay));
    const auto bandGain = burst.level / std::sqrt ((burst.highFrequency - burst.lowFrequency) / 8000.0);
    for (size_t i = 0; i < noise.size(); ++i)
    {
        const auto t = (double) i / recordingRate;
        const auto envelope = t < burst.attack ? std::pow (t / burst.attack, 2.0)
                                               : std::exp ((burst.attack - t) / burst.decay);
        noise[i] = (float) (bandGain * envelope * lowPass.process (highPass.process (random.nextDouble() * 2.0 - 1.0)));
    }
    fadeOut (noise, burst.decay);
    return noise;
}

double loudness (std::span<const float> recording, int firstFrame, int numFrames, double lowestFrequency)
{
    // Without an ear's weights: through a pickup the high notes are as strong as the low ones.
    auto highPass = Section::highPass (lowestFrequency);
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

void dieAway (std::span<float> recording, double seconds)
{
    constexpr double lastLevel = 6.3e-6;     // a fifth of a 16-bit step, which the dither still carries

    // What counts is the middle of the sound: its bass hardly drives an amplifier.
    const auto tail = recording.last (std::min (recording.size(), (size_t) toFrames (seconds)));
    const auto window = toFrames (0.3), from = (int) tail.size() - window;
    const auto drive = std::hypot (loudness (tail, from, window, 900.0), 0.1 * loudness (tail, from, window));
    const auto fall = std::log (std::max (1.0, drive / lastLevel));

    for (size_t i = 0; i < tail.size(); ++i)
    {
        const auto x = (double) i / (double) tail.size();
        const auto way = 0.2 * smoothStep (x / 0.7) + 0.8 * x * smoothStep (x / 0.35);
        tail[i] *= (float) std::exp (-fall * way);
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
