#include "presets/PresetKind.h"

#include "base/Platform.h"
#include "base/files/QvAppInfo.h"

#include <algorithm>

namespace norx
{

namespace
{
struct KindInfo
{
    PresetKind kind;
    const char* title;
    const char* extensions;
    const char* folderKey;                              // section "info"
    juce::File (QvAppInfo::*getInstalledFolder)() const;
    const char* subfolder = "";
};

using enum PresetKind;
using App = QvAppInfo;

// clang-format off
constexpr KindInfo kinds[]
{
    { Global,       "Presets",            "norxstate",     "GlobalPath",  &App::getPresetFolder },
    { FxCompressor, "FX-Comp",            "fxcompstate",   "CompPath",    &App::getMakerFolder, "FX/Compressor" },
    { FxEcho,       "FX-Echo",            "fxechostate",   "EchoPath",    &App::getMakerFolder, "FX/Echo" },
    { FxEq,         "FX-EQ",              "fxeqstate",     "EQPath",      &App::getMakerFolder, "FX/EQ" },
    { FxReverb,     "FX-Reverb",          "fxreverbstate", "ReverbPath",  &App::getMakerFolder, "FX/Reverb" },
    { SampleTuning, "Samples",            "",              "TunePath",    &App::getTuneFolder },
    { ChordBank,    "Strummer - Chord",   "chords",        "ChordPath",   &App::getChordBankFolder },
    { StrumPattern, "Strummer - Pattern", "strumseq",      "PatternPath", &App::getStrumPatternFolder },
    { Riff,         "Riffer",             "lumo;tavu",     "RiffPath",    &App::getRiffFolder },
    { AmpPreset,    "Amp",                "gamp",          "AmpPath",     &App::getMakerFolder, "AMP/Guitar" }
};
// clang-format on

const KindInfo& getInfo (PresetKind kind)
{
    return *std::find_if (std::begin (kinds), std::end (kinds), [&] (auto& row) { return row.kind == kind; });
}

juce::File getInstalledFolder (PresetKind kind)
{
    const auto& info = getInfo (kind);
    return (getAppInfo().*info.getInstalledFolder)().getChildFile (info.subfolder);
}
}

juce::String getPresetLibraryTitle (PresetKind kind) { return getInfo (kind).title; }

juce::StringArray getPresetExtensions (PresetKind kind)
{
    return juce::StringArray::fromTokens (getInfo (kind).extensions, ";", {});
}

juce::File getPresetLibraryFolder (PresetKind kind, const juce::StringPairArray& preferences)
{
    const auto chosen = platform::fileFromStoredPath (preferences[getInfo (kind).folderKey]);
    return chosen != juce::File() ? chosen : getInstalledFolder (kind);
}

void storePresetLibraryFolder (PresetKind kind, const juce::File& folder)
{
    setPreference (getInfo (kind).folderKey, folder.getFullPathName());
}

bool isInPresetLibrary (PresetKind kind, const juce::File& folder)
{
    // The framework leaves a ".." in the middle of a path as it is.
    if (juce::StringArray::fromTokens (folder.getFullPathName(), "/\\", {}).contains (".."))
        return false;

    const auto liesIn = [&folder] (const juce::File& root) { return folder == root || folder.isAChildOf (root); };
    return liesIn (getInstalledFolder (kind)) || liesIn (getPresetLibraryFolder (kind));
}

juce::String getLibraryDisplayName (const juce::String& sampleLibrary)
{
    const auto code = sampleLibrary.fromFirstOccurrenceOf (getAppInfo().getProductCode(), false, false).toLowerCase();
    const auto found = std::ranges::find_if (pickupNames, [&code] (auto& pickup) { return code == pickup.library; });
    return found != std::end (pickupNames) ? found->name : "";
}

}
