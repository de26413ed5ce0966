#pragma once

#include "ui/presets/PresetDescriptions.h"

namespace norx
{

/** The rows of a browser: those of a library's records that pass its filters, in the order that was asked for. */
class PresetRows
{
public:
    struct Query
    {
        juce::File folder {};           // none: all folders
        juce::String search {};         // "*" finds everything
        std::vector<std::pair<PresetField, juce::String>> filters {};
        int sortColumn = -1;            // from 0; without one, the library's order
        bool forwards = true;
    };

    /** The description outlives the rows. */
    explicit PresetRows (const BrowserDescription& descriptionToUse) : description (descriptionToUse) {}

    /** There are no rows until the next filterRows(). */
    void setRecords (const std::vector<PresetRecord>&);
    void filterRows (const Query&);

    int size() const noexcept { return (int) rows.size(); }
    const PresetRecord& operator[] (int row) const { return rows[(size_t) row]->record; }
    int indexOf (const juce::File&) const;              // -1 when it isn't shown

private:
    struct Entry
    {
        PresetRecord record;
        juce::File folder;
        std::string searchText;         // in lower case; made by the first search, not at every key
    };

    bool isFound (Entry&, const juce::String& search, std::string_view lowerCase) const;
    void sortRows (const BrowserDescription::Column&, bool forwards);

    const BrowserDescription& description;
    std::vector<Entry> entries;
    std::vector<const Entry*> rows;
};

}
