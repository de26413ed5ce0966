#include "sampler/SamplerRig.h"

#include "base/files/ConfigStore.h"
#include "support/ui/Messages.h"

#include <thread>

namespace norx
{

namespace
{
constexpr int numFrames = 60000, chunkFrames = 4096;

/** A container on a disk that can fall asleep. */
struct SleepyFile : SampleFileHandle
{
    using SampleFileHandle::SampleFileHandle;

    int read (juce::int64 position, void* destination, int numBytes) const override
    {
        ++readsUnderWay;
        for (int ms = 0; asleep && ms < 20000; ++ms)    // not for ever: whoever waits for it is to fail, not to hang
            juce::Thread::sleep (1);

        const auto numRead = SampleFileHandle::read (position, destination, numBytes);
        const auto end = (position + numBytes) / 3;     // several threads read, and the first may be the last to end
        for (auto known = furthestRead.load(); known < end && ! furthestRead.compare_exchange_weak (known, end);) {}
        --readsUnderWay;
        return numRead;
    }

    std::atomic<bool> asleep { false };
    mutable std::atomic<int> readsUnderWay { 0 };
    mutable std::atomic<juce::int64> furthestRead { 0 };       // or a few more, for the header
};

class SlowDisk : public testing::Test
{
protected:
    SlowDisk()
    {
        folder.createDirectory();
        set->chunkFrames = chunkFrames;
        for (const auto note : { 40, 41, 42 })
        {
            const auto file = folder.getChildFile (juce::String (note) + ".dat");
            SampleContainerWriter writer (file);
            std::vector<float> ramp (numFrames);
            for (size_t i = 0; i < ramp.size(); ++i)
                ramp[i] = (float) i / 1048576.0f;
            writer.add (ramp, 3);
            EXPECT_TRUE (writer.finish().wasOk());

            files.push_back (std::make_shared<SleepyFile> (file));
            SampleStream stream;
            EXPECT_TRUE (stream.openHeader (files.back(), 0));
            auto& group = set->groups[91];
            if (group == nullptr)
                group = std::make_unique<SampleGroup>();
            SampleConfig config;
            config.groupId = 91;
            auto cycleGroup = std::make_unique<CycleGroup>();
            cycleGroup->number = (int) set->cycleGroups.size();
            cycleGroup->zones.push_back (
                std::make_unique<SampleZone> (*group, config, std::move (stream), chunkFrames, cache));
            group->layers[note].push_back (cycleGroup.get());
            set->cycleGroups.push_back (std::move (cycleGroup));
        }
        set->forEachZone ([] (const SampleZone& zone) { zone.fillCache(); });
    }

    ~SlowDisk() override
    {
        files[0]->asleep = false;
        folder.deleteRecursively();
    }

    static std::vector<float> render (QvSamplerEngine& engine, int blockSize = 441)
    {
        std::vector<float> left ((size_t) blockSize), right ((size_t) blockSize);
        float* const channels[] { left.data(), right.data() };
        engine.render (channels, 2, blockSize);
        return left;
    }

    /** Adds a block of one note alone, at the pace of real time. On a busy machine time stands still until a disk that
        is awake has been asked for the chunk after the one that plays, and has answered. */
    static void play (QvSamplerEngine& engine, const SleepyFile& file, std::vector<float>& audio)
    {
        const auto wanted = std::min (numFrames, ((int) audio.size() / chunkFrames + 2) * chunkFrames);
        append (audio, render (engine));
        ASSERT_TRUE (waitUntil ([&] { return file.asleep || file.furthestRead >= wanted; })) << "nobody reads ahead";
        juce::Thread::sleep (10);
    }

    static void expectWholeRamp (const std::vector<float>& audio)
    {
        for (size_t i = 0; i < audio.size(); ++i)
            ASSERT_EQ (audio[i], i < numFrames ? (float) i / 1048576.0f : 0.0f) << "sample " << i;
    }

    static void start (QvSamplerEngine& engine, int note)
    {
        QvVoiceCommand command;
        command.type = VoiceCommandType::StartNote;
        command.articulationId = 91;
        command.note = note;
        command.velocity = 127;
        engine.executeVoiceCommand (command);
    }

