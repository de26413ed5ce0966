#pragma once

#include "sampler/library/SampleCache.h"

#include <vector>

namespace norx
{

struct SampleGroup;

/** How one sample is played, as the library file describes it. */
struct SampleConfig
{
    int sampleId = 0;
    int groupId = 0;
    int rootNote = 0;
    int velocityLayer = 0;             // 0 is the loudest
    int cycleIndex = 0;                // place in the round robin
    juce::int64 cueStart = 0;          // where a legato step enters the recording,
    juce::int64 relPos = 0;            // and where a longer slide does
    int attackLength = 0;              // frames of the pick's attack; 0 = not measured
};

/** One playable sample: its recording, the part of it that is kept in memory, and the corrections that a tuning file
    or the sample-map editor makes. Shared by all instances. */
class SampleZone
{
public:
    SampleZone (const SampleGroup& owner, const SampleConfig& sampleConfig, SampleStream sampleStream,
                int framesPerChunk, SampleCache& sampleCache);
    ~SampleZone();

    const SampleGroup& group;
    SampleConfig config;                       // doesn't change once the library is loaded
    const SampleStream stream;
    const int chunkFrames;

    std::atomic<int> sampleId;
    std::atomic<int> tune { 0 };               // cents

    float getGain() const noexcept { return gain; }
    float getEffectiveGain() const noexcept;   // with the group's
    void setGain (float newGain) noexcept { gain = newGain; }

    bool isLooped() const noexcept { return stream.getLoop().isActive(); }

    /** Reads the chunks that stay in memory. Never on the audio thread. */
    void fillCache() const;

    /** From now on at least this many frames after each point at which a note begins stay in memory. Reads them, if
        the others are there. Never on the audio thread. */
    void keepAhead (int numFrames) const;

    int getNumCachedChunks() const noexcept { return (int) beginning.load()->chunks.size(); }

    /** A chunk that is in memory, or null. Any thread. */
    const CachedChunk* getCachedChunk (juce::int64 index) const noexcept
    {
        const auto& chunks = beginning.load (std::memory_order_acquire)->chunks;
        const auto* chunk = index < (juce::int64) chunks.size() ? chunks[(size_t) index].get() : nullptr;
        return chunk != nullptr && chunk->isFilled() ? chunk : nullptr;
    }

    /** Reads a chunk from the disk, and with it the ones that stay in memory when they weren't read at the start. */
    void readChunk (juce::int64 index, float* destination) const;

private:
    /** What stays in memory. It is replaced by a longer one while others may still be looking at it. */
    struct Beginning
    {
        std::vector<std::shared_ptr<CachedChunk>> chunks;
        std::unique_ptr<const Beginning> shorter;
    };

    std::unique_ptr<Beginning> makeBeginning (int numChunks) const;

    SampleCache& cache;
    std::atomic<float> gain { 1.0f };
    mutable std::atomic<const Beginning*> beginning { nullptr };
};

}
