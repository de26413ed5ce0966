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
    // down when the first one's end comes. Where no other end is due, that may have been a stab's own: then the key
    // stays in this chord, but not in the next.
    auto& state = keyStates[(size_t) (key - StrumKey::firstChord)];
    state.staysDownUntil = state.notes > 0                      ? now + longestOverlap
                         : now - state.release < quickestFinger ? now + longestRemnant
                                                                : never;
    state.notes = state.notes > 0 ? 2 : 1;

    const auto pause = now - std::exchange (lastPress, now);
    // One key alone may only have begun a chord.
    const bool hasHandLeft = latest.empty() || (! isLatestDown() && (size > 1 || pause > longestRemnant));
    const bool isNewChord = hasHandLeft || (isChordHeld && pause >= std::max (shortestPause, 3.0 * longestPause));
    if (isNewChord)
    {
        for (const int held : latest)
            if (isDown (held))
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
    auto& state = keyStates[(size_t) (key - StrumKey::firstChord)];
    state.release = now;
    --state.notes;
    if (now <= std::exchange (state.staysDownUntil, never))
        return Release::plain;
    state.notes = 0;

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

bool HeldChordKeys::isDown (int key) const { return keyStates[(size_t) (key - StrumKey::firstChord)].notes > 0; }

bool HeldChordKeys::isLatestDown() const
{
    return std::ranges::any_of (latest, [this] (int key) { return isDown (key); });
}

HeldChordKeys::Part HeldChordKeys::remove (int key)
{
    const auto before = std::pair (older.size(), latest.size());
    for (auto* keys : { &older, &latest })
        keys->removeIf ([key] (int held) { return held == key; });
    return older.size() < before.first ? Part::older : latest.size() < before.second ? Part::latest : Part::none;
}

}
