#pragma once

#include "sampler/library/SampleZone.h"

#include <functional>
#include <map>

namespace norx
{

/** The takes of one note and velocity layer. */
struct CycleGroup
{
    int velocityLayer = 0;
    int number = 0;                                      // counts all cycle groups of a set: see ZonePicker
    std::vector<std::unique_ptr<SampleZone>> zones;
};

/** One articulation of a library, on one string. */
struct SampleGroup
{
    int groupId = 0;
    juce::String name;
    juce::String dbName;                                 // of the library
    float gain = 1.0f;
    std::map<int, std::vector<CycleGroup*>> layers;      // by root note

    /** Null when there is no such sample. */
    SampleZone* findZone (int note, int velocityLayer, int cycleIndex) const;
};

/** A loaded sample library. Instances and their sounding voices share it; the last one to let go frees it. */
struct SampleSet
{
    juce::String dbName;
    int chunkFrames = 0;                                 // the size in which its samples are streamed
    std::map<int, std::unique_ptr<SampleGroup>> groups;  // by id, which is the articulation id of voice commands
    std::vector<std::unique_ptr<CycleGroup>> cycleGroups;

    /** Keeps at least so many frames after every point at which a note begins in memory, as far as a gigabyte lasts.
        False: it was told to stop. Never on the audio thread. */
    bool keepAhead (int numFrames, const std::function<bool()>& shouldStop) const;

    const SampleGroup* findGroup (int groupId) const;
    const SampleGroup* findGroup (const juce::String& name) const;

    template <typename Function>
    void forEachZone (Function&& function) const
    {
        for (const auto& cycleGroup : cycleGroups)
            for (const auto& zone : cycleGroup->zones)
                function (*zone);
    }
};

}
