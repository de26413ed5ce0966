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
    /** The storage has room for a chunk, and costs nothing until it is filled. Packed, it holds 16-bit numbers and is
        half as large. */
    CachedChunk (std::shared_ptr<float[]> chunkStorage, bool isPacked)
        : storage (std::move (chunkStorage)), packed (isPacked)
    {
    }
    ~CachedChunk();

    /** Reads the chunk unless it is there. Any thread but the audio thread. */
    void fill (const SampleStream& stream, juce::int64 playFrame, int numFrames);

    /** Any thread. */
    bool isFilled() const noexcept { return ready.load (std::memory_order_acquire); }

    /** Frames of a chunk that is filled. Any thread. */
    void copy (int start, int count, float* destination) const noexcept;

    /** What all chunks of the process take. */
    static juce::int64 getTotalBytes() noexcept;

private:
    std::once_flag filled;
    const std::shared_ptr<float[]> storage;
    const bool packed;
    int size = 0;
    std::atomic<bool> ready { false };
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
