#include "performance/chords/ChordShape.h"
#include "performance/generators/QvSequencer.h"
#include "performance/generators/StrumGrid.h"

#include "performance/EventListener.h"
#include "support/AudioThreadGuard.h"

#include <juce_audio_basics/juce_audio_basics.h>

#include <gtest/gtest.h>

#include <thread>

namespace norx
{

struct SequencerTest : testing::Test
{
    SequencerTest()
    {
        pattern.timeSignature = 2;
        pattern.steps = { { 72, 100, 0, 0 }, { 76, 80, 2, 3 }, { 62, 90, 14, 17 } };
        sequencer.setPatternSource (&pattern);
        sequencer.setTimeSignature (2);
        sequencer.setStepLength (2);                     // sixteenths: an eighth of a second at 120 bpm
        sequencer.commitPattern();
    }

    void play (double period = 1.0)
    {
        listener.engine.queueStartClock (sequencer, period, sequencer.getStepMultiplier(), &tempo.sequencerStep, 0.0);
    }

    static constexpr double step = 44100.0 / 8.0;
    EventListener listener;
    TestUpdates updates;
    TempoState tempo;
    QvSEQPattern pattern;
    QvSequencer sequencer { listener.engine, updates, [] { return 100.0; } };
};

TEST_F (SequencerTest, CountsTheStepsOfEverySignature)
{
    struct
    {
        int signature, quantize, steps, ticks;
    } const cases[] { { 0, 0, 8, 30 },   { 1, 1, 12, 60 }, { 2, 2, 16, 120 },
                      { 3, 3, 12, 240 }, { 4, 2, 12, 80 }, { 5, 2, 9, 80 } };
    for (const auto& row : cases)
    {
        sequencer.setTimeSignature (row.signature);
        sequencer.setStepLength (row.quantize);
        EXPECT_EQ (sequencer.getStepsPerPattern(), row.steps);
        EXPECT_EQ (sequencer.getStepTicks(), row.ticks);
    }
}

TEST_F (SequencerTest, PlaysTheGridInALoop)
{
    std::vector<EventListener::Event> first;
    for (const int blockSize : { 64, 2048, 333 })
    {
        play();
        listener.play ((long) (step * 19), blockSize);
        listener.engine.queueStopClock (sequencer);
        listener.play (1);

        auto& events = listener.events;
        const long start = events.front().time;
        for (auto& event : events)
            event.time -= start;
        if (first.empty())
            first = events;
        EXPECT_EQ (events, first) << "depends on the block size " << blockSize;
        EXPECT_EQ (listener.heard (step), "0+72 1-72 2+76 4-76 14+62 16-62 16+72 17-72 18+76 19-76");
        EXPECT_EQ (listener.engine.heard.back().command.type, VoiceCommandType::ReleaseAll);
        listener.engine.time = 0;
    }
}

TEST_F (SequencerTest, SoundsTenSamplesAfterTheStart)
{
    play();
    listener.play (64);
    ASSERT_EQ (listener.events.size(), 1u);
    EXPECT_NEAR ((double) listener.events[0].time, 9.0, 1.0);
}

TEST_F (SequencerTest, EndsEveryKeyWhateverHappensMeanwhile)
{
    // clang-format off
    struct { const char* what; std::function<void()> change; } const cases[]
    {
        { "an edit",             [this] { pattern.steps.clear(); sequencer.commitPattern(); } },
        { "another signature",   [this] { sequencer.setTimeSignature (5); } },
        { "another step length", [this] { sequencer.setStepLength (1); } },
        { "a new start",         [this] { play (2.0); } },
        { "a stop",              [this] { listener.engine.queueStopClock (sequencer); } },
        { "a stop of all",       [this] { listener.engine.queueStopAllClocks(); } },
    };
    // clang-format on
    for (const auto& row : cases)
    {
        pattern.steps = { { 72, 100, 0, 15 }, { 64, 100, 1, 8 } };
        sequencer.setTimeSignature (2);
        sequencer.setStepLength (2);
        sequencer.commitPattern();
        listener.events.clear();
        play();
        listener.play ((long) (step * 3));
        EXPECT_EQ (listener.countPressedKeys(), 2);

        row.change();
        pattern.steps.clear();
        sequencer.commitPattern();
        listener.play ((long) (step * 48));
        EXPECT_EQ (listener.countPressedKeys(), 0) << "after " << row.what;
    }
}

TEST_F (SequencerTest, TakesUpEditsOfAnotherThread)
{
    play();
    std::atomic<bool> isDone { false };
    std::thread editor ([&] {
        for (int i = 0; i < 300; ++i)
        {
            pattern.steps = { { 72, 100, i % 4, i % 16 }, { 62 + i % 3, 90, i % 7, 20 } };
            sequencer.commitPattern();
            if (i % 10 == 0)
                sequencer.setTimeSignature (i % 6);
            std::this_thread::yield();
        }
        isDone = true;
    });
    while (! isDone)
        listener.play (2048);
    editor.join();
    listener.engine.queueStopClock (sequencer);
    listener.play (1);
    EXPECT_EQ (listener.countPressedKeys(), 0);
}

TEST_F (SequencerTest, TakesOnlyTheLastOfSeveralEdits)
{
    pattern.steps = { { 81, 100, 0, 0 } };
    sequencer.commitPattern();
    pattern.steps = { { 83, 100, 0, 0 } };
    sequencer.commitPattern();
    play();
    listener.play (1000);
    EXPECT_EQ (listener.heard (step), "0+83");
}

TEST_F (SequencerTest, SwingsAroundTheGrid)
{
    pattern.steps.clear();
    for (int i = 0; i < 16; ++i)
        pattern.steps.push_back ({ 72, 100, i, i });
    sequencer.commitPattern();
    sequencer.setSwing (30);
    play();
    listener.play (44100 * 20);

    double furthest = 0.0;
    int number = 0;
    for (const auto& event : listener.events)
        if (event.status == 0x90)
            furthest = std::max (furthest, std::abs ((double) event.time / step - number++));
    EXPECT_GT (number, 150);
    EXPECT_GT (furthest, 0.15);
    EXPECT_LT (furthest, 0.26);              // a quarter of a step at most
}

TEST_F (SequencerTest, NeitherAllocatesNorLocksWhilePlaying)
{
    if (! AudioThreadGuard::isActive())
        GTEST_SKIP();

    listener.engine.module = nullptr;        // whose notes would be written down
    listener.engine.heard.reserve (100);
    updates.postEditorUpdate (EditorUpdate::SequencerStep);
    sequencer.start (1.0, sequencer.getStepMultiplier(), &tempo.sequencerStep, 0.0, true, false);
    for (int edit = 0; edit < 3; ++edit)
    {
        sequencer.commitPattern();
        AudioThreadGuard guard;
        for (int i = 0; i < 20000; ++i)
            sequencer.tick();
        EXPECT_EQ (guard.getCount(), 0) << guard.describe();
    }
}

TEST_F (SequencerTest, ExportsWhatItPlays)
{
    pattern.name = "../../etc/Even 8ths";
    const ChordShape chord;
    sequencer.setChordNotes (chord.getNoteList());
    const juce::File file (sequencer.exportToFile (0));
    ASSERT_TRUE (file.existsAsFile());
    const auto temporary = juce::File::getSpecialLocation (juce::File::tempDirectory);
    EXPECT_EQ (file.getParentDirectory().getParentDirectory(), temporary);

    juce::MidiFile midi;
    juce::FileInputStream in (file);
    ASSERT_TRUE (midi.readFrom (in));
    EXPECT_EQ (midi.getTimeFormat(), 480);
    ASSERT_EQ (midi.getNumTracks(), 1);
    std::string events;
    for (const auto* holder : *midi.getTrack (0))
    {
        const auto& m = holder->message;
        if (m.isTempoMetaEvent())
            events += "tempo " + std::to_string (std::lround (60.0 / m.getTempoSecondsPerQuarterNote()));
        else if (m.isNoteOnOrOff())
            events += " " + std::to_string (std::lround (m.getTimeStamp())) + (m.isNoteOn() ? "+" : "-")
                    + std::to_string (m.getNoteNumber());
    }
    EXPECT_EQ (events, "tempo 100 0+36 0+40 0+43 1+72 60-36 60-40 60-43 119-72 240+76 479-76 1680+62 1919-62");

    pattern.steps.clear();
    sequencer.setChordNotes ({});
    EXPECT_EQ (sequencer.exportToFile (0), "");
}

}
