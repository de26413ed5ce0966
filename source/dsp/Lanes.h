#pragma once

namespace norx
{

/** Numbers that are computed side by side, in a register of the processor. They take the usual operators, also
    with a plain number, and [] for a single lane; every lane gets the result that it would get alone. */
using StereoSample = double __attribute__ ((vector_size (16)));     // left, right
using FourDoubles = double __attribute__ ((vector_size (32)));      // two registers where there are no wide ones
using FourFloats = float __attribute__ ((vector_size (16)));

}
