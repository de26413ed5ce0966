/*
 * Plays signals through a three-channel amplifier and judges what comes out: silence, quiet-signal
 * gains, bursts after a change of rate or mode, repeatability, heap use and the independence of
 * the two sides. The fixture gives each test a new amplifier. choose() sets a voice and puts the
 * amplifier at rest; play() then feeds it blocks from a running oscillator and returns the left
 * output. Two plays can be compared sample by sample only if both the amplifier and the oscillator
 * start alike, so such tests also set phase back to 0.
 */
#include "amp/models/rectifier/QvGuitarAmpDouble.h"
#include "amp/models/rectifier/TriodeTables.h"
#include "support/AudioThreadGuard.h"

#include <cmath>
#include <complex>
#include <numbers>

#include <gtest/gtest.h>

using namespace norx;

class RectifierAmp : public testing::Test
{
protected:
    struct Voice
    {
        int channel, mode;
    };
    // Channel 1 is tested in two modes, the others in three. Indices 0, 2 and 5 are the first
    // modes of the three channels, and a later test picks them by number.
    static constexpr Voice voices[] { { 1, 0 }, { 1, 1 }, { 2, 0 }, { 2, 1 }, { 2, 2 }, { 3, 0 }, { 3, 1 }, { 3, 2 } };

    // Of the knobs it moves only the gain; the rest stay where the test left them. The reset comes
    // last, so the next play starts from rest in the new voice and not in the middle of a change.
    void choose (const Voice& voice)
    {
        amp.selectChannel (voice.channel);
        amp.channel (voice.channel).setMode (voice.mode);
        amp.channel (voice.channel).gain.setValue (10.0f);
        amp.reset();
    }

    /** Plays a decaying low E with its octave, or silence at level 0. */
    std::vector<float> play (double seconds, float level)
    {
        std::vector<float> output;
        // The last block may be shorter: 0.1 s at 44100 Hz are 4410 samples, eight blocks of 512
        // and one of 314.
        for (int left = (int) (seconds * amp.getSampleRate()); left > 0;)
        {
            const auto n = std::min (left, 512);
            std::vector<float> l (n), r (n);
            // The phase runs on from block to block and from call to call, so the tone has no step
            // where two plays join. Its increment follows the current rate, which keeps the pitch
            // after setSampleRate.
            for (int i = 0; i < n; ++i, phase += 2.0 * std::numbers::pi * 82.4 / amp.getSampleRate())
                l[i] = r[i] = level * (float) (std::sin (phase) + 0.5 * std::sin (2.0 * phase));
            float* channels[] { l.data(), r.data() };
            amp.process ({ n, channels });
            output.insert (output.end(), l.begin(), l.end());
            left -= n;
        }
        return output;
    }

    // A sample that isn't finite counts as 1e9 and so breaks every upper limit. Without this a NaN
    // would go unseen, because std::max (result, NaN) returns result.
    static float peak (const std::vector<float>& samples)
    {
        float result = 0.0f;
        for (const auto sample : samples)
            result = std::isfinite (sample) ? std::max (result, std::abs (sample)) : 1e9f;
        return result;
    }

    QvGuitarAmpDouble amp;
    double phase = 0.0;
};

TEST_F (RectifierAmp, SilenceStaysSilenceInEveryMode)
{
    for (const auto rate : { 44100.0f, 48000.0f })
    {
        amp.setSampleRate (rate);
        for (const auto& voice : voices)
        {
            choose (voice);
            EXPECT_LT (peak (play (0.2, 0.0f)), 1e-6f) << rate << " " << voice.channel << " " << voice.mode;
            // The lower limit shows that the silence before it didn't come from an amplifier that
            // passes nothing; the upper one also catches samples that aren't finite.
            const auto loud = peak (play (0.3, 0.3f));
            EXPECT_GT (loud, 0.01f) << voice.channel << " " << voice.mode;
            EXPECT_LT (loud, 2.0f) << voice.channel << " " << voice.mode;
        }
    }
}

/** The expected gains were computed in the frequency domain from the impedances of the circuits, the tubes' slopes at
    rest and the filters, without any code of the amplifier. */
