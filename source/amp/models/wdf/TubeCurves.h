#pragma once

#include "amp/models/wdf/TubeParameters.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstddef>
#include <cstdint>

/** The two curves of the triode's law in cubic pieces, which meet in value and slope: logarithms and powers would cost
    more than the rest of an amplifier. The compiler computes them. They are met within a billionth. */
namespace norx::tubeCurves
{

struct Point
{
    double value, slope;
};

/** In the distance from the piece's start. */
struct Piece
{
    constexpr Piece() = default;

    constexpr Piece (Point start, Point end, double width) : a (start.value), b (start.slope)
    {
        const auto mean = (end.value - start.value) / width;
        c = (3.0 * mean - 2.0 * start.slope - end.slope) / width;
        d = (start.slope + end.slope - 2.0 * mean) / (width * width);
    }

    constexpr double valueAt (double t) const noexcept { return (a + b * t) + t * t * (c + d * t); }
    constexpr double slopeAt (double t) const noexcept { return b + t * (2.0 * c + 3.0 * d * t); }

    double a = 0.0, b = 0.0, c = 0.0, d = 0.0;
};

/** x to the power of the tube's exponent, which is close to 1: a table of the factor that x is missing. The upper bits
    of a number are its octave and its place in it. */
class Power
{
public:
    constexpr Power()
    {
        for (std::size_t i = 0; i < pieces.size(); ++i)
        {
            const auto start = startOf (lowestPlace + i), end = startOf (lowestPlace + i + 1);
            pieces[i] = { factorAt (start), factorAt (end), end - start };
        }
    }

    constexpr Point operator() (double x) const noexcept
    {
        const auto held = std::max (lowest, std::min (highest, x));     // inside even for a NaN
        const auto place = std::bit_cast<std::uint64_t> (held) >> placeShift;
        const auto factor = pieces[place - lowestPlace].valueAt (held - startOf (place));
        return { x * factor, TubeParameters::ex * factor };
    }

private:
    static constexpr int placeShift = 47;       // 32 pieces an octave
    static constexpr double lowest = 0x1p-14, highest = 0x1.fffffp11;
    static constexpr auto lowestPlace = std::bit_cast<std::uint64_t> (lowest) >> placeShift,
                          highestPlace = std::bit_cast<std::uint64_t> (highest) >> placeShift;

    static constexpr double startOf (std::uint64_t place) { return std::bit_cast<double> (place << placeShift); }

    static constexpr Point factorAt (double x)
    {
        const auto factor = std::pow (x, TubeParameters::ex - 1.0);
        return { factor, (TubeParameters::ex - 1.0) * factor / x };
    }

    std::array<Piece, highestPlace - lowestPlace + 1> pieces;
};

inline constexpr Power power;

/** ln (1 + e^x) to the same power: how the tube opens. */
class Opening
{
public:
    constexpr Opening()
    {
        for (std::size_t i = 0; i < pieces.size(); ++i)
        {
            const auto start = (double) i / perUnit - range;
            pieces[i] = { pointAt (start), pointAt (start + 1.0 / perUnit), 1.0 / perUnit };
        }
    }

    Point operator() (double x) const noexcept
    {
        if (x >= range)
            return power (x);

        const auto distance = std::max (-range, x) + range;             // here too
        const auto index = (int) (distance * perUnit);
        const auto& piece = pieces[(std::size_t) index];
        const auto t = distance - index * (1.0 / perUnit);
        return { piece.valueAt (t), piece.slopeAt (t) };
    }

private:
    static constexpr double range = 20.0;
    static constexpr int perUnit = 32;

    static constexpr Point pointAt (double x)
    {
        const auto e = std::exp (x), logarithm = std::log1p (e);
        const auto value = std::pow (logarithm, TubeParameters::ex);
        return { value, TubeParameters::ex * value / logarithm * e / (1.0 + e) };
    }

    std::array<Piece, (std::size_t) (2 * range) * perUnit + 1> pieces;   // one more: a sum may round up
};

inline constexpr Opening opening;

}
