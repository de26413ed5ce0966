#pragma once

namespace norx
{

inline constexpr int maxPitchTableCents = 2400;

/** Entry 2400 + c is the frequency ratio of c cents. Read-only once buildPitchRatioTable has run. */
extern float pitchRatioTable[2 * maxPitchTableCents + 1];

/** Fills the table the first time it is called in the process: the processor's constructor does. */
void buildPitchRatioTable();

}
