#pragma once

#include "sampler/library/SampleSet.h"

#include <functional>

namespace norx
{

// clang-format off
enum class SampleSetLoadResult
{
    Loaded = 0,
    NotALibrary = 1,          // the document's root is another
    SectionMissing = 2,
    BadSamples = 3,           // a group, container or recording that isn't there or is damaged
    NameMissing = 6,
    Unreadable = 7,           // no such file, or not a library file
    Cancelled = 8
};
// clang-format on

/** Turns a library file into a sample set. The file may be damaged or hostile: then the result says so, nothing
    outside the library's folder was read and no more memory was asked for than the file is long. */
class LibraryReader
{
public:
    using ShouldStop = std::function<bool()>;
    using OpenContainer = std::function<std::shared_ptr<const SampleFileHandle> (const juce::File&)>;

    LibraryReader (const juce::File& libraryFile, int framesPerChunk, SampleCache& sampleCache, OpenContainer opener,
                   ShouldStop stop);

    /** Fills the set; it is complete only when the result is Loaded. */
    SampleSetLoadResult read (SampleSet& set);

private:
    void readGroups (const juce::XmlElement& groupConfigs, SampleSet& set);
    bool readCycleGroups (const juce::XmlElement& cycleConfigs, SampleSet& set);
    bool readSamples (const juce::XmlElement& sampleConfigs, SampleSet& set);
    bool readAttackTable (const SampleSet& set) const;
    std::shared_ptr<const SampleFileHandle> getContainer (const juce::String& name);

    const juce::File file;
    const int chunkFrames;
    SampleCache& cache;
    const OpenContainer openContainer;
    const ShouldStop shouldStop;

    std::map<juce::String, SampleGroup*> groupsByName;
    std::map<std::pair<int, int>, CycleGroup*> cycleGroupsById;      // group id, cycle group id
    std::map<juce::String, std::shared_ptr<const SampleFileHandle>> containers;
};

/** The XML inside a library file, or null. */
std::unique_ptr<juce::XmlElement> readLibraryDocument (const juce::File& file);

}
