#include "presets/PresetFolderNode.h"

#include "base/Platform.h"

#include <algorithm>
#include <map>
#include <tuple>
#include <unordered_set>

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

struct Found
{
    PresetFolderNode node;
    juce::String place;         // its real path, with a separator at the end
    size_t parent;
};

/** The first link to a folder that isn't listed yet brings it: the one with the shortest path. Those that lead up, such
    as to "/", come last, or they would take what the others bring. */
using LinkOrder = std::tuple<bool, int, juce::File>;
}

/** Each folder is listed once, however many links lead to it: where it really lies, if that is below the first one. */
PresetFolderNode PresetFolderNode::scan (const juce::File& folder, const juce::StringArray& extensions,
                                         bool followsLinksUp)
{
    const auto describe = [] (const juce::File& file, const juce::String& place, size_t parent) {
        return Found { { file.getFileName(), file, {}, {} }, juce::File::addTrailingSeparator (place), parent };
    };

    const auto wanted = extensions.joinIntoString (";");
    std::vector found { describe (folder, platform::getRealPath (folder), 0) }; // each after its parent
    std::unordered_set<juce::String> places { found[0].place };
    std::map<LinkOrder, Found> links;

    const auto add = [&] (Found next) {
        if (places.insert (next.place).second)
            found.push_back (std::move (next));
    };

    for (size_t i = 0; i < found.size(); ++i)
    {
        constexpr auto everything = juce::File::findFilesAndDirectories;
        for (const auto& entry : juce::RangedDirectoryIterator (found[i].node.folder, false, "*", everything))
        {
            const auto file = entry.getFile();

            if (! entry.isDirectory())
            {
                if (file.hasFileExtension (wanted))
                    found[i].node.records.push_back (PresetRecord::fromEntry (entry));
            }
            else if (file.isSymbolicLink())
            {
                auto link = describe (file, platform::getRealPath (file), i);
                const auto leadsUp = found[0].place.startsWith (link.place);
                if (followsLinksUp || ! leadsUp)
                    links.emplace (LinkOrder (leadsUp, file.getFullPathName().length(), file), std::move (link));
            }
            else
            {
                add (describe (file, found[i].place + file.getFileName(), i));
            }
        }

        for (; i + 1 == found.size() && ! links.empty(); links.erase (links.begin()))
            add (std::move (links.begin()->second));
    }

    while (true)
    {
        auto last = std::move (found.back());
        found.pop_back();
        sortByName (last.node.records, &PresetRecord::file);
        sortByName (last.node.children, &PresetFolderNode::folder);

        if (found.empty())
            return std::move (last.node);

        found[last.parent].node.children.push_back (std::move (last.node));
    }
}

void PresetFolderNode::appendRecordsTo (std::vector<PresetRecord>& list) const
{
    list.insert (list.end(), records.begin(), records.end());

    for (auto& child : children)
        child.appendRecordsTo (list);
}

}
