#include "sampler/voices/ZonePicker.h"

#include "base/SharedRandom.h"
#include "base/engine/SampleGroups.h"

#include <algorithm>

namespace norx
{

/** Layer 0 is the loudest. */
static int layerForVelocity (int velocity, int numLayers, const ZonePicker::Thresholds& thresholds) noexcept
{
    if (numLayers == 2)
        return velocity > thresholds[1] ? 0 : 1;

    for (int layer = 0; layer < numLayers - 1; ++layer)
        if (layer >= (int) thresholds.size() || velocity > thresholds[(size_t) layer])
            return layer;
    return std::max (0, numLayers - 1);
}

ZonePicker::ZonePicker (std::shared_ptr<const SampleSet> setToPlay) : set (std::move (setToPlay))
{
    if (set != nullptr)
        positions.resize (set->cycleGroups.size());
}

void ZonePicker::restart() noexcept
{
    std::fill (positions.begin(), positions.end(), Position {});
    sharedCycle = 0;
}

const SampleZone* ZonePicker::pick (const Choice& choice, const Thresholds& thresholds) noexcept
{
    const auto* group = set != nullptr ? set->findGroup (choice.groupId) : nullptr;
    if (group == nullptr)
        return nullptr;

    const auto layersOfNote = group->layers.find (choice.note);
    if (layersOfNote == group->layers.end())
        return nullptr;

    const auto& layers = layersOfNote->second;
    const auto layer = layerForVelocity (choice.velocity, (int) layers.size(), thresholds);
    const auto cycleGroup =
        std::find_if (layers.begin(), layers.end(), [&] (const auto* c) { return c->velocityLayer == layer; });
    if (cycleGroup == layers.end() || (*cycleGroup)->zones.empty())
        return nullptr;

    const auto& takes = (*cycleGroup)->zones;
    const auto numTakes = (int) takes.size();
    auto& position = positions[(size_t) (*cycleGroup)->number];

    int take = 0;
    if (choice.mode == CycleMode::Random)
    {
        take = pickRandom (position, numTakes);
    }
    else if (choice.mode == CycleMode::Shared && numTakes >= 2 && ! isSpecialArticulationId (choice.groupId))
    {
        take = sharedCycle < numTakes ? sharedCycle : 0;
        sharedCycle = (sharedCycle + 1) % numTakes;
    }
    else
    {
        take = pickRoundRobin (position, numTakes, choice.mode == CycleMode::RoundRobin ? choice.firstSide : nullptr);
    }
    return takes[(size_t) take].get();
}

int ZonePicker::pickRoundRobin (Position& position, int numTakes, const SampleZone* firstSide) const noexcept
{
    if (firstSide != nullptr)
        return numTakes >= 3 ? (std::max (0, firstSide->config.cycleIndex) + 2) % numTakes : position.index;

    const auto take = numTakes >= 3 ? (position.index + position.offset) % numTakes : position.index;
    position.index = (position.index + 1) % numTakes;
    if (position.index == 0 && numTakes >= 3)
        position.offset = (position.offset + 1) % numTakes;     // the next round starts at another take
    return take;
}

int ZonePicker::pickRandom (Position& position, int numTakes) noexcept
{
    if (numTakes < 2)
        return position.index = 0;

    const auto others = (int) (nextSharedRandom() % (unsigned int) (numTakes - 1));
    return position.index = others >= position.index ? others + 1 : others;
}

}
