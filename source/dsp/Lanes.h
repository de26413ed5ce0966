#pragma once

namespace norx
{

/** Numbers that are computed side by side, in one register of any 64-bit processor. They take the usual operators, also
    with a plain number, and [] for a single lane; every lane gets the result that it would get alone. */
using StereoSample = double __attribute__ ((vector_size (16)));     // left, right
using FourFloats = float __attribute__ ((vector_size (16)));

} // namespace norx
