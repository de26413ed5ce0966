#pragma once

#include "amp/stages/QvAmpCompressorBasic.h"
#include "dsp/curves/OctaveTable.h"

namespace norx
{

/** A static limiter: the identity below its threshold, the threshold above, a rounded corner between. */
class CMModel : public QvAmpCompressorBasic
{
public:
    /** The threshold lies below 0 dB. */
    CMModel (float thresholdDb, float kneeFactor);

    void process (const Block&) override;

protected:
    float gainAt (float level) const { return level < 1.0f ? gains (level) : ceiling / level; }

private:
    const OctaveTable gains;
    const float ceiling;
};

} // namespace norx
