#pragma once

#include "presets/PresetRecord.h"

#include <vector>

namespace norx
{

/** One folder of a preset library with everything below it, sorted by name without regard to case. */
struct PresetFolderNode
{
    juce::String name;
    juce::File folder;
    std::vector<PresetRecord> records;          // the folder's own files
    std::vector<PresetFolderNode> children;

    /** Reads the folder, all below it and what links there lead to, each folder once. One that doesn't exist is empty. */
    static PresetFolderNode scan (const juce::File& folder, const juce::StringArray& extensions,
                                  bool followsLinksUp = true);

    /** A folder's own files come before those of its subfolders. */
    void appendRecordsTo (std::vector<PresetRecord>&) const;
};

}
