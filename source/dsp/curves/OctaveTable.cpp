/*
 * Samples the given function at evenly spaced bit patterns and stores what lies between them as
 * straight pieces.
 */
#include "dsp/curves/OctaveTable.h"

namespace norx
{

OctaveTable::OctaveTable (float lowestMagnitude, float highestMagnitude, const std::function<double (double)>& function)
    : lowest (std::bit_cast<std::uint32_t> (lowestMagnitude)), highest (std::bit_cast<std::uint32_t> (highestMagnitude))
{
    pieces.reserve ((highest - lowest) / pieceWidth + 1);
    auto start = function (lowestMagnitude);
    for (auto bits = lowest; bits < highest; bits += pieceWidth)
    {
        const auto end = function (std::bit_cast<float> (bits + pieceWidth));
        pieces.push_back ({ (float) start, (float) ((end - start) / pieceWidth) });
        start = end;
    }
    // The clamped top end falls into a piece of its own: from 1 to 2 there are 256 pieces and this
    // flat one.
    pieces.push_back ({ (float) start, 0.0f });
}

}
