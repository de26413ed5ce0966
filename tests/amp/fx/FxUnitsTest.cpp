/*
 * Plays sines, impulses and noise through a whole effects rack and compares what comes out with
 * figures worked out beforehand. A test makes a Rack, sets the units it is about, and calls
 * playAnew to finish pending changes before the sound, or play to let a change happen while the
 * sound runs. The rack keeps its state between these calls, so echoes, fades and filter tails of
 * one sound reach into the next, and several tests rely on that. Levels are mostly read late in a
 * sound, when the units have settled.
 */
#include "FxSound.h"
#include "amp/fx/DelayNoteValues.h"
#include "amp/fx/QvFxModuleV1.h"
#include "support/AudioThreadGuard.h"

#include <gtest/gtest.h>

#include <functional>
#include <limits>

using namespace norx;

namespace
{
constexpr auto notANumber = std::numeric_limits<float>::quiet_NaN();
constexpr auto infinite = std::numeric_limits<float>::infinity();

double toDb (double gain) { return 20.0 * std::log10 (gain); }

/** A rack with everything off but what the test switches on. */
struct Rack
{
    Rack()
    {
        rack.prepare (44100.0);
        rack.setEnabled (true);
    }

    // Takes the sound by value, so the caller's input stays as it was and can be compared with the
    // output. Nothing is reset before or after, which lets a test split one long sound over
    // several calls.
    FxSound play (FxSound sound, int blockSize = 512)
    {
        sound.through ([this] (int count, float* const* channels) { rack.process ({ count, channels }); }, blockSize);
        return sound;
    }

    // For tests that want the settings in force from the first sample on, not a change that is
    // still under way.
    FxSound playAnew (FxSound sound)
    {
        rack.finishChanges();
        return play (std::move (sound));
    }

    // Hands over the values one by one in the order of the list, so the equaliser passes through
    // the states in between.
    void setBand (int band, std::initializer_list<std::pair<EqBand::Parameter, float>> values)
    {
        for (const auto& [parameter, value] : values)
            rack.equaliser.setBandParameter (band, parameter, value);
    }

    void setTap (int tap, std::initializer_list<std::pair<QvDelayV1::TapParameter, float>> values)
    {
        for (const auto& [parameter, value] : values)
            rack.echo.setTapParameter (tap, parameter, value);
    }

    QvFxModuleV1 rack;
};

using Band = EqBand::Parameter;
using Tap = QvDelayV1::TapParameter;
}

//==============================================================================
TEST (FxCompressor, FollowsItsCurve)
{
    struct Case
    {
        // Above the threshold the output is threshold + (input - threshold) / ratio: with -18 dB
        // and 2, an input of 0 dB gives -18 + 18 / 2 = -9 dB. Below it nothing changes, as the
        // input of -30 dB shows. With the soft knee, the level falls by 1.4 dB at the threshold
        // already. Values that are no numbers must end at the same -9 dB as -18 dB and 2.
        float thresholdDb, ratio;
        bool softKnee, rms;
        float inputDb, outputDb;
    };
    // clang-format off
    for (const auto& c : { Case { -18, 2, false, false,   0, -9 },
                           Case { -18, 2, false, false, -10, -14 },
                           Case { -18, 2, false, false, -30, -30 },
                           Case { -40, 8, false, false,  -8, -36 },
                           Case { -18, 1, false, false,   0, 0 },           // no ratio, no change
                           Case { -18, 2, false, true,   -6, -10.5f },      // a sine's mean is 3 dB below its peak
                           Case { -18, 4, true,  false, -18, -19.4f },
                           Case { notANumber, infinite, false, false, 0, -9 },
                           Case { 100, 0, false, false, -6, -6 } })         // held at 0 dB and 1
    // clang-format on
    {
        Rack unit;
        auto& compressor = unit.rack.compressor;
        compressor.setEnabled (true);
        compressor.setThresholdDb (c.thresholdDb);
        compressor.setRatio (c.ratio);
        compressor.setSoftKnee (c.softKnee);
        compressor.setRmsDetection (c.rms);
        // A peak detector that rises at once and falls slowly stays at the crest of the sine. The
        // mean needs equal times both ways: a sine of -6 dB then counts as -9 dB, is 9 dB over the
        // threshold and loses 4.5 dB.
        compressor.setLevelReleaseMs (c.rms ? 10.0f : 500.0f);
        compressor.setLevelAttackMs (c.rms ? 10.0f : 0.01f);

        const auto sound = unit.playAnew (FxSound::sine (176400, 2000.0, std::pow (10.0, c.inputDb / 20.0)));
        // Reads the last 6400 of 176400 samples, after more than 3.8 seconds, when the gain has
        // long settled.
        EXPECT_NEAR (toDb (FxSound::peak (sound.left, 170000, 176400)), c.outputDb, 0.4)
            << "threshold " << c.thresholdDb << ", ratio " << c.ratio << ", input " << c.inputDb;
    }
}

