#include "sampler/ClockList.h"

#include <algorithm>

namespace norx
{

ClockList::ClockList() { clocks.reserve (256); }

bool ClockList::contains (const QvClock& clock) const noexcept
{
    return std::find (clocks.begin(), clocks.end(), &clock) != clocks.end();
}

void ClockList::add (QvClock& clock)
{
    if (! contains (clock))
        clocks.push_back (&clock);
}

void ClockList::remove (QvClock& clock)
{
    const auto place = std::find (clocks.begin(), clocks.end(), &clock);
    if (place == clocks.end())
        return;

    *place = nullptr;
    clock.stop();
    if (clock.autoDelete)
        delete &clock;
}

void ClockList::removeAll()
{
    for (size_t i = 0; i < clocks.size(); ++i)
        if (clocks[i] != nullptr)
            remove (*clocks[i]);
}

void ClockList::tick()
{
    if (clocks.empty())
        return;

    for (size_t i = 0; i < clocks.size(); ++i)
    {
        auto* clock = clocks[i];
        if (clock == nullptr)
            continue;

        // A clock may remove itself while it fires, and is then gone.
        const auto isFinished = clock->tick();
        if (clocks[i] == clock && (isFinished || ! clock->active))
            remove (*clock);
    }
    std::erase (clocks, nullptr);
}

int ClockList::getQuietTicks (int limit) const noexcept
{
    for (const auto* clock : clocks)
    {
        if (clock == nullptr)
            continue;
        if (! clock->active)
            return 0;

        // One tick less than the quotient says: sums round.
        const auto ticks = (clock->nextFire() - clock->position) / *clock->step - 1.0;
        if (! (ticks > 0.0))
            return 0;
        limit = (int) std::min ((double) limit, ticks);
    }
    return limit;
}

}