TEST_F (RectifierAmp, RespondsToQuietSignalsAsItsCircuitsDo)
{
    static constexpr std::array frequencies { 100, 300, 700, 1500, 5000 };
    struct Case
    {
        Voice voice;
        std::array<double, frequencies.size()> gains;
    };
    // clang-format off
    const Case cases[]
    {
        { { 1, 0 }, { -1.7, 4.4, -1.0, -0.2, 6.2 } },
        { { 1, 1 }, { -22.1, -16.1, -16.5, -10.3, 0.5 } },
        { { 2, 0 }, { 13.4, 22.6, 16.2, 18.9, 7.3 } },
        { { 2, 1 }, { 11.2, 21.4, 14.8, 16.9, 7.0 } },
        { { 2, 2 }, { 10.6, 16.6, 12.1, 18.4, 20.6 } },
        { { 3, 0 }, { 16.4, 21.3, 17.0, 20.7, 10.2 } },
        { { 3, 1 }, { 11.3, 19.7, 13.7, 18.9, 8.3 } },
        { { 3, 2 }, { 16.3, 16.6, 11.3, 17.8, 23.6 } }
    };
    // clang-format on
    for (const auto& [voice, gains] : cases)
    {
        // Has to come before the knobs, as it sets the gain to 10, while the table is for 6. The
        // master isn't touched and stays where a new amplifier has it.
        choose (voice);
        auto& channel = amp.channel (voice.channel);
        channel.gain.setValue (6.0f);
        channel.bass.setValue (10.0f);
        channel.middle.setValue (0.0f);
        channel.treble.setValue (8.0f);
        channel.presence.setValue (2.0f);

        for (std::size_t k = 0; k < frequencies.size(); ++k)
        {
            constexpr int length = 4410, settled = 3 * length;      // whole periods of every frequency
            constexpr double level = 1.0e-4;
            std::vector<float> left (settled + length);
            // The rate is never set in this test, so 44100 must be the one a new amplifier starts
            // with.
            const auto turn = 2.0 * std::numbers::pi * frequencies[k] / 44100.0;
            for (int i = 0; i < settled + length; ++i)
                left[i] = (float) (level * std::sin (turn * i));
            auto right = left;
            float* const channels[] { left.data(), right.data() };
            // Each frequency starts from rest with all knobs in place, so nothing of the previous
            // tone is left in the measurement.
            amp.reset();
            amp.process ({ settled + length, channels });

            std::complex<double> sum;
            // Skips the first 13230 samples, 0.3 s in which the start of the tone dies away. Over
            // whole periods the sum needs no window: 4410 samples hold 10 periods of 100 Hz and
            // 500 of 5000 Hz, so a new frequency must be a multiple of 10 Hz.
            for (int i = settled; i < settled + length; ++i)
                sum += (double) left[i] * std::polar (1.0, -turn * i);
            // A sine of amplitude level sums to half the length times level, here 0.5 * 4410 *
            // 1e-4 = 0.2205, which is therefore 0 dB.
            EXPECT_NEAR (20.0 * std::log10 (std::abs (sum) / (0.5 * length * level)), gains[k], 0.3)
                << "channel " << voice.channel << ", mode " << voice.mode << ", " << frequencies[k] << " Hz";
        }
    }
}

TEST_F (RectifierAmp, NoBurstAfterARateChange)
{
    for (const auto& voice : voices)
    {
        // The previous voice left the amplifier at 48000.
        amp.setSampleRate (44100.0f);
        choose (voice);
        const auto before = peak (play (0.5, 0.3f));
        // The rate changes in the middle of the tone and without a call of reset(); the new peak
        // may exceed the old one by 30 percent, about 2.3 dB.
        amp.setSampleRate (48000.0f);
        EXPECT_LT (peak (play (0.2, 0.3f)), 1.3f * before) << voice.channel << " " << voice.mode;
    }
}

