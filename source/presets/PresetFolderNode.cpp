#include "presets/PresetFolderNode.h"

#include <algorithm>

namespace norx
{

namespace
{
    template <typename Entry>
    void sortByName (std::vector<Entry>& entries)
    {
        std::stable_sort (entries.begin(), entries.end(),
                          [] (auto& a, auto& b) { return a.name.compareIgnoreCase (b.name) < 0; });
    }

    /** `above` holds the folders on the way down: a link that leads back to one of them is left out. */
    PresetFolderNode scanBelow (const juce::File& folder, const juce::String& extensions,
                                std::vector<juce::uint64>& above)
    {
        PresetFolderNode node { folder.getFileName(), folder, {}, {} };
        const auto identifier = folder.getFileIdentifier();

        if (! folder.isDirectory() || (identifier != 0 && std::count (above.begin(), above.end(), identifier) > 0))
            return node;

        above.push_back (identifier);

        for (const auto& entry : folder.findChildFiles (juce::File::findFilesAndDirectories, false))
        {
            if (entry.isDirectory())
                node.children.push_back (scanBelow (entry, extensions, above));
            else if (entry.hasFileExtension (extensions))
                node.records.push_back (PresetRecord::fromFile (entry));
        }

        above.pop_back();
        sortByName (node.records);
        sortByName (node.children);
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
