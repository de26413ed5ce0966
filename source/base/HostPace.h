#pragma once

#include <algorithm>
#include <utility>

namespace norx
{

/** Notices a host that exports without saying so: nobody who plays live is so far ahead of the clock. Audio thread. */
class HostPace
{
public:
    /** Once for each block: its length, and when it comes. Both in seconds. */
    bool isFarAhead (double length, double now) noexcept
    {
        // Time counts double: a sound card's clock may go a little faster than this one, for hours.
        ahead = length + std::clamp (ahead - 2.0 * (now - std::exchange (last, now)), 0.0, 2.0);
        return ahead > 0.75;
    }

private:
    double ahead = 0.0, last = 0.0;
};

}
