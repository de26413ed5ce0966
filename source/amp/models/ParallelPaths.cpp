#include "amp/models/ParallelPaths.h"

#include <juce_audio_basics/juce_audio_basics.h>

#include <algorithm>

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
    float* const copy[] { left.data(), right.data() };
    for (int c = 0; c < block.numChannels; ++c)
        std::copy_n (block.channels[c], block.numSamples, copy[c]);

    block.runThrough (first);
    Block { block.numSamples, copy, block.numChannels }.runThrough (second);

    for (int c = 0; c < block.numChannels; ++c)
        juce::FloatVectorOperations::add (block.channels[c], copy[c], block.numSamples);
}

} // namespace norx
