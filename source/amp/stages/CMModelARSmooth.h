#pragma once

#include "amp/stages/CMModel.h"
#include "amp/stages/QvAmpFilter.h"
#include "dsp/EnvelopeDetectors.h"

namespace norx
{

/** The limiter of CMModel driven by the signal's envelope, followed by a low-pass. */
class CMModelARSmooth final : public CMModel
{
public:
    CMModelARSmooth (float thresholdDb, float kneeFactor, float attackMs, float releaseMs, float lowPassFrequency);

    void process (const Block&) override;
    void reset() override;
    QvAmpFilter* getLowPass() override { return &lowPass; }

private:
    void rateChanged() override;

    PeakAttRelEnvelope follower;
    StereoSample envelopes {};
    QvAmpFilter lowPass;
};

}
