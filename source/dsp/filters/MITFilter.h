#pragma once

#include "dsp/filters/RBJFilter.h"
#include "dsp/filters/ResonantButterworth.h"

namespace norx
{

/** A resonant Butterworth design behind the filter interface. */
class MITFilter : public RBJFilter
{
public:
    void processStereo (int numSamples, float* const* channels) override;
    void processMono (int numSamples, float* samples) override;
    void getMagnitudeResponseDb (const std::vector<float>& angularFrequencies,
                                 std::vector<float>& response) const override;
    void reset() override { design.reset(); }

    const ResonantButterworth::Parameters& getParameters() const { return design.getParameters(); }

protected:
    explicit MITFilter (ResonantButterworth::Kind kind) : design (kind) {}

    ResonantButterworth design;
};

/** What the low- and the high-pass share. */
class LHPassFilter : public MITFilter
{
public:
    virtual void setup (float sampleRate, float cutoff, int order, float q) = 0;

protected:
    using MITFilter::MITFilter;
    void apply (float sampleRate, float cutoff, int order, float q);
};

/** A low-pass that closes no further than 50 Hz. */
class LowPassFilter final : public LHPassFilter
{
public:
    LowPassFilter() : LHPassFilter (ResonantButterworth::Kind::lowPass) {}
    void setup (float sampleRate, float cutoff, int order, float q) override;
};

/** A high-pass that closes no further than 100 Hz below half the sample rate. */
class HighPassFilter final : public LHPassFilter
{
public:
    HighPassFilter() : LHPassFilter (ResonantButterworth::Kind::highPass) {}
    void setup (float sampleRate, float cutoff, int order, float q) override;
};

/** A band-pass between two edges. */
class BandPassFilter final : public MITFilter
{
public:
    BandPassFilter() : MITFilter (ResonantButterworth::Kind::bandPass) {}

    void setup (float sampleRate, int order, float lowEdge, float highEdge);
};

}
