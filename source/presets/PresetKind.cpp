#include "presets/PresetKind.h"

#include "base/ConfigStore.h"
#include "base/Platform.h"
#include "base/QvAppInfo.h"

#include <algorithm>

namespace norx
{

namespace
{
    struct KindInfo
    {
        PresetKind kind;
        const char* extensions;
        const char* folderKey;                              // section "info"
        juce::File (QvAppInfo::*getInstalledFolder)() const;
        const char* subfolder = "";
    };

    constexpr KindInfo kinds[]
    {
        { PresetKind::Global,       "norxstate",     "GlobalPath",  &QvAppInfo::getPresetFolder },
        { PresetKind::FxCompressor, "fxcompstate",   "CompPath",    &QvAppInfo::getMakerFolder, "FX/Compressor" },
        { PresetKind::FxEcho,       "fxechostate",   "EchoPath",    &QvAppInfo::getMakerFolder, "FX/Echo" },
        { PresetKind::FxEq,         "fxeqstate",     "EQPath",      &QvAppInfo::getMakerFolder, "FX/EQ" },
        { PresetKind::FxReverb,     "fxreverbstate", "ReverbPath",  &QvAppInfo::getMakerFolder, "FX/Reverb" },
        { PresetKind::SampleTuning, "",              "TunePath",    &QvAppInfo::getTuneFolder },
        { PresetKind::ChordBank,    "chords",        "ChordPath",   &QvAppInfo::getChordBankFolder },
        { PresetKind::StrumPattern, "strumseq",      "PatternPath", &QvAppInfo::getStrumPatternFolder },
        { PresetKind::Riff,         "lumo;tavu",     "RiffPath",    &QvAppInfo::getRiffFolder },
        { PresetKind::AmpPreset,    "gamp",          "AmpPath",     &QvAppInfo::getMakerFolder, "AMP/Guitar" }
    };

    const KindInfo& getInfo (PresetKind kind)
    {
        return *std::find_if (std::begin (kinds), std::end (kinds), [&] (auto& row) { return row.kind == kind; });
    }
}

juce::StringArray getPresetExtensions (PresetKind kind)
{
    return juce::StringArray::fromTokens (getInfo (kind).extensions, ";", {});
}

juce::File getPresetLibraryFolder (PresetKind kind)
{
    const auto& app = getAppInfo();
    const auto& info = getInfo (kind);
    const auto chosen = platform::fileFromStoredPath (getConfigValue ("info", app.getProductCode(), info.folderKey));

    return chosen != juce::File() ? chosen : (app.*info.getInstalledFolder)().getChildFile (info.subfolder);
}

void storePresetLibraryFolder (PresetKind kind, const juce::File& folder)
{
    setConfigValue ("info", getAppInfo().getProductCode(), getInfo (kind).folderKey, folder.getFullPathName());
}

}