TEST_F (RectifierAmp, ModesChangeWithoutAThump)
{
    for (const auto number : { 1, 2, 3 })
    {
        auto& channel = amp.channel (number);
        amp.selectChannel (number);
        channel.setMode (0);
        amp.reset();
        const auto loud = peak (play (0.3, 0.3f));
        channel.setMode (1);                        // leaves the first mode while it is full of sound
        play (0.3, 0.3f);
        // The silence lets the sound of mode 1 die away, so that what is heard after the return to
        // mode 0 can only be what that mode kept or the switch itself.
        play (1.5, 0.0f);
        const auto quiet = peak (play (0.1, 0.0f));
        channel.setMode (0);
        // Twice the remaining level is allowed, or 80 dB below the loud tone if that is more,
        // since the remainder can be next to nothing.
        EXPECT_LT (peak (play (0.2, 0.0f)), std::max (2.0f * quiet, 1e-4f * loud)) << number;
    }
}

TEST_F (RectifierAmp, TwoOfflineRendersAreEqual)
{
    amp.setNonRealtime (true);
    for (const auto& voice : voices)
    {
        choose (voice);
        phase = 0.0;
        // Exact equality follows: any state that outlives reset() and reaches the output makes the
        // second render differ.
        const auto first = play (0.2, 0.3f);
        amp.reset();
        phase = 0.0;
        EXPECT_EQ (first, play (0.2, 0.3f)) << voice.channel << " " << voice.mode;
    }
}

TEST_F (RectifierAmp, TablesTakeOverUnheardAndNothingIsAllocated)
{
    choose (voices[0]);
    amp.channel (1).master.setValue (10.0f);
    // JUCE keeps one shared object of this type for as long as a pointer to it exists, so the test
    // can watch here which tables are ready.
    juce::SharedResourcePointer<TriodeTables> tables;
    amp.loadTables();

    std::vector<float> buffer (512);
    float* channels[] { buffer.data(), buffer.data() };
    // Plays silence until every stage has its table. A pass moves on by one stage at most, and
    // stays at a stage while its table is still missing, so the blocks span the moments at which
    // tables appear.
    for (int stage = 0; stage < numTriodeStages;)
    {
        const AudioThreadGuard guard;
        // The amplifier works in place, so the buffer holds the last output and must be cleared.
        std::fill (buffer.begin(), buffer.end(), 0.0f);
        amp.process ({ 512, channels });
        ASSERT_EQ (guard.getCount(), 0) << guard.describe();
        ASSERT_LT (peak (buffer), 1e-6f);
        stage += tables->getReady()[stage] != nullptr;
    }

    for (const auto& voice : voices)
    {
        choose (voice);
        phase = 0.0;
        amp.setNonRealtime (true);
        const auto exact = play (0.3, 0.1f);
        amp.reset();
        phase = 0.0;
        amp.setNonRealtime (false);
        const auto fast = play (0.3, 0.1f);
        // If both were equal, the tables wouldn't be in use and the comparison below would prove
        // nothing.
        EXPECT_NE (fast, exact);

        double error = 0.0, power = 0.0;
        for (std::size_t i = 0; i < exact.size(); ++i)
        {
            error += std::pow (fast[i] - exact[i], 2.0);
            power += std::pow (exact[i], 2.0);
        }
        // The energy of the difference must lie at least 30 dB below that of the exact signal.
        EXPECT_LT (error, 1e-3 * power) << voice.channel << " " << voice.mode;

        const AudioThreadGuard guard;
        for (const auto number : { 1, 2, 3 })       // every knob and mode, while it plays
        {
            auto& channel = amp.channel (number);
            // These positions stay for the voices that follow: from the second one on, all knobs
            // but the gain stand at 2 during the comparison.
            for (auto* knob : { &channel.gain, &channel.bass, &channel.middle, &channel.treble, &channel.presence })
                knob->setValue (2.0f);
            channel.master.setValue (2.0f);
            channel.setMode (2);
        }
        amp.selectChannel (2);
        for (int i = 0; i < 50; ++i)
            amp.process ({ 512, channels });
        EXPECT_EQ (guard.getCount(), 0) << guard.describe();
    }
}

