#pragma once

namespace norx
{

/** What an open editor is told, from any thread. Posts of one kind are joined until the editor has seen them. */
// clang-format off
enum class EditorUpdate
{
    TempoChanged,               // the host's tempo or time signature
    KeyboardSkinChanged,        // the main page centres its keyboard anew
    PickMovesUp,                // a stroke from the low strings to the high ones
    PickMovesDown,              // from the high strings to the low ones
    StringPlayed,               // the pick rests on the string that was played last
    SequencerStep,              // the strum grid shows the step that plays
    RiffChanged,                // the riff page reads riff and settings again
    TabPositionChanged,         // the tab's view follows its player
    TabChanged,                 // another song, or none
    AlwaysOnTopChanged,         // the setting, for all open windows
    LanguageChanged,            // of all texts: what was built with the old ones is built anew
    SampleRowChanged,           // the sample map selects the sample that was played last
    SoundingNotesChanged,       // string lamps and neck
    ArticulationChanged,        // its buttons, the keyboard's colours and the neck
    HandPositionChanged,        // the neck
    ForcedStringChanged,        // its markers
    KeyboardColoursChanged,     // the keys have other meanings
    StrumPatternChanged,        // a pattern file was loaded: its labels
    LibraryChanged,             // selector and instrument view; the sample map closes
    RiffPageRefresh,            // the riff page is repainted
    RiffRulerRefresh            // only its ruler
};
// clang-format on

inline constexpr int numEditorUpdates = (int) EditorUpdate::RiffRulerRefresh + 1;

/** Where the engine rooms post them. Neither locks nor allocates nor posts a system message. */
class EditorUpdates
{
public:
    virtual ~EditorUpdates() = default;
    virtual void postEditorUpdate (EditorUpdate update) = 0;
};

}
