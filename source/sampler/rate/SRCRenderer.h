#pragma once

#include "sampler/QvSamplerEngine.h"
#include "sampler/rate/SRCChain.h"

namespace norx
{

/** Renders the engine into the host's blocks, at the host's rate. Made for every prepare, on the message thread. */
class SRCRenderer
{
public:
    /** Tells the engine its rate. */
    SRCRenderer (QvSamplerEngine& samplerEngine, double hostRate);

    double getEngineRate() const noexcept { return chain.getEngineRate(); }

    /** Audio thread: fills a block of 1 or 2 channels; others are left alone. The block's events are in the engine. */
    void render (juce::AudioBuffer<float>& buffer);

    /** Audio thread: time passes without sound. */
    void skip (int hostFrames);
    void reset() { chain.reset(); } // what sounded before isn't heard after it

private:
    QvSamplerEngine& engine;
    SRCChain chain;
    const double engineFramesPerHostFrame;
    std::array<std::array<float, SRCChain::maxEngineFrames>, 2> scratch {};
};

}