    const juce::File folder { juce::File::createTempFile ("disk") };
    SampleCache cache;
    const std::shared_ptr<SampleSet> set = std::make_shared<SampleSet>();
    std::vector<std::shared_ptr<SleepyFile>> files;
    const std::shared_ptr<QvSampleDatabase> database = QvSampleDatabase::getInstance();
};
}

TEST_F (SlowDisk, IsExactInRealTimeWhileItKeepsUp)
{
    QvSamplerEngine engine (database, chunkFrames);
    engine.setSampleSets (set, nullptr);
    render (engine);
    start (engine, 42);

    std::vector<float> audio;
    while (audio.size() < numFrames && ! HasFailure())
        play (engine, *files[2], audio);
    expectWholeRamp (audio);
}

TEST_F (SlowDisk, SilencesTheLateVoiceAndNobodyElse)
{
    // Two instances in one process: the first plays from the disk that sleeps.
    QvSamplerEngine late (database, chunkFrames), punctual (database, chunkFrames);
    for (auto* engine : { &late, &punctual })
    {
        engine->setSampleSets (set, nullptr);
        render (*engine);
    }
    files[0]->asleep = true;
    start (late, 40);
    start (punctual, 41);

    std::vector<float> lateAudio, audio;
    for (int block = 0; block < 100; ++block)
    {
        files[0]->asleep = block < 30;
        play (late, *files[0], lateAudio);
        play (punctual, *files[1], audio);
        ASSERT_FALSE (HasFailure());
    }
    expectWholeRamp (audio);

    // The late voice keeps its time: silent for a while, then where it would have been.
    EXPECT_EQ (lateAudio[chunkFrames + 100], 0.0f);
    EXPECT_EQ (lateAudio[40000], 40000 / 1048576.0f);
    for (size_t i = 0; i < lateAudio.size(); ++i)
        ASSERT_TRUE (lateAudio[i] == 0.0f || lateAudio[i] == (float) i / 1048576.0f) << "the late voice, sample " << i;
}

TEST_F (SlowDisk, IsWaitedForWhileTheHostHasTime)
{
    QvSamplerEngine engine (database, chunkFrames);
    engine.setSampleSets (set, nullptr);
    render (engine);
    files[0]->asleep = true;

    start (engine, 40);
    engine.setDeadline (HostPace::now() + 0.05);
    std::vector<float> late;
    while (late.size() < 2 * chunkFrames)
        append (late, render (engine));
    EXPECT_EQ (late[chunkFrames + 100], 0.0f);
    engine.resetVoices();
    render (engine);

    start (engine, 40);
    engine.setDeadline (HostPace::now() + 20.0);
    std::thread disk ([this] {
        juce::Thread::sleep (50);
        files[0]->asleep = false;
    });
    std::vector<float> audio;
    while (audio.size() < numFrames)
        append (audio, render (engine));
    disk.join();
    expectWholeRamp (audio);
}

TEST_F (SlowDisk, KeepsNoInstanceAlive)
{
    files[0]->asleep = true;
    auto engine = std::make_unique<QvSamplerEngine> (database, chunkFrames);
    engine->setSampleSets (set, nullptr);
    render (*engine);
    start (*engine, 40);
    render (*engine);
    ASSERT_TRUE (waitUntil ([this] { return files[0]->readsUnderWay > 0; })) << "a disk thread waits for the disk";

    engine = nullptr;
    EXPECT_EQ (files[0]->readsUnderWay, 1) << "and still does";
}

namespace
{
struct Host
{
    int blockSize, blocksInOneGo;
    bool isAnnounced;
};

/** Hosts with long blocks and hosts that compute many in one go: the disk can answer only between two goes. */
class InOneGo : public SlowDisk, public testing::WithParamInterface<Host>
{
protected:
    void playOneGo (QvSamplerEngine& engine, std::vector<float>& audio)
    {
        files[1]->asleep = true;
        for (int i = 0; i < GetParam().blocksInOneGo; ++i)
            append (audio, render (engine, GetParam().blockSize));
        files[1]->asleep = false;
    }

    bool isInMemory (int frame) const
    {
        bool all = true;
        set->forEachZone (
            [&] (const SampleZone& zone) { all = all && zone.getCachedChunk (frame / chunkFrames) != nullptr; });
        return all;
    }

