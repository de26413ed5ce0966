#pragma once

#include "amp/stages/QvAmpCompressorBasic.h"
#include "dsp/filters/BandSplitter.h"

#include <array>
#include <memory>

namespace norx
{

/** Splits its input into bands, runs every band through a nonlinear model between that model's gains, and sums them.
    A single band gets the whole signal; without bands the signal passes. */
class MultiBandDist final : public AmpProcessor
{
public:
    /** While building: up to four bands, from the lowest to the highest. The model stays its owner's. */
    void addBand (QvAmpCompressorBasic& model, float lowEdge, float highEdge);

    void process (const Block&) override;
    void reset() override;

private:
    void rateChanged() override;

    struct Band
    {
        QvAmpCompressorBasic& model;
        std::array<float, maxBlockSize> left {}, right {};
    };

    BandSplitter splitter;
    std::vector<std::unique_ptr<Band>> bands;
};

}
