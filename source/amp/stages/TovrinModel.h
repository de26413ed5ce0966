#pragma once

#include "amp/stages/QvAmpCompressorBasic.h"
#include "dsp/curves/OctaveTable.h"

namespace norx
{

/** A drive stage: up to 45 dB of gain into a smooth clipper. Its parameter is the drive, usually 0 to 1. */
class TovrinModel final : public QvAmpCompressorBasic
{
public:
    explicit TovrinModel (float initialDrive);

    void setModelParameter (float newDrive) override;
    void processStereo (int numSamples, float* const* channels) override;
    void processMono (int numSamples, float* samples) override;

private:
    const OctaveTable& gains;
    float driveGain;
};

} // namespace norx
