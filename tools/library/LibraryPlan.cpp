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
        case Articulation::palmMute:        return { 2, 4 };
        case Articulation::naturalHarmonic:
        case Articulation::slideGuitar:
        case Articulation::releaseNoise:    return { 1, 2 };
        case Articulation::noise:           return { 1, group.id == pickScrape || group.id == fretNoise ? 2 : 4 };
        default:                            return { 1, 1 };
    }
}

/** Whether the player can choose the colour of a note by its string. */
bool followsString (Articulation articulation)
{
    using enum Articulation;
    constexpr Articulation following[] { sustain, palmMute, hammerOn, pullOff, slideUp, slideDown, slideGuitar };
    return std::ranges::count (following, articulation) > 0;
}

int highestStringFor (const std::vector<LibraryGroup>& groups, const LibraryGroup& group, int note)
{
    int highest = group.string;
    for (const auto& other : groups)
        if (other.articulation == group.articulation && std::ranges::count (other.rootNotes, note) > 0)
            highest = std::max (highest, other.string);
    return highest;
}

/** A recording for every place on the neck would be too large. So a pitch is played on the highest string that reaches
    it and, where the colour follows the string, on the next thicker plain one and the next thicker wound one; each of
    these also serves the still thicker ones of its kind. Up to the eighth fret every place has its own. */
LibraryPlan::Take chooseTake (const std::vector<LibraryGroup>& groups, const LibraryGroup& group, int note,
                              int layer, int take, int takes)
{
    if (group.string < 0)
        return { group.articulation, group.id, note, (double) layer, take };

    const auto highest = highestStringFor (groups, group, note);
    auto string = followsString (group.articulation) ? group.string : highest;
    while (string + 1 < highest && guitar::isWound (string + 1) == guitar::isWound (string))
        ++string;

    // The same note on two strings at once mustn't be the same recording twice.
    if (string != group.string)
        take = (take + 1) % takes;

    // A thicker string, or a very short one, tells less of how it was set going: four strokes do for three layers of
    // two takes, and one recording for hammer-on and pull-off.
    const auto upTheNeck = string != highest || note > guitar::openNotes[string] + 12;
    constexpr double gradedStrokes[] { 0.0, 0.6, 1.4, 2.0 };
    if (group.articulation == Articulation::sustain && upTheNeck)
        return { group.articulation, string, note, gradedStrokes[layer + take], 0 };
    if (group.articulation == Articulation::pullOff && upTheNeck)
        return { Articulation::hammerOn, string, note, 0.0, 0 };

    return { group.articulation, string, note, (double) layer, take };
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
