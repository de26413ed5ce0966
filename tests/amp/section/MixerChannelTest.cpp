/*
 * Plays constants and a slow sine through a mixer channel and checks the samples and levels that
 * come out. The helper play() feeds a block and then lets the channel add it to a zeroed buffer,
 * so what it returns is the channel's own contribution. Fades, delay and polarity are measured as
 * sample positions at 44100 samples per second, where a fade takes 4410 samples or 0.1 s. Where a
 * test needs a settled channel, it first plays 5000 samples, so that no fade is left in what it
 * measures.
 */
#include "amp/section/Panning.h"
#include "amp/section/QvDI.h"
#include "support/AudioThreadGuard.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

using namespace norx;

namespace
{
constexpr auto notANumber = std::numeric_limits<float>::quiet_NaN();

/** Feeds a channel with a constant and returns what it adds to the mix on the left. */
std::vector<float> play (MixableChannel& channel, int numSamples, float input = 1.0f)
{
    // The right side is not cleared between blocks and gathers their sum; nothing reads it.
    std::vector<float> in (512, input), right (512), mix;
    while ((int) mix.size() < numSamples)
    {
        const auto start = mix.size();
        const auto count = std::min (512, numSamples - (int) start);
        // The new samples have to be zero because addToMix() adds to them. The output pointer is
        // taken after this line, as resizing may move the storage.
        mix.resize (start + (std::size_t) count);
        const float* const inputs[] { in.data(), in.data() };
        float* const outputs[] { mix.data() + start, right.data() };
        channel.feed (count, inputs);
        channel.addToMix (count, outputs);
    }
    return mix;
}
}

TEST (MixerLevels, VolumeAndPan)
{
    MixableChannelGain gain;
    // Volumes are held between 0 and 2, and a value that is not a number counts as silence.
    for (auto [value, expected] : { std::pair { 2.5f, 2.0f }, { 0.75f, 0.75f }, { -1.0f, 0.0f }, { notANumber, 0.0f } })
    {
        gain.setVolume (value);
        EXPECT_EQ (gain.getVolumeGain(), expected);
    }

    struct Balance final : Panning
    {
        // Reads the targets, not the current values, so the gliding of the gains does not matter
        // here. At 50 the left side is halved and the right one stays at 1.
        std::pair<float, float> at (float value)
        {
            setPan (value);
            return { panLeft.getTargetValue(), panRight.getTargetValue() };
        }
    } balance;
    EXPECT_EQ (balance.at (-100), std::pair (1.0f, 0.0f));
    EXPECT_EQ (balance.at (50), std::pair (0.5f, 1.0f));
    EXPECT_EQ (balance.at (0), std::pair (1.0f, 1.0f));
    EXPECT_EQ (balance.at (notANumber), std::pair (0.0f, 1.0f));
}

TEST (MixableChannel, FadesWhenItIsSwitched)
{
    QvDI channel;
    channel.reset();
    EXPECT_EQ (play (channel, 1000), std::vector<float> (1000, 0.0f));

    channel.setVolume (0.5f);
    channel.setActive (true);
    auto mix = play (channel, 5000);
    EXPECT_EQ (mix[0], 0.0f);
    // Halfway through the 4410 samples of the fade the gain is half of the volume: 0.5 * 2205 /
    // 4410 = 0.25.
    EXPECT_NEAR (mix[2205], 0.25f, 0.001f);
    EXPECT_EQ (mix[4410], 0.5f);

    channel.setActive (false);
    mix = play (channel, 5000);
    EXPECT_EQ (mix[0], 0.5f);
    // The last sample of the fade is still audible and the next one is exactly zero, so the
    // channel really ends in silence.
    EXPECT_GT (mix[4409], 0.0f);
    EXPECT_EQ (mix[4410], 0.0f);

    channel.setActive (true);
    EXPECT_EQ (play (channel, 1000)[0], 0.0f);

    // And when it is switched faster than it fades.
    auto last = play (channel, 5000).back(), largestStep = 0.0f;
    // The pauses run from 100 to 100 + 37 * 39 = 1543 samples, shorter than the fade, so each
    // switch meets a gain that is still moving. A fade that restarted from 0 or 0.5 would show up
    // as a large step.
    for (int i = 0; i < 40; ++i)
    {
        channel.setActive (i % 2 == 1);
        for (const auto sample : play (channel, 100 + 37 * i))
            largestStep = std::max (largestStep, std::abs (sample - std::exchange (last, sample)));
    }
    EXPECT_LT (largestStep, 0.005f);
}

