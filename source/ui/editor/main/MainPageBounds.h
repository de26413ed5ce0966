#pragma once

#include "ui/kit/Bounds.h"

/** The main page, 1280 x 310. */
namespace norx::MainPageBounds
{

inline constexpr Bounds sustain { 141, 85, 30, 30 }, palmMute { 177, 85, 30, 30 }, naturalHarmonic { 159, 52, 30, 30 },
    pinchHarmonic { 105, 85, 30, 30 }, slideInOut { 195, 52, 30, 30 }, legatoSlide { 213, 85, 30, 30 },
    hammerOnPullOff { 249, 85, 30, 30 }, slideGuitar { 267, 52, 30, 30 },

    panKnob { 510, 57, 54, 58 }, panValue { 508, 128, 50, 20 }, doublingKnob { 576, 57, 54, 58 },
    doublingValue { 574, 128, 60, 20 }, doublingSwitch { 636, 71, 26, 26 }, capoKnob { 678, 57, 54, 58 },
    capoValue { 676, 128, 60, 20 }, capoLogic { 738, 71, 26, 26 }, fingerNoise { 926, 71, 26, 26 },

    soundMode { 327, 71, 26, 26 }, playMode { 982, 51, 52, 34 }, autoLegato { 982, 83, 52, 34 },
    openStringFirst { 1032, 51, 52, 34 }, strokeNoise { 1032, 83, 52, 34 },

    pitchBend { 54, 202, 11, 66 }, vibrato { 95, 202, 11, 66 }, keyboard { 180, 169, 980, 133 },
    holdPedal { 1219, 203, 22, 65 }, outputMeter { 1190, 36, 30, 97 },

    captions { 373, 25, 712, 20 };

/** Microphone 1, microphone 2, master. */
constexpr Bounds levelFader (int i) { return { 387 + 40 * i, 47, 13, 74 }; }
constexpr Bounds levelValue (int i) { return { 376 + 40 * i, 128, 35, 20 }; }

/** Release noise, effect noise, finger noise. */
constexpr Bounds noiseFader (int i) { return { 809 + 40 * i, 47, 13, 74 }; }
constexpr Bounds noiseValue (int i) { return { 798 + 40 * i, 128, 35, 20 }; }

}
