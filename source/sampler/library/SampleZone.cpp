#include "sampler/library/SampleZone.h"

#include "sampler/library/SampleSet.h"

namespace norx
{

/** The chunks up to the place where a note begins, and so many frames more. */
static int countChunks (juce::int64 start, int ahead, juce::int64 numFrames, int chunkFrames)
{
    constexpr juce::int64 most = 16;    // a note that begins further into the recording starts from the disk
    const auto end = juce::jmin (juce::jlimit ((juce::int64) 0, numFrames - 1, start) + ahead, numFrames);
    return (int) juce::jmin (most, (end + chunkFrames - 1) / chunkFrames);
}

SampleZone::SampleZone (const SampleGroup& owner, const SampleConfig& sampleConfig, SampleStream sampleStream,
                        int framesPerChunk, SampleCache& sampleCache)
    : group (owner), config (sampleConfig), stream (std::move (sampleStream)), chunkFrames (framesPerChunk),
      sampleId (sampleConfig.sampleId), cache (sampleCache)
{
    const auto cue = juce::jmax (config.cueStart, config.relPos);
    beginning = makeBeginning (countChunks (cue, chunkFrames / 2, stream.getNumFrames(), chunkFrames)).release();
}

SampleZone::~SampleZone() { delete beginning.load(); }

std::unique_ptr<SampleZone::Beginning> SampleZone::makeBeginning (int numChunks) const
{
    auto made = std::make_unique<Beginning>();
    made->chunks.reserve ((size_t) numChunks);
    for (int i = 0; i < numChunks; ++i)
        made->chunks.push_back (cache.getChunk (stream, i, chunkFrames));
    return made;
}

float SampleZone::getEffectiveGain() const noexcept { return gain * group.gain; }

void SampleZone::fillCache() const
{
    const auto& chunks = beginning.load()->chunks;
    for (size_t i = 0; i < chunks.size(); ++i)
        chunks[i]->fill (stream, (juce::int64) i * chunkFrames, chunkFrames);
}

void SampleZone::keepAhead (int numFrames) const
{
    constexpr juce::int64 usualStart = 1544;     // 35 ms: just before the pick leaves the string
    const auto start = juce::jmax (config.cueStart, config.relPos, usualStart);
    const auto count = countChunks (start, numFrames, stream.getNumFrames(), chunkFrames);

    for (const auto* current = beginning.load(); count > (int) current->chunks.size();)
        if (auto longer = makeBeginning (count); beginning.compare_exchange_strong (current, longer.get()))
        {
            longer.release()->shorter.reset (current);
            break;
        }
    if (getCachedChunk (0) != nullptr)
        fillCache();
}

void SampleZone::readChunk (juce::int64 index, float* destination) const
{
    stream.read (index * chunkFrames, chunkFrames, destination);
    if (getCachedChunk (0) == nullptr)
        fillCache();
}

}
