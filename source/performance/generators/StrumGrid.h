#pragma once

#include "base/engine/KeySwitches.h"

#include <array>

namespace norx
{

/** The strum grid: its lanes from top to bottom, each a key of strum mode, and the step lengths of its signatures. */
struct StrumLane
{
    int note;
    const char* name;
    const char* strokeType;
};

// clang-format off
inline constexpr std::array<StrumLane, 14> strumLanes
{{
    { StrumKey::mutedUp,            "Up",          "U.Stroke" },
    { StrumKey::mutedDownOnTreble,  "Down Treble", "D.Stroke" },
    { StrumKey::mutedDownFromBass,  "Down Bass",   "D.Stroke" },
    { StrumKey::silentMute,         "Mute 2",      "Mute" },
    { StrumKey::mute,               "Mute 1",      "Mute" },
    { StrumKey::up,                 "Up",          "U.Stroke" },
    { StrumKey::downOnTreble,       "Down Treble", "D.Stroke" },
    { StrumKey::downFromBass,       "Down Bass",   "D.Stroke" },
    { StrumKey::strings[5],         "Str 1",       "Single" },
    { StrumKey::strings[4],         "Str 2",       "Single" },
    { StrumKey::strings[3],         "Str 3",       "Single" },
    { StrumKey::strings[2],         "Str 4",       "Single" },
    { StrumKey::strings[1],         "Str 5",       "Single" },
    { StrumKey::strings[0],         "Str 6",       "Single" },
}};
// clang-format on

struct StrumSignature
{
    int stepsPerPattern;
    int baseTicks;             // length of the shortest step, 480 ticks to a quarter note
};

/** In the order of timeSignatures. */
// clang-format off
inline constexpr std::array<StrumSignature, 11> strumSignatures
{{
    { 8, 30 }, { 12, 30 }, { 16, 30 }, { 12, 30 }, { 12, 20 }, { 9, 20 },
    { 16, 30 }, { 16, 30 }, { 16, 30 }, { 16, 30 }, { 16, 20 },
}};
// clang-format on

// The names stand in riff files.
inline constexpr std::array<const char*, 4> strumDirectionNames { "Down", "Up", "Mute2", "Mute1" };
inline constexpr std::array<const char*, 2> strumReleaseNames { "strummerRel", "settingsRel" };

inline constexpr std::array<const char*, 2> chordPageNames { "1 - 12", "13 - 24" };

}
