#pragma once

#include "riff/model/RiffElement.h"

namespace norx
{

inline constexpr int accentVelocity = 127;

/** A plain note pops at the highest velocity, and only there. Other articulations stay. */
constexpr int articulationFor (int velocity, int articulation)
{
    if (articulation > RiffArticulation::pop)
        return articulation;

    return velocity == accentVelocity ? RiffArticulation::pop : RiffArticulation::sustain;
}

}
