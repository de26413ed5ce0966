/*
 * Gives both stages the same input: the incoming one works on a scratch copy, the outgoing one in
 * place. start() has to come before process(), as it sets both pointers. warmUp() counts off the
 * unheard samples, and the fade takes over where they end.
 */
#include "amp/nodes/AudioNodeSwitcher.h"

#include <algorithm>

namespace norx
{

void AudioNodeSwitcher::start (AmpProcessor& incomingNode, AmpProcessor& outgoingNode)
{
    incoming = &incomingNode;
    outgoing = &outgoingNode;
    warmUpPosition = 0;
    fade.start();
}

void AudioNodeSwitcher::stop()
{
    warmUpPosition = -1;
    fade.stop();
}

int AudioNodeSwitcher::warmUp (int numSamples)
{
    if (warmUpPosition < 0)
        return 0;

    const auto remaining = std::max (0, warmUpLength - warmUpPosition);     // a new rate may have shortened it
    if (numSamples < remaining)
    {
        warmUpPosition += numSamples;
        return numSamples;
    }

    warmUpPosition = -1;
    return remaining;
}

void AudioNodeSwitcher::process (const Block& block)
{
    const auto incomingBlock = block.copyTo (scratchLeft.data(), scratchRight.data());
    incoming->process (incomingBlock);
    outgoing->process (block);

    // With 4410 samples to settle and blocks of 512, the ninth block has 314 left, so the fade
    // starts at its sample 314.
    const auto fadeStart = warmUp (block.numSamples);
    if (fadeStart < block.numSamples)
        fade.process (block.numSamples, block.numChannels, incomingBlock.channels, block.channels, fadeStart);
}

void AudioNodeSwitcher::rateChanged()
{
    warmUpLength = (int) (sampleRate * 0.1f);
    fade.setSampleRate (sampleRate);
}

}