TEST (QvDI, DelaysTheGuitar)
{
    QvDI channel;
    channel.setActive (true);
    play (channel, 5000, 0.0f);
    // The 2000 zeros flush the delay line and leave time for a new delay to settle. The first
    // sample of exactly 1 then gives the delay in samples.
    const auto delay = [&channel] {
        play (channel, 2000, 0.0f);
        const auto mix = play (channel, 1000);
        return std::find (mix.begin(), mix.end(), 1.0f) - mix.begin();
    };

    EXPECT_EQ (delay(), 0);
    // 5 ms are 220.5 samples, cut down to 220, and 0.01 ms are 0.44, which gives none. 99 ms is
    // held at 5 ms. The last case shows that the delay can be set again after a value that is not
    // a number.
    for (auto [ms, samples] :
         { std::pair { 5.0f, 220 }, { 0.01f, 0 }, { 1.0f, 44 }, { 99.0f, 220 }, { notANumber, 0 }, { 5.0f, 220 } })
    {
        AudioThreadGuard guard;
        channel.setDelayMs (ms);
        float left[8] {}, right[8] {};
        float* const channels[] { left, right };
        channel.feed (8, channels);
        // The count is read before delay() runs, because play() creates vectors.
        EXPECT_EQ (guard.getCount(), 0) << guard.describe();
        EXPECT_EQ (delay(), samples) << ms;
    }

    channel.setSampleRate (48000.0f);
    EXPECT_EQ (delay(), 240) << "the time stays";
    channel.setDelayMs (0.0f);
    channel.setSampleRate (44100.0f);
    EXPECT_EQ (delay(), 0) << "and no delay stays none";
}

TEST (QvDI, TurnsItsDelayWithoutClicks)
{
    QvDI channel;
    channel.setActive (true);
    play (channel, 5000);

    auto last = 0.0f, largestStep = 0.0f;
    for (int i = 0; i < 44100; ++i)
    {
        // The delay changes every 441 samples, or 10 ms, to a value below 5 ms. Blocks of one
        // sample let the change fall in the middle of the tone.
        if (i % 441 == 100)
            channel.setDelayMs ((float) (i % 5000) * 0.001f);

        const auto tone = std::sin (0.015f * (float) i);
        float left = 0.0f, right = 0.0f;
        const float* const input[] { &tone, &tone };
        float* const output[] { &left, &right };
        channel.feed (1, input);
        channel.addToMix (1, output);
        // The start is left out, so that the constant played before has gone from the delay line.
        if (i > 1000)
            largestStep = std::max (largestStep, std::abs (left - last));
        last = left;
    }
    EXPECT_LT (largestStep, 0.03f) << "the tone's own steps reach 0.015";
}

TEST (QvDI, TurnsItsPolarityThroughSilence)
{
    QvDI channel;
    channel.setActive (true);
    play (channel, 5000);
    channel.setInverted (true);
    const auto mix = play (channel, 5000);
    // The gain runs from 1 to -1 in 4410 steps and has done 2205 of them here, which puts it at
    // zero.
    EXPECT_NEAR (mix[2204], 0.0f, 0.001f);
    EXPECT_NEAR (mix[4409], -1.0f, 1.0e-5f);
    EXPECT_EQ (mix.back(), -1.0f);
}

TEST (AmpHistory, ShowsThePeakOfTheLastWindow)
{
    QvDI channel;
    channel.setActive (true);
    play (channel, 5000);
    using Set = AmpHistory::Set;
    EXPECT_EQ (channel.getLevel (Set::output, 0), -70.0f);

    channel.setMetering (true);
    // A window is 882 samples, or 20 ms. Its peak appears with the sample after it, which is why
    // one more is played below. The peak ignores the sign: 0.5 is -6.02 dB.
    play (channel, 882, -0.5f);
    EXPECT_EQ (channel.getLevel (Set::output, 0), -70.0f);
    play (channel, 1, -0.5f);
    EXPECT_NEAR (channel.getLevel (Set::output, 0), -6.02f, 0.01f);
    // Leaves a window unfinished with a peak of 1. If switching the metering off and on kept it,
    // the last check would read 0 dB.
    play (channel, 400, 1.0f);

    channel.setMetering (false);
    EXPECT_EQ (channel.getLevel (Set::output, 0), -70.0f);
    channel.setMetering (true);
    play (channel, 883, 0.0f);
    EXPECT_NEAR (channel.getLevel (Set::output, 0), -70.0f, 0.01f) << "nothing is left of the earlier measurement";
}
