/*
 * Feeds the same four preset records through a row list for several preset kinds and checks which
 * names come out and in what order. A case describes the browser of its kind, hands over the
 * records, applies one query and joins the names of the rows that are left. The records differ in
 * letter case, folder, date, tempo and rating, so that a wrong field or a wrong comparison shows
 * in the joined text.
 */
#include "ui/presets/browser/PresetRows.h"

#include <gtest/gtest.h>

namespace norx
{

// How a search matches depends on the kind. For Global, "METAL" finds the category Metal but
// "meta" does not, while "stru" finds the type Strum; ChordBank takes "meta" as a part of the
// category. "inab" finds nothing, since a match may not run from the author Ina into the name b. A
// filter needs the whole value, so "4/4" leaves out "4/4Tri", but it ignores case.
TEST (PresetRows, EachKindFiltersSearchesAndSortsByItsOwnFields)
{
    using enum PresetKind;
    using Field = PresetField;

    // Only paths are built and no file is created, so the folder case rests on the path alone.
    const auto root = juce::File::getSpecialLocation (juce::File::tempDirectory);
    const auto make = [&] (const char* name, const char* folder, int year, const char* category, const char* key,
                           const char* signature, int tempo, const char* type, float rating) {
        PresetRecord record;
        record.name = juce::String::fromUTF8 (name);
        record.file = root.getChildFile (folder).getChildFile (record.name);
        record.modifiedTime = juce::Time (year, 5, 15, 12, 0).toMilliseconds();
        record.author = "Ina";
        record.category = category;
        record.key = key;
        record.timeSignature = signature;
        record.tempo = tempo;
        record.type = type;
        record.rating = rating;
        return record;
    };

    // Equal values test the order. C and a share the rating 2, and falling order gives b C a, so
    // ties keep the order of this list instead of being turned round. The keys c# and C# tie for
    // ChordBank, but Riff puts capitals first: A, C#, D, c#. Tempos sort as numbers, 60 before
    // 100.
    const std::vector records { make ("b", "one", 2031, "rock", "c#", "4/4", 120, "lead", 10.0f),
                                make ("C", "one", 2029, "Metal", "D", "4/4Tri", 90, "Strum", 2.0f),
                                make ("a", "two", 2033, "Rock", "C#", "3/4", 100, "Lead", 2.0f),
                                make ("歌Ux", "two", 2032, "Jazz", "A", "6/8", 60, "Other", 0.0f) };

    // clang-format off
    const struct { PresetKind kind; PresetRows::Query query; const char* expected; } cases[] =
    {
        { Global,       {},                                                             "b C a 歌Ux" },
        { Global,       { .search = "*" },                                              "b C a 歌Ux" },
        { Global,       { .folder = root.getChildFile ("two") },                        "a 歌Ux" },
        { Global,       { .search = "METAL" },                                          "C" },
        { Global,       { .search = "meta" },                                           "" },
        { ChordBank,    { .search = "meta" },                                           "C" },
        { Global,       { .search = "stru" },                                           "C" },
        { FxEcho,       { .search = "stru" },                                           "" },
        { FxEcho,       { .search = "2029" },                                           "C" },
        { FxEcho,       { .search = "inab" },                                           "" },
        { FxEcho,       { .search = juce::String::fromUTF8 ("ına") },                   "b C a 歌Ux" },
        { FxEcho,       { .search = juce::String::fromUTF8 ("歌u") },                   "歌Ux" },
        { ChordBank,    { .search = "c#" },                                             "b a" },
        { StrumPattern, { .search = "90" },                                             "C" },
        { StrumPattern, { .filters = { { Field::timeSignature, "4/4" } } },             "b" },
        { Global,       { .filters = { { Field::category, "Rock" }, { Field::type, "Lead" } } }, "b a" },
        { Global,       { .sortColumn = 0 },                                            "C a b 歌Ux" },
        { Global,       { .sortColumn = 1 },                                            "C b 歌Ux a" },
        { Global,       { .sortColumn = 7, .forwards = false },                         "b C a 歌Ux" },
        { ChordBank,    { .sortColumn = 4 },                                            "歌Ux b a C" },
        { Riff,         { .sortColumn = 4 },                                            "歌Ux a C b" },
        { Riff,         { .sortColumn = 6 },                                            "歌Ux C a b" },
    };
    // clang-format on

    for (int index = 0; const auto& [kind, query, expected] : cases)
    {
        const auto description = describeBrowser (kind);
        PresetRows rows (description);
        rows.setRecords (records);
        rows.filterRows (query);

        juce::StringArray names;
        for (int row = 0; row < rows.size(); ++row)
            names.add (rows[row].name);

        EXPECT_EQ (names.joinIntoString (" ").toStdString(), expected) << "case " << index;
        ++index;
    }
}

}
