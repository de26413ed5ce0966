#include "sampler/library/SampleSet.h"

namespace norx
{

SampleZone* SampleGroup::findZone (int note, int velocityLayer, int cycleIndex) const
{
    if (const auto layersOfNote = layers.find (note); layersOfNote != layers.end())
        for (const auto* cycleGroup : layersOfNote->second)
            if (cycleGroup->velocityLayer == velocityLayer)
                for (const auto& zone : cycleGroup->zones)
                    if (zone->config.cycleIndex == cycleIndex)
                        return zone.get();
    return nullptr;
}

bool SampleSet::keepAhead (int numFrames, const std::function<bool()>& shouldStop) const
{
    constexpr juce::int64 mostBytes = 1 << 30;
    for (const auto& cycleGroup : cycleGroups)
        for (const auto& zone : cycleGroup->zones)
        {
            if (shouldStop != nullptr && shouldStop())
                return false;
            if (CachedChunk::getTotalBytes() < mostBytes)
                zone->keepAhead (numFrames);
        }
    return true;
}

const SampleGroup* SampleSet::findGroup (int groupId) const
{
    const auto it = groups.find (groupId);
    return it != groups.end() ? it->second.get() : nullptr;
}

const SampleGroup* SampleSet::findGroup (const juce::String& name) const
{
    for (const auto& [id, group] : groups)
        if (group->name == name)
            return group.get();
    return nullptr;
}

}
