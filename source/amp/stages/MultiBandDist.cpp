#include "amp/stages/MultiBandDist.h"

#include <algorithm>

namespace norx
{

void MultiBandDist::addBand (QvAmpCompressorBasic& model, float lowEdge, float highEdge)
{
    auto& band = *bands.emplace_back (std::make_unique<Band> (model));
    band.filter.setupBandPass (sampleRate, lowEdge, highEdge);
    addChild (band.filter);
    addChild (band.model);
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
    const auto run = [=] (AmpProcessor& stage, float* const* signal)
    {
        if (numChannels == 2)
            stage.processStereo (numSamples, signal);
        else
            stage.processMono (numSamples, signal[0]);
    };

    // The first band works on the block itself, so every other band takes its copy of the input before that.
    for (std::size_t i = 1; i < bands.size(); ++i)
    {
        std::copy_n (channels[0], numSamples, bands[i]->left.data());
        if (numChannels == 2)
            std::copy_n (channels[1], numSamples, bands[i]->right.data());
    }

    for (auto& band : bands)
    {
        const auto isFirst = band == bands.front();
        float* const copy[] { band->left.data(), band->right.data() };
        auto* const* signal = isFirst ? channels : copy;

        if (bands.size() > 1)
            run (band->filter, signal);

        run (band->model.inputGain, signal);
        run (band->model, signal);

        if (isFirst)
            run (band->model.outputGain, signal);
        else
            band->model.outputGain.addTo (numSamples, numChannels, signal, channels);
    }
}

} // namespace norx
