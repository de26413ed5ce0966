#include "performance/control/HeldChordKeys.h"

#include "base/engine/KeySwitches.h"

#include <algorithm>
#include <utility>

namespace norx
{

static constexpr double shortestPause = 150.0;       // between two chords
static constexpr double longestOverlap = 100.0;
static constexpr double slowestLift = 50.0;          // of a hand that leaves the keys
static constexpr double quickestFinger = 5.0;        // to strike the same key again
static constexpr double longestRemnant = 50.0;       // of a note that was cut short: stabs are longer

bool HeldChordKeys::press (int key, double now)
{
    const bool isChordHeld = size > 1 || ! older.empty() || hasKeptKeys; // else a slow arpeggio may only have begun
    const auto before = remove (key);
    size -= before == Part::latest;

    // A sequencer's notes may overlap on one key, and some hosts end the first where the second begins: the key stays
    // down when the first one's end comes.
    auto& times = keyTimes[(size_t) (key - StrumKey::firstChord)];
    times.staysDownUntil = before != Part::none                 ? now + longestOverlap
                         : now - times.release < quickestFinger ? now + longestRemnant
                                                                : never;

    const auto pause = now - std::exchange (lastPress, now);
    const bool isNewChord = latest.empty() || (isChordHeld && pause >= std::max (shortestPause, 3.0 * longestPause));
    if (isNewChord)
    {
        for (const int held : latest)
            older.push (held);
        latest.clear();
        size = 0;
        hasKeptKeys = false;
    }
    longestPause = size == 0 ? 0.0 : std::max (longestPause, pause);
    lastCorrection = never;
    latest.push (key);
    ++size;
    return isNewChord;
}

HeldChordKeys::Release HeldChordKeys::release (int key, double now)
{
    auto& times = keyTimes[(size_t) (key - StrumKey::firstChord)];
    if (now <= std::exchange (times.staysDownUntil, never))
        return Release::plain;
    times.release = now;

    switch (remove (key))
    {
        case Part::older:
            hasKeptKeys =
                (int) latest.size() < size || (now - lastPress > longestOverlap && now - lastCorrection > slowestLift);
            if (hasKeptKeys)
                break;
            lastCorrection = now;
            return Release::leavesOldChord;

        case Part::latest: // of a single note that was added; several at once are a chord, and this was a stab
            if (now - std::exchange (lastCorrection, never) < slowestLift && size == 1)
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
