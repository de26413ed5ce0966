#include "performance/generators/QvStrummer.h"

#include "base/engine/SampleGroups.h"
#include "performance/EventListener.h"

#include <gtest/gtest.h>

namespace norx
{

struct StrummerTest : testing::Test
{
    StrummerTest() { strummer.chord = &chord; }

    /** The strings of one stroke of 30 ms, in order. */
    std::string strum (int direction, int velocity, bool muted = false, bool limited = true)
    {
        listener.engine.heard.clear();
        start = listener.engine.time;
        strummer.startStrum ({ .direction = (QvStrummer::Direction) direction,
                               .velocity = velocity,
                               .muted = muted,
                               .softStrikesFewer = limited });
        listener.engine.addClock (strummer, 30.0, tempo.beatsPerMillisecond, &tempo.beatsPerSample, 0.0, true, false);
        listener.play (44100 / 10);

        std::string strings;
        for (const auto& [time, command] : listener.engine.heard)
            strings += command.type == VoiceCommandType::MuteAll ? "#" : std::to_string (command.string);
        return strings;
    }

    /** Milliseconds after the stroke's beginning. */
    std::vector<double> times() const
    {
        std::vector<double> result;
        for (const auto& heard : listener.engine.heard)
            result.push_back ((double) (heard.time - start) / 44.1);
        return result;
    }

    EventListener listener;
    TempoState tempo;
    ChordShape chord { 7, 0 };               // G on six strings
    QvStrummer strummer { listener.engine };
    long start = 0;
};

TEST_F (StrummerTest, StrikesAsManyStringsAsTheForceReaches)
{
    // clang-format off
    struct { const char* frets; int direction, velocity; const char* strings; } const cases[]
    {
        { "320003", 0, 50, "012" },    { "320003", 0, 80, "0123" },   { "320003", 0, 100, "012345" },
        { "320003", 1, 50, "234" },    { "320003", 1, 80, "1234" },   { "320003", 1, 100, "2345" },
        { "320003", 2, 20, "432" },    { "320003", 2, 50, "543" },    { "320003", 2, 80, "5432" },
        { "320003", 2, 100, "543210" },
        { "x32010", 1, 50, "234" },    { "x32010", 1, 80, "1234" },   { "x32010", 2, 20, "432" },
        { "022xxx", 0, 50, "012" },    { "022xxx", 1, 50, "01" },     { "3x5xxx", 2, 20, "20" },
        { "xxx0xx", 0, 100, "3" },     { "xxxxxx", 0, 100, "#" },
    };
    // clang-format on
    for (const auto& row : cases)
    {
        for (size_t s = 0; s < 6; ++s)
            chord.frets[s] = row.frets[s] == 'x' ? -1 : row.frets[s] - '0';
        EXPECT_EQ (strum (row.direction, row.velocity), row.strings)
            << row.frets << " " << row.direction << " " << row.velocity;
        EXPECT_TRUE (listener.engine.clocks.empty());
    }
    chord = ChordShape (7, 0);
    EXPECT_EQ (strum (0, 50, false, false), "012345");
}

TEST_F (StrummerTest, SpreadsTheStringsOverTheStrumTime)
{
    strum (0, 100);
    const auto even = times();
    for (size_t i = 0; i < 6; ++i)
        EXPECT_NEAR (even[i], 5.0 * (double) i, 0.05);

    // However uneven: in order, and over in the same time.
    strummer.gapRangePercent = 100;
    strummer.velocityRange = 40;
    bool isUneven = false;
    for (int i = 0; i < 50; ++i)
    {
        strum (2, i % 2 == 0 ? 125 : 97);
        const auto uneven = times();
        ASSERT_EQ (uneven.size(), 6u);
        EXPECT_TRUE (std::is_sorted (uneven.begin(), uneven.end()));
        EXPECT_NEAR (uneven.back(), 25.0, 0.2);
        isUneven = isUneven || std::abs (uneven[1] - 5.0) > 1.0;
        for (const auto& heard : listener.engine.heard)
            EXPECT_TRUE (heard.command.velocity >= 1 && heard.command.velocity <= 127);
    }
    EXPECT_TRUE (isUneven);
}

TEST_F (StrummerTest, FollowsTheHandToAnotherChord)
{
    strummer.startStrum ({ .velocity = 100, .softStrikesFewer = true });
    listener.engine.addClock (strummer, 30.0, tempo.beatsPerMillisecond, &tempo.beatsPerSample, 0.0, true, false);
    listener.play (44100 / 100);             // two strings of G, 320003
    chord.frets = { -1, -1, 0, 2, 3, 2 };    // D
    listener.play (44100 / 10);

    std::string frets;
    for (const auto& heard : listener.engine.heard)
        frets += std::to_string (heard.command.fret);
    EXPECT_EQ (frets, "320232");
}

TEST_F (StrummerTest, MutesAndAddsTheNoiseOfThePick)
{
    EXPECT_EQ (strum (0, 100, true), "#012345");
    EXPECT_EQ (listener.engine.heard[1].command.articulationId, Group::palmMute);
    EXPECT_EQ (listener.engine.heard[6].command.articulationId, Group::palmMute - 5);

    std::string noises;
    for (int i = 0; i < 9; ++i)
    {
        listener.engine.heard.clear();
        strummer.startStrum ({ .direction = QvStrummer::up, .velocity = 90, .withPickNoise = true });
        noises += std::to_string (listener.engine.heard.front().command.articulationId) + " ";
        EXPECT_TRUE (listener.engine.heard.front().command.prepared);
    }
    EXPECT_EQ (noises, "78 78 78 78 79 79 79 79 78 ");
}

}
