#pragma once

#include "base/engine/FixedList.h"

#include <array>

namespace norx
{

/** The chord keys that are down in detect mode, and which of them belong together.

    Who plays legato strikes a chord before the last one has come up. It shows in the pause between them, which is
    longer than those inside a chord, however slowly that was rolled. Times are in milliseconds. Audio thread only. */
class HeldChordKeys
{
public:
    using Keys = FixedList<int, 24>;

    /** True: a new chord begins with this key. */
    bool press (int key, double now);

    enum class Release {
        plain,            // says nothing about the chord
        leavesOldChord,   // the new chord was struck a moment ago: this key was never meant to be in it
        handLeaves        // the whole hand comes up: what looked like an old chord was all one
    };
    Release release (int key, double now);
    void clear() { *this = {}; }

    bool empty() const { return older.empty() && ! isLatestDown(); }

    Keys older;           // of the chords before
    Keys latest;          // of the chord that was struck last, in this order

private:
    enum class Part { none, older, latest };
    Part remove (int key);
    bool isDown (int key) const;
    bool isLatestDown() const;

    static constexpr double never = -1.0e9;
    struct KeyState
    {
        int notes = 0;        // that haven't ended
        double release = never, staysDownUntil = never;
    };
    std::array<KeyState, 24> keyStates;

    int size = 0;         // of the latest chord, with the keys that have come up
    bool hasKeptKeys = false;     // it shares some with the one before
    double lastPress = 0.0, longestPause = 0.0;    // inside it
    double lastCorrection = never;
};

}
