#pragma once

#include "sampler/library/VoiceStream.h"

#include <memory>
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

    VoiceStream& getStream (int index) noexcept         { return streams[(size_t) index]; }
    int getChunkFrames() const noexcept                 { return chunkFrames; }
    float getMegabytes() const noexcept;

    //==== audio thread
    bool hasRequests() const noexcept;

    /** Something that no voice plays any more. A disk thread may still be reading from it, or the caller may not free
        memory: the disk threads delete it when neither is in the way. */
    struct Discarded
    {
        virtual ~Discarded() = default;
        Discarded* next = nullptr;
    };
    void discard (Discarded* object) noexcept;      // any thread

    //==== disk threads
    /** Reads for every voice that waits, and frees what was discarded. */
    void serve();

private:
    void freeDiscarded (Discarded* object);

    const int chunkFrames;
    const std::shared_ptr<float[]> memory;
    std::array<VoiceStream, numStreams> streams;
    std::array<std::atomic<std::uint64_t>, numStreams / 64> requests {};
    std::atomic<Discarded*> discarded { nullptr };
    std::atomic<int> numReaders { 0 };
};

}
