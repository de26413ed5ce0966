#pragma once

#include "sampler/library/SampleStream.h"

#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <tuple>

namespace norx
{

/** One chunk of a recording that stays in memory, so that a note sounds before the disk has answered. */
class CachedChunk
{
public:
    /** The storage has room for a chunk, and costs nothing until it is filled. */
    explicit CachedChunk (std::shared_ptr<float[]> chunkStorage) : storage (std::move (chunkStorage)) {}
    ~CachedChunk();

    /** Reads the chunk unless it is there. Any thread but the audio thread. */
    void fill (const SampleStream& stream, juce::int64 playFrame, int numFrames);

    /** Null while the chunk hasn't been read. Any thread. */
    const float* getFrames() const noexcept     { return frames.load (std::memory_order_acquire); }

    /** What all chunks of the process take. */
    static juce::int64 getTotalBytes() noexcept;

private:
    std::once_flag filled;
    const std::shared_ptr<float[]> storage;
    int size = 0;
    std::atomic<const float*> frames { nullptr };
};

/** Finds the chunk that another zone, library or instance already holds of the same recording. */
class SampleCache
{
public:
    std::shared_ptr<CachedChunk> getChunk (const SampleStream& stream, int index, int chunkFrames);

    void removeUnused();

private:
    // file, offset in it, chunk, frames in a chunk; the loop where it reaches into the chunk
    using Key = std::tuple<const SampleFileHandle*, juce::int64, int, int, juce::int64, juce::int64>;

    /** The chunks of one file come and go together, so they share blocks of memory. */
    struct Shelf
    {
        std::shared_ptr<float[]> takeRoom (int numFrames);

        std::weak_ptr<float[]> block;
        int framesLeft = 0;
    };

    std::mutex lock;
    std::map<Key, std::weak_ptr<CachedChunk>> chunks;
    std::map<const SampleFileHandle*, Shelf> shelves;
};

}
