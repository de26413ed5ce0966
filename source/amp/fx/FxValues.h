#pragma once

#include <algorithm>
#include <cmath>
#include <utility>

namespace norx
{

/** The seconds in which the effects glide to a level that was changed. */
inline constexpr double fxGlideSeconds = 0.02;

/** From 0 to 1 without a corner at either end. */
inline float smoothStep (float part) { return part * part * (3.0f - 2.0f * part); }

/** Takes over a value from a preset, a host or a control, held in its range. False when the setting stays as it is:
    the value isn't a number or is no more than the tolerance away. */
inline bool takeValue (float& setting, float value, float lowest, float highest, float tolerance = 0.0f)
{
    if (! std::isfinite (value))
        return false;

    value = std::clamp (value, lowest, highest);
    if (std::abs (value - setting) <= tolerance)
        return false;

    setting = value;
    return true;
}

inline bool takeValue (bool& setting, float value)
{
    const auto on = value > 0.5f;
    return std::exchange (setting, on) != on;
}

/** The same for choices: the value is cut to a whole number. */
inline bool takeValue (int& setting, float value, int lowest, int highest)
{
    auto number = (float) setting;
    if (! takeValue (number, std::trunc (value), (float) lowest, (float) highest))
        return false;

    setting = (int) number;
    return true;
}

}
