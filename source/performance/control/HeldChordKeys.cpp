#include "performance/control/HeldChordKeys.h"

#include <algorithm>
#include <utility>

namespace norx
{

static constexpr double shortestPause = 150.0;       // between two chords
static constexpr double longestOverlap = 100.0;
static constexpr double slowestLift = 50.0;          // of a hand that leaves the keys
static constexpr double never = -1.0e9;

bool HeldChordKeys::press (int key, double now)
{
    remove (key);
    const auto pause = now - std::exchange (lastPress, now);
    const bool isChordHeld = size > 1 || ! older.empty();    // else a slow arpeggio may only have begun
    const bool isNewChord = latest.empty() || (isChordHeld && pause >= std::max (shortestPause, 3.0 * longestPause));
    if (isNewChord)
    {
        for (const int held : latest)
            older.push (held);
        latest.clear();
        size = 0;
    }
    longestPause = size == 0 ? 0.0 : std::max (longestPause, pause);
    lastCorrection = never;
    latest.push (key);
    ++size;
    return isNewChord;
}

HeldChordKeys::Release HeldChordKeys::release (int key, double now)
{
    switch (remove (key))
    {
        case Part::older:
            if ((int) latest.size() < size || (now - lastPress > longestOverlap && now - lastCorrection > slowestLift))
                break;
            lastCorrection = now;
            return Release::leavesOldChord;

        case Part::latest:
            if (now - std::exchange (lastCorrection, never) < slowestLift)
                return Release::handLeaves;
            break;

        case Part::none: break;
    }
    return Release::plain;
}

HeldChordKeys::Part HeldChordKeys::remove (int key)
{
    const auto before = std::pair (older.size(), latest.size());
    for (auto* keys : { &older, &latest })
        keys->removeIf ([key] (int held) { return held == key; });
    return older.size() < before.first ? Part::older : latest.size() < before.second ? Part::latest : Part::none;
}

}
