#include "sampler/library/SampleCache.h"

#include "base/Platform.h"

namespace norx
{

static std::atomic<juce::int64> totalBytes { 0 };

CachedChunk::~CachedChunk()
{
    totalBytes -= size;
}

juce::int64 CachedChunk::getTotalBytes() noexcept     { return totalBytes; }

void CachedChunk::fill (const SampleStream& stream, juce::int64 playFrame, int numFrames)
{
    std::call_once (filled, [&]
    {
        stream.read (playFrame, numFrames, storage.get());
        size = numFrames * (int) sizeof (float);
        totalBytes += size;
        frames.store (storage.get(), std::memory_order_release);
    });
}

std::shared_ptr<CachedChunk> SampleCache::getChunk (const SampleStream& stream, int index, int chunkFrames)
{
    const auto& loop = stream.getLoop();
    const auto loopReachesChunk = loop.isActive()
        && (index + 1) * (juce::int64) chunkFrames > loop.end - loop.fadeFrames();
    const Key key { stream.getFile(), stream.getHeaderOffset(), index, chunkFrames,
                    loopReachesChunk ? loop.start : 0, loopReachesChunk ? loop.end : 0 };

    const std::lock_guard guard (lock);
    auto& entry = chunks[key];
    auto chunk = entry.lock();
    if (chunk == nullptr)
        entry = chunk = std::make_shared<CachedChunk> (shelves[stream.getFile()].takeRoom (chunkFrames));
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
        block = frames = platform::allocateSamples ((size_t) framesLeft);
    }
    framesLeft -= numFrames;
    return { frames, frames.get() + framesLeft };
}

}
