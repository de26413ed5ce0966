#pragma once

#include "ui/kit/Bounds.h"

/** The cabinet view of the amp page, 1280 x 640: the cabinet, a microphone on each side, and a mixer of five channels
    (microphone 1, microphone 2, room, direct, master). */
namespace norx::CabinetBounds
{

inline constexpr Bounds cabinet { 192, 95, 598, 557 }, leftMicrophone { 56, 231, 315, 360 },
    rightMicrophone { 578, 231, 315, 360 }, leftArrow { 55, 300, 22, 38 }, rightArrow { 872, 300, 22, 38 },
    mixer { 940, 210, 340, 380 }, bottomBar { 0, 590, 1280, 50 }, inputMeter { 10, 600, 153, 30 },
    outputMeter { 1117, 600, 153, 30 };

inline constexpr int numChannels = 5;

/** The microphone's, the room's, the direct channel's or the cabinet's picture. */
constexpr Bounds source (int channel) { return { 956 + 65 * channel, 229, 56, 56 }; }
constexpr Bounds name (int channel) { return { 956 + 65 * channel, 288, 56, 26 }; }
constexpr Bounds knob (int channel) { return { 958 + 65 * channel, 320, 52, 59 }; }
constexpr Bounds meter (int channel) { return { 962 + 65 * channel, 388, 43, 129 }; }
constexpr Bounds fader (int channel) { return { 977 + 65 * channel, 382, 13, 142 }; }
constexpr Bounds mute (int channel) { return { 957 + 65 * channel, 530, 26, 26 }; }
constexpr Bounds solo (int channel) { return { 985 + 65 * channel, 530, 26, 26 }; }
constexpr Bounds invert (int channel) { return { 957 + 65 * channel, 557, 26, 26 }; }
constexpr Bounds link (int channel) { return { 985 + 65 * channel, 557, 26, 26 }; }

}
