/*
 * Runs two stages on the same sound and sums them into the block.
 */
#include "amp/models/ParallelPaths.h"

#include <juce_audio_basics/juce_audio_basics.h>

namespace norx
{

ParallelPaths::ParallelPaths (AmpProcessor& firstPath, AmpProcessor& secondPath)
    : first (firstPath), second (secondPath)
{
    addChild (first);
    addChild (second);
}

void ParallelPaths::process (const Block& block)
{
    // Taken before the first stage overwrites the block; the buffers limit a block to maxBlockSize
    // samples.
    const auto copy = block.copyTo (left.data(), right.data());
    first.process (block);
    second.process (copy);

    for (int c = 0; c < block.numChannels; ++c)
        juce::FloatVectorOperations::add (block.channels[c], copy.channels[c], block.numSamples);
}

}
