#include "base/PitchRatioTable.h"

#include <cmath>
#include <mutex>

namespace norx
{

float pitchRatioTable[2 * maxPitchTableCents + 1];

void buildPitchRatioTable()
{
    static std::once_flag built;
    std::call_once (built, [] {
        for (int cents = -maxPitchTableCents; cents <= maxPitchTableCents; ++cents)
            pitchRatioTable[cents + maxPitchTableCents] = std::exp2 ((float) cents / 1200.0f);
    });
}

}
