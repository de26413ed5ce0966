#pragma once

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
    { 83, "Up",          "U.Stroke" },
    { 81, "Down Treble", "D.Stroke" },
    { 79, "Down Bass",   "D.Stroke" },
    { 78, "Mute 2",      "Mute" },
    { 77, "Mute 1",      "Mute" },
    { 76, "Up",          "U.Stroke" },
    { 74, "Down Treble", "D.Stroke" },
    { 72, "Down Bass",   "D.Stroke" },
    { 71, "Str 1",       "Single" },
    { 69, "Str 2",       "Single" },
    { 67, "Str 3",       "Single" },
    { 65, "Str 4",       "Single" },
    { 64, "Str 5",       "Single" },
    { 62, "Str 6",       "Single" },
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
