#pragma once

#include "sampler/library/SampleSet.h"

#include <array>

namespace norx
{

/** How the takes of a note follow each other. */
enum class CycleMode {
    RoundRobin = 0,
    Shared = 1,         // one counter for all notes; noises keep their own round robins
    Random = 2          // never the same take twice in a row
};

/** Chooses the sample for a note. Holds a library and one instance's place in its round robins, so that instances
    don't disturb each other. Audio thread. */
class ZonePicker
{
public:
    explicit ZonePicker (std::shared_ptr<const SampleSet> setToPlay);

    struct Choice
    {
        int groupId = 0, note = 0, velocity = 0;
        CycleMode mode = CycleMode::RoundRobin;
        const SampleZone* firstSide = nullptr;      // for the second side of a doubled note, which plays another take
    };

    /** Velocities up to which a softer layer plays, from the loudest down. */
    using Thresholds = std::array<int, 3>;

    /** Null when the library has no such sample. */
    const SampleZone* pick (const Choice& choice, const Thresholds& thresholds) noexcept;

    /** Every round robin starts again at its first take. */
    void restart() noexcept;

    const SampleSet* getSet() const noexcept { return set.get(); }

private:
    struct Position
    {
        int index = 0, offset = 0;
    };

    int pickRoundRobin (Position& position, int numTakes, const SampleZone* firstSide) const noexcept;
    static int pickRandom (Position& position, int numTakes) noexcept;

    std::shared_ptr<const SampleSet> set;
    std::vector<Position> positions;                // by number of the cycle group
    int sharedCycle = 0;
};

}
