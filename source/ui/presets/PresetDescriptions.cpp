/*
 * Says for each preset kind what its browser and its save dialog consist of, and turns the fields
 * of a record into text and choices. PresetField is the link: a table names a field, getFieldText
 * reads its value from a record, and getFieldChoices lists what may be picked for it. The tables
 * are plain data built on each call, so a field put into one must also be handled by these
 * functions.
 */
#include "ui/presets/PresetDescriptions.h"

#include "base/SharedTables.h"
#include "base/files/QvAppInfo.h"
#include "riff/model/RiffProperties.h"

namespace norx
{

using enum PresetField;

// Gives a pointer to the member rather than its value, so one lookup can serve both reading and
// writing. It is null for modified, rating and tempo, which have no string member here; test it
// before use.
juce::String PresetRecord::*getTextMember (PresetField field)
{
    // There is no default case, so a compiler can warn when a new field hasn't been sorted in.
    switch (field)
    {
        case name: return &PresetRecord::name;
        case author: return &PresetRecord::author;
        case category: return &PresetRecord::category;
        case key: return &PresetRecord::key;
        case quantize: return &PresetRecord::quantize;
        case timeSignature: return &PresetRecord::timeSignature;
        case type: return &PresetRecord::type;
        case instrument: return &PresetRecord::instrument;
        case distortion: return &PresetRecord::distortion;
        case library: return &PresetRecord::library;
        case modified:
        case rating:
        case tempo: break;
    }
    return nullptr;
}

juce::String getFieldText (const PresetRecord& record, PresetField field)
{
    if (const auto member = getTextMember (field))
        return record.*member;

    // Local time, month first. Such texts don't sort by time, as the year comes after the day;
    // compare modifiedTime instead.
    if (field == modified)
        return juce::Time (record.modifiedTime).formatted ("%m/%d/%Y %H:%M");

    // A rating has no text: its column gets an empty string.
    return field == tempo ? juce::String (record.tempo) : juce::String();
}

// The kind matters only for type, where riffs have names of their own. Fields without fixed
// choices, such as name, author or tempo, give an empty list.
juce::StringArray getFieldChoices (PresetKind kind, PresetField field)
{
    // clang-format off
    if (field == category)          return toStringArray (genres);
    if (field == key)               return toStringArray (noteNameTable);
    if (field == quantize)          return toStringArray (noteValues);
    if (field == timeSignature)     return toStringArray (timeSignatures);
    if (field == distortion)        return toStringArray (distortionTags);
    // clang-format on

    if (field == type)
        return kind == PresetKind::Riff ? toStringArray (riffTypeNames) : toStringArray (presetTypeTags);

    juce::StringArray pickups;

    // The condition tests the field too, so for any field but library the loop doesn't run and the
    // list stays empty.
    for (int i = 0; field == library && i < getAppInfo().getLibraryCount(); ++i)
        pickups.add (getLibraryDisplayName (getAppInfo().getLibraryName (i)));

    // Libraries without a name drop out, so a position in this list needn't be the library's
    // index: of the names A, empty and B, B is at 1 here but at 2 in the app info.
    pickups.removeEmptyStrings();
    return pickups;
}

juce::Image getPresetIcon (PresetKind kind)
{
    using namespace BinaryData;

    // Only the 54 x 54 pixels at the picture's top left are used.
    if (kind == PresetKind::Global)
        return getCachedImage (MenuMain_png).getClippedImage ({ 54, 54 });

    if (kind == PresetKind::ChordBank || kind == PresetKind::StrumPattern)
        return getCachedImage (WhiteTitleStrummer_png);

    // Kinds without a picture of their own, the effects among them, share the FX one.
    return getCachedImage (kind == PresetKind::Riff        ? WhiteTitleRiffer_png
                           : kind == PresetKind::AmpPreset ? WhiteTitleAMP_png
                                                           : WhiteTitleFX_png);
}

// After two numbers come the columns, the filters and a further list of fields with an order of
// its own. That list is independent of the columns: for a riff it includes quantize, which has no
// column, and leaves out rating, which has one. Kinds without a branch share the last description
// and differ only in the title of the name column.
BrowserDescription describeBrowser (PresetKind kind)
{
    // A filter's field needs choices from getFieldChoices, or there is nothing to pick. byType
    // serves two kinds with different choices: riffTypeNames for Riff, presetTypeTags for Global.
    constexpr BrowserDescription::Filter byCategory { category, "Cat", "PLCatBox" },
        byType { type, "Type", "PLTypeBox" };

    // clang-format off
    if (kind == PresetKind::Global)
        return { 1320, 1000,
                 { { name,          "Name",      130, 0.18f, "Preset Name" },
                   { modified,      "LMTime",    120, 0.15f, "Last Modified Time" },
                   { type,          "Type",       80, 0.15f, "Type" },
                   { distortion,    "Dist",       85, 0.11f, "Distortion" },
                   { library,       "Lib",        80, 0.11f, "Library" },
                   { category,      "Cat",        40, 0.10f, "Category" },
                   { author,        "Author",     40, 0.10f, "Author" },
                   { rating,        "Rat",        85, 0.10f, "Rating" } },
                 { byCategory, byType, { library, "Lib", "PLLibBox" }, { distortion, "Dist", "PLDistBox" } },
                 { author, name, type, distortion, library, modified } };

    // The fractions of these columns add up to 0.94, those of the last description to 0.91 and
    // those of the other three to 1.00, so don't count on a full 1.
    if (kind == PresetKind::ChordBank)
        return { 820, 800,
                 { { name,          "Name",      130, 0.23f, "Chord Map Name" },
                   { modified,      "LMTime",    120, 0.18f, "Last Modified Time" },
                   { author,        "Author",    100, 0.18f, "Author" },
                   { rating,        "Rat",        85, 0.15f, "Rating" },
                   { key,           "Key",        20, 0.06f, "Key", true },
                   { category,      "Cat",       100, 0.14f, "Category" } },
                 { byCategory },
                 { category, author, name, key, modified } };

    if (kind == PresetKind::StrumPattern)
        return { 1220, 800,
                 { { name,          "Name",      130, 0.18f, "Pattern Name" },
                   { modified,      "LMTime",    120, 0.15f, "Last Modified Time" },
                   { author,        "Author",    100, 0.10f, "Author" },
                   { rating,        "Rat",        85, 0.10f, "Rating" },
                   { quantize,      "Quantize",   60, 0.10f, "Quantize" },
                   { timeSignature, "Signature",  80, 0.10f, "Time Signature" },
                   { tempo,         "BPM",        40, 0.10f, "BPM" },
                   { category,      "Cat",       100, 0.17f, "Category" } },
                 { byCategory, { timeSignature, "Signature", "PresetSigBox" } },
                 { author, name, quantize, timeSignature, category, tempo, modified } };

    if (kind == PresetKind::Riff)
        return { 1220, 800,
                 { { name,          "Name",      130, 0.20f, "Riff Name" },
                   { modified,      "LMTime",    120, 0.17f, "Last Modified Time" },
                   { author,        "Author",    120, 0.12f, "Author" },
                   { rating,        "Rat",        85, 0.10f, "Rating" },
                   { key,           "__Key",      50, 0.05f, "Key" },
                   { timeSignature, "RiffTS",     60, 0.05f, "Time Signature" },
                   { tempo,         "RiffBpm",    50, 0.08f, "BPM" },
                   { type,          "Type",       50, 0.05f, "Type" },
                   { category,      "Cat",        80, 0.09f, "Category" },
                   { instrument,    "Inst",       80, 0.09f, "Instrument" } },
                 { byCategory, byType },
                 { author, name, quantize, category, timeSignature, tempo, key, type, instrument, modified } };
    // clang-format on

    const auto* nameTitle = kind == PresetKind::FxCompressor ? "Compressor preset name"
                          : kind == PresetKind::FxEcho       ? "Echo preset name"
                          : kind == PresetKind::FxEq         ? "EQ preset name"
                          : kind == PresetKind::FxReverb     ? "Reverb preset name"
                                                             : " preset name";
    // clang-format off
    return { 1000, 1000,
             { { name,              "Name",      130, 0.25f, nameTitle },
               { modified,          "LMTime",    120, 0.20f, "Last Modified Time" },
               { author,            "Author",     40, 0.18f, "Author" },
               { rating,            "Rat",        85, 0.15f, "Rating" },
               { category,          "Cat",        40, 0.13f, "Category" } },
             { byCategory },
             { author, name, modified } };
    // clang-format on
}

// The boxes stand in rows 36 apart, at 218 and 254. On the right they end at 482: most start at
// 382 and are 100 wide, while tempo starts at 422 and is 60 wide.
SaveDialogDescription describeSaveDialog (PresetKind kind)
{
    // Shared by all kinds. Of the fields in these dialogs, only tempo gets no choices from
    // getFieldChoices.
    constexpr SaveDialogDescription::Field genre { category, "Cat", "Cat", { 122, 218, 200, 26 } };

    // clang-format off
    if (kind == PresetKind::Global)
        return { 342, { genre,
                        { distortion,    "Dist",      "PSDistBox", { 122, 254, 100, 26 } },
                        { type,          "Type",      "PSTypeBox", { 382, 254, 100, 26 } } } };
    // clang-format on

    if (kind == PresetKind::ChordBank)
        return { 306, { genre, { key, "Key", "PSKeyBox", { 382, 218, 100, 26 } } } };

    // clang-format off
    if (kind == PresetKind::StrumPattern)
        return { 336, { genre,
                        { tempo,         "BPM",       "PSBPMLbl",  { 422, 218,  60, 26 } },
                        { timeSignature, "Signature", "PSSigBox",  { 122, 254, 100, 26 } },
                        { quantize,      "Quantize",  "PSQuanBox", { 382, 254, 100, 26 } } } };
    // clang-format on

    if (kind == PresetKind::Riff)
        return { 300, { genre, { type, "Type", "PSTypeBox", { 382, 218, 100, 26 } } } };

    // The effects, the amp and any other kind left are saved with a category alone.
    return { 316, { genre } };
}

}
