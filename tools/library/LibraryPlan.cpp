#include "LibraryPlan.h"

#include <algorithm>
#include <map>

namespace norx
{

namespace
{
/** How many velocity layers and takes an articulation has. */
struct Variety { int layers, takes; };

Variety varietyOf (const LibraryGroup& group)
{
    constexpr int pickScrape = 52, fretNoise = 6;
    switch (group.articulation)
    {
        case Articulation::sustain:         return { 3, 2 };
        case Articulation::palmMute:        return { 2, 2 };
        case Articulation::naturalHarmonic:
        case Articulation::slideGuitar:
        case Articulation::releaseNoise:    return { 1, 2 };
        case Articulation::noise:           return { 1, group.id == pickScrape || group.id == fretNoise ? 2 : 4 };
        default:                            return { 1, 1 };
    }
}

/** One recording of a pitch serves all strings that reach it: it is played on the highest of them, where a guitarist
    would. The other strings begin with the second take, so that the same note on two strings isn't the same recording
    twice. */
LibraryPlan::Take chooseTake (const std::vector<LibraryGroup>& groups, const LibraryGroup& group, int note,
                              int layer, int take, int takes)
{
    if (group.string < 0)
        return { group.articulation, group.id, note, layer, take };

    int highest = group.string;
    for (const auto& other : groups)
        if (other.articulation == group.articulation
             && std::ranges::find (other.rootNotes, note) != other.rootNotes.end())
            highest = std::max (highest, other.string);
    return { group.articulation, highest, note, layer, group.string == highest ? take : (take + 1) % takes };
}
}

LibraryPlan::LibraryPlan (const std::vector<LibraryGroup>& groups)
{
    std::map<Take, size_t> known;
    for (const auto& group : groups)
    {
        const auto variety = varietyOf (group);
        for (const auto note : group.rootNotes)
            for (int layer = 0; layer < variety.layers; ++layer)
                for (int take = 0; take < variety.takes; ++take)
                {
                    const auto chosen = chooseTake (groups, group, note, layer, take, variety.takes);
                    const auto [entry, isNew] = known.try_emplace (chosen, takes.size());
                    if (isNew)
                        takes.push_back (chosen);
                    samples.push_back ({ group.id, note, layer, take, entry->second });
                }
    }
}

}
