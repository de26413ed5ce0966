#pragma once

#include "presets/PresetFolderNode.h"
#include "presets/PresetKind.h"

#include <juce_events/juce_events.h>

#include <functional>

namespace norx
{

/** The library of one kind of presets: its folders and files, the current file, and the way to the next one.
    Tells its listeners by action messages what changed. Nothing watches the disk: call rescan(). Message thread. */
class QvPresetManager : public juce::ActionBroadcaster
{
public:
    /** Puts a file's sound into the instrument; false when it can't be read. */
    using Loader = std::function<bool (const juce::File&)>;

    /** Without a loader the library only lists: riffs, patterns, chord banks and tunings are loaded by their owners.
        Tunings belong to one sample library, whose name is their extension. */
    QvPresetManager (PresetKind, const juce::String& userName, Loader = {}, const juce::String& sampleLibrary = {});

    //==== folders and files
    juce::File getLibraryFolder() const                             { return getPresetLibraryFolder (kind); }
    void setLibraryFolder (const juce::File&);                      // also stores the choice
    void rescan (const juce::File& folder);                         // a current file that is still there stays current

    const PresetFolderNode& getRoot() const                         { return root; }
    const std::vector<PresetRecord>& getRecords() const             { return records; }     // all folders' files

    /** A folder of the tree and its place among its siblings: { -1, nullptr } when it isn't in the library. */
    std::pair<int, const PresetFolderNode*> findFolderNode (const juce::File&) const;
    std::vector<PresetRecord> getPresetsInFolder (const juce::File&) const;

    bool hasAcceptedExtension (const juce::File&) const;

    //==== the current file
    static constexpr const char* currentChangedMessage = "0";

    int getCurrentIndex() const                                     { return currentIndex; }    // -1 for none
    PresetRecord getCurrentPresetRecord() const;                    // empty without a current file

    /** What a preset bar shows: the last selected file, or the description of a new preset. */
    const PresetRecord& getCurrent() const                          { return current; }

    void selectPresetIndex (int index);
    void selectPresetFile (const juce::File&, bool notify);

    //==== loading
    bool loadPresetFile (const juce::File&);                        // makes it the current file if that succeeds

    /** The neighbours of the current file, round the list's ends; empty in an empty library. */
    PresetRecord getPreviousRecord() const;
    PresetRecord getNextRecord() const;

    /** False only in an empty library. A neighbour that can't be loaded doesn't become the current file. */
    bool loadPreviousPreset()                                       { return loadNeighbour (getPreviousRecord()); }
    bool loadNextPreset()                                           { return loadNeighbour (getNextRecord()); }

private:
    int findRecord (const juce::File&) const;
    void makeCurrent (int index);
    bool loadNeighbour (const PresetRecord&);

    const PresetKind kind;
    const Loader loader;
    juce::StringArray extensions;
    PresetFolderNode root;
    std::vector<PresetRecord> records;
    int currentIndex = -1;
    PresetRecord current;
};

}
