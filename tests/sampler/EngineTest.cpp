#include "sampler/SamplerRig.h"
#include "support/ui/Messages.h"

#include <cmath>
#include <numeric>

namespace norx
{

namespace
{
CodedLibrary constantLibrary (int frames = 44100)
{
    CodedLibrary library;
    library.signal = CodedLibrary::Signal::constant;
    library.frames = frames;
    library.groups = { { 91, "Sus6", { 40, 41, 42, 43 } }, { 90, "Sus5", { 45 } } };
    return library;
}

float peak (const std::vector<float>& audio)
{
    return std::accumulate (audio.begin(), audio.end(), 0.0f,
                            [] (float p, float x) { return std::max (p, std::abs (x)); });
}

/** A clock that writes down when it fires. */
struct RecordingClock : QvClock
{
    explicit RecordingClock (QvSamplerEngine& e) : engine (e) {}

    bool onTick() override
    {
        fires.push_back (chunks * 512 + engine.currentSample());
        fireCount += 1.0;
        return (int) fires.size() == lifetime;
    }

    QvSamplerEngine& engine;
    int chunks = 0, lifetime = 1000000;
    std::vector<int> fires;
};
}

TEST (Engine, EventsSoundAtTheirSample)
{
    SamplerRig rig (constantLibrary());
    rig.noteOn (40, 600);
    rig.noteOn (41, 600);
    rig.noteOn (42, 1030);         // due in the next block
    const auto first = rig.render (1024), second = rig.render (1024);
    EXPECT_EQ (rig.guitarist.eventPositions, (std::vector<int> { 88, 88, 6 }));
    EXPECT_EQ (first[599], 0.0f);
    EXPECT_EQ (first[600], 1.0f);
    EXPECT_EQ (second[5], 1.0f);
    EXPECT_EQ (second[6], 1.5f);

    rig.send (QvMidiEvent::noteOff (40, 0), -5);      // late: at once, and never lost
    EXPECT_EQ (rig.render (512)[0], 1.0f);
}

TEST (Engine, LoudnessFollowsVelocityAndTuningThePitch)
{
    SamplerRig rig (constantLibrary());
    struct Case
    {
        float sensitivity;
        int velocity;
        float gain;
    };
    for (const auto& c : { Case { 0.25f, 127, 1.0f },
                           { 1.0f, 127, 1.0f },
                           { 0.25f, 64, 0.75f + 0.25f * 64 / 127 },
                           { 1.0f, 1, 1.0f / 127 } })
    {
        rig.engine.setVelocitySensitivity (c.sensitivity);
        rig.noteOn (40, 0, c.velocity);
        EXPECT_NEAR (rig.render (64)[32], 0.5f * c.gain, 1e-6f);
        rig.engine.resetVoices();
        rig.render (512);
    }

    CodedLibrary coded;
    coded.frames = 44100;
    SamplerRig codedRig (coded);
    struct Pitch
    {
        int tuning, offset;
        float bend, cents;
    };
    // clang-format off
    for (const auto& p : { Pitch { 440, 0, 1.0f, 0 }, { 430, 0, 1.0f, -40 }, { 450, 0, 1.0f, 39 }, { 400, 0, 1.0f, 0 },
                           { 440, 12, 1.0f, 1200 },
                           { 440, -30, 1.0f, -3000 } })
    // clang-format on
    {
        codedRig.engine.setMasterTuning (p.tuning);
        codedRig.guitarist.pitchOffset = p.offset;
        codedRig.noteOn (40);
        const auto code = readSampleCode (codedRig.render (3000));
        ASSERT_TRUE (code.has_value());
        const auto speed = std::exp2 (p.cents / 1200);
        EXPECT_NEAR (code->speed, speed, 0.003f * speed) << p.tuning << " Hz, offset " << p.offset;
        EXPECT_EQ (code->note, 40);
        codedRig.engine.resetVoices();
        codedRig.render (512);
    }
}

/** Runs between events and fires must fall exactly where single samples would, in blocks of any size. */
TEST (Engine, ClocksFireAtTheirSample)
{
    SamplerRig rig (constantLibrary());
    const double step = 120.0 / 60.0 / 44100.0;
    RecordingClock slow (rig.engine), fast (rig.engine);

    std::vector<int> expected;
    QvClock* const plain = &slow;
    plain->start (1.0, 1.0 / 480, &step, 0.0, true, false);
    for (int sample = 0; sample < 512 * 40; ++sample)
    {
        const auto before = slow.fires.size();
        plain->tick();
        if (slow.fires.size() > before)
            expected.push_back (sample);
    }
    slow.fires.clear();

    rig.engine.queueStartClock (slow, 1.0, 1.0 / 480, &step, 0.0);
    rig.engine.queueStartClock (fast, 1.0, 1.0 / 48000, &step, 0.0);      // due more than once a sample
    fast.lifetime = 300;
    for (int chunk = 0; chunk < 40; ++chunk)
    {
        slow.chunks = fast.chunks = chunk;
        rig.render (512);
    }
    EXPECT_EQ (slow.fires, expected);
    ASSERT_EQ (fast.fires.size(), 300u);
    EXPECT_EQ (fast.fires.back(), 299);
    EXPECT_FALSE (fast.active);

    rig.noteOn (40);
    rig.render (64);
    rig.engine.queueStopAllClocks();
    rig.render (64);
    EXPECT_FALSE (slow.active);
    EXPECT_EQ (peak (rig.render (64)), 0.0f) << "stopping all clocks releases every voice";
}

TEST (Engine, MidiOutCountsInTheHostsBlock)
{
    for (const auto rate : { 44100.0, 96000.0, 32000.0 })
    {
        SamplerRig rig (constantLibrary(), rate);
        rig.guitarist.pitchOffset = 2;
        rig.noteOn (40, 1500, 127);
        rig.noteOff (40, 1999);
        rig.render (2000);

        std::vector<std::array<int, 3>> heard;
        for (const auto message : rig.engine.midiOut)
            heard.push_back ({ message.data[0], message.data[1], message.samplePosition });
        ASSERT_EQ (heard.size(), 2u) << rate;
        EXPECT_EQ (heard[0][0], 0x90);
        EXPECT_EQ (heard[0][1], 42);
        EXPECT_NEAR (heard[0][2], 1500, 2) << rate;
        EXPECT_EQ (heard[1][0], 0x80);
        EXPECT_NEAR (heard[1][2], 1999, 2) << rate;
    }
}

TEST (Engine, MidiOutCountsWhatAChunkBeginsWith)
{
    /** A changed riff ends its notes so. */
    struct Guitarist : PlainGuitarist
    {
        void beginBlock (int) override { engine->handleMidiEvent (QvMidiEvent::noteOff (40, 0)); }
        QvSamplerEngine* engine = nullptr;
    } guitarist;

    SamplerRig rig (constantLibrary());
    guitarist.engine = &rig.engine;
    rig.engine.setControlModule (&guitarist);
    rig.render (1500);

    std::vector<int> positions;
    for (const auto message : rig.engine.midiOut)
        positions.push_back (message.samplePosition);
    EXPECT_EQ (positions, (std::vector { 0, 512, 1024 }));
}

TEST (Engine, StolenVoicesMakeRoomWithinAMillisecond)
{
    SamplerRig rig (constantLibrary());
    rig.engine.setPolyphony (2);
    rig.render (64);
    for (const auto note : { 40, 41 })
        rig.noteOn (note);
    EXPECT_EQ (rig.render (64)[63], 1.0f);

    rig.noteOn (42);
    const auto audio = rig.render (128);
    EXPECT_GT (audio[10], 0.5f) << "the eldest fades";
    EXPECT_EQ (audio[60], 1.0f) << "the new note plays on its voice";

    // Let go before it had a voice: it must not ring for ever.
    rig.noteOn (43, 0);
    rig.noteOff (43, 10);
    rig.noteOff (41, 200);
    rig.noteOff (42, 200);
    EXPECT_EQ (rig.render (512).back(), 0.0f);
    EXPECT_EQ (rig.engine.getActiveVoiceCount(), 0);
}

TEST (Engine, StoppingANoteStopsItsString)
{
    SamplerRig rig (constantLibrary());
    const auto stop = [&] (int note) {
        QvVoiceCommand command;
        command.type = VoiceCommandType::StopNote;
        command.articulationId = 91;
        command.note = note;
        rig.engine.executeVoiceCommand (command);
        return rig.render (4000).back();
    };
    rig.noteOn (40);
    rig.noteOn (41);
    rig.render (64);
    EXPECT_EQ (stop (42), 1.0f) << "a note that isn't there";
    EXPECT_EQ (stop (41), 0.0f);
}

TEST (Engine, DoublingPlaysAnotherTakeOnTheOtherSide)
{
    CodedLibrary library;
    library.groups = { { 91, "Sus6", { 40 }, 1, 4 } };
    SamplerRig rig (library);
    rig.engine.setDoubling (true);
    rig.noteOn (40);
    juce::AudioBuffer<float> buffer (2, 2000);
    rig.renderer->render (buffer);
    EXPECT_EQ (readSampleCode ({ buffer.getReadPointer (0), 2000 })->take, 0);
    EXPECT_EQ (readSampleCode ({ buffer.getReadPointer (1), 2000 })->take, 2);

    rig.noteOff (40);
    rig.render (64);
    EXPECT_EQ (rig.engine.getActiveVoiceCount(), 0) << "both sides end";
}

TEST (Engine, TenThousandNotesEndInSilence)
{
    for (const auto rate : { 96000.0, 192000.0, 32000.0, 44100.0 })
    {
        auto library = constantLibrary (30000);
        library.loops = true;                    // only a note-off ends these
        library.loopStart = 1000;
        library.loopEnd = 29000;
        SamplerRig rig (library, rate);
        rig.engine.setPolyphony (16);
        rig.render (64);

        juce::Random random ((int) rate);
        std::vector<int> held;
        for (int note = 0; note < 10000;)
        {
            const auto blockSize = 1 + random.nextInt (700);
            std::vector<int> positions;
            for (int i = random.nextInt (12); --i >= 0;)
                positions.push_back (random.nextInt (blockSize));
            std::sort (positions.begin(), positions.end());
            for (const auto position : positions)
            {
                if (held.empty() || (held.size() < 20 && random.nextBool()))
                {
                    held.push_back (40 + random.nextInt (4));
                    rig.noteOn (held.back(), position, 1 + random.nextInt (127));
                    ++note;
                }
                else
                {
                    const auto index = random.nextInt ((int) held.size());
                    rig.noteOff (held[(size_t) index], position);
                    held.erase (held.begin() + index);
                }
            }
            rig.render (blockSize);
        }
        for (const auto note : held)
            rig.noteOff (note, 99);
        rig.render (100);
        rig.render (2000);
        EXPECT_EQ (rig.engine.getActiveVoiceCount(), 0) << rate;
        EXPECT_LT (peak (rig.render (2000)), 1e-6f) << rate;
    }
}

TEST (Engine, NewLibrariesTakeOverWhileNotesSound)
{
    auto library = constantLibrary();
    SamplerRig rig (library);
    rig.noteOn (40);
    rig.render (512);

    const auto load = [&] {
        return rig.database->loadSampleSet (SampleLibraryWriter::getLibraryFile (rig.folder, library.name), 2400).set;
    };
    std::weak_ptr<SampleSet> old = load();
    EXPECT_FALSE (old.expired());
    library.name = "NORXFg";
    ASSERT_TRUE (library.write (rig.folder).wasOk());
    rig.engine.setSampleSets (load(), nullptr);

    const auto fade = rig.render (512);
    EXPECT_GT (fade[5], 0.3f);
    EXPECT_EQ (fade[100], 0.0f);
    EXPECT_TRUE (rig.engine.isFingerPicked());
    rig.noteOn (41);
    EXPECT_EQ (rig.render (64)[0], 0.5f);

    rig.engine.setDeadline (0.0);                // the disk threads free what nobody plays
    EXPECT_TRUE (waitUntil ([&] {
        rig.render (512);
        return old.expired();
    }));

    // The host has stopped: nobody renders any more.
    rig.noteOff (41);
    rig.render (512);
    old = load();
    rig.engine.setSampleSets (nullptr, nullptr);
    EXPECT_TRUE (waitUntil ([&] { return old.expired(); }));
}

}
