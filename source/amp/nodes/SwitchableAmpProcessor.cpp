#include "amp/nodes/SwitchableAmpProcessor.h"

#include <algorithm>

namespace norx
{

void SwitchableAmpProcessor::setEnabled (bool shouldBeEnabled)
{
    if (shouldBeEnabled == enabled)
        return;

    enabled = shouldBeEnabled;
    if (! enabled)
        resetDone = false;

    // A fade that is under way turns round where it stands, so that quick switching doesn't click.
    switchFade.start (switchFade.isRunning() ? switchFade.getLength() - switchFade.getPosition() : 0);
}

void SwitchableAmpProcessor::processStereo (int numSamples, float* const* channels)
{
    for (int start = 0; start < numSamples; start += maxBlockSize)
    {
        float* const chunk[] { channels[0] + start, channels[1] + start };
        processStereoBlock (std::min (maxBlockSize, numSamples - start), chunk);
    }
}

void SwitchableAmpProcessor::processMono (int numSamples, float* samples)
{
    for (int start = 0; start < numSamples; start += maxBlockSize)
        processMonoBlock (std::min (maxBlockSize, numSamples - start), samples + start);
}

bool SwitchableAmpProcessor::isIdle()
{
    if (enabled || switchFade.isRunning())
        return false;

    if (! resetDone)
        reset();

    return true;
}

void SwitchableAmpProcessor::processStereoBlock (int numSamples, float* const* channels)
{
    if (isIdle())
        return;

    if (! switchFade.isRunning())
        return runStereo (numSamples, channels);

    // The new state always fades in over the old one: the processed signal when switching on, the dry one when off.
    float* const scratch[] { scratchLeft.data(), scratchRight.data() };
    std::copy_n (channels[0], numSamples, scratch[0]);
    std::copy_n (channels[1], numSamples, scratch[1]);
    runStereo (numSamples, enabled ? scratch : channels);
    switchFade.processStereo (numSamples, scratch, channels);
}

void SwitchableAmpProcessor::processMonoBlock (int numSamples, float* samples)
{
    if (isIdle())
        return;

    if (! switchFade.isRunning())
        return runMono (numSamples, samples);

    std::copy_n (samples, numSamples, scratchLeft.data());
    runMono (numSamples, enabled ? scratchLeft.data() : samples);
    switchFade.processMono (numSamples, scratchLeft.data(), samples);
}

void SwitchableAmpProcessor::runStereo (int numSamples, float* const* channels)
{
    AmpProcessor::processStereo (numSamples, channels);
}

void SwitchableAmpProcessor::runMono (int numSamples, float* samples)
{
    AmpProcessor::processMono (numSamples, samples);
}

void SwitchableAmpProcessor::setSampleRate (float rate)
{
    switchFade.setSampleRate (rate);
    AmpProcessor::setSampleRate (rate);
}

void SwitchableAmpProcessor::reset()
{
    AmpProcessor::reset();
    switchFade.stop();
    resetDone = true;
}

} // namespace norx
