#pragma once

namespace norx
{

/** By the values of their parameters. */
inline constexpr const char* microphoneNames[] = { "Dyn57", "Dyn421", "Con87", "Con414", "Con414s", "Dyn609", "Rib121",
                                                   "Rib160" };
inline constexpr const char* cabinetNames[] = { "1x12-57D", "2x12-65T", "1x12-65D", "2x12-120", "4x12-60A", "4x12-60B",
                                                "4x12-Ro", "4x12-Ri" };

}
