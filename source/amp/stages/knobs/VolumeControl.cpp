/*
 * Chains the stages in signal order, leaving out a gain whose pointer is null.
 */
#include "amp/stages/knobs/VolumeControl.h"

namespace norx
{

void VolumeControl::buildChain()
{
    if (inputGain != nullptr)
        addChild (*inputGain);

    addChild (distortion);

    if (outputGain != nullptr)
        addChild (*outputGain);
}

}
