#pragma once

#include "amp/stages/CMHKModel.h"
#include "amp/stages/QvAmpFilter.h"
#include "dsp/EnvelopeDetectors.h"

#include <optional>

namespace norx
{

/** A clipper that scales the signal by its envelope wherever that exceeds the ceiling; a low-pass may follow. */
class CMHKModelARSmooth final : public CMHKModel
{
public:
    /** A low-pass frequency of 0 means no low-pass. */
    CMHKModelARSmooth (float ceilingDb, float attackMs, float releaseMs, float lowPassFrequency);

    void process (const Block&) override;
    void reset() override;
    QvAmpFilter* getLowPass() override { return lowPass ? &*lowPass : nullptr; }

private:
    void rateChanged() override;

    PeakAttRelEnvelope follower;
    StereoSample envelopes {};
    std::optional<QvAmpFilter> lowPass;
};

}
