/*
 * Runs the whole effects rack on a block in place. Compressor and equaliser alter the block
 * itself; echo and reverb write into buffers of their own, which are added at the end. The echo's
 * second output joins the signal on its way into the reverb. A worker builds in the background
 * what units need, and each block begins by acknowledging its results.
 */
#include "amp/fx/QvFxModuleV1.h"

#include <algorithm>

namespace norx
{

namespace
{
void add (const float* source, float* destination, int numSamples)
{
    juce::FloatVectorOperations::add (destination, source, numSamples);
}
}

QvFxModuleV1::QvFxModuleV1()
{
    for (AmpProcessor* unit : std::initializer_list<AmpProcessor*> { &compressor, &equaliser, &echo, &reverb })
        addChild (*unit);
}

// Stops the worker while the units it builds for still exist; members are destroyed after this
// body.
QvFxModuleV1::~QvFxModuleV1() { worker.stop(); }

void QvFxModuleV1::prepare (double rate)
{
    setSampleRate ((float) rate);
    worker.start();
}

void QvFxModuleV1::finishChanges()
{
    worker.finish();
    reset();

    // Echo and reverb fade in on silence, or an export's first note would have less of them than the others.
    const std::array<float, maxBlockSize> zeros {};
    const float* const silence[] { zeros.data(), zeros.data() };
    float* const unheard[] { echoReturn[0].data(), echoReturn[1].data() };
    float* const unsent[] { reverbInput[0].data(), reverbInput[1].data() };
    // At 44100 Hz that is 6615 samples, rounded up to whole blocks.
    for (auto remaining = (int) (0.15f * sampleRate); remaining > 0; remaining -= maxBlockSize)
    {
        if (echo.isSounding())
            echo.process (maxBlockSize, silence, unheard, unsent);
        if (reverb.isSounding())
            reverb.process (maxBlockSize, silence, unheard);
    }
}

void QvFxModuleV1::process (const Block& block)
{
    if (offline)
        worker.finish();
    worker.acknowledge();

    if (block.numChannels == 2)
        return SwitchableAmpProcessor::process (block);

    // A mono signal runs as two equal channels; the left result stays in the block and the right
    // one is dropped.
    for (int start = 0; start < block.numSamples; start += maxBlockSize)
    {
        const auto count = std::min (maxBlockSize, block.numSamples - start);
        float* const both[] { block.channels[0] + start, secondChannel.data() };
        std::copy_n (both[0], count, both[1]);
        SwitchableAmpProcessor::process ({ count, both });
    }
}

bool QvFxModuleV1::isAtRest() const
{
    return ! isEnabled()
        || (! worker.hasNews() && compressor.isAtRest() && equaliser.isAtRest() && echo.isAtRest()
            && reverb.isAtRest());
}

void QvFxModuleV1::skip (int numSamples)
{
    if (isEnabled())
        compressor.skip (numSamples);
}

void QvFxModuleV1::run (const Block& block)
{
    compressor.process (block);
    equaliser.process (block);

    const auto numSamples = block.numSamples;
    auto* const* channels = block.channels;

    // Asked once, before the units play: a fade-out that ends within this block must still be
    // added below.
    const auto hasEcho = echo.isSounding(), hasReverb = reverb.isSounding();
    float* const echoes[] { echoReturn[0].data(), echoReturn[1].data() };
    float* const toReverb[] { reverbInput[0].data(), reverbInput[1].data() };
    float* const reverberation[] { reverbReturn[0].data(), reverbReturn[1].data() };

    if (hasEcho)
        echo.process (numSamples, channels, echoes, toReverb);

    if (hasReverb)
    {
        for (int channel = 0; channel < 2; ++channel)
        {
            // Without the echo this buffer still holds an earlier block, so the signal is copied
            // there, not added.
            if (hasEcho)
                add (channels[channel], toReverb[channel], numSamples);
            else
                std::copy_n (channels[channel], numSamples, toReverb[channel]);
        }
        reverb.process (numSamples, toReverb, reverberation);
    }

    // Last, because echo and reverb both read these channels without the returns in them.
    for (int channel = 0; channel < 2; ++channel)
    {
        if (hasEcho)
            add (echoes[channel], channels[channel], numSamples);
        if (hasReverb)
            add (reverberation[channel], channels[channel], numSamples);
    }
}

}
