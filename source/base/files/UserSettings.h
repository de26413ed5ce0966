#pragma once

#include <juce_core/juce_core.h>

#include <array>

namespace norx
{

/** Preferences that belong to the user, not to a preset: windows, riff page, MIDI. Every plug-in instance reads them
    when it is created. Who changes one while the plug-in runs also writes its key (see ConfigStore.h); only the riff
    page's layout is written at the end. Message thread. */
struct UserSettings
{
    // windows
    bool alwaysOnTop = true;
    bool animationDisabled = false;
    bool tooltipsDisabled = false;
    int keyboardSkin = 1;                       // index into keyboardSkinNames
    int scalingIndex = 2;                       // index into scalingPercents

    // riff page
    bool riffInDark = true;
    int riffExportMode = 1;                     // index into assignmentModes
    bool riffStayAtCurrent = false;             // after a stop, instead of going back to the start
    bool riffInfoBarFeedback = false;
    int riffNoteDisplay = 1;                    // index into noteLabelKeys
    bool riffFullSize = false;
    bool riffControllerLaneVisible = false;
    bool riffRightPanelVisible = false;
    bool riffTopPanelVisible = true;
    bool riffStringView = false;
    bool riffConnectNotes = true;
    bool riffNoteInStringColour = false;
    int riffControllerLaneHeight = 160;
    int riffTabHeight = 222;
    int riffPianoRollHeight = 308;
    int riffPanelHeight = 748;
    int riffPanelWidth = 1280;
    int riffRightPanelIndex = 1;

    // MIDI
    std::array<int, 6> midiGuitarChannels { 5, 4, 3, 2, 1, 0 };   // 0-based, string 6 first
    bool perStringChannels = false;             // MIDI out and export: a channel for each string
    bool midiGuitarMode = false;
    bool midiOut = false;

    /** The stored settings. What is missing or makes no sense keeps its default. */
    static UserSettings load();

    /** Writes what differs from the layout that was loaded, so that an instance that never showed its riff page
        doesn't undo what another one stored. */
    void saveRiffLayout (const UserSettings& asLoaded) const;

    /** Every key that load() reads. */
    static juce::StringArray getKeys();
};

inline constexpr const char* keyboardSkinNames[] = { "Control Keys", "Seaboard Keys", "Dark Keys" };
inline constexpr int scalingPercents[] = { 50, 75, 100, 125, 150, 175, 200 };

}