TEST (FxCompressor, AutoGainNeverGoesOverZero)
{
    for (const auto rms : { false, true })
    {
        Rack unit;
        unit.rack.compressor.setEnabled (true);
        unit.rack.compressor.setThresholdDb (-40.0f);
        unit.rack.compressor.setRatio (8.0f);
        unit.rack.compressor.setAutoGain (true);
        unit.rack.compressor.setRmsDetection (rms);
        const auto sound = unit.playAnew (FxSound::sine (88200, 200.0, 0.9));
        // The first 100 ms are left out, as the gain still has to find its level there. The lower
        // limit below keeps silence from passing as a success.
        EXPECT_LE (FxSound::peak (sound.left, 4410, 88200), 1.001f);
        EXPECT_GT (FxSound::peak (sound.left, 4410, 88200), 0.05f);
    }
}

TEST (FxCompressor, ShowsItsLevelsOnlyWhileSomebodyLooks)
{
    Rack unit;
    auto& compressor = unit.rack.compressor;
    compressor.setEnabled (true);
    QvCompressorV1::HistoryPoint point;
    // Nobody has set historiesOn yet, so a whole second of sound must leave no point behind.
    unit.playAnew (FxSound::sine (44100, 1000.0, 1.0));
    EXPECT_FALSE (compressor.popHistoryPoint (point));

    compressor.historiesOn = true;
    // 3000 samples have to give three points and not a fourth.
    unit.play (FxSound::sine (3000, 1000.0, 1.0));
    for (int i = 0; i < 3; ++i)
        ASSERT_TRUE (compressor.popHistoryPoint (point));
    EXPECT_FALSE (compressor.popHistoryPoint (point));
    // No threshold or ratio is set in this test, so the figures hang on the values a new
    // compressor has: a full-scale sine must lose 9 dB. The checks read what the last calls left
    // in point.
    EXPECT_NEAR (point.inputDb[1], 0.0f, 0.1f);
    EXPECT_NEAR (point.outputDb[0], -9.0f, 1.5f);
    EXPECT_NEAR (point.gainReductionDb, -9.0f, 1.5f);
}

//==============================================================================
TEST (FxEqualiser, BandsSoundAsTheyAreSet)
{
    // The last value that a band is given is the one that counts, however wild the others were.
    struct Case
    {
        // The values go to band 0 in the order of setBand, then a sine at heardAt is measured.
        // Gains are held at 18 dB, and one that is no number counts as 0. For type 5, frequency
        // and upper are the two edges, and the tone sits near their geometric mean: 500 and 2000
        // Hz give 1000, 833 and 1000 Hz give about 912.
        float type, frequency, q, gainDb, order, upper;
        double heardAt, levelDb, tolerance;
    };
    // clang-format off
    for (const auto& c : { Case { 2, 1000, 1, 12, 2, 20000,            1000, 12, 0.1 },
                           Case { 2, 1000, 1, 40, 2, 20000,            1000, 18, 0.1 },
                           Case { 2, 1000, 1, notANumber, 2, 20000,    1000, 0, 0.1 },
                           Case { 1, 500, 1, -6, 2, 20000,             50, -6, 0.3 },
                           Case { 3, 2000, 1, 6, 2, 20000,             12000, 6, 0.3 },
                           Case { 0, 1000, 1, 0, 2, 20000,             100, -34, 0.5 },
                           Case { 0, 1000, 1, 0, 99, 20000,            500, -30, 12 },
                           Case { 4, 1000, 1, 0, 2, 20000,             100, 0, 0.5 },
                           Case { 5, 500, 1, 0, 2, 2000,               1000, 0, 1 },
                           Case { 5, 900, 1, 0, 2, 1000,               912, 0, 1 },      // from 833 Hz on
                           Case { 5, 20000, 1, 0, 2, 20,               18, 0, 6 },
                           Case { 77, infinite, -5, 0, -3, notANumber, 18000, 0, 3 } })
    // clang-format on
    {
        Rack unit;
        unit.rack.equaliser.setEnabled (true);
        unit.setBand (0, { { Band::filterType, c.type },
                           { Band::frequency, c.frequency },
                           { Band::q, c.q },
                           { Band::gain, c.gainDb },
                           { Band::order, c.order },
                           { Band::upperFrequency, c.upper } });
        const auto sound = unit.playAnew (FxSound::sine (88200, c.heardAt, 0.1));
        // A sine with a peak of 0.1 has an rms of 0.0707107, so an unchanged tone reads 0 dB. The
        // first second is left for the filter to settle.
        EXPECT_NEAR (toDb (FxSound::rms (sound.left, 44100, 88200) / 0.0707107), c.levelDb, c.tolerance)
            << "type " << c.type << ", " << c.frequency << " to " << c.upper << " Hz";
    }
}

