/*
 * Clips softly in place: 1 becomes 0.5, -3 becomes -0.75, and silence divides by 1.
 */
#include "amp/stages/ANModel.h"

#include <cmath>

namespace norx
{

void ANModel::process (const Block& block)
{
    for (int c = 0; c < block.numChannels; ++c)
        for (int i = 0; i < block.numSamples; ++i)
            block.channels[c][i] /= std::abs (block.channels[c][i]) + 1.0f;
}

}
