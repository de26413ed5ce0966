/*
 * Runs the clocks that work out timed playing, such as slides, delays and previews, without a
 * guitar around them. The fixture starts a clock in the listener's engine, play() moves time on by
 * a number of samples, and the tests then compare the collected events with times in milliseconds.
 * At 44100 samples a second, 44.1 samples make one millisecond.
 */
#include "base/NoteNames.h"
#include "base/engine/KeySwitches.h"
#include "base/engine/ParameterIndex.h"
#include "performance/generators/QvChordClock.h"
#include "performance/generators/QvCtrlMsgDelay.h"
#include "performance/generators/QvSlideSmoother.h"
#include "performance/generators/QvStateToggle.h"
#include "performance/generators/QvStrumClock.h"

#include "performance/EventListener.h"

#include <gtest/gtest.h>

namespace norx
{

struct ClockTest : testing::Test
{
    void startMs (QvClock& clock, double milliseconds, bool fireAtStart)
    {
        listener.engine.addClock (clock, milliseconds, tempo.beatsPerMillisecond, &tempo.beatsPerSample, 0.0,
                                  fireAtStart, false);
    }

    /** A preview at 60 bpm, 480 ticks a second. */
    void startTicks (QvClock& clock)
    {
        listener.engine.queueStartClock (clock, 1.0, 1.0 / 480.0, &quarterNotesPerSample, 0.0);
    }

    EventListener listener;
    TestParameters parameters;
    TempoState tempo;
    // One quarter note in 44100 samples, which is 60 bpm. It is a member because the engine is
    // given its address and not its value.
    double quarterNotesPerSample = 1.0 / 44100.0;
};

TEST_F (ClockTest, SlidesFasterWithEveryFret)
{
    // A very small and a large block must give the same times, so steps can't be tied to the start
    // of a block.
    for (const int blockSize : { 64, 2048 })
    {
        QvSlideSmoother slide;
        slide.prepare (listener.engine, 3, 7, 90, 100, 2, -1);
        startMs (slide, 112.0, true);
        const long start = listener.engine.time;
        listener.play (44100, blockSize);

        std::string heard;
        // exchange takes the list away and leaves an empty one, so the second round doesn't hear
        // the first.
        for (const auto& [time, command] : std::exchange (listener.engine.heard, {}))
            heard += std::to_string (std::lround ((double) (time - start) / 44.1))
                   + (command.type == VoiceCommandType::StartNote ? "+" : "-") + std::to_string (command.fret) + " ";
        // The steps take 39, 35, 31 and 27 ms, each 4 ms less than the one before. A new fret
        // starts before the old one stops, so the string is never without a note.
        EXPECT_EQ (heard, "0+3 39+4 39-3 74+5 74-4 105+6 105-5 132+7 132-6 ");
        EXPECT_EQ (slide.target, -1);
    }
}

TEST_F (ClockTest, DelaysAndToggles)
{
    QvCtrlMsgDelay delay;
    delay.engine = &listener.engine;
    delay.command.type = VoiceCommandType::StartNote;
    bool flag = false;
    QvStateToggle toggle;
    toggle.target = &flag;
    startMs (delay, 10.0, false);
    startMs (toggle, 45.0, false);

    // 44100 / 25 samples are 40 ms: the toggle, due at 45 ms, has not yet acted after the first
    // call but has after the second. The delay was due at 10 ms, or 441 samples.
    listener.play (44100 / 25);
    EXPECT_FALSE (flag);
    listener.play (44100 / 25);
    EXPECT_TRUE (flag);
    ASSERT_EQ (listener.engine.heard.size(), 1u);
    EXPECT_NEAR ((double) listener.engine.heard[0].time, 441.0, 1.0);
    // Both clocks act once and must leave the engine by themselves.
    EXPECT_TRUE (listener.engine.clocks.empty());
}

TEST_F (ClockTest, PreviewsAStroke)
{
    QvStrumClock clock (listener.engine, parameters);
    const auto makeStroke = [] (bool muteAtEnd) {
        // Positions are in ticks, 480 a second: the second note at 48 comes after 100 ms, and the
        // stroke ends at 96, after 200 ms. Strings 4 and 5 are named by keys 35 and 36, each
        // tapped just before its note.
        const std::vector<StrumPreview::Note> notes { { 0, 90, 4, 60 }, { 48, 80, 5, 64 } };
        return std::make_unique<StrumPreview> (StrumPreview { notes, 96, 24, 80, false, muteAtEnd });
    };
    clock.setPreview (makeStroke (false));
    startTicks (clock);
    listener.play (44100 / 2);
    EXPECT_EQ (listener.heard (44.1), "0c118=100 0+24 0-24 0+35 0-35 0+60 100+36 100-36 100+64 "
                                      "200-60 200-64 200c118=0");

    // A second preview replaces the first at any moment.
    clock.setPreview (makeStroke (true));
    startTicks (clock);
    // 2205 samples are 50 ms, so the first note is down and the second has not come when the
    // preview is replaced.
    listener.play (2205);
    clock.setPreview (makeStroke (true));
    startTicks (clock);
    listener.play (2205);
    listener.engine.queueStopClock (clock);
    // The stop is only queued and takes effect with the next block. The closing mark is therefore
    // expected at the start of these 64 samples, and no key may remain pressed.
    listener.play (64);
    EXPECT_EQ (listener.countPressedKeys(), 0);
    EXPECT_EQ (listener.events.back(),
               (EventListener::Event { listener.engine.time - 64, 0xb0, StrumMark::controller, StrumMark::end }));
}

TEST_F (ClockTest, PreviewsAChordStringByString)
{
    QvChordClock clock (listener.engine, parameters);
    clock.setPreview (std::make_unique<ChordPreview> (ChordShape (0, 8), 48, openStringNotes));      // C5: x355xx
    startTicks (clock);
    // The notes come 100 ms apart and are over after 300 ms, but the pedal must still be down
    // after a second. It is lifted in the course of the next one, and the last command then
    // silences the strings.
    listener.play (44100);
    EXPECT_TRUE (parameters.parameterOn (Param::holdPedal)) << "the strings ring on";
    listener.play (44100);
    EXPECT_FALSE (parameters.parameterOn (Param::holdPedal));
    EXPECT_EQ (listener.heard (44.1), "0+24 0-24 0+32 0-32 0+48 100-48 100+33 100-33 100+55 "
                                      "200-55 200+34 200-34 200+60 300-60");
    EXPECT_EQ (listener.engine.heard.back().command.type, VoiceCommandType::MuteAll);
}

}
