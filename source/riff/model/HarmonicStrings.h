#pragma once

namespace norx
{

/** The strings on which a natural harmonic can be written. */
struct HarmonicStrings
{
    int usual = -1, other = -1;                          // -1: none

    bool includes (int string) const { return string >= 0 && (string == usual || string == other); }
};

HarmonicStrings getHarmonicStrings (int pitchLane);

}
