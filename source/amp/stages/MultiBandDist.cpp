#include "amp/stages/MultiBandDist.h"

#include <algorithm>

namespace norx
{

void MultiBandDist::addBand (QvAmpCompressorBasic& model, float lowEdge, float highEdge)
{
    bands.push_back (std::make_unique<Band> (model));
    splitter.addBand (lowEdge, highEdge);
    addChild (model);
}

void MultiBandDist::processStereo (int numSamples, float* const* channels)
{
    processBands (numSamples, 2, channels);
}

void MultiBandDist::processMono (int numSamples, float* samples)
{
    processBands (numSamples, 1, &samples);
}

void MultiBandDist::processBands (int numSamples, int numChannels, float* const* channels)
{
    // The first band works on the block itself.
    std::array<std::array<float*, 2>, BandSplitter::maxBands> signals;
    for (std::size_t i = 0; i < bands.size(); ++i)
        signals[i] = { bands[i]->left.data(), bands[i]->right.data() };
    std::copy_n (channels, numChannels, signals[0].data());

    if (bands.size() > 1)
        splitter.process (numSamples, numChannels, channels, signals.data());

    for (std::size_t i = 0; i < bands.size(); ++i)
    {
        auto& model = bands[i]->model;
        const auto* signal = signals[i].data();
        const auto run = [=] (AmpProcessor& stage)
        {
            if (numChannels == 2)
                stage.processStereo (numSamples, signal);
            else
                stage.processMono (numSamples, signal[0]);
        };

        run (model.inputGain);
        run (model);

        if (i == 0)
            run (model.outputGain);
        else
            model.outputGain.addTo (numSamples, numChannels, signal, channels);
    }
}

void MultiBandDist::setSampleRate (float rate)
{
    if (rate == sampleRate)
        return;

    AmpProcessor::setSampleRate (rate);
    splitter.setSampleRate (rate);
}

void MultiBandDist::reset()
{
    AmpProcessor::reset();
    splitter.reset();
}

} // namespace norx
