#pragma once

#include "amp/ANModel.h"
#include "amp/FilterChain.h"
#include "amp/MasterControl.h"
#include "amp/QvOverSamplingProcessor.h"

namespace norx
{

/** A soft overdrive with much of the middle. */
class PedalDeluxe5E3 final : public AmpProcessor
{
public:
    PedalDeluxe5E3();

    /** The knob carries the clipper that it drives. */
    struct DriveControl final : SingleValueControl
    {
        DriveControl();

        QvAmpGainWrap gain;
        ANModel clipper;
    };

    DriveControl drive;
    MasterControl level;

private:
    FilterChain preEq;
    QvOverSamplingProcessor oversampler { drive };
};

} // namespace norx
