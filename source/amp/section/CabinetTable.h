#pragma once

namespace norx
{

inline constexpr int numCabinets = 8, numMicrophones = 8;

/** How loud a microphone channel plays its cabinet and microphone, in dB. */
inline constexpr float cabinetGains[numCabinets][numMicrophones] {
    //                Dyn57  Dyn421  Con87  Con414  Con414s  Dyn609  Rib121  Rib160
    /* 1x12-57D */ { 9, 9, 9, 9, 9, 9, 9, 9 },
    /* 2x12-65T */ { 6, 6, 6, 6, 6, 6, 6, 6 },
    /* 1x12-65D */ { 6, 6, 6, 6, 6, 6, 6, 6 },
    /* 2x12-120 */ { 10, 9, 9, 9, 9, 10, 9, 10 },
    /* 4x12-60A */ { 9, 9, 9, 9, 9, 9, 9, 9 },
    /* 4x12-60B */ { 9, 9, 9, 9, 9, 9, 9, 9 },
    /* 4x12-Ro  */ { 6, 9, 9, 9, 9, 9, 9, 9 },
    /* 4x12-Ri  */ { 9, 9, 9, 9, 9, 9, 9, 9 }
};

}
