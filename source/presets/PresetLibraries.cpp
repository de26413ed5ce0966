#include "presets/PresetLibraries.h"

#include "base/files/ConfigStore.h"
#include "base/files/QvAppInfo.h"

#include <algorithm>

namespace norx
{

PresetLibraries::PresetLibraries (PresetContents& presetContents, const juce::String& userName)
    : contents (presetContents)
{
    using enum PresetKind;
    const auto preferences = getPreferences();
    const auto add = [&] (PresetKind kind, const juce::String& sampleLibrary) {
        libraries.push_back (std::make_unique<QvPresetManager> (kind, contents, userName, sampleLibrary, preferences));
    };
    for (const auto kind : { Global, FxCompressor, FxEq, FxEcho, FxReverb, Riff, ChordBank, StrumPattern, AmpPreset })
        add (kind, {});

    const auto& info = getAppInfo();
    for (int type = 0; type < info.getLibraryCount(); ++type)
        add (SampleTuning, info.getLibraryName (type));
}

QvPresetManager& PresetLibraries::get (PresetKind kind) const
{
    return **std::ranges::find (libraries, kind, &QvPresetManager::getKind);
}

QvPresetManager& PresetLibraries::getTunings (const juce::String& sampleLibrary) const
{
    for (const auto& library : libraries)
        if (library->getKind() == PresetKind::SampleTuning && library->getExtensions().contains (sampleLibrary))
            return *library;

    return get (PresetKind::SampleTuning);
}

juce::String PresetLibraries::getStoredUserName()
{
    const auto name = getPreference ("UserName");
    return name.isEmpty() || name == "FileNotFound" || name == "KeyNotFound" ? "User" : name;
}

}
