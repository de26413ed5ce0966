#include "sampler/voices/Interpolator.h"

#include <algorithm>
#include <cstring>

namespace norx::interpolator
{

// Four values at a time. The compiler turns this type into the processor's vector instructions.
using Float4 = float __attribute__ ((vector_size (16)));
using Int4 = std::int32_t __attribute__ ((vector_size (16)));

namespace
{
constexpr PlayPosition whole = 1ull << 32;

template <typename T>
T cubic (T before, T y0, T y1, T after, T fraction) noexcept
{
    const auto z = fraction - 0.5f;
    const auto even1 = y1 + y0, odd1 = y1 - y0, even2 = after + before, odd2 = after - before;
    const auto c0 = even1 * 0.45868972f + even2 * 0.04131402f;
    const auto c1 = odd1 * 0.48068026f + odd2 * 0.17577925f;
    const auto c2 = even1 * -0.246185f + even2 * 0.24614027f;
    const auto c3 = odd1 * -0.36030924f + odd2 * 0.10174986f;
    return ((c3 * z + c2) * z + c1) * z + c0;
}

Float4 load (const float* frames) noexcept
{
    Float4 v;
    std::memcpy (&v, frames, sizeof (v));
    return v;
}

std::int32_t fractionBits (PlayPosition p) noexcept { return (std::int32_t) ((std::uint32_t) p >> 8); }
constexpr float fractionScale = 1.0f / 16777216.0f;
}

float at (const float* frames, PlayPosition position) noexcept
{
    const auto* y = frames + wholeFrames (position);
    const auto fraction = fractionBits (position);
    return fraction == 0 ? *y : cubic (y[-1], y[0], y[1], y[2], (float) fraction * fractionScale);
}

void process (const float* frames, PlayPosition position, PlayPosition speed, float* destination, int count) noexcept
{
    if (speed == whole && fractionBits (position) == 0)
    {
        std::copy_n (frames + wholeFrames (position), count, destination);
        return;
    }

    int i = 0;
    for (; i + 4 <= count; i += 4, position += 4 * speed)
    {
        const PlayPosition positions[] { position, position + speed, position + 2 * speed, position + 3 * speed };
        const auto row = [&] (int lane) { return load (frames + wholeFrames (positions[lane]) - 1); };
        const Float4 rows[] { row (0), row (1), row (2), row (3) };
        const Int4 bits { fractionBits (positions[0]), fractionBits (positions[1]), fractionBits (positions[2]),
                          fractionBits (positions[3]) };

        // Four times four neighbours become the four columns before, y0, y1 and after.
        const auto a = __builtin_shufflevector (rows[0], rows[1], 0, 4, 1, 5);
        const auto b = __builtin_shufflevector (rows[2], rows[3], 0, 4, 1, 5);
        const auto c = __builtin_shufflevector (rows[0], rows[1], 2, 6, 3, 7);
        const auto d = __builtin_shufflevector (rows[2], rows[3], 2, 6, 3, 7);
        const auto before = __builtin_shufflevector (a, b, 0, 1, 4, 5);
        const auto y0 = __builtin_shufflevector (a, b, 2, 3, 6, 7);
        const auto y1 = __builtin_shufflevector (c, d, 0, 1, 4, 5);
        const auto after = __builtin_shufflevector (c, d, 2, 3, 6, 7);

        const auto between = cubic (before, y0, y1, after, __builtin_convertvector (bits, Float4) * fractionScale);
        const Float4 values = bits == 0 ? y0 : between;
        std::memcpy (destination + i, &values, sizeof (values));
    }
    for (; i < count; ++i, position += speed)
        destination[i] = at (frames, position);
}

}
