#include "sampler/library/StreamPool.h"

#include "base/Platform.h"

#include <algorithm>
#include <bit>

namespace norx
{

StreamPool::StreamPool (int framesPerChunk)
    : chunkFrames (framesPerChunk), lead (framesPerChunk / 2), wantedLead (framesPerChunk / 2)
{
    jassert (chunkFrames >= 2048); // voices read up to 1024 frames at once, over the border of two chunks at most
    for (int i = 0; i < numStreams; ++i)
        streams[(size_t) i].initialise (requests[(size_t) i / 64], 1ull << (i % 64));
    addBuffers (2);
}

StreamPool::~StreamPool() { freeDiscarded (discarded.load()); }

float StreamPool::getMegabytes() const noexcept
{
    return (float) numStreams * (float) numBuffers * (float) chunkFrames * (float) sizeof (float) / 1048576.0f;
}

void StreamPool::addBuffers (int count)
{
    memory.push_back (platform::allocatePagesOf<float> ((size_t) numStreams * (size_t) count * (size_t) chunkFrames));
    for (size_t i = 0; i < streams.size(); ++i)
        streams[i].addBuffers (memory.back().get() + i * (size_t) count * (size_t) chunkFrames, count, chunkFrames);
    numBuffers += count;
}

//==============================================================================
void StreamPool::setLibraries (const SetPointer& main, const SetPointer& common, const ShouldStop& shouldStop)
{
    {
        const std::lock_guard guard (lock);
        libraries = { main, common };
        lead = chunkFrames / 2;
    }
    readAhead (shouldStop);
}

void StreamPool::askForLead (double numFrames) noexcept
{
    constexpr double longest = 32768.0; // whoever computes still more in one go doesn't play live
    const auto wanted = (int) std::min (numFrames, longest);
    for (auto known = wantedLead.load(); known < wanted && ! wantedLead.compare_exchange_weak (known, wanted);) {}
}

void StreamPool::readAhead (const ShouldStop& shouldStop)
{
    const auto numFrames = wantedLead.load();
    std::array<SetPointer, 2> sets;
    {
        const std::lock_guard guard (lock);
        const auto needed = 1 + (numFrames + chunkFrames - 1) / chunkFrames; // the one that plays, and the others
        if (needed > numBuffers)
            addBuffers (needed - numBuffers);
        std::transform (libraries.begin(), libraries.end(), sets.begin(), [] (const auto& set) { return set.lock(); });
    }

    for (const auto& set : sets)
        if (numFrames > chunkFrames / 2 && set != nullptr && ! set->keepAhead (numFrames, shouldStop))
            return;
    for (auto known = lead.load(); known < numFrames && ! lead.compare_exchange_weak (known, numFrames);) {}
}

//==============================================================================
bool StreamPool::hasRequests() const noexcept
{
    return discarded.load (std::memory_order_relaxed) != nullptr || lead < wantedLead
        || std::any_of (requests.begin(), requests.end(),
                        [] (const auto& bits) { return bits.load (std::memory_order_relaxed) != 0; });
}

void StreamPool::discard (Discarded* object) noexcept
{
    object->next = discarded.load();
    while (! discarded.compare_exchange_weak (object->next, object)) {}
}

void StreamPool::serveVoices()
{
    // One voice at a time, so that other threads can take the next while this one waits for the disk.
    for (size_t word = 0; word < requests.size(); ++word)
        while (const auto bits = requests[word].load())
        {
            const auto lowest = bits & (~bits + 1);
            if ((requests[word].fetch_and (~lowest) & lowest) != 0)
                streams[word * 64 + (size_t) std::countr_zero (lowest)].serve();
        }
}

void StreamPool::serve()
{
    ++numReaders;
    serveVoices();
    if (lead < wantedLead && ! readsAhead.exchange (true)) // the other threads stay with the voices
    {
        readAhead ([this] {
            serveVoices();
            return closed.load();
        });
        readsAhead = false;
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
