#include "base/HostPace.h"
#include "base/NoteNames.h"
#include "base/PitchRatioTable.h"
#include "base/SharedRandom.h"
#include "base/Utilities.h"

#include <gtest/gtest.h>

using namespace norx;

TEST (NoteNames, CountOctavesFromMiddleCAsC3)
{
    // clang-format off
    const std::pair<int, const char*> cases[] =
    {
        { 60, "C3" }, { 61, "C#3" }, { 59, "B2" }, { 24, "C0" }, { 23, "B-1" }, { 13, "C#-1" }, { 12, "C-1" },
        { 11, "B-2" }, { 0, "C-2" }, { 127, "G8" }
    };
    // clang-format on

    for (auto& [note, name] : cases)
        EXPECT_EQ (getNoteNameWithOctave (note), name);

    EXPECT_EQ (getNoteNameWithNumber (64), "E3(64)");
    EXPECT_EQ (getStringFretDescription (false, 45, 0, 5), "String 6, Fret 5, A1");
    EXPECT_EQ (getStringFretDescription (true, 45, 0, 5), juce::String::fromUTF8 ("6弦, 5品, A1"));
}

TEST (NoteNames, HarmonicsSoundAboveTheOpenString)
{
    EXPECT_EQ (getNaturalHarmonicNote (0, 12), 52);
    EXPECT_EQ (getNaturalHarmonicNote (0, 7), 59);
    EXPECT_EQ (getNaturalHarmonicNote (5, 5), 88);
    EXPECT_EQ (getNaturalHarmonicNote (3, 4), 55);      // no harmonic there
}

TEST (SharedRandom, FollowsThePublishedSequenceWherever)
{
    // The generator is never seeded again, so the test continues from a state that it reads off three results.
    std::uint32_t x = nextSharedRandom(), y = nextSharedRandom(), z = nextSharedRandom();

    const auto next = [&] {
        auto t = x ^ (x << 16);
        t ^= t >> 5;
        t ^= t << 1;
        x = y;
        y = z;
        return z = t ^ x ^ y;
    };

    for (int i = 0; i < 100; ++i)
        ASSERT_EQ (nextSharedRandom(), next());

    const int weights[] = { 0, 5, 0 };
    EXPECT_EQ (pickWeightedRandomIndex (3, weights), 1);
    next();
    EXPECT_EQ (pickWeightedRandomIndex (0, weights), 0);
    next();
    EXPECT_EQ (pickWeightedRandomIndex (1, weights), 0);        // nothing but a zero weight
    next();
    EXPECT_EQ (nextSharedRandom(), next()) << "each pick takes one number";

    const int uneven[] = { 1, 3 };
    int second = 0;

    for (int i = 0; i < 4000; ++i)
        second += pickWeightedRandomIndex (2, uneven);

    EXPECT_NEAR (second, 3000, 150);
}

TEST (FileNameText, LeavesOutWhatFilesCannotBeCalled)
{
    // clang-format off
    const std::pair<const char*, const char*> cases[] =
    {
        { "AC/DC: Back?", "ACDC Back" },
        { "Caf\xc3\xa9", "Caf\xc3\xa9" },
        { "\xe5\x90\x89\xe4\xbb\x96", "\xe5\x90\x89\xe4\xbb\x96" },
        { "a\tb", "ab" },
        { "\xc0\xaf" "etc", "etc" },        // a slash in disguise
        { "cut \xe5", "cut " },             // ends inside a character
        { "\xe5" "abc", "c" }               // a broken character takes its length with it
    };
    // clang-format on

    for (auto& [text, expected] : cases)
        EXPECT_EQ (decodeUtf8 (text), juce::String::fromUTF8 (expected)) << text;
}

TEST (PitchRatioTable, CoversTwoOctavesEitherWay)
{
    buildPitchRatioTable();

    const std::pair<int, float> cases[] {
        { 2400, 1.0f }, { 3600, 2.0f }, { 1200, 0.5f }, { 0, 0.25f }, { 4800, 4.0f }
    };

    for (auto& [entry, ratio] : cases)
        EXPECT_FLOAT_EQ (pitchRatioTable[entry], ratio);

    EXPECT_NEAR (pitchRatioTable[2400 + 700], 1.498307f, 1.0e-6f);
}

