#pragma once

#include <cstdint>

namespace norx
{

/** Play positions and speeds: frames with 32 binary places. They add up exactly, so that the sound doesn't depend on
    how a host cuts its blocks. */
using PlayPosition = std::uint64_t;

inline PlayPosition toPlayPosition (double frames) noexcept { return (PlayPosition) (frames * 4294967296.0); }
inline std::int64_t wholeFrames (PlayPosition p) noexcept { return (std::int64_t) (p >> 32); }

/** Reads a recording between its frames: a cubic through four of them, made for the 2x oversampled sound of recorded
    instruments. Whole positions give the recorded value itself. */
namespace interpolator
{
/** One value at a position inside the frames. Reads one frame before the position and two after it. */
float at (const float* frames, PlayPosition position) noexcept;

/** `count` values from a position on, `speed` apart. */
void process (const float* frames, PlayPosition position, PlayPosition speed, float* destination, int count) noexcept;
}

}
