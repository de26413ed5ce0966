/*
 * Splits a block into bands, drives each through its model and sums them back into the block. The
 * lowest band is processed in the block itself and the others in buffers of their own, which are
 * added on top.
 */
#include "amp/stages/MultiBandDist.h"

namespace norx
{

void MultiBandDist::addBand (QvAmpCompressorBasic& model, float lowEdge, float highEdge)
{
    // Bands and splitter share the index, so both must be extended together.
    bands.push_back (std::make_unique<Band> (model));
    splitter.addBand (lowEdge, highEdge);
    addChild (model);
}

void MultiBandDist::process (const Block& block)
{
    // The first band works on the block itself.
    std::array<std::array<float*, 2>, BandSplitter::maxBands> signals;
    for (std::size_t i = 0; i < bands.size(); ++i)
        signals[i] = { bands[i]->left.data(), bands[i]->right.data() };
    // Copies two pointers even for a mono block, so both must exist.
    std::copy_n (block.channels, 2, signals[0].data());

    // A single band skips the splitter and so its filtering.
    if (bands.size() > 1)
        splitter.process (block.numSamples, block.numChannels, block.channels, signals.data());

    for (std::size_t i = 0; i < bands.size(); ++i)
    {
        auto& model = bands[i]->model;
        const Block signal { block.numSamples, signals[i].data(), block.numChannels };
        model.inputGain.process (signal);
        model.process (signal);

        // The first band must be finished before the others are added, or its gain would act on
        // them too.
        if (i == 0)
            model.outputGain.process (signal);
        else
            model.outputGain.addTo (signal, block);
    }
}

void MultiBandDist::rateChanged() { splitter.setSampleRate (sampleRate); }

void MultiBandDist::reset()
{
    AmpProcessor::reset();
    splitter.reset();
}

}