    const int length = GetParam().blockSize * GetParam().blocksInOneGo;
};
}

TEST_P (InOneGo, NotesAreWhole)
{
    QvSamplerEngine engine (database, chunkFrames);
    engine.setSampleSets (set, nullptr);
    if (GetParam().isAnnounced)
    {
        engine.setLongestBlock (GetParam().blockSize);
    }
    else
    {
        std::vector<float> audio;
        start (engine, 41);
        playOneGo (engine, audio); // may have a gap: nobody could know
        ASSERT_TRUE (waitUntil ([this] { return isInMemory (length - 1); }));
        engine.resetVoices();
        render (engine);
        ASSERT_TRUE (waitUntil ([this] { return files[1]->readsUnderWay == 0; }));
        files[1]->furthestRead = 0;
    }
    ASSERT_TRUE (isInMemory (length - 1));

    std::vector<float> audio;
    start (engine, 41);
    while (audio.size() < numFrames)
    {
        playOneGo (engine, audio);
        const auto next = std::min (numFrames, (int) audio.size() + length);
        ASSERT_TRUE (waitUntil ([&] { return files[1]->furthestRead >= next; })) << "nobody reads ahead";
        juce::Thread::sleep (length * 1000 / 44100); // the next go comes when this one has been played
    }
    expectWholeRamp (audio);
}

INSTANTIATE_TEST_SUITE_P (Hosts, InOneGo,
                          testing::Values (Host { 4096, 1, true }, Host { 16384, 1, true }, Host { 512, 16, false }));

/** A newer edition of the library deletes the container while instances play from it. */
TEST_F (SlowDisk, AContainerThatWasDeletedIsStillReadByAllThreads)
{
    const SampleFileHandle file (folder.getChildFile ("40.dat"));
    ASSERT_TRUE (folder.getChildFile ("40.dat").deleteFile());

    std::atomic<int> shortReads { 0 };
    std::vector<std::thread> readers;
    for (int i = 0; i < 4; ++i)
        readers.emplace_back ([&] {
            std::vector<char> bytes (numFrames * 3);
            for (int round = 0; round < 500; ++round)
                if (file.read (0, bytes.data(), (int) bytes.size()) != (int) bytes.size())
                    ++shortReads;
        });
    for (auto& reader : readers)
        reader.join();
    EXPECT_EQ (shortReads, 0);
}

TEST (Streaming, FirstNotesReadTheirStartWhenNothingIsCached)
{
    const auto config = getConfigFile ("info", "NORX");
    config.getParentDirectory().createDirectory();
    config.replaceWithText ("<PROPERTIES><VALUE name=\"PurgeAtStart\" val=\"1\"/></PROPERTIES>");

    CodedLibrary library;
    library.signal = CodedLibrary::Signal::constant;
    const auto before = QvSampleDatabase::getSampleCacheMegabytes();
    {
        SamplerRig rig (library);
        EXPECT_EQ (QvSampleDatabase::getSampleCacheMegabytes(), before);
        for (int i = 0; i < 2; ++i)
        {
            rig.noteOn (40);
            EXPECT_EQ (rig.render (64)[0], 0.5f);
            EXPECT_GT (QvSampleDatabase::getSampleCacheMegabytes(), before);
            rig.engine.resetVoices();
            rig.render (64);
        }
    }
    config.deleteFile();
}

/** Instances come and go while libraries load and notes sound, as when a host scans or a song is closed. */
TEST (Streaming, InstancesMayGoAtAnyMoment)
{
    const auto folder = juce::File::createTempFile ("library");
    CodedLibrary library;
    library.groups = { { 91, "Sus6", { 40, 41, 42, 43, 44, 45 }, 3, 4 } };
    library.frames = 20000;
    ASSERT_TRUE (library.write (folder).wasOk());
    const auto file = SampleLibraryWriter::getLibraryFile (folder, library.name);

    std::vector<std::thread> hosts;
    for (int host = 0; host < 3; ++host)
        hosts.emplace_back ([&, host] {
            juce::Random random (host);
            for (int round = 0; round < 40; ++round)
            {
                const auto database = QvSampleDatabase::getInstance();
                PlainGuitarist guitarist;
                QvSamplerEngine engine (database, 2400);
                engine.setControlModule (&guitarist);

                std::atomic<bool> stop { false };
                std::thread loader ([&] {
                    for (int i = 0; i < 3 && ! stop; ++i)
                        engine.setSampleSets (database->loadSampleSet (file, 2400, [&] { return stop.load(); }).set,
                                              nullptr);
                });
                for (int block = random.nextInt (60); --block >= 0;)
                {
                    float left[200], right[200];
                    float* const channels[] { left, right };
                    engine.addEvent (QvMidiEvent::noteOn (40 + random.nextInt (6), 100));
                    engine.render (channels, 2, 200);
                }
                stop = true;
                loader.join();
            }
        });
    for (auto& host : hosts)
        host.join();
    folder.deleteRecursively();
}

}
