#include "performance/generators/QvMidiPlayerV1.h"

#include "base/engine/KeySwitches.h"
#include "base/engine/ParameterIndex.h"
#include "performance/EventListener.h"
#include "support/AudioThreadGuard.h"
#include "support/ui/Messages.h"

#include <gtest/gtest.h>

#include <thread>

namespace norx
{

/** A player of 960 ticks at 60 bpm: 480 ticks a second, 91.875 samples a tick. */
class TestPlayer : public QvMidiPlayerV1
{
public:
    using QvMidiPlayerV1::QvMidiPlayerV1;
    ~TestPlayer() override { stopGenerator(); }

    int getLengthInTicks() const override { return length; }
    void onPositionJump (int tick) override
    {
        resumeControllers.push (QvMidiEvent::controller (1, tick / 10));
        resumeNotes.push (QvMidiEvent::noteOn (KeySwitch::sustain, 80));
        resumeNotes.push (QvMidiEvent::noteOff (KeySwitch::sustain, 80));
    }
    void render (int kind, int trackId) override
    {
        const std::lock_guard lock (mutex);
        rendered += std::to_string (kind) + (kind == track ? "/" + std::to_string (trackId) : "") + " ";
    }

    int length = 960;
    std::mutex mutex;
    std::string rendered;
};

struct EventPlayerTest : testing::Test
{
    EventPlayerTest()
    {
        player.setTempo (60.0f);
        player.endMode = QvMidiPlayerV1::stayAtEnd;
        listener.onBlock = [this] { player.beginBlock(); };
    }

    static QvMidiEventList notes (std::initializer_list<std::array<int, 3>> rows)      // begin, end, note
    {
        QvMidiEventList list;
        for (const auto& [begin, end, note] : rows)
            list.addNotePair (juce::MidiMessage (0x90, note, 100, (double) begin),
                              juce::MidiMessage (0x80, note, 64, (double) end), 0);
        list.sort();
        return list;
    }

    void set (std::initializer_list<std::array<int, 3>> rows)
    {
        player.setPendingList (QvMidiMessageSequence::notes, notes (rows));
    }

    void playTicks (double ticks, int blockSize = 512)
    {
        listener.play (std::lround (ticks * samplesPerTick), blockSize);
    }