TEST (Numbers, InterpolateAndRound)
{
    EXPECT_NEAR (signedLogInterpolate (0.0, 100.0, 0.0), 0.0, 1.0e-9);
    EXPECT_NEAR (signedLogInterpolate (0.0, 100.0, 1.0), 100.0, 1.0e-9);
    EXPECT_NEAR (signedLogInterpolate (0.0, 99.0, 0.5), 9.0, 1.0e-9);
    EXPECT_NEAR (signedLog (-1.0), -0.693147, 1.0e-6);

    for (auto [step, places] : { std::pair { 0.005, 3 }, { 0.05, 2 }, { 0.5, 1 }, { 1.0, 0 } })
        EXPECT_EQ (decimalPlacesFor (step), places);
}

TEST (Numbers, AreReadAsTheyWereMeant)
{
    // clang-format off
    const std::tuple<const char*, double, double, double> entries[] =
    {
        { "1,2", 0.01, 40.0, 1.2 },         { "-0,5", 0.1, 18.0, -0.5 },        { "1.200", 0.01, 4000.0, 1.2 },
        { "12,000", 1.0, 20000.0, 12000.0 }, { "12.000", 1.0, 20000.0, 12000.0 }, { "120,000", 1.0, 300.0, 120.0 },
        { "1.234,5", 1.0, 20000.0, 1234.5 }, { "1,234.5", 0.1, 20000.0, 1234.5 }, { "440", 1.0, 20000.0, 440.0 },
        { "4:1", 0.1, 8.0, 4.0 },            { "2,5 : 1", 0.1, 8.0, 2.5 },         { "2k", 1.0, 20000.0, 2000.0 },
        { "1,25K", 1.0, 20000.0, 1250.0 },   { "12 ticks", 1.0, 480.0, 12.0 },
        { "12,000 Hz", 1.0, 20000.0, 12000.0 }, { "1,5 sec.", 0.1, 10.0, 1.5 },   { "2.5 kHz", 1.0, 20000.0, 2500.0 },
        { "0,250", 1.0, 500.0, 0.25 },       { "-12,000", 1.0, 100.0, -12.0 },     { "-6 dB", 1.0, 18.0, -6.0 }
    };
    // clang-format on

    for (const auto& [typed, interval, maximum, meant] : entries)
        EXPECT_EQ (toPlainNumber (typed, interval, maximum).getDoubleValue(), meant) << typed;
}

TEST (HostPace, TellsAnExportFromLivePlaying)
{
    constexpr double length = 0.01;
    double now = 1000.0;
    HostPace pace;
    const auto play = [&] (int numBlocks, double speed) {
        auto isFarAhead = false;
        for (int i = 0; i < numBlocks; ++i)
            isFarAhead = pace.isFarAhead (length, now += length / speed, 0.0);
        return isFarAhead;
    };

    EXPECT_FALSE (play (1000000, 1.001));       // a fast sound card, for hours
    EXPECT_LE (pace.getDeadline(), now);        // who plays live may not wait
    for (int go = 0; go < 100; ++go)            // a host that computes in bursts
    {
        EXPECT_FALSE (play (5, 1000.0));
        EXPECT_LE (pace.getDeadline(), now);
        now += 5 * length;
    }
    EXPECT_TRUE (play (100, 20.0));
    EXPECT_GT (pace.getDeadline(), now + 0.2);
    now += 0.1;                                 // a disk that is late
    EXPECT_TRUE (play (100, 20.0));
    EXPECT_FALSE (play (200, 1.0));             // live again
    EXPECT_TRUE (play (1000, 1.5));             // a large song
}

TEST (HostPace, LeavesOutWhatInstancesKeepExportsWaiting)
{
    constexpr double length = 0.01;
    double now = 1000.0, paused = HostPace::getPauses();
    HostPace exporting, live;
    for (int i = 0; i < 100; ++i)
        exporting.isFarAhead (length, now += length / 20.0, paused);
    {
        const HostPace::Pause pause;
        juce::Thread::sleep (20);
    }
    EXPECT_GE (HostPace::getPauses(), paused + 0.02);
    EXPECT_TRUE (exporting.isFarAhead (length, now += 5.0, paused += 5.0));

    for (int i = 0; i < 1000; ++i)              // who plays meanwhile stays live
    {
        ASSERT_FALSE (live.isFarAhead (length, now += length, paused += 0.9 * length)) << "block " << i;
        ASSERT_LE (live.getDeadline(), now);
    }
}
