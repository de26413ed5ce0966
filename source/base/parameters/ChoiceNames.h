#pragma once

#include <iterator>

namespace norx
{

/** The names of choices, by the values of their parameters. Songs and presets hold them: they stay as they are. */
inline constexpr const char* amplifierNames[] = { "57 Tweed", "65 Twang",     "65 Delight", "Jazz 120",
                                                  "Lead 800", "Metal Treble", "Mesa Double" };

/** Gain lifts what is soft: before each of these amplifiers, a noise that shall stay as far below the notes takes so many
    times the decibels. */
inline constexpr float amplifierDistances[] = { 1.0f, 1.0f, 1.0f, 1.0f, 1.6f, 1.75f, 1.7f };
static_assert (std::size (amplifierDistances) == std::size (amplifierNames));

inline constexpr const char* pedalNames[] = { "delux", "champ", "ts808", "bossHm2" };
inline constexpr const char* microphoneNames[] = { "Dyn57",   "Dyn421", "Con87",  "Con414",
                                                   "Con414s", "Dyn609", "Rib121", "Rib160" };
inline constexpr const char* cabinetNames[] = { "1x12-57D", "2x12-65T", "1x12-65D", "2x12-120",
                                                "4x12-60A", "4x12-60B", "4x12-Ro",  "4x12-Ri" };
inline constexpr const char* soundModeNames[] = { "Stereo", "DI" };

}