TEST (FxEqualiser, ChangesWithoutClickOrGap)
{
    Rack unit;
    auto& equaliser = unit.rack.equaliser;
    ClickMeter clicks;
    auto quietest = 1.0;
    // Counts on through all calls of play, so the tone has no seam of its own that the click meter
    // could take for a fault of the equaliser.
    auto phase = 0;
    const auto play = [&] (int length) {
        FxSound sound (length);
        // The step of 0.02 is a tone of about 140 Hz. Its own fourth difference is near 6.4e-8,
        // far below the limit of 1.0e-3, so what shows up there comes from a change.
        for (auto& x : sound.left)
            x = (float) (0.4 * std::sin (0.02 * phase++));
        sound = unit.play (std::move (sound), 100);
        clicks.listen (length, sound.left.data());
        // A window of 700 samples spans more than two periods of 314 samples, so its rms hardly
        // depends on where it starts. The full tone reads 0.28 and, with the makeup gain of -3 dB,
        // still 0.2.
        for (int start = 0; start + 700 <= length; start += 700)
            quietest = std::min (quietest, FxSound::rms (sound.left, start, start + 700));
    };

    play (4410);
    // Throws away what the start of the tone left in the meter.
    clicks.takeLoudest();
    // clang-format off
    const std::function<void()> changes[]
    {
        // The order matters, since each change builds on the state that the ones before it left.
        // The indices are used in the loop below, so a new entry means new numbers there.
        [&] { equaliser.setEnabled (true); },
        [&] { unit.setBand (0, { { Band::gain, 3.0f } }); },
        [&] { unit.setBand (0, { { Band::filterType, 1.0f } }); },
        [&] { unit.setBand (0, { { Band::filterType, 3.0f } }); },      // during the change before
        [&] { unit.setBand (1, { { Band::gain, 6.0f }, { Band::activated, 1.0f }, { Band::enabled, 1.0f } }); },
        [&] { equaliser.soloBand (0); },
        [&] { unit.setBand (0, { { Band::enabled, 0.0f } }); },
        [&] { unit.setBand (1, { { Band::enabled, 0.0f } }); },
        [&] { equaliser.setMakeupGainDb (-3.0f); },
        [&] { equaliser.setEnabled (false); },
        [&] { equaliser.setEnabled (true); }
    };
    // clang-format on
    for (std::size_t i = 0; i < std::size (changes); ++i)
    {
        quietest = 1.0;
        changes[i]();
        // Changes 2 and 9 get just 2100 samples, or 48 ms, so that the next one arrives early:
        // another type after a type, and on after off. The others have 340 ms to finish.
        play (i == 2 || i == 9 ? 2100 : 15000);
        EXPECT_LT (clicks.takeLoudest(), 1.0e-3) << "change " << i;
        // Change 6 switches the soloed band off. Its first windows are still silent, but the tone
        // must be back by the end, as change 7 has to be loud from its first window on.
        if (i == 5 || i == 6)       // the soloed shelf lets nothing of the tone pass
            EXPECT_LT (quietest, 0.01) << "change " << i;
        else
            EXPECT_GT (quietest, 0.15) << "change " << i;
    }
    EXPECT_EQ (equaliser.getSoloBand(), -1) << "the solo ends with its band";
}

