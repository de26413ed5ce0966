/*
 * Builds a tempo map from a song that starts at 60 bpm, turns to 3/4 at 4 s and to 120 bpm at 7 s,
 * and checks the positions around these changes.
 */
#include "TempoMap.h"

#include <gtest/gtest.h>

TEST (TempoMap, FollowsTempoAndTimeSignature)
{
    juce::MidiMessageSequence song;
    song.addEvent (juce::MidiMessage::tempoMetaEvent (1000000), 0.0);          // 60 bpm
    song.addEvent (juce::MidiMessage::timeSignatureMetaEvent (3, 4), 4.0);
    song.addEvent (juce::MidiMessage::tempoMetaEvent (500000), 7.0);           // 120 bpm

    const norx::TempoMap map (song);

    struct Case
    {
        // At 8 s, seven seconds at 60 bpm and one at 120 make 7 + 2 = 9 quarter notes. Bars of
        // three begin at 4, 7 and 10, so this one began at 7.
        double seconds, quarterNotes, barStart, bpm;
        int numerator;
    };
    // clang-format off
    constexpr Case cases[] =
    {
        { 0.0,  0.0,  0.0, 60.0,  4 },
        { 3.5,  3.5,  0.0, 60.0,  4 },
        { 4.0,  4.0,  4.0, 60.0,  3 },
        { 8.0,  9.0,  7.0, 120.0, 3 },
        { 9.0, 11.0, 10.0, 120.0, 3 },
    };
    // clang-format on
    for (const auto& expected : cases)
    {
        const auto position = map.getPosition (expected.seconds);
        EXPECT_DOUBLE_EQ (position.quarterNotes, expected.quarterNotes) << expected.seconds;
        EXPECT_DOUBLE_EQ (position.barStart, expected.barStart) << expected.seconds;
        EXPECT_DOUBLE_EQ (position.bpm, expected.bpm) << expected.seconds;
        EXPECT_EQ (position.numerator, expected.numerator) << expected.seconds;
    }
}
