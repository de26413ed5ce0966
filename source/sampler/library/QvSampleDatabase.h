#pragma once

#include "sampler/library/DiskStreamThread.h"
#include "sampler/library/LibraryReader.h"

#include <condition_variable>

namespace norx
{

/** The sample libraries of the process and the threads that stream them: one for all instances, gone with the last.
    Any thread but the audio thread. */
class QvSampleDatabase
{
public:
    static std::shared_ptr<QvSampleDatabase> getInstance();
    ~QvSampleDatabase();

    struct Loaded
    {
        SampleSetLoadResult result = SampleSetLoadResult::Cancelled;
        std::shared_ptr<SampleSet> set;      // null unless loaded; the database itself keeps no library alive
    };

    /** Loads a library, or shares it when an instance has it already. Stops within milliseconds when told to. */
    Loaded loadSampleSet (const juce::File& libraryFile, int streamBufferFrames,
                          LibraryReader::ShouldStop shouldStop = {});

    //==== for the sample-map editor
    using ZoneList = std::vector<std::shared_ptr<SampleZone>>;       // keeps the zones' libraries alive

    /** Every zone of the named libraries that are loaded: by articulation (the highest id first), note, layer, take. */
    ZoneList collectSamples (const juce::StringArray& setNames) const;

    /** Clears tuning and gain of every zone of these libraries. */
    void resetSampleInfo (const juce::StringArray& setNames) const;

    /** Applies a tuning file to the loaded libraries; its name ends in the library's name. False: it isn't one. */
    bool loadSampleInfoFile (const juce::File& file) const;

    /** Writes a tuning file with every zone of the list whose tuning or gain was changed. */
    static bool writeSampleInfoFile (ZoneList samples, const juce::File& file, const juce::String& authorName);

    //====
    /** Memory that the cached sample starts of all instances take. */
    static float getSampleCacheMegabytes() noexcept;

    DiskStreamThread& getDiskThread() noexcept { return diskThread; }

private:
    QvSampleDatabase();

    struct Entry
    {
        std::weak_ptr<SampleSet> set;
        bool loading = false;
    };
    using Key = std::pair<juce::String, int>; // path, frames in a chunk

    std::shared_ptr<const SampleFileHandle> openContainer (const juce::File& file);
    std::vector<std::shared_ptr<SampleSet>> getLoadedSets() const;

    mutable std::mutex lock;
    std::condition_variable loadEnded;
    std::map<Key, Entry> sets;
    std::map<juce::String, std::weak_ptr<const SampleFileHandle>> containers;
    SampleCache cache;
    DiskStreamThread diskThread;

    JUCE_DECLARE_NON_COPYABLE (QvSampleDatabase)
};

}
