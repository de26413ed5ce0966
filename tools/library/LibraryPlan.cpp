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

bool isHammerOrPull (Articulation articulation)
{
    return articulation == Articulation::hammerOn || articulation == Articulation::pullOff;
}

int highestStringFor (const std::vector<LibraryGroup>& groups, const LibraryGroup& group, int note)
{
    int highest = group.string;
    for (const auto& other : groups)
        if (other.articulation == group.articulation && std::ranges::count (other.rootNotes, note) > 0)
            highest = std::max (highest, other.string);
    return highest;
}

/** Where the colour follows the string, every place on the neck has recordings of its own; else the highest string
    that reaches a pitch plays it for all. To fit in, a place has fewer strokes the less it tells them apart. */
LibraryPlan::Take chooseTake (const std::vector<LibraryGroup>& groups, const LibraryGroup& group, int note,
                              int layer, int take, int takes)
{
    using enum Articulation;
    if (group.string < 0)
        return { group.articulation, group.id, note, (double) layer, take };

    // The same note on two strings at once mustn't be the same recording twice.
    const auto highest = highestStringFor (groups, group, note);
    if (! followsString (group.articulation))
        return { group.articulation, highest, note, (double) layer, (take + (highest != group.string)) % takes };

    LibraryPlan::Take own { group.articulation, group.string, note, (double) layer, take };
    const auto isThick = group.string != highest, isShort = note > guitar::openNotes[group.string] + 12;
    if (own.articulation == sustain && (isThick || isShort))
    {
        // By layer and take: neighbouring layers share a stroke.
        constexpr double fourStrokes[3][2]  { { 0.0, 0.6 }, { 0.6, 1.4 }, { 1.4, 2.0 } };
        constexpr double threeStrokes[3][2] { { 0.0, 1.0 }, { 1.0, 2.0 }, { 2.0, 1.0 } };
        own.layer = (isThick && isShort ? threeStrokes : fourStrokes)[layer][take];
        own.take = 0;
    }
    else if (own.articulation == palmMute && isThick && isShort)
    {
        own.layer = 1.0;
    }
    else if (isHammerOrPull (own.articulation))
    {
        own.articulation = own.articulation == hammerOn ? slideUp : slideDown;
    }
    return own;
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
                    samples.push_back ({ group.id, note, layer, take, entry->second,
                                         isHammerOrPull (group.articulation) });
                }
    }
}

}
