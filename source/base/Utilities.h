#pragma once

#include <juce_core/juce_core.h>

#include <cmath>

namespace norx
{

/** UTF-8 text, such as a song title, without the characters that a file name may not hold. */
juce::String decodeUtf8 (const char* text);

/** How many decimals a value needs that moves in such steps. */
constexpr int decimalPlacesFor (double step) noexcept { return step < 0.01 ? 3 : step < 0.1 ? 2 : step < 1.0 ? 1 : 0; }

/** A typed number as the framework reads it, whether its decimals follow a comma or a point, and without separators of
    thousands. Only a field of whole numbers can mean those by a single one ("12,000"), if it has room for so many. Of a
    ratio ("4:1") it is the first number, and "2.5k" are thousands, as on the scale of the equaliser. A unit stays. */
juce::String toPlainNumber (const juce::String& text, double interval, double maximum);

inline double signedLog (double x) noexcept { return std::copysign (std::log (std::abs (x) + 1.0), x); }

/** From a (t = 0) to b (t = 1) along a logarithmic curve: the shape of a bend between two points. */
inline double signedLogInterpolate (double a, double b, double t) noexcept
{
    return std::exp ((signedLog (b) - signedLog (a)) * t + signedLog (a)) - 1.0;
}

}
