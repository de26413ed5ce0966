#include "base/files/UserSettings.h"

#include "base/SharedTables.h"
#include "base/files/ConfigStore.h"

namespace norx
{

namespace
{
enum Lifetime { writtenWhenChanged, riffLayout };

/** A switch takes `meaning` when the stored text is `word`; any other text, or none, means the opposite. */
struct Flag
{
    const char* key;
    bool UserSettings::*member;
    const char* word;
    bool meaning;
    Lifetime lifetime = writtenWhenChanged;
};

// clang-format off
constexpr Flag flags[] =
{
    { "DlgAlwaysOnTop",               &UserSettings::alwaysOnTop,               "false", false },
    { "AnimationEnabled",             &UserSettings::animationDisabled,         "false", true },
    { "TooltipEnabled",               &UserSettings::tooltipsDisabled,          "false", true },
    { "riffInDark",                   &UserSettings::riffInDark,                "false", false },
    { "riffAutoBackToStart",          &UserSettings::riffStayAtCurrent,         "false", true },
    { "riffInfoBarFeedbackEnabled",   &UserSettings::riffInfoBarFeedback,       "true",  true },
    { "riffFullsize",                 &UserSettings::riffFullSize,              "true",  true,  riffLayout },
    { "riffCCVisible",                &UserSettings::riffControllerLaneVisible, "true",  true,  riffLayout },
    { "riffRightPanelVisible",        &UserSettings::riffRightPanelVisible,     "true",  true,  riffLayout },
    { "riffTopPanelVisible",          &UserSettings::riffTopPanelVisible,       "false", false, riffLayout },
    { "riffStringView",               &UserSettings::riffStringView,            "true",  true,  riffLayout },
    { "riffConnectNotesOfSameString", &UserSettings::riffConnectNotes,          "false", false, riffLayout },
    { "riffNoteInStringColour",       &UserSettings::riffNoteInStringColour,    "true",  true,  riffLayout },
    { "midiGuitarMode",               &UserSettings::midiGuitarMode,            "true",  true },
    { "midiOut",                      &UserSettings::midiOut,                   "true",  true },
    { "midiExportMode",               &UserSettings::perStringChannels,         "channel", true }
};
// clang-format on

struct Size
{
    const char* key;
    int UserSettings::*member;
    int min, max, otherwise;
};

// clang-format off
constexpr Size riffSizes[] =
{
    { "riffCCHeight",    &UserSettings::riffControllerLaneHeight, 160,  4999, 160 },
    { "riffTabHeight",   &UserSettings::riffTabHeight,            222,  4999, 222 },
    { "riffPianoHeight", &UserSettings::riffPianoRollHeight,      222,  4999, 308 },
    { "riffPanelHeight", &UserSettings::riffPanelHeight,          646,  4999, 748 },
    { "riffPanelWidth",  &UserSettings::riffPanelWidth,           1280, 4999, 1280 }
};
// clang-format on

constexpr const char* rightPanelKey = "riffRightPanelIndex";
constexpr const char* channelKey = "midiGuitarChannel";      // followed by the string's number
}

UserSettings UserSettings::load()
{
    UserSettings settings;
    const auto stored = getPreferences();

    for (auto& flag : flags)
        settings.*flag.member = stored[flag.key] == flag.word ? flag.meaning : ! flag.meaning;

    for (auto& size : riffSizes)
        if (const auto text = stored[size.key]; text.isNotEmpty())
        {
            const auto value = text.getIntValue();
            settings.*size.member = value >= size.min && value <= size.max ? value : size.otherwise;
        }

    if (const auto text = stored[rightPanelKey]; text.isNotEmpty())
        settings.riffRightPanelIndex = juce::jlimit (0, 2, text.getIntValue());

    for (int i = 0; i < 6; ++i)
        if (const auto channel = stored[channelKey + juce::String (6 - i)].getIntValue(); channel >= 1 && channel <= 16)
            settings.midiGuitarChannels[(size_t) i] = channel - 1;

    settings.keyboardSkin = indexOf (keyboardSkinNames, stored["KBSkin"], settings.keyboardSkin);
    settings.riffNoteDisplay = indexOf (noteLabelKeys, stored["riffNoteDisp"], settings.riffNoteDisplay);
    settings.riffExportMode = indexOf (assignmentModes, stored["riffExportMode"], settings.riffExportMode);

    // An older version knew only whether riffs are exported with string assignment.
    if (stored["riffExportMode"].isEmpty() && stored["riffDoesExportStrF"] == "false")
        settings.riffExportMode = 0;

    const auto percent = stored["ScalingFactor"].getIntValue();

    if (const auto found = std::find (std::begin (scalingPercents), std::end (scalingPercents), percent);
        found != std::end (scalingPercents))
        settings.scalingIndex = (int) (found - std::begin (scalingPercents));

    return settings;
}

void UserSettings::saveRiffLayout (const UserSettings& asLoaded) const
{
    for (auto& flag : flags)
        if (flag.lifetime == riffLayout && this->*flag.member != asLoaded.*flag.member)
            setPreference (flag.key, this->*flag.member ? "true" : "false");

    for (auto& size : riffSizes)
        if (this->*size.member != asLoaded.*size.member)
            setPreference (size.key, juce::String (this->*size.member));

    if (riffRightPanelIndex != asLoaded.riffRightPanelIndex)
        setPreference (rightPanelKey, juce::String (riffRightPanelIndex));
}

juce::StringArray UserSettings::getKeys()
{
    juce::StringArray keys { "KBSkin", "ScalingFactor", "riffNoteDisp", "riffExportMode", rightPanelKey };

    for (auto& flag : flags)
        keys.add (flag.key);

    for (auto& size : riffSizes)
        keys.add (size.key);

    for (int string = 1; string <= 6; ++string)
        keys.add (channelKey + juce::String (string));

    return keys;
}

}
