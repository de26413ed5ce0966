#pragma once

#include "base/engine/KeySwitches.h"
#include "base/engine/ParameterIndex.h"

#include <functional>
#include <vector>

namespace norx
{

/** Somebody who tries all keys at once; a seed plays the same in every run. In every second piece he stays in strum
    mode, where chords change while strings are held, slide and are struck. */
class RandomKeys
{
public:
    explicit RandomKeys (std::uint32_t seed) : isStrummer (seed % 2 == 0), state (seed * 2654435761u) {}

    /** In the end all keys are up. Velocity 0 lets one go; times are in milliseconds. */
    void play (const std::function<void (int index, float value)>& set,
               const std::function<void (int key, int velocity)>& press, const std::function<void (int time)>& wait)
    {
        const std::pair<int, int> modes[] { { Param::playMode, 5 },  { Param::autoLegato, 3 },
                                            { Param::cyclePlus, 2 }, { Param::fretSound, 2 },
                                            { Param::chordMode, 2 }, { Param::autoOffVelocity, 2 } };
        const auto change = [&] (const std::pair<int, int>& mode) { set (mode.first, (float) next (mode.second)); };
        set (Param::strumToggle, isStrummer ? 1.0f : 0.0f);
        change (modes[0]);

        std::vector<int> pressed;
        for (int i = 0; i < 200; ++i)
        {
            if (next (20) == 0)
                change (modes[next ((int) std::size (modes))]);
            if (pressed.empty() || next (5) < 3)
            {
                pressed.push_back (nextKey());
                press (pressed.back(), 1 + next (127));
            }
            else
            {
                const auto key = pressed.begin() + next ((int) pressed.size());
                press (*key, 0);
                pressed.erase (key);
            }
            if (next (4) == 0)
                wait (next (200));
        }
        for (const int key : pressed)
            press (key, 0);
    }

private:
    int next (int count)
    {
        state = state * 1664525u + 1013904223u;
        return (int) ((state >> 8) % (std::uint32_t) count);
    }

    template <typename List>
    const auto& pick (const List& list)
    {
        return std::begin (list)[next ((int) std::size (list))];
    }

    int nextKey()
    {
        if (! isStrummer || next (20) == 0)
            return 23 + next (85);

        using namespace KeySwitch;
        switch (next (8))
        {
            case 0: return pick (std::array { legatoSlide, legatoSlide, legatoSlide, hammerPull, sustain });
            case 1: return pick (StrumKey::strokes);
            case 2:
            case 3:
            case 4: return pick (StrumKey::strings);
            default: return StrumKey::firstChord + next (24);
        }
    }

    const bool isStrummer;
    std::uint32_t state;
};

}
