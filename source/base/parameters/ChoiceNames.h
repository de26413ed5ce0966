#pragma once

namespace norx
{

/** The names of choices, by the values of their parameters. Songs and presets hold them: they stay as they are. */
inline constexpr const char* amplifierNames[] = { "57 Tweed", "65 Twang",     "65 Delight", "Jazz 120",
                                                  "Lead 800", "Metal Treble", "Mesa Double" };
inline constexpr const char* pedalNames[] = { "delux", "champ", "ts808", "bossHm2" };
inline constexpr const char* microphoneNames[] = { "Dyn57",   "Dyn421", "Con87",  "Con414",
                                                   "Con414s", "Dyn609", "Rib121", "Rib160" };
inline constexpr const char* cabinetNames[] = { "1x12-57D", "2x12-65T", "1x12-65D", "2x12-120",
                                                "4x12-60A", "4x12-60B", "4x12-Ro",  "4x12-Ri" };
inline constexpr const char* soundModeNames[] = { "Stereo", "DI" };

}