TEST_F (RectifierAmp, TakesItsSettings)
{
    // Starting from rest and from phase 0 makes two levels comparable to the last bit, which the
    // equality checks below rely on.
    const auto level = [this] {
        amp.reset();
        phase = 0.0;
        return peak (play (0.1, 0.1f));
    };
    auto& channel = amp.channel (3);
    const auto levelAt = [&] (float master) {
        channel.master.setValue (master);
        return level();
    };
    const auto levelIn = [&] (int mode) {
        channel.setMode (mode);
        return level();
    };

    // the master comes last: its law shows in full
    choose ({ 3, 2 });
    // Master 5 is the reference: 10 must be 9 dB louder, a factor of 2.818, and 0 must be 18 dB
    // quieter, a factor of 0.126, so the knob doesn't mute at 0.
    const auto middle = levelAt (5.0f);
    EXPECT_NEAR (levelAt (10.0f) / middle, std::pow (10.0f, 9.0f / 20.0f), 1e-3f);
    EXPECT_NEAR (levelAt (0.0f) / middle, std::pow (10.0f, -18.0f / 20.0f), 1e-3f);

    // modes and channels out of range are held inside
    EXPECT_EQ (levelIn (9), levelIn (2));
    // The two arguments may be evaluated in either order; that does no harm, as each call sets its
    // mode and then resets.
    EXPECT_EQ (levelIn (-4), levelIn (0));
    const auto before = level();
    // Channel 3 is already selected, so a number held at 3 must change nothing.
    amp.selectChannel (8);
    EXPECT_EQ (level(), before);
}

TEST_F (RectifierAmp, KeepsItsSettingsAtANewRate)
{
    for (const auto number : { 1, 2, 3 })
    {
        choose ({ number, 1 });
        // The knobs get 2, 3, 4, 5 and 6 and the master 7, all different, so that two settings
        // exchanged by the rate change would be noticed.
        auto value = 2.0f;
        auto& channel = amp.channel (number);
        for (auto* knob : { &channel.gain, &channel.bass, &channel.middle, &channel.treble, &channel.presence })
            knob->setValue (value++);
        channel.master.setValue (value);
        amp.reset();

        phase = 0.0;
        const auto before = play (0.1, 0.1f);
        // Going to another rate and back makes the amplifier adapt twice. No reset() follows, so
        // setSampleRate itself must also bring it to rest for the two plays to be equal.
        amp.setSampleRate (48000.0f);
        amp.setSampleRate (44100.0f);
        phase = 0.0;
        EXPECT_EQ (play (0.1, 0.1f), before) << number;
    }
}

TEST_F (RectifierAmp, EachSideSoundsAsIfItWereAloneWhileTheSidesPartAndMeet)
{
    for (const auto& voice : { voices[0], voices[2], voices[5] })
    {
        // Renders the same right side against two different left sides and returns only the right.
        // 132300 samples make exactly 300 blocks of 441.
        const auto render = [&] (bool withEqualLeft) {
            choose (voice);
            std::vector<float> left (3 * 44100), right (left.size());
            for (std::size_t i = 0; i < left.size(); ++i)
            {
                right[i] = 0.3f * std::sin (0.02f * (float) i);
                // In the shared render the sides differ only from sample 5000 to 9000, where the
                // left is a tenth of the right. Both edges lie inside a block: 5000 is sample 149
                // of the twelfth.
                left[i] = withEqualLeft && (i < 5000 || i > 9000) ? right[i] : 0.1f * right[i];
            }
            for (std::size_t start = 0; start < left.size(); start += 441)
            {
                float* channels[] { left.data() + start, right.data() + start };
                amp.process ({ 441, channels });
            }
            return right;
        };

        const auto alone = render (false), shared = render (true);
        float difference = 0.0f;
        for (std::size_t i = 0; i < alone.size(); ++i)
            difference = std::max (difference, std::abs (alone[i] - shared[i]));
        // The right side may change by no more than 80 dB below its highest sample, whatever the
        // left does.
        EXPECT_LT (difference, 1.0e-4f * *std::max_element (alone.begin(), alone.end())) << voice.channel;
    }
}
