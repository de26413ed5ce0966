#pragma once

#include <algorithm>
#include <atomic>
#include <chrono>
#include <limits>
#include <utility>

namespace norx
{

/** How far a host is ahead of the clock. Audio thread; all times are in seconds. */
class HostPace
{
public:
    static constexpr auto forever = std::numeric_limits<double>::infinity();

    /** The time on a clock that stands still while an instance, this one or another, keeps an export waiting. */
    static double now() noexcept { return getTime() - pauses; }

    /** Stands around whatever keeps an export waiting. */
    struct Pause
    {
        ~Pause() { pauses += getTime() - start; }
        const double start = getTime();
    };

    /** Once for each block: its length, and when it comes. Nobody who plays live is far ahead: the host exports. */
    bool isFarAhead (double length, double time) noexcept
    {
        // Time counts double: a sound card's clock may go a little faster than this one, for hours.
        const auto spare = std::clamp (ahead - 2.0 * (time - last), 0.0, 2.0);
        last = time;
        patience = time + (spare - longestGo) / 2.0;
        ahead = spare + length;
        return ahead > 0.75;
    }

    /** Until then the block may wait without being late, also when it is played live: the host has computed ahead. */
    double getPatience() const noexcept { return patience; }

private:
    /** Some hosts cut the sound card's blocks into small ones, and have no time to spare before the last of them. */
    static constexpr double longestGo = 0.2;

    static double getTime() noexcept
    {
        return std::chrono::duration<double> (std::chrono::steady_clock::now().time_since_epoch()).count();
    }

    static inline std::atomic<double> pauses { 0.0 };
    double ahead = 0.0, last = 0.0, patience = 0.0;
};

}
