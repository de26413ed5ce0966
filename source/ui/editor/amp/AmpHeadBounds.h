#pragma once

#include "ui/kit/Bounds.h"

/** The amplifiers' faceplates, 1068 x 529 each. */
namespace norx::AmpHeadBounds
{

inline constexpr int width = 1068, height = 529;

namespace Delight57
{
inline constexpr Bounds preOverdrive { 306, 330, 30, 30 }, power { 353, 330, 30, 30 }, lamp { 397, 323, 44, 44 };
/** Tone, gain, master. */
constexpr Bounds knob (int i) { return { 447 + 79 * i, 307, 77, 77 }; }
}

/** 65 Twang and 65 Delight. */
namespace Twin65
{
inline constexpr Bounds bright { 242, 105, 16, 38 }, preOverdrive { 529, 105, 16, 38 }, power { 737, 105, 16, 38 },
    lamp { 889, 94, 40, 40 };
/** Volume, treble, middle, bass; then three more behind the second switch. */
constexpr Bounds knob (int i) { return { i < 4 ? 269 + 56 * i : 556 + 56 * (i - 4), 86, 57, 58 }; }
}

namespace Jazz120
{
inline constexpr Bounds bright { 210, 149, 27, 45 }, lamp { 873, 162, 23, 23 }, power { 926, 159, 26, 28 };
/** Volume, treble, middle, bass, master, distortion; speed, depth, chorus. */
constexpr Bounds knob (int i) { return { i < 6 ? 240 + 59 * i : 607 + 59 * (i - 6), 144, 53, 53 }; }
}

namespace Lead800
{
inline constexpr Bounds power { 119, 319, 36, 42 }, preOverdrive { 175, 319, 36, 42 };
/** Presence, bass, middle, treble, master, preamp. */
constexpr Bounds knob (int i) { return { 414 + 70 * i, 321, 49, 49 }; }
}

/** Metal Treble and Metal Double: channel 3 to the left, channel 1 to the right. */
namespace Metal
{
inline constexpr Bounds power { 73, 318, 40, 40 }, lamp { 122, 316, 44, 44 };
constexpr Bounds channelLamp (int channel) { return { 935 - 209 * channel, 326, 16, 16 }; }
constexpr Bounds channelButton (int channel) { return { 931 - 209 * channel, 304, 23, 21 }; }
constexpr Bounds modeSwitch (int i) { return { 513 + 209 * i, 356, 23, 21 }; }

/** Presence, master, gain of the three channels; then bass, middle, treble of each. */
constexpr Bounds knob (int i)
{
    const int column = i % 9;
    return { 347 + 56 * column + 41 * (column / 3), i < 9 ? 293 : 352, 38, 44 };
}
}

}