TEST (FxEqualiser, ASoloedBandIsCutOutMoreSteeplyOnceItIsMoved)
{
    Rack unit;
    unit.rack.equaliser.setEnabled (true);
    unit.setBand (0, { { Band::filterType, 3.0f }, { Band::frequency, 2000.0f } });
    const auto levelBelow = [&] {
        // The tone lies an octave below the band's 2000 Hz. Its second half is measured, and play
        // keeps the rack running, so each call hears the outcome of the change just made.
        const auto sound = unit.play (FxSound::sine (44100, 1000.0, 0.1));
        return toDb (FxSound::rms (sound.left, 22050, 44100) / 0.0707107);
    };

    unit.rack.equaliser.soloBand (0);
    EXPECT_NEAR (levelBelow(), -16.1, 0.2);
    // A move of 1 Hz could not lower the tone by 7.4 dB on its own, so the difference comes from
    // the steeper cut.
    unit.setBand (0, { { Band::frequency, 1999.0f }, { Band::gain, 3.0f } });
    EXPECT_NEAR (levelBelow(), -23.5, 0.2);
    unit.setBand (0, { { Band::filterType, 4.0f } });
    EXPECT_NEAR (levelBelow(), -16.1, 0.2) << "another type starts as a new solo does";
}

TEST (FxEqualiser, ABandThatIsOffIsNeverHeard)
{
    Rack unit;
    unit.rack.equaliser.setEnabled (true);
    // The rack runs before the band is set, so the settings reach an equaliser that is already at
    // work.
    unit.playAnew (FxSound (1000));
    // Neither activated nor enabled is set. If these settings were heard at all, a type that lets
    // low tones pass would take nearly everything from a tone at 1000 Hz with its edge at 20 Hz.
    unit.setBand (3, { { Band::filterType, 4.0f }, { Band::frequency, 20.0f }, { Band::order, 6.0f } });
    const auto input = FxSound::sine (20000, 1000.0, 0.5), output = unit.play (input);
    for (std::size_t i = 0; i < input.left.size(); ++i)
        ASSERT_NEAR (output.left[i], input.left[i], 1.0e-6f);
}

TEST (FxEqualiser, TheWidestPeakHoldsNothingBack)
{
    Rack unit;
    unit.rack.equaliser.setEnabled (true);
    // The highest frequency and a very low q make the broadest band of these tests, whose filter
    // could ring on longest.
    unit.setBand (0, { { Band::frequency, 20000.0f }, { Band::q, 0.1f } });
    const auto tone = FxSound::sine (22050, 110.0, 0.3);
    unit.playAnew (tone);
    for (const auto gain : { 18.0f, -18.0f })
    {
        unit.setBand (0, { { Band::gain, gain } });
        unit.play (tone);
        // Three seconds of silence follow the tone. In the last of them, whatever the filter still
        // holds must be below 1.0e-4, or -80 dB, for a boost as well as for a cut.
        const auto rest = unit.play (FxSound (132300));
        EXPECT_LT (FxSound::peak (rest.left, 88200, 132300), 1.0e-4f) << gain;
    }
}

TEST (FxEqualiser, ShowsWhatGoesInAndOut)
{
    Rack unit;
    auto& equaliser = unit.rack.equaliser;
    equaliser.setEnabled (true);
    unit.setBand (0, { { Band::gain, -12.0f } });
    unit.playAnew (FxSound::sine (44100, 1000.0, 0.5));
    EXPECT_TRUE (equaliser.readSpectrumFrame (QvEQHistory::Side::input).empty());

    equaliser.setCaptureEnabled (true);
    // A spectrum takes 2940 samples, a fifteenth of a second, so this is one sample short of the
    // first. With the next 58800 there are 61739, which make 20 spectra and again leave one sample
    // too few for another.
    unit.play (FxSound::sine (2939, 1000.0, 0.5));
    EXPECT_TRUE (equaliser.readSpectrumFrame (QvEQHistory::Side::input).empty());
    unit.play (FxSound::sine (2940 * 20, 1000.0, 0.5));

    // The points are spaced evenly by ratio: 500 steps over three decades put 1000 Hz at 500 *
    // log10 (50) / 3 = 283.2.
    constexpr int at1k = 283;       // of 501 points from 20 to 20000 Hz
    auto levels = std::pair (0.0f, 0.0f);
    for (int frame = 0; frame < 20; ++frame)
    {
        const auto input = equaliser.readSpectrumFrame (QvEQHistory::Side::input);
        ASSERT_EQ (input.size(), 501u);
        EXPECT_NEAR ((double) (std::max_element (input.begin(), input.end()) - input.begin()), at1k, 2);
        levels.first = input[at1k];
        // Both sides are read once in each round, so input and output are compared for the same
        // stretch of sound.
        levels.second = equaliser.readSpectrumFrame (QvEQHistory::Side::output)[at1k];
    }
    EXPECT_TRUE (equaliser.readSpectrumFrame (QvEQHistory::Side::input).empty());
    // A sine shows up as its peak times 1024, so 0.5 gives 512.
    EXPECT_NEAR (toDb (levels.first), toDb (0.5 * 1024), 1.0);
    EXPECT_NEAR (toDb (levels.second / levels.first), -12.0, 0.5);
    // The sine of 0.5 is at -6 dB, and the band takes another 12.
    EXPECT_NEAR (equaliser.levelLeft.popPoint(), -18.0f, 0.5f);
}

