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

void AudioNodeSwitcher::processStereo (int numSamples, float* const* channels)
{
    float* const scratch[] { scratchLeft.data(), scratchRight.data() };
    std::copy_n (channels[0], numSamples, scratch[0]);
    std::copy_n (channels[1], numSamples, scratch[1]);
    incoming->processStereo (numSamples, scratch);
    outgoing->processStereo (numSamples, channels);

    const auto fadeStart = warmUp (numSamples);
    if (fadeStart < numSamples)
        fade.processStereo (numSamples, scratch, channels, fadeStart);
}

void AudioNodeSwitcher::processMono (int numSamples, float* samples)
{
    std::copy_n (samples, numSamples, scratchLeft.data());
    incoming->processMono (numSamples, scratchLeft.data());
    outgoing->processMono (numSamples, samples);

    const auto fadeStart = warmUp (numSamples);
    if (fadeStart < numSamples)
        fade.processMono (numSamples, scratchLeft.data(), samples, fadeStart);
}

void AudioNodeSwitcher::setSampleRate (float rate)
{
    warmUpLength = static_cast<int> (rate * 0.1f);
    fade.setSampleRate (rate);
}

} // namespace norx
