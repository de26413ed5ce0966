#pragma once

#include "base/files/ConfigStore.h"

namespace norx
{

/** What a preset library holds. Each kind has its own files, folder and place in the user's settings. */
enum class PresetKind {
    Global = 0,
    FxCompressor = 1,
    FxEcho = 2,
    FxEq = 3,
    FxReverb = 4,
    SampleTuning = 6,
    ChordBank = 7,
    StrumPattern = 8,
    Riff = 9,
    AmpPreset = 10
};

/** What the kind's browser is called. */
juce::String getPresetLibraryTitle (PresetKind);

/** File name extensions without the dot. Empty for tunings: theirs is the name of the sample library. */
juce::StringArray getPresetExtensions (PresetKind);

/** Where the kind's files lie: the folder that the user chose, else the installed one. Creates nothing. */
juce::File getPresetLibraryFolder (PresetKind, const juce::StringPairArray& preferences = getPreferences());
void storePresetLibraryFolder (PresetKind, const juce::File& folder);

/** Whether that folder or the installed one is this folder or holds it. */
bool isInPresetLibrary (PresetKind, const juce::File& folder);

/** What a global preset says about its sound. */
inline constexpr const char* distortionTags[] = { "Clean", "Overdrive", "Distortion", "Metal" };
inline constexpr const char* presetTypeTags[] = { "Lead", "Rhythm", "Strum", "Ambience", "Other" };

/** Pickups as global presets name them, by the end of the sample library's name in lower case. */
struct PickupName
{
    const char* library;
    const char* name;
};
// clang-format off
inline constexpr PickupName pickupNames[] =
{
    { "nk", "Neck" },        { "bg", "Bridge" },        { "md", "Middle" }, { "bt", "Neck+Bridge" },
    { "nm", "Neck+Middle" }, { "mb", "Middle+Bridge" }, { "pk", "Pick" },   { "fg", "Finger" }
};
// clang-format on

/** The pickup of a sample library; empty for a name that tells none. */
juce::String getLibraryDisplayName (const juce::String& sampleLibrary);

}