TEST (FxEqualiser, ShowsSpectraAtEveryRate)
{
    for (const auto rate : { 8000.0, 16000.0, 48000.0, 96000.0, 384000.0 })
    {
        Rack unit;
        // Prepares the rack a second time, as Rack has already done so for 44100 Hz. The units are
        // set after that.
        unit.rack.prepare (rate);
        unit.rack.equaliser.setEnabled (true);
        unit.rack.equaliser.setCaptureEnabled (true);
        // A fifth of a second is enough for a spectrum. The 501 points keep their place at every
        // rate, even at 8000 Hz, where the upper ones lie beyond half the rate.
        unit.playAnew (FxSound::sine ((int) rate / 5, 1000.0, 0.5, rate));
        const auto spectrum = unit.rack.equaliser.readSpectrumFrame (QvEQHistory::Side::input);
        ASSERT_EQ (spectrum.size(), 501u) << rate;
        EXPECT_NEAR ((double) (std::max_element (spectrum.begin(), spectrum.end()) - spectrum.begin()), 283.0, 3.0)
            << rate;
    }
}

//==============================================================================
TEST (FxEcho, DelaysByNotesOfTheTempo)
{
    struct Case
    {
        // The grid picks a note value, steps says how many of them make the delay, and frames is
        // the result, rounded down. At 120 BPM a beat has 22050 frames: grid 4 is a quarter of it,
        // so four steps give 22050, and one step gives 5512.5, hence 5512 in the last case. At 90
        // BPM a beat has 29400 frames, and two steps of grid 8, two thirds of a beat each, give
        // 39200.
        float grid, steps;
        double bpm;
        int frames;
    };
    // clang-format off
    for (const auto& c : { Case { 4, 4, 120.0, 22050 },
                           Case { 2, 1, 120.0, 22050 },
                           Case { 2, 1, 120.9, 21885 },         // the exact tempo
                           Case { 8, 2, 90.0, 39200 },
                           Case { 17, 99, 1000.0, 13230 },       // held at 8 steps and 300 BPM
                           Case { 4, 1, -5.0, 661500 },         // 1 BPM
                           Case { 2, 8, 1.0, 2880000 },         // as much as the memory holds
                           Case { notANumber, notANumber, notANumber, 5512 } })     // a sixteenth at 120
    // clang-format on
    {
        Rack unit;
        auto& echo = unit.rack.echo;
        echo.setActive (true);
        echo.setGrid (c.grid);
        echo.syncToTempo (c.bpm);
        echo.setSendDb (0.0f);
        unit.setTap (0, { { Tap::steps, c.steps }, { Tap::activated, 1.0f }, { Tap::enabled, 1.0f } });
        unit.playAnew (FxSound (4410));

        // One sample more than two delays, so the second echo falls on the very last one. The
        // right side gets half the level, which shows whether the sides stay apart.
        const auto sound = unit.play (FxSound::impulse (c.frames * 2 + 1, 0.5f, 0.25f));
        const auto isEcho = [&] (int position, float level) {
            const auto i = (std::size_t) position;
            return std::abs (sound.left[i] - level) < 1.0e-5f && std::abs (sound.right[i] - level / 2.0f) < 1.0e-5f;
        };
        // The second echo has half the level of the first: that is the feedback a new echo starts
        // with.
        EXPECT_TRUE (isEcho (c.frames, 0.5f) && isEcho (2 * c.frames, 0.25f)) << c.frames;
        // Starts at 1, as the dry impulse sits at 0. Until the first echo there must be exact
        // silence.
        EXPECT_EQ (FxSound::peak (sound.left, 1, c.frames), 0.0f);
    }
}