    static constexpr double samplesPerTick = 44100.0 / 480.0;
    EventListener listener;
    TestParameters parameters;
    TestPlayer player { listener.engine, parameters };
};

TEST_F (EventPlayerTest, PlaysFromWhereItStandsToTheEnd)
{
    set ({ { 0, 240, 50 }, { 240, 480, 52 }, { 700, 960, 53 } });
    QvMidiTrack wheel;
    wheel.addEvent (juce::MidiMessage (0xb0, 1, 64, 240.0));
    wheel.addEvent (juce::MidiMessage (0xb0, StrumMark::controller, StrumMark::begin, 240.0)); // its end is missing
    player.setPendingTrack (std::move (wheel), 2);
    parameters[419] = 1.0f;

    player.requestStart();
    playTicks (1000);
    EXPECT_EQ (listener.heard (samplesPerTick), "0c118=0 0+50 240c1=64 240c118=100 240-50 240+52 480-52 700+53 "
                                                "960-53 960c118=0");
    EXPECT_FALSE (player.isPlaying());
    EXPECT_EQ (player.currentTick(), 959);
    EXPECT_EQ (parameters[419], 0.0f) << "the switch shows that it stopped";
    EXPECT_EQ (listener.engine.roundRobinResets, 1);

    // From the middle of a note: what must be in force is sent again, the note's end isn't.
    player.locate (120);
    EXPECT_EQ (player.currentTick(), 120);
    player.requestStart();
    listener.engine.time = 0;
    playTicks (130);
    EXPECT_EQ (listener.heard (samplesPerTick), "0c118=0 0c1=12 0+24 0-24 120c1=64 120c118=100 120+52");
}

TEST_F (EventPlayerTest, LoopsWithoutLosingTime)
{
    set ({ { 0, 40, 50 }, { 90, 200, 52 } });
    for (const int blockSize : { 64, 2048 })
    {
        player.setLoop (true, 0, 100);
        player.requestStart();
        listener.engine.time = 0;
        playTicks (100 * 200 + 50, blockSize);
        EXPECT_EQ (listener.countPressedKeys(), 0);

        int pass = 0;
        for (const auto& event : listener.events)
            if (event.status == 0x90 && event.data1 == 50)
            {
                EXPECT_NEAR ((double) event.time, 100.0 * samplesPerTick * pass++, 1.0);
            }
        EXPECT_EQ (pass, 201);

        player.requestStop();
        playTicks (10);
        player.locate (0);
        listener.events.clear();
    }

    player.setLoop (true, 50, 50); // no loop
    player.requestStart();
    playTicks (70);
    EXPECT_EQ (player.currentTick(), 69);
}

TEST_F (EventPlayerTest, EndsWhatItBeganWhateverHappensMeanwhile)
{
    // clang-format off
    struct { const char* what; std::function<void()> change; } const cases[]
    {
        { "a stop",               [this] { player.requestStop(); } },
        { "a jump",               [this] { player.locate (900); } },
        { "a jump and a stop",    [this] { player.locate (900); player.requestStop(); } },
        { "the note's removal",   [this] { set ({ { 900, 910, 60 } }); } },
        { "the note's shortening", [this] { set ({ { 100, 110, 28 }, { 100, 110, 50 } }); } },
        { "an empty riff",        [this] { set ({}); } },
        { "a shorter riff",       [this] { player.length = 120; } },
        { "a stop of all clocks", [this] { listener.engine.queueStopAllClocks(); } },
    };
    // clang-format on
    for (const auto& row : cases)
    {
        player.length = 960;
        player.locate (0);
        set ({ { 100, 800, 28 }, { 100, 800, 50 } }); // a legato key and a note
        listener.events.clear();
        player.requestStart();
        playTicks (150);
        ASSERT_EQ (listener.countPressedKeys(), 2) << row.what;
        row.change();
        playTicks (2);
        EXPECT_EQ (listener.countPressedKeys(), 0) << "after " << row.what;
        player.requestStop();
        playTicks (2);
    }

    // An edit elsewhere leaves the note alone.
    set ({ { 100, 800, 50 } });
    player.locate (0);
    player.requestStart();
    playTicks (150);
    listener.events.clear();
    set ({ { 100, 700, 50 }, { 300, 400, 60 } });
    listener.engine.time = std::lround (150 * samplesPerTick);
    playTicks (600);
    EXPECT_EQ (listener.heard (samplesPerTick), "300+60 400-60 700-50");
}

TEST_F (EventPlayerTest, WaitsForTheFirstNoteOfAnEmptyRiff)
{
    player.requestStart();
    playTicks (300);
    EXPECT_EQ (player.currentTick(), 0);
    set ({ { 0, 100, 50 }, { 200, 300, 52 } });
    listener.engine.time = 0;
    playTicks (250);
    EXPECT_EQ (listener.heard (samplesPerTick), "0c118=0 0+50 100-50 200+52");
}

TEST_F (EventPlayerTest, FollowsTheHostInBlocksOfAnySize)
{
    set ({ { 0, 100, 50 }, { 121, 960, 52 }, { 333, 960, 53 } });
    listener.onBlock = nullptr;
    const double step = 97.0 / 60.0 / 48000.0; // 97 bpm at the host's rate
    std::vector<std::array<long, 2>> first;
    for (const int blockSize : { 64, 480, 2048 })
        for (const int startTick : { 0, 50 })
        {
            player.beginBlock();
            player.startWithHost (startTick);
            std::vector<std::array<long, 2>> events; // sample, note; note-offs negative
            for (long sample = 0; sample < 65536; sample += blockSize)
            {
                juce::MidiBuffer buffer;
                const double from = startTick + (double) sample * step * 480.0;
                player.renderEventsToBuffer (buffer, from, from + blockSize * step * 480.0, step);
                for (const auto event : buffer)
                {
                    EXPECT_LT (event.samplePosition, blockSize);
                    const auto message = event.getMessage();
                    const int note = message.getNoteNumber();
                    if (message.isNoteOnOrOff() && note >= 50)
                        events.push_back ({ sample + event.samplePosition, message.isNoteOn() ? note : -note });
                }
            }
            player.stopNow();

            ASSERT_EQ (events.size(), startTick == 0 ? 6u : 4u) << "both late notes end with the riff";
            if (startTick == 0 && first.empty())
                first = events;
            if (startTick == 0)
            {
                EXPECT_EQ (events, first) << "depends on the block size " << blockSize;
            }
            const long second = events[startTick == 0 ? 2 : 0][0];
            EXPECT_NEAR ((double) second, (121 - startTick) / 480.0 / step, 1.0);
        }
}

TEST_F (EventPlayerTest, LosesNoEventBetweenTwoHostBlocks)
{
    set ({ { 100, 200, 50 }, { 300, 400, 52 } });
    listener.onBlock = nullptr;
    player.beginBlock();
    player.startWithHost (0);
    juce::MidiBuffer buffer;
    player.renderEventsToBuffer (buffer, 0.0, 99.9, 1.0 / 48000.0);
    player.renderEventsToBuffer (buffer, 100.1, 500.0, 1.0 / 48000.0); // the tempo has changed: a small gap
    EXPECT_EQ (buffer.getNumEvents(), 4);
    EXPECT_EQ ((*buffer.begin()).samplePosition, 0);
    player.renderEventsToBuffer (buffer, 960.0, 1000.0, 1.0 / 48000.0);
    EXPECT_EQ (buffer.getNumEvents(), 4);
}

TEST_F (EventPlayerTest, ControllersAreLeftWhenTheHostJumpsOrPlaysOnAfterTheEnd)
{
    for (const auto& [tick, controller] : { std::pair (240.0, StrumMark::controller), { 480.0, 64 } })
    {
        QvMidiTrack track;
        track.addEvent (juce::MidiMessage (0xb0, controller, 100, tick));
        player.setPendingTrack (std::move (track), controller);
    }
    listener.onBlock = nullptr;
    player.beginBlock();
    player.startWithHost (0);

    juce::MidiBuffer buffer;
    const auto render = [&] (double from, double to) {
        buffer.clear();
        player.renderEventsToBuffer (buffer, from, to, 1.0 / 48000.0);
        return buffer.getNumEvents();
    };
    ASSERT_EQ (render (0.0, 300.0), 1);
    parameters.left.clear();
    player.seek (300);
    EXPECT_EQ (listener.heard(), "0c118=0");
    EXPECT_EQ (parameters.left, std::vector { 4 + 64 }) << "the pedal's lane begins later";

    render (300.0, 960.0);
    parameters[Param::holdPedal] = 0.0f;
    parameters.borrow (Param::holdPedal, 1.0f, Borrower::controllerLanes);
    for (int block = 0; block < 2; ++block)
        EXPECT_EQ (render (960.0, 1000.0), 0);
    EXPECT_FALSE (parameters.parameterOn (Param::holdPedal));

    player.length = 1920; // the end moves on, and the riff with it
    EXPECT_GT (render (1000.0, 1040.0), 0) << "what is in force there";
}

TEST_F (EventPlayerTest, NeitherAllocatesNorLocksWhilePlaying)
{
    if (! AudioThreadGuard::isActive())
        GTEST_SKIP();

    listener.engine.module = nullptr;
    listener.engine.heard.reserve (100);
    listener.engine.clocks.reserve (4);
    juce::MidiBuffer buffer;
    buffer.ensureSize (4096);
    const auto run = [&] (auto&& action) {
        AudioThreadGuard guard;
        action();
        EXPECT_EQ (guard.getCount(), 0) << guard.describe();
    };
    const auto block = [this] {
        player.beginBlock();
        for (int i = 0; i < 20000; ++i)
            player.tick();
    };

    set ({ { 0, 100, 50 }, { 150, 800, 52 } });
    player.requestStart();
    run (block);
    set ({ { 0, 100, 50 } });
    player.locate (50);
    run (block);
    run ([&] {
        player.stopNow();
        player.startWithHost (10);
        player.renderEventsToBuffer (buffer, 10.0, 400.0, 1.0 / 44100.0);
    });
}

TEST_F (EventPlayerTest, TakesUpWhatAnotherThreadWishes)
{
    std::atomic<bool> isDone { false };
    std::thread editor ([&] {
        for (int i = 0; i < 300; ++i)
        {
            set ({ { i % 200, 300, 50 }, { 10, i % 90 + 20, 28 }, { 400, 900, 52 } });
            i % 3 == 0 ? player.requestStop() : player.requestStart();
            player.setLoop (i % 2 == 0, i % 70, 350);
            player.setTempo ((float) (60 + i));
            if (i % 7 == 0)
                player.locate (i);
            std::this_thread::yield();
        }
        isDone = true;
    });
    while (! isDone)
        playTicks (20);
    editor.join();
    player.requestStop();
    playTicks (10);
    EXPECT_EQ (listener.countPressedKeys(), 0);
    EXPECT_TRUE (listener.engine.clocks.empty());
}

TEST_F (EventPlayerTest, RendersWhatHasChangedOnceAndEverythingAtOnce)
{
    using Generator = MidiGeneratorBase;
    EXPECT_FALSE (player.notifyChange (3));
    EXPECT_TRUE (player.notifyChange (3));
    EXPECT_FALSE (player.notifyChange (Generator::track, 5));
    EXPECT_TRUE (player.notifyChange (Generator::track, 5));
    EXPECT_FALSE (player.notifyChange (Generator::everything));
    EXPECT_TRUE (player.notifyChange (3)) << "included";

    const auto expectRendered = [this] (const std::string& expected) {
        player.startThread();
        EXPECT_TRUE (waitUntil ([&] {
            const std::lock_guard lock (player.mutex);
            return player.rendered.size() >= expected.size();
        }));
        player.finishRendering(); // and nothing more
        player.stopGenerator();
        EXPECT_EQ (std::exchange (player.rendered, {}), expected);
    };
    expectRendered ("0 ");

    player.notifyChange (Generator::track, 128);
    player.notifyChange (Generator::track, -1);
    player.notifyChange (4);
    player.notifyChange (1);
    expectRendered ("1 4 7/-1 7/128 ");
}

}
