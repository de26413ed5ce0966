#pragma once

#include "amp/stages/QvAmpCompressorBasic.h"

namespace norx
{

/** A hard clipper. Its ceiling moves over 0.2 s. */
class CMHKModel : public QvAmpCompressorBasic
{
public:
    explicit CMHKModel (float ceilingDb);

    void processStereo (int numSamples, float* const* channels) override;
    void processMono (int numSamples, float* samples) override;
    void setSampleRate (float rate) override;
};

} // namespace norx
