#include "sampler/library/SampleZone.h"

#include "sampler/library/SampleSet.h"

namespace norx
{

/** The chunks up to the cue point, with at least half a chunk after it. */
static int countCachedChunks (juce::int64 cue, juce::int64 numFrames, int chunkFrames)
{
    constexpr int most = 16;    // a cue point further into the recording starts from the disk
    auto last = juce::jlimit ((juce::int64) 0, numFrames - 1, cue) / chunkFrames;
    if (cue % chunkFrames > chunkFrames / 2 && numFrames > (last + 1) * chunkFrames)
        ++last;
    return (int) juce::jmin (last + 1, (juce::int64) most);
}

SampleZone::SampleZone (const SampleGroup& owner, const SampleConfig& sampleConfig, SampleStream sampleStream,
                        int framesPerChunk, SampleCache& cache)
    : group (owner), config (sampleConfig), stream (std::move (sampleStream)), chunkFrames (framesPerChunk),
      sampleId (sampleConfig.sampleId)
{
    const auto count = countCachedChunks (juce::jmax (config.cueStart, config.relPos), stream.getNumFrames(),
                                          chunkFrames);
    for (int i = 0; i < count; ++i)
        cachedChunks.push_back (cache.getChunk (stream, i, chunkFrames));
}

float SampleZone::getEffectiveGain() const noexcept     { return gain * group.gain; }

void SampleZone::fillCache() const
{
    for (size_t i = 0; i < cachedChunks.size(); ++i)
        cachedChunks[i]->fill (stream, (juce::int64) i * chunkFrames, chunkFrames);
}

void SampleZone::readChunk (juce::int64 index, float* destination) const
{
    stream.read (index * chunkFrames, chunkFrames, destination);
    if (getCachedChunk (0) == nullptr)
        fillCache();
}

}
