#pragma once
#include "SampleContainerWriter.h"

#include <map>
#include <vector>

namespace norx
{

/** One sample of a library. All positions are frames of the recording. */
struct LibrarySample
{
    int groupId = 0;
    int rootNote = 0;
    int velocityLayer = 0;          // 0 is the loudest
    int take = 0;                   // 0 is the first of the round robin
    juce::String container;         // file name and offset as SampleContainerWriter gives them;
    juce::int64 offset = 0;         // several samples may share one recording

    bool loops = false;             // from loopStart (at least 441) to loopEnd
    juce::int64 loopStart = 0, loopEnd = 0;
    juce::int64 cueStart = 0;       // where a legato step enters the recording,
    juce::int64 relPos = 0;         // and where a longer legato slide does
    int attackFrames = 0;           // length of the pick's attack; 0 = no entry in the attack table
};

/** Writes the description of a sample library: the library file and its attack table. The recordings themselves go
    through SampleContainerWriter. An existing library of the name is replaced, or kept whole when writing fails. */
class SampleLibraryWriter
{
public:
    /** The edition is a note to the maker of the library: the engine doesn't look at it. */
    SampleLibraryWriter (const juce::File& libraryFolder, const juce::String& libraryName,
                         const juce::String& edition = {});

    /** Names must be unique and free of "-" and "|". */
    void addGroup (int groupId, const juce::String& name);

    /** The sample's group must have been added. */
    void addSample (const LibrarySample& sample);

    juce::Result finish();

    /** The edition of a finished library; empty when there is none. */
    static juce::String getEdition (const juce::File& folder, const juce::String& libraryName);

    static juce::File getLibraryFile (const juce::File& folder, const juce::String& libraryName);
    static juce::File getAttackTable (const juce::File& folder, const juce::String& libraryName);

private:
    juce::File folder;
    juce::String name;
    std::map<int, juce::String> groupNames;
    std::map<juce::String, int> containers;
    std::map<std::tuple<int, int, int>, int> cycleGroups;   // group, root note, layer
    juce::XmlElement groups { "GroupConfigs" }, cycles { "CycleConfigs" }, samples { "SampleConfigs" },
        remarks { "AdditionalConfigs" };
    juce::StringArray attackLines;
};

}
