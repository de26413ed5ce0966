#pragma once

#include "base/engine/QvClock.h"

#include <vector>

namespace norx
{

/** The running clocks of an engine, in the order in which they were started. Clocks may be added and removed while
    they are ticked. Audio thread. */
class ClockList
{
public:
    ClockList();

    void add (QvClock& clock);               // unless it is listed
    void remove (QvClock& clock);            // stops it, and deletes it when it asks for that
    void removeAll();

    /** One sample: clocks that are due fire, finished ones go. */
    void tick();

    /** How many further ticks, up to the limit, in which surely no clock fires. */
    int getQuietTicks (int limit) const noexcept;

private:
    bool contains (const QvClock& clock) const noexcept;

    std::vector<QvClock*> clocks;            // null: removed while ticking
};

}
