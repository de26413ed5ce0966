#include "sampler/rate/SRCRenderer.h"

namespace norx
{

SRCRenderer::SRCRenderer (QvSamplerEngine& samplerEngine, double hostRate)
    : engine (samplerEngine), chain ((int) hostRate), engineFramesPerHostFrame (chain.getEngineRate() / (int) hostRate)
{
    engine.setSampleRates (chain.getEngineRate(), (int) hostRate);
}

void SRCRenderer::render (juce::AudioBuffer<float>& buffer)
{
    const auto numChannels = buffer.getNumChannels(), numFrames = buffer.getNumSamples();
    if (numChannels < 1 || numChannels > 2)
        return;

    engine.beginHostBlock (numFrames);
    if (! chain.isNeeded())
    {
        engine.render (buffer.getArrayOfWritePointers(), numChannels, numFrames);
        return;
    }

    const juce::ScopedNoDenormals noDenormals;
    for (int start = 0; start < numFrames; start += SRCChain::maxHostFrames)
    {
        const auto length = juce::jmin (SRCChain::maxHostFrames, numFrames - start);
        float* const engineBlock[] { scratch[0].data(), scratch[1].data() };
        float* const hostBlock[] { buffer.getWritePointer (0, start), buffer.getWritePointer (numChannels - 1, start) };
        engine.render (engineBlock, numChannels, chain.inputFramesFor (length));
        chain.process (engineBlock, hostBlock, length, numChannels);
    }
}

void SRCRenderer::skip (int hostFrames) { engine.advanceControlTime ((int) (hostFrames * engineFramesPerHostFrame)); }

}
