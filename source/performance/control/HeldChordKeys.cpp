#include "performance/control/HeldChordKeys.h"

#include <algorithm>
#include <utility>

namespace norx
{

static constexpr double shortestPause = 150.0;       // between two chords
static constexpr double longestOverlap = 100.0;
static constexpr double slowestLift = 50.0;          // of a hand that leaves the keys
static constexpr double quickestFinger = 5.0;        // to strike the same key again
static constexpr double never = -1.0e9;

bool HeldChordKeys::press (int key, double now)
{
    const auto before = remove (key);
    size -= before == Part::latest;
    const auto isKey = [key] (int other) { return other == key; };
    if (before != Part::none || (justReleased.find (isKey) != nullptr && now - lastRelease < quickestFinger))
        struckAgain.push (key);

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
    // A sequencer's notes may overlap on one key, and some hosts end the first where the second begins: the key stays
    // down until the second has ended, too.
    const auto* again = struckAgain.find ([key] (int other) { return other == key; });
    if (again != nullptr)
    {
        struckAgain.remove ((size_t) (again - struckAgain.begin()));
        if (now - lastPress <= longestOverlap)
            return Release::plain;
    }

    if (now - std::exchange (lastRelease, now) > quickestFinger)
        justReleased.clear();
    justReleased.push (key);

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
