#pragma once

#include "amp/stages/QvAmpCompressorBasic.h"
#include "dsp/curves/OctaveTable.h"

namespace norx
{

/** A drive stage: up to 45 dB of gain into a smooth clipper. The drive runs from 0 to 1. */
class TovrinModel final : public QvAmpCompressorBasic
{
public:
    explicit TovrinModel (float drive);

    void process (const Block&) override;

private:
    const OctaveTable& gains;
    const float driveGain;
};

}
