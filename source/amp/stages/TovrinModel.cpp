/*
 * Multiplies each sample by the drive gain and then by a level-dependent gain from a shared table,
 * which bends the signal smoothly towards full scale.
 */
#include "amp/stages/TovrinModel.h"

#include <cmath>

namespace norx
{

static const OctaveTable& getClipperGains()
{
    // Built once, at the first construction, and shared by the instances. The gain is close to 1
    // for small magnitudes, about 0.757 at 1 and about 0.099 at 10, where the output is thus about
    // 0.99.
    static const OctaveTable table (
        0x1p-10f, 0x1p24f, [] (double magnitude) { return std::pow (std::pow (magnitude, 2.505) + 1.0, -0.40096232); });
    return table;
}

// Exponential, so equal drive steps add equal decibels: 0 gives about -0.1 dB, 0.5 about 22.6 dB
// and 1 about 45.2 dB.
TovrinModel::TovrinModel (float drive)
    : gains (getClipperGains()), driveGain (0.988592f * std::pow (1.035395f, 150.0f * drive))
{
}

void TovrinModel::process (const Block& block)
{
    const auto drive = driveGain;
    for (int c = 0; c < block.numChannels; ++c)
    {
        auto* samples = block.channels[c];
        for (int i = 0; i < block.numSamples; ++i)
        {
            const auto driven = samples[i] * drive;
            samples[i] = std::clamp (driven * gains (driven), -0.9999f, 0.9999f);
        }
    }
}

}
