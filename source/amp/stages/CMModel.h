#pragma once

#include "amp/stages/QvAmpCompressorBasic.h"
#include "base/Handover.h"
#include "dsp/curves/OctaveTable.h"

namespace norx
{

/** A static limiter: the identity below its threshold, the threshold above, a rounded corner between. */
class CMModel : public QvAmpCompressorBasic
{
public:
    /** From 0 dB upwards the model is off and passes its input. */
    CMModel (float thresholdDb, float kneeFactor);

    /** Builds a gain table, so not on the audio thread; that one takes it up with its next block. */
    void setThresholdDb (float decibels) final;

    void processStereo (int numSamples, float* const* channels) override;
    void processMono (int numSamples, float* samples) override;

protected:
    /** The gain table of a threshold and the level that it holds. */
    struct Limit
    {
        float gainAt (float level) const { return level < 1.0f ? gains (level) : ceiling / level; }

        OctaveTable gains;
        float ceiling;
        bool isOn;
    };

    /** The limit to use for this block. */
    const Limit& takeLimit();

private:
    static std::unique_ptr<Limit> makeLimit (float thresholdDb, float kneeFactor);

    const float knee;
    Handover<Limit> limits;
};

} // namespace norx
