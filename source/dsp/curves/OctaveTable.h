#pragma once

#include <algorithm>
#include <bit>
#include <cstdint>
#include <functional>
#include <vector>

namespace norx
{

/** A function of a magnitude, in 256 straight pieces an octave. The bits of a float are its octave and its place in it,
    so that a curve in dB is read without a logarithm. A power of the magnitude is met within 0.00004 dB. */
class OctaveTable
{
public:
    /** The ends are powers of two. */
    OctaveTable (float lowestMagnitude, float highestMagnitude, const std::function<double (double)>& function);

    /** The sign doesn't count. Beyond the ends their values hold. */
    float operator() (float x) const noexcept
    {
        const auto place = std::clamp (std::bit_cast<std::uint32_t> (x) & ~signBit, lowest, highest) - lowest;
        const auto& piece = pieces[place / pieceWidth];
        return piece.start + piece.slope * (float) (place % pieceWidth);
    }

private:
    static constexpr std::uint32_t signBit = 1u << 31, pieceWidth = (1u << 23) / 256;

    struct Piece
    {
        float start, slope;
    };

    std::uint32_t lowest, highest; // as bits
    std::vector<Piece> pieces;
};

}
