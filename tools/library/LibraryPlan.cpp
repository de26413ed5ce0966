#include "LibraryPlan.h"

#include "base/engine/SampleGroups.h"

#include <algorithm>
#include <map>

namespace norx
{

namespace
{
/** How many velocity layers and takes an articulation has. */
struct Variety
{
    int layers, takes;
};

Variety varietyOf (const LibraryGroup& group)
{
    const bool isRare = group.id == Group::pickScrape || group.id == Group::fretNoise;
    switch (group.articulation)
    {
        case Articulation::sustain: return { 3, 4 };      // at most
        case Articulation::palmMute: return { 2, 8 };
        case Articulation::naturalHarmonic:
        case Articulation::slideGuitar:
        case Articulation::releaseNoise: return { 1, 2 };
        case Articulation::noise: return { 1, isRare ? 2 : 4 };
        default: return { 1, 1 };
    }
}

/** The strokes of a sustained note from the hardest to the softest, and how many each velocity layer plays of them.
    Neighbouring layers share one: to fit in, a place has fewer strokes the less it tells them apart. */
struct Strokes
{
    std::vector<double> layers;
    int first[3], count[3];
};

const Strokes onTheFirstFrets { { 0.0, 0.1, 0.3, 0.7, 0.9, 1.1, 1.4, 1.8, 2.0 }, { 0, 3, 6 }, { 4, 4, 3 } };
const Strokes highOnTheNeck { { 0.0, 0.6, 1.4, 2.0 }, { 0, 1, 2 }, { 2, 2, 2 } };
const Strokes onThickStrings { { 0.0, 0.9, 2.0 }, { 0, 1, 1 }, { 2, 2, 2 } };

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

/** The takes of one velocity layer. Where the colour follows the string, every place on the neck has recordings of its
    own; else the highest string that reaches a pitch plays it for all. */
std::vector<LibraryPlan::Take> chooseTakes (const std::vector<LibraryGroup>& groups, const LibraryGroup& group,
                                            int note, int layer)
{
    using enum Articulation;
    const auto highest = highestStringFor (groups, group, note);
    const auto isThick = group.string != highest, isHigh = note > guitar::openNotes[std::max (0, group.string)] + 12;

    std::vector<LibraryPlan::Take> chosen;
    if (group.articulation == sustain)
    {
        const auto& strokes = ! isHigh ? onTheFirstFrets : isThick ? onThickStrings : highOnTheNeck;
        for (int i = 0; i < strokes.count[layer]; ++i)
        {
            const auto stroke = strokes.first[layer] + i;
            chosen.push_back ({ sustain, group.string, note, strokes.layers[(size_t) stroke], stroke % 8 });
        }
        return chosen;
    }

    const auto takes = varietyOf (group).takes;
    for (int take = 0; take < takes; ++take)
    {
        LibraryPlan::Take own { group.articulation, group.string, note, (double) layer, take };
        if (group.string < 0)
            own.string = group.id;
        else if (! followsString (group.articulation))
        {
            // The same note on two strings at once mustn't be the same recording twice.
            own.string = highest;
            own.take = (take + isThick) % takes;
        }
        else if (own.articulation == palmMute && isThick && isHigh)
        {
            // Both layers play the same strokes, but not one after the other.
            own.layer = 1.0;
            own.take = (take + layer * takes / 2) % takes;
        }
        else if (isHammerOrPull (own.articulation))
            own.articulation = own.articulation == hammerOn ? slideUp : slideDown;
        chosen.push_back (own);
    }
    return chosen;
}
}

LibraryPlan::LibraryPlan (const std::vector<LibraryGroup>& groups)
{
    std::map<Take, size_t> known;
    for (const auto& group : groups)
    {
        const auto layers = varietyOf (group).layers;
        for (const auto note : group.rootNotes)
            for (int layer = 0; layer < layers; ++layer)
                for (int take = 0; const auto& chosen : chooseTakes (groups, group, note, layer))
                {
                    const auto [entry, isNew] = known.try_emplace (chosen, takes.size());
                    if (isNew)
                        takes.push_back (chosen);
                    samples.push_back (
                        { group.id, note, layer, take++, entry->second, isHammerOrPull (group.articulation) });
                }
    }
}

}
