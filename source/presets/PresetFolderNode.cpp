#include "presets/PresetFolderNode.h"

#include <algorithm>

namespace norx
{

namespace
{
template <typename Entry>
void sortByName (std::vector<Entry>& entries, juce::File Entry::*path)
{
    // The order in which a folder is listed is the system's whim: the path decides between equal names.
    std::sort (entries.begin(), entries.end(), [path] (auto& a, auto& b) {
        const auto order = a.name.compareIgnoreCase (b.name);
        return order != 0 ? order < 0 : a.*path < b.*path;
    });
}

/** `above` holds the folders on the way down: a link that leads back to one of them is left out. */
PresetFolderNode scanBelow (const juce::File& folder, const juce::String& extensions, std::vector<juce::uint64>& above)
{
    PresetFolderNode node { folder.getFileName(), folder, {}, {} };
    const auto identifier = folder.getFileIdentifier();

    if (! folder.isDirectory() || (identifier != 0 && std::count (above.begin(), above.end(), identifier) > 0))
        return node;

    above.push_back (identifier);

    constexpr auto everything = juce::File::findFilesAndDirectories;
    for (const auto& entry : juce::RangedDirectoryIterator (folder, false, "*", everything))
    {
        if (entry.isDirectory())
            node.children.push_back (scanBelow (entry.getFile(), extensions, above));
        else if (entry.getFile().hasFileExtension (extensions))
            node.records.push_back (PresetRecord::fromEntry (entry));
    }

    above.pop_back();
    sortByName (node.records, &PresetRecord::file);
    sortByName (node.children, &PresetFolderNode::folder);
    return node;
}
}

PresetFolderNode PresetFolderNode::scan (const juce::File& folder, const juce::StringArray& extensions)
{
    std::vector<juce::uint64> above;
    return scanBelow (folder, extensions.joinIntoString (";"), above);
}

void PresetFolderNode::appendRecordsTo (std::vector<PresetRecord>& list) const
{
    list.insert (list.end(), records.begin(), records.end());

    for (auto& child : children)
        child.appendRecordsTo (list);
}

}
