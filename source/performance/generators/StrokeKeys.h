#pragma once

#include "performance/generators/QvStrummer.h"

namespace norx
{

/** The keys of strum mode that strike or mute the chord, whoever presses them: the player or a strum pattern. */
struct StrokeKey
{
    int key;
    QvStrummer::Direction direction;
    bool muted;
};

inline constexpr std::array<StrokeKey, 6> strokeKeys
{{
    { 72, QvStrummer::downFromBass, false }, { 74, QvStrummer::downOnTreble, false }, { 76, QvStrummer::up, false },
    { 79, QvStrummer::downFromBass, true },  { 81, QvStrummer::downOnTreble, true },  { 83, QvStrummer::up, true }
}};

inline constexpr int muteStrokeKey = 77, silentStrokeKey = 78;

/** One string of the chord, low E first. */
inline constexpr std::array<int, ChordShape::numStrings> stringKeys { 62, 64, 65, 67, 69, 71 };

}
