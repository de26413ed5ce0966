#pragma once

#include "ui/kit/looks/Palette.h"

namespace norx
{

/** In the order of the point icons. The echo's taps count from the first, the equaliser's bands from the second. */
// clang-format off
inline constexpr Palette::Argb pointColours[] =
{
    Palette::accent, { 0xffecb400 }, { 0xff00ecb4 }, { 0xffb0ec00 }, Palette::red,
    { 0xff7800ec },  { 0xff003aec }, { 0xffec00b0 }, { 0xffec3c00 }
};
// clang-format on

/** The compressor's curve and the reverb's spectra. */
inline constexpr Palette::Argb curveColour { 0xff00b0ee };

}
