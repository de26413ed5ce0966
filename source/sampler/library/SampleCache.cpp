#include "sampler/library/SampleCache.h"

#include "base/Platform.h"

#include <algorithm>

namespace norx
{

static constexpr float fullScale = 32768.0f;
static std::atomic<juce::int64> totalBytes { 0 };

CachedChunk::~CachedChunk() { totalBytes -= size; }

juce::int64 CachedChunk::getTotalBytes() noexcept { return totalBytes; }

void CachedChunk::fill (const SampleStream& stream, juce::int64 playFrame, int numFrames)
{
    std::call_once (filled, [&] {
        if (packed)
        {
            std::vector<float> frames ((size_t) numFrames);
            stream.read (playFrame, numFrames, frames.data());
            std::transform (frames.begin(), frames.end(), reinterpret_cast<std::int16_t*> (storage.get()),
                            [] (float frame) { return (std::int16_t) (frame * fullScale); });
        }
        else
        {
            stream.read (playFrame, numFrames, storage.get());
        }
        size = numFrames * (int) (packed ? sizeof (std::int16_t) : sizeof (float));
        totalBytes += size;
        ready.store (true, std::memory_order_release);
    });
}

void CachedChunk::copy (int start, int count, float* destination) const noexcept
{
    if (packed)
    {
        const auto* first = reinterpret_cast<const std::int16_t*> (storage.get()) + start;
        std::transform (first, first + count, destination, [] (std::int16_t frame) { return frame / fullScale; });
    }
    else
    {
        std::copy_n (storage.get() + start, count, destination);
    }
}

std::shared_ptr<CachedChunk> SampleCache::getChunk (const SampleStream& stream, int index, int chunkFrames)
{
    const auto& loop = stream.getLoop();
    const auto loopReachesChunk =
        loop.isActive() && (index + 1) * (juce::int64) chunkFrames > loop.end - loop.fadeFrames();
    const Key key { stream.getFile(), stream.getHeaderOffset(),          index,
                    chunkFrames,      loopReachesChunk ? loop.start : 0, loopReachesChunk ? loop.end : 0 };

    const std::lock_guard guard (lock);
    auto& entry = chunks[key];
    auto chunk = entry.lock();
    if (chunk == nullptr)
    {
        const auto packed = stream.has16Bits() && ! loopReachesChunk;      // a loop's fade makes finer values
        const auto room = shelves[stream.getFile()].takeRoom (packed ? (chunkFrames + 1) / 2 : chunkFrames);
        entry = chunk = std::make_shared<CachedChunk> (room, packed);
    }
    return chunk;
}

void SampleCache::removeUnused()
{
    const std::lock_guard guard (lock);
    std::erase_if (chunks, [] (const auto& entry) { return entry.second.expired(); });
    std::erase_if (shelves, [] (const auto& entry) { return entry.second.block.expired(); });
}

std::shared_ptr<float[]> SampleCache::Shelf::takeRoom (int numFrames)
{
    constexpr int chunksInBlock = 32;
    auto frames = block.lock();
    if (frames == nullptr || framesLeft < numFrames)
    {
        framesLeft = chunksInBlock * numFrames;
        block = frames = platform::allocatePagesOf<float> ((size_t) framesLeft);
    }
    framesLeft -= numFrames;
    return { frames, frames.get() + framesLeft };
}

}
