#pragma once

#include <cmath>

namespace norx
{

/** The level below which everything is silence, in dB. */
inline constexpr float silenceDb = -100.0f;

/** The linear gain of a level in dB: 0 from -100 dB downwards. */
inline float gainFromDecibels (float decibels)
{
    return decibels > silenceDb ? std::pow (10.0f, decibels * 0.05f) : 0.0f;
}

/** The level of a linear gain in dB, never below -100. */
inline float decibelsFromGain (float gain)
{
    return gain > 0.0f ? std::fmax (20.0f * std::log10 (gain), silenceDb) : silenceDb;
}

}
