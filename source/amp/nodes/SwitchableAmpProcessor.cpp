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

void SwitchableAmpProcessor::process (const Block& block)
{
    for (int start = 0; start < block.numSamples; start += maxBlockSize)
        processBlock (block.part (start, std::min (maxBlockSize, block.numSamples - start)));
}

bool SwitchableAmpProcessor::isIdle()
{
    if (enabled || switchFade.isRunning())
        return false;

    if (! resetDone)
        reset();

    return true;
}

void SwitchableAmpProcessor::processBlock (const Block& block)
{
    if (isIdle())
        return;

    if (! switchFade.isRunning())
        return run (block);

    // The new state always fades in over the old one: the processed signal when switching on, the dry one when off.
    const auto newState = block.copyTo (scratchLeft.data(), scratchRight.data());
    run (enabled ? newState : block);
    switchFade.process (block.numSamples, block.numChannels, newState.channels, block.channels);
}

void SwitchableAmpProcessor::run (const Block& block) { AmpProcessor::process (block); }

void SwitchableAmpProcessor::rateChanged() { switchFade.setSampleRate (sampleRate); }

void SwitchableAmpProcessor::reset()
{
    AmpProcessor::reset();
    switchFade.stop();
    resetDone = true;
}

}
