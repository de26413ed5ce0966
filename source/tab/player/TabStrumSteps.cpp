#include "tab/player/TabStrumSteps.h"

#include "performance/generators/StrumGrid.h"

#include <algorithm>

namespace norx
{

std::vector<StrumStep> toStrumSteps (const QvTabMeasure& measure)
{
    enum Lane { mutedUp = 0, mutedDown = 2, rest = 3, dead = 4, up = 5, down = 7, highestString = 8 };
    constexpr int ticksPerStep = tabTicksPerQuarter / 4;

    std::vector<StrumStep> steps;
    int end = 0;
    for (const auto& beat : measure.playedBeats())
    {
        if (end >= tabTicksPerWhole)
            break;

        const auto begin = std::exchange (end, std::min (end + tabBeatTicks (beat), tabTicksPerWhole));
        if (beat.anyTied || tabBeatTicks (beat) < ticksPerStep)
            continue;

        const auto add = [&] (int lane, int velocity) {
            steps.push_back ({ strumLanes[(size_t) lane].note, std::clamp (velocity, 1, 127), begin / ticksPerStep,
                               end / ticksPerStep - 1 });
        };

        const auto& notes = beat.notes();
        int sum = 0;
        for (const auto& note : notes)
            sum += note.velocity;

        if (notes.empty())
        {
            if (begin > 0)
                add (rest, 30);
        }
        else if (std::ranges::all_of (notes, [] (auto& note) { return note.effect.deadNote; }))
        {
            add (dead, sum / (int) notes.size());
        }
        else if (beat.hasStroke())
        {
            const bool isUp = beat.stroke.direction == QvTabStroke::up;
            add (beat.anyPalmMute ? (isUp ? mutedUp : mutedDown) : (isUp ? up : down), sum / (int) notes.size());
        }
        else
        {
            for (const auto& note : notes)
                if (! note.effect.deadNote)
                    add (highestString + note.string - 1, note.velocity);
        }
    }
    return steps;
}

}
