#include "sampler/library/StreamPool.h"

#include "base/Platform.h"

#include <algorithm>
#include <bit>

namespace norx
{

StreamPool::StreamPool (int framesPerChunk)
    : chunkFrames (framesPerChunk),
      memory (platform::allocatePagesOf<float> ((size_t) numStreams * 2 * (size_t) framesPerChunk))
{
    jassert (chunkFrames >= 2048);      // voices read up to 1024 frames at once, over the border of two chunks at most
    for (int i = 0; i < numStreams; ++i)
    {
        auto* halves = memory.get() + (size_t) i * 2 * (size_t) chunkFrames;
        streams[(size_t) i].initialise (halves, halves + chunkFrames, requests[(size_t) i / 64], 1ull << (i % 64));
    }
}

StreamPool::~StreamPool()     { freeDiscarded (discarded.load()); }

float StreamPool::getMegabytes() const noexcept
{
    return (float) numStreams * 2.0f * (float) chunkFrames * (float) sizeof (float) / 1048576.0f;
}

bool StreamPool::hasRequests() const noexcept
{
    return discarded.load (std::memory_order_relaxed) != nullptr
        || std::any_of (requests.begin(), requests.end(),
                        [] (const auto& bits) { return bits.load (std::memory_order_relaxed) != 0; });
}

void StreamPool::discard (Discarded* object) noexcept
{
    object->next = discarded.load();
    while (! discarded.compare_exchange_weak (object->next, object)) {}
}

void StreamPool::serve()
{
    ++numReaders;

    // One voice at a time, so that other threads can take the next while this one waits for the disk.
    for (size_t word = 0; word < requests.size(); ++word)
        while (const auto bits = requests[word].load())
        {
            const auto lowest = bits & (~bits + 1);
            if ((requests[word].fetch_and (~lowest) & lowest) != 0)
                streams[word * 64 + (size_t) std::countr_zero (lowest)].serve();
        }

    // Whoever leaves last frees. What is in the list is out of every voice's reach, so a thread that comes later can't
    // get hold of it; one that came earlier may.
    --numReaders;
    while (numReaders == 0)
    {
        auto* objects = discarded.exchange (nullptr);
        if (objects == nullptr)
            return;
        if (numReaders == 0)
            return freeDiscarded (objects);
        while (objects != nullptr)
            discard (std::exchange (objects, objects->next));
    }
}

void StreamPool::freeDiscarded (Discarded* object)
{
    while (object != nullptr)
        delete std::exchange (object, object->next);
}

}
