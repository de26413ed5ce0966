#pragma once

#include "sampler/library/SampleSet.h"
#include "sampler/library/VoiceStream.h"

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

namespace norx
{

/** What an instance shares with the disk threads: the streams of its voices, and libraries that it no longer plays.
    Both sides hold it, so that an instance can go at any moment, also while the disk keeps a thread waiting. */
class StreamPool
{
public:
    static constexpr int numStreams = 256;

    explicit StreamPool (int chunkFrames);
    ~StreamPool();

    VoiceStream& getStream (int index) noexcept { return streams[(size_t) index]; }
    int getChunkFrames() const noexcept { return chunkFrames; }
    float getMegabytes() const noexcept;

    //==== how far the host computes ahead of the disk
    using SetPointer = std::shared_ptr<const SampleSet>;
    using ShouldStop = std::function<bool()>;

    /** The libraries that are played. Returns when enough of them is in memory, or when told to stop. */
    void setLibraries (const SetPointer& main, const SetPointer& common, const ShouldStop& shouldStop);

    /** A voice may play this many frames before a disk thread gets to it. Audio thread: the disk threads see to it. */
    void askForLead (double numFrames) noexcept;

    /** Makes buffers and reads until voices can play as many frames as asked for. Never on the audio thread. */
    void readAhead (const ShouldStop& shouldStop);

    /** The instance ends: whoever reads ahead for it stops. */
    void close() noexcept { closed = true; }

    //==== audio thread
    bool hasRequests() const noexcept;

    /** Something that no voice plays any more. A disk thread may still be reading from it, or the caller may not free
        memory: the disk threads delete it when neither is in the way. */
    struct Discarded
    {
        virtual ~Discarded() = default;
        Discarded* next = nullptr;
    };
    void discard (Discarded* object) noexcept; // any thread

    //==== disk threads
    /** Reads for every voice that waits, and frees what was discarded. */
    void serve();

private:
    void addBuffers (int count);
    void serveVoices();
    void freeDiscarded (Discarded* object);

    const int chunkFrames;
    std::vector<std::shared_ptr<float[]>> memory;
    std::atomic<int> numBuffers { 0 }; // of each voice
    std::array<VoiceStream, numStreams> streams;

    std::mutex lock; // of the buffers and the libraries
    std::array<std::weak_ptr<const SampleSet>, 2> libraries;
    std::atomic<int> lead, wantedLead;
    std::atomic<bool> readsAhead { false }, closed { false };
    std::array<std::atomic<std::uint64_t>, numStreams / 64> requests {};
    std::atomic<Discarded*> discarded { nullptr };
    std::atomic<int> numReaders { 0 };
};

}
