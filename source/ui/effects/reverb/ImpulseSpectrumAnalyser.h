#pragma once

#include "amp/fx/ImpulseResponse.h"
#include "dsp/curves/CurveLookupTable.h"

namespace norx::ImpulseSpectrumAnalyser
{

inline constexpr int numSlices = 9;

/** Spectra of the left channel after 5, 10, ... 45 % of its length, as dB over Hz. The loudest place of all reads
    -25 dB, unless the response is all but silent. */
std::vector<CurveLookupTable> analyse (const ImpulseResponse&);

}
