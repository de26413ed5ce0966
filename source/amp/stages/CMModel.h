#pragma once

#include "amp/stages/QvAmpCompressorBasic.h"
#include "dsp/curves/OctaveTable.h"

#include <juce_core/juce_core.h>

#include <map>
#include <mutex>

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
    /** The same limiters stand in every instance, so that all of them share the curves. */
    class Curves
    {
    public:
        const OctaveTable& get (float thresholdDb, float kneeFactor);

    private:
        std::mutex lock;
        std::map<std::pair<float, float>, OctaveTable> tables;
    };

    const juce::SharedResourcePointer<Curves> curves;
    const OctaveTable& gains;
    const float ceiling;
};

}