TEST (FxEcho, TapsShareTheirLevelAndSpread)
{
    Rack unit;
    auto& echo = unit.rack.echo;
    echo.setActive (true);
    echo.setSendDb (0.0f);
    for (int tap = 0; tap < 3; ++tap)
    {
        const auto number = (float) tap;
        // The taps lie 1, 2 and 3 sixteenths behind the impulse, at 5512, 11025 and 16537 samples,
        // and are panned to the middle, halfway left and fully left.
        unit.setTap (tap, { { Tap::steps, 1.0f + number },
                            { Tap::pan, -50.0f * number },
                            { Tap::activated, 1.0f },
                            { Tap::enabled, 1.0f } });
    }
    unit.playAnew (FxSound (4410));

    const auto sound = unit.play (FxSound::impulse (20000));
    // Three taps that are on get a third of the level each, so that together they are no louder
    // than one. 7 ms are 308.7 samples, rounded down to 308.
    EXPECT_NEAR (sound.left[5512], 1.0f / 3.0f, 1.0e-5f);
    EXPECT_NEAR (sound.right[5512 + 308], 1.0f / 3.0f, 1.0e-5f) << "the right side comes 7 ms later";
    EXPECT_EQ (sound.right[5512], 0.0f);
    EXPECT_NEAR (sound.left[16537], 1.0f / 3.0f, 1.0e-5f);
    EXPECT_NEAR (sound.right[11025 + 308], 0.5f / 3.0f, 1.0e-5f) << "panned half to the left";
}

TEST (FxEcho, KeepsItsEchoesWhenTheTempoChanges)
{
    for (const auto startsAnew : { false, true })
    {
        Rack unit;
        auto& echo = unit.rack.echo;
        echo.setActive (true);
        echo.setSendDb (0.0f);
        // Four sixteenths at 120 BPM are 22050 samples. The 20000 samples played before the last
        // sound end short of that, so the echo cannot have come out early.
        unit.setTap (0, { { Tap::steps, 4.0f }, { Tap::activated, 1.0f }, { Tap::enabled, 1.0f } });
        unit.playAnew (FxSound (4410));

        unit.play (FxSound::impulse (10000));
        if (startsAnew)
            echo.setGrid (3.0f);
        else
            echo.syncToTempo (10.0);    // twelve times as long: more memory than there was
        unit.play (FxSound (5000), 100);
        unit.rack.setOffline (true);    // by now the memory has come, however busy the machine is
        unit.play (FxSound (5000), 100);
        const auto sound = unit.play (FxSound (280000));
        const auto loudest = std::max_element (sound.left.begin(), sound.left.end());
        if (startsAnew)
            EXPECT_EQ (*loudest, 0.0f);
        else
            EXPECT_EQ (loudest - sound.left.begin() + 20000, 264600);
    }
}

