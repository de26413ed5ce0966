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

    static double now() noexcept
    {
        return std::chrono::duration<double> (std::chrono::steady_clock::now().time_since_epoch()).count();
    }

    /** Stands around whatever keeps an export waiting. */
    struct Pause
    {
        ~Pause() { pauses += now() - start; }
        const double start = now();
    };

    /** How long this instance and others have kept exports waiting until now. */
    static double getPauses() noexcept { return pauses; }

    /** Once for each block: its length, when it comes, and the pauses until then. Nobody who plays live is far ahead: the
        host exports. */
    bool isFarAhead (double length, double time, double paused) noexcept
    {
        // An export is no slower for them. But who plays live while another instance exports gains nothing by them.
        const auto pause = ahead > longestGo ? paused - lastPaused : 0.0;
        const auto spare = std::clamp (ahead - timeCounts * (time - last - pause), 0.0, 1.0);
        last = time;
        lastPaused = paused;
        deadline = time + (spare - longestGo) / timeCounts;
        ahead = spare + length;
        return ahead > 0.75;
    }

    /** Until then the block may wait without being late, also when it is played live: the host has computed ahead. */
    double getDeadline() const noexcept { return deadline; }

private:
    /** Some hosts cut the sound card's blocks into small ones, and have no time to spare before the last of them. */
    static constexpr double longestGo = 0.05;

    /** Time counts a little more than it lasts: a sound card's clock may be faster than this one, for hours. Not much more:
        the export of a large song may hardly be faster than playing it. */
    static constexpr double timeCounts = 1.25;

    static inline std::atomic<double> pauses { 0.0 };
    double ahead = 0.0, last = 0.0, lastPaused = 0.0, deadline = 0.0;
};

}
