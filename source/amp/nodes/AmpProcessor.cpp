/*
 * Hands blocks, rates and resets to the children in the order they were added, so that each works
 * on its predecessor's output.
 */
#include "amp/nodes/AmpProcessor.h"

namespace norx
{

void AmpProcessor::process (const Block& block)
{
    for (auto* child : children)
        child->process (block);
}

void AmpProcessor::setSampleRate (float rate)
{
    if (rate == sampleRate)
        return;

    sampleRate = rate;
    for (auto* child : children)
        child->setSampleRate (rate);

    rateChanged();
}

void AmpProcessor::reset()
{
    for (auto* child : children)
        child->reset();
}

}
