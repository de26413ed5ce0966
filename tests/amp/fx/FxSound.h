/*
 * Makes stereo test sounds, sends them in place through a processor block by block, and measures
 * stretches of the result. A test builds a sound, hands it to through and then reads the peak or
 * rms of one channel. ClickMeter listens to a running stream instead and keeps its history between
 * calls, so that a jump at the seam of two sounds is heard too.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <utility>
#include <vector>

namespace norx
{

/** Stereo sound for the effects, and what the tests hear of it. */
struct FxSound
{
    explicit FxSound (int length) : left ((std::size_t) length), right (left.size()) {}

    static FxSound sine (int length, double frequency, double level, double rate = 44100.0)
    {
        FxSound sound (length);
        for (std::size_t i = 0; i < sound.left.size(); ++i)
        {
            const auto phase = 6.283185307 * frequency * (double) i / rate;
            sound.left[i] = sound.right[i] = (float) (level * std::sin (phase));
        }
        return sound;
    }

    static FxSound impulse (int length, float leftLevel = 1.0f, float rightLevel = 1.0f)
    {
        /* Needs a length of at least 1, so that there is a first sample to set. */
        FxSound sound (length);
        sound.left[0] = leftLevel;
        sound.right[0] = rightLevel;
        return sound;
    }

    static FxSound noise (int length, float level = 0.3f)
    {
        FxSound sound (length);
        /* The seed runs on from left to right, so the sides differ, yet every call gives the same
           noise. Its upper 24 bits become -1 to just below 1: the first new seed, 1015568748,
           gives 3967065, hence -0.527, or -0.158 at level 0.3. */
        std::uint32_t seed = 1;
        for (auto* channel : { &sound.left, &sound.right })
            for (auto& x : *channel)
                x = level * ((float) ((seed = seed * 1664525u + 1013904223u) >> 8) / 8388608.0f - 1.0f);
        return sound;
    }

    /** Calls process (numSamples, channels) for blocks of this size. */
    template <typename Process>
    FxSound& through (Process&& process, int blockSize = 512)
    {
        const auto length = (int) left.size();
        for (int start = 0; start < length; start += blockSize)
        {
            float* const channels[] { left.data() + start, right.data() + start };
            /* The last block takes what is left: 1000 samples make blocks of 512 and 488. */
            process (std::min (blockSize, length - start), channels);
        }
        return *this;
    }

    static float peak (const std::vector<float>& channel, int start, int end)
    {
        auto highest = 0.0f;
        for (int i = start; i < end; ++i)
            highest = std::max (highest, std::abs (channel[(std::size_t) i]));
        return highest;
    }

    /* The range must not be empty, as the sum is divided by its length. */
    static double rms (const std::vector<float>& channel, int start, int end)
    {
        auto sum = 0.0;
        for (int i = start; i < end; ++i)
            sum += std::pow ((double) channel[(std::size_t) i], 2.0);
        return std::sqrt (sum / (end - start));
    }

    /* The constructor sizes right by left, so left has to stay declared first. */
    std::vector<float> left, right;
};

/** Hears clicks in low tones: they vanish in the fourth difference, a step of a thousandth stands out. */
class ClickMeter
{
public:
    void listen (int numSamples, const float* samples)
    {
        for (int i = 0; i < numSamples; ++i)
        {
            /* Each entry of the history gives way to the new difference of its order, and what it
               held is subtracted to get the next order. A step of 0.001 comes out as 0.001,
               -0.003, 0.003, -0.001. */
            auto difference = (double) samples[i];
            for (auto& last : history)
                difference -= std::exchange (last, difference);
            /* The first four results still contain the zeros of the empty history. */
            if (++count > 4)
                loudest = std::max (loudest, std::abs (difference));
        }
    }

    double takeLoudest() { return std::exchange (loudest, 0.0); }

private:
    double history[4] {}, loudest = 0.0;
    int count = 0;
};

}
