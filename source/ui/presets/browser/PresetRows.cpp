/*
 * Copies a library's records and answers each query with a list of pointers to the copies that
 * pass, sorted if a column is given. setRecords() has to come first and leaves the list empty
 * until filterRows() fills it. The pointers lead into the entries, so the list is cleared whenever
 * the entries are replaced.
 */
#include "ui/presets/browser/PresetRows.h"

#include <algorithm>

namespace norx
{

/** As the search compares it. A Turkish keyboard has two kinds of i, and players type whichever is nearer. */
static std::string toSearchText (const juce::String& text)
{
    return text.toLowerCase().replaceCharacter (0x131, 'i').toStdString();
}

void PresetRows::setRecords (const std::vector<PresetRecord>& records)
{
    rows.clear();
    entries.clear();
    entries.reserve (records.size());

    for (const auto& record : records)
        entries.push_back ({ record, record.file.getParentDirectory(), {} });
}

void PresetRows::filterRows (const Query& query)
{
    // A lone "*" lets each record through the search, but folder and filters still apply.
    const auto isSearching = query.search.isNotEmpty() && query.search != "*";
    const auto lowerCase = toSearchText (query.search);
    rows.clear();

    for (auto& entry : entries)
    {
        const auto passes = [&entry] (auto& filter) {
            return getFieldText (entry.record, filter.first).equalsIgnoreCase (filter.second);
        };

        if ((query.folder == juce::File() || entry.folder == query.folder)
            && std::ranges::all_of (query.filters, passes)
            && (! isSearching || isFound (entry, query.search, lowerCase)))
            rows.push_back (&entry);
    }

    // With -1, or an index past the last column, the rows stay in the order of the records.
    if (juce::isPositiveAndBelow (query.sortColumn, description.columns.size()))
        sortRows (description.columns[(size_t) query.sortColumn], query.forwards);
}

bool PresetRows::isFound (Entry& entry, const juce::String& search, std::string_view lowerCase) const
{
    // Each field ends in a line break so that no hit spans two of them: "bass" and "drum" become
    // "bass\ndrum\n", in which "ssdr" isn't found.
    if (entry.searchText.empty())
        for (const auto field : description.searched)
            entry.searchText.append (toSearchText (getFieldText (entry.record, field))).push_back ('\n');

    return entry.searchText.find (lowerCase) != std::string::npos || entry.record.category.equalsIgnoreCase (search);
}

void PresetRows::sortRows (const BrowserDescription::Column& column, bool forwards)
{
    // Null for a field that isn't a text; the comparison then goes by time, rating or, for what
    // remains, tempo.
    const auto text = getTextMember (column.field);

    const auto isBefore = [&] (const PresetRecord& a, const PresetRecord& b) {
        if (text != nullptr)
            return (column.sortIgnoringCase ? (a.*text).compareIgnoreCase (b.*text) : (a.*text).compare (b.*text)) < 0;

        return column.field == PresetField::modified ? a.modifiedTime < b.modifiedTime
             : column.field == PresetField::rating   ? a.rating < b.rating
                                                     : a.tempo < b.tempo;
    };

    // Backwards swaps the two records instead of negating the result, so equal ones still count as
    // equal and keep the library's order in both directions.
    std::stable_sort (rows.begin(), rows.end(), [&] (const Entry* a, const Entry* b) {
        return forwards ? isBefore (a->record, b->record) : isBefore (b->record, a->record);
    });
}

int PresetRows::indexOf (const juce::File& file) const
{
    const auto found = std::ranges::find_if (rows, [&file] (auto* entry) { return entry->record.file == file; });
    return found != rows.end() ? (int) (found - rows.begin()) : -1;
}

}
