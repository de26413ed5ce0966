#pragma once

#include <cmath>

namespace norx
{

/** The plate-current law of the triode, and its grid as a diode with a threshold and a resistance. */
struct TubeParameters
{
    static constexpr double mu = 108.93;
    static constexpr double ex = 0.988;
    static constexpr double kg1 = 389.8;
    static constexpr double kp = 677.7;
    static constexpr double kvb = 10751.0;
    static constexpr double rgk = 2000.0;    // ohms between grid and cathode while the grid conducts
    static constexpr double isat = 1.0e-9;    // amperes

    static double gridThreshold() noexcept { return 0.025 * std::log (10.0 / (rgk * isat) + 1.0); }
};

}
