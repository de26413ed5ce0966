#pragma once

#include "base/PitchRatioTable.h"

#include <cmath>

namespace norx
{

/** The frequency ratio of an interval in semitones. Within two octaves it is looked up, in steps of a cent. */
inline float ratioOfSemitones (float semitones) noexcept
{
    const auto cents = (int) (semitones * 100.0f);
    return std::abs (semitones) <= (float) maxPitchTableCents / 100.0f ? pitchRatioTable[maxPitchTableCents + cents]
                                                                       : std::exp2 (semitones / 12.0f);
}

}
