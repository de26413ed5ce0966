#pragma once

#include "dsp/curves/CurveLookupTable.h"

namespace norx
{

/** How the tubes of the rectifier amplifier clip: one curve for each half of a stage's swing. Made when the first
    amplifier is built and only read afterwards. */
struct ClipCurves
{
    CurveLookupTable ch1GainNegative, ch1GainPositive, ch3V1aNegative, ch3V1aPositive, ch3V2aNegative, ch3V2aPositive,
        interStageNegative, interStagePositive;

    static const ClipCurves& get();
};

}
