#pragma once

#include "amp/nodes/QvOverSamplingProcessor.h"
#include "amp/stages/ANModel.h"
#include "amp/stages/FilterChain.h"
#include "amp/stages/knobs/MasterControl.h"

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

}
