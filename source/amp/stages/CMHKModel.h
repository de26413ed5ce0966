#pragma once

#include "amp/stages/QvAmpCompressorBasic.h"

namespace norx
{

/** A hard clipper. */
class CMHKModel : public QvAmpCompressorBasic
{
public:
    explicit CMHKModel (float ceilingDb);

    void processStereo (int numSamples, float* const* channels) override;
    void processMono (int numSamples, float* samples) override;

protected:
    const float ceiling;
};

} // namespace norx
