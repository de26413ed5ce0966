#pragma once

#include "core/strumming/StrumAccess.h"
#include "core/TwLocalPluginController.h"
#include "performance/generators/QvSequencer.h"
#include "ui/kit/ParameterBinding.h"
#include "ui/presets/PresetContext.h"

namespace norx
{

class QvRiffer;

/** What the strummer page may touch. Message thread. */
struct StrummerContext
{
    MoxParameterList& parameters;            // with the host's tempo
    ControlContext controls;
    TwLocalPluginController& controller;     // starts and stops the sequencer, sounds a lane
    StrumAccess& strum;                      // chords and patterns
    const QvSequencer& sequencer;            // the size of its grid and the step that plays
    QvFileExporter& patternExporter;         // the pattern as a MIDI file, to be dragged out
    EditorState& editorState;                // the velocity of new steps
    PresetContext presets;                   // chord banks and patterns as files

    // A pattern is appended to the riff, and then shown there.
    QvRiffer& riffer;                        // also knows how the strings are tuned
    RiffPageAccess& riffPage;
};

}
