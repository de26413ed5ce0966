#pragma once

namespace norx
{

/** What an open editor is told, from any thread. Posts of one kind are joined until the editor has seen them. */
enum class EditorUpdate
{
    TempoChanged, KeyboardRangeChanged, StrokeDown, StrokeUp, StringPlayed, SequencerStep, NoReaction6, RiffChanged,
    RiffPlayStateChanged, TabPositionChanged, TabChanged, TabOptionChanged, SettingsOptionChanged, CcAssignmentLearned,
    SoundingNotesChanged, ArticulationChanged, HandPositionChanged, ForcedStringChanged, KeyboardColoursChanged,
    StrumPatternChanged, LibraryChanged, RiffPageRefresh, RiffViewRefresh
};

inline constexpr int numEditorUpdates = 23;

/** Where the engine rooms post them. Neither locks nor allocates nor posts a system message. */
class EditorUpdates
{
public:
    virtual ~EditorUpdates() = default;
    virtual void postEditorUpdate (EditorUpdate update) = 0;
};

}