//==============================================================================
TEST (FxRack, SendsAddToTheDrySound)
{
    Rack unit;
    const auto dry = FxSound::noise (44100);
    EXPECT_EQ (unit.playAnew (dry).left, dry.left) << "with every unit off";

    unit.rack.reverb.setActive (true);
    unit.rack.reverb.setSendDb (0.0f);
    auto wet = unit.playAnew (dry);
    // What is left after taking away the dry sound is the reverb alone.
    for (std::size_t i = 0; i < wet.left.size(); ++i)
        wet.left[i] -= dry.left[i];
    const auto reverbLevel = FxSound::rms (wet.left, 22050, 44100);
    EXPECT_GT (reverbLevel, 0.01);

    // The echo feeds the reverb: long after the sound, its echo rings.
    unit.rack.echo.setActive (true);
    // At -60 dB the echo itself can hardly be heard, so what rings later has come through the
    // reverb.
    unit.rack.echo.setSendDb (-60.0f);
    unit.rack.echo.setReverbSendDb (0.0f);
    // Eight sixteenths at 120 BPM are a second. The burst returns at sample 44100, so the window
    // from 44200 on must be at least twice as loud as the one that ends at 44000.
    unit.setTap (0, { { Tap::steps, 8.0f }, { Tap::activated, 1.0f }, { Tap::enabled, 1.0f } });
    unit.playAnew (FxSound (4410));
    auto burst = FxSound::noise (2000);
    burst.left.resize (66150);
    burst.right.resize (66150);
    const auto echoed = unit.play (std::move (burst));
    EXPECT_GT (FxSound::rms (echoed.left, 44200, 48000), 2.0 * FxSound::rms (echoed.left, 40000, 44000));

    // A mono signal sounds like the left side of two equal ones.
    unit.rack.finishChanges();
    auto mono = dry, stereo = dry;
    stereo.right = stereo.left;
    // Both renderings start from finishChanges and must agree to the last bit, although one runs
    // in blocks of 300 and the other in blocks of 512.
    mono.through ([&] (int count, float* const* channels) { unit.rack.process ({ count, channels, 1 }); }, 300);
    EXPECT_EQ (mono.left, unit.playAnew (stereo).left);

    // Off: everything fades, then nothing is touched.
    unit.rack.setEnabled (false);
    // Gives the fades a second to run out. The next sound must then pass through unchanged.
    unit.play (dry);
    EXPECT_EQ (unit.play (dry).left, dry.left);
}

TEST (FxRack, StaysInRangeAtEveryRate)
{
    for (const auto rate : { 8000.0, 11025.0, 16000.0, 22050.0, 44100.0, 384000.0 })
    {
        Rack unit;
        // The low rates are the hard ones: at 8000 Hz, the 20000 Hz set below lies far above the
        // highest frequency there is. Band 5 is set up like the others but stays off.
        unit.rack.prepare (rate);
        unit.rack.equaliser.setEnabled (true);
        unit.rack.echo.setActive (true);
        unit.rack.reverb.setActive (true);
        // clang-format off
        for (int band = 0; band < 6; ++band)
            unit.setBand (band, { { Band::filterType, (float) band }, { Band::gain, 3.0f },
                                  { Band::frequency, band == 0 ? 20.0f : 20000.0f },
                                  { Band::activated, 1.0f }, { Band::enabled, band < 5 ? 1.0f : 0.0f } });
        // clang-format on
        unit.setTap (0, { { Tap::steps, 1.0f },
                          { Tap::activated, 1.0f },
                          { Tap::enabled, 1.0f },
                          { Tap::highCutOn, 1.0f },
                          { Tap::highCutFrequency, 20000.0f } });

        const auto sound = unit.playAnew (FxSound::noise ((int) rate));
        const auto level = FxSound::rms (sound.left, 0, (int) rate);
        // The input has an rms of about 0.17. A level that is no number fails too, as both
        // comparisons are then false.
        EXPECT_TRUE (level > 0.05 && level < 1.0) << level << " at " << rate;
    }
}

TEST (FxRack, RendersTheSameEveryTime)
{
    // Each call builds its own rack, so the two renderings share nothing. They are compared bit
    // for bit, which leaves no room for a build that arrives a block sooner in one of them.
    const auto render = [] {
        Rack unit;
        unit.rack.setOffline (true);
        unit.rack.finishChanges();
        auto sound = FxSound::noise (44100);
        auto block = 0;
        return sound
            .through ([&] (int count, float* const* channels) {
            // A song's automation changes what has to be built while it plays.
                if (++block == 10)
                {
                    unit.rack.compressor.setEnabled (true);
                    unit.rack.reverb.setActive (true);
                    unit.rack.echo.setActive (true);
                    unit.setTap (0, { { Tap::activated, 1.0f }, { Tap::enabled, 1.0f } });
                }
                // The threshold moves with every block, from -1 dB down to -49 and then again from
                // 0, while the size grows by one every ten blocks. The second of sound has 87
                // blocks, so these changes also go on after the units are switched on in block 10.
                unit.rack.compressor.setThresholdDb (-(float) (block % 50));
                unit.rack.reverb.setParameter (ReverbSettings::Parameter::size, (float) (100 + block / 10));
                unit.rack.process ({ count, channels });
            })
            .left;
    };
    EXPECT_EQ (render(), render());
}
