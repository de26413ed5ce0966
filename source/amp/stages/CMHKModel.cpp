/*
 * Cuts each channel in place at a ceiling given in decibels and kept as a linear level: -6 dB cuts
 * at about 0.5.
 */
#include "amp/stages/CMHKModel.h"

#include "dsp/Decibels.h"

namespace norx
{

CMHKModel::CMHKModel (float ceilingDb) : ceiling (gainFromDecibels (ceilingDb)) {}

void CMHKModel::process (const Block& block)
{
    for (int c = 0; c < block.numChannels; ++c)
        juce::FloatVectorOperations::clip (block.channels[c], block.channels[c], -ceiling, ceiling, block.numSamples);
}

}
