#include "amp/stages/ANModel.h"

#include <cmath>

namespace norx
{

void ANModel::processStereo (int numSamples, float* const* channels)
{
    processMono (numSamples, channels[0]);
    processMono (numSamples, channels[1]);
}

void ANModel::processMono (int numSamples, float* samples)
{
    for (int i = 0; i < numSamples; ++i)
        samples[i] /= std::abs (samples[i]) + 1.0f;
}

} // namespace norx
