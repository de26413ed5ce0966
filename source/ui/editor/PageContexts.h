#pragma once

#include "amp/section/AmpHistory.h"
#include "core/TwLocalPluginController.h"
#include "performance/QvMidiKeyboardState.h"
#include "ui/kit/ParameterBinding.h"
#include "ui/presets/PresetContext.h"

#include <functional>

namespace norx
{

// What the window's own pages may touch. Only the window knows the instrument: it fills these, and the contexts of the
// other rooms. Message thread.

struct MainPageContext
{
    MoxParameterList& parameters;            // the articulation is in its performance state
    ControlContext controls;
    TwLocalPluginController& controller;     // the articulation buttons press key switches
    QvMidiKeyboardState& keyboard;           // the page calls showPlayedNotes() while it shows
    const QvSamplerEngine& engine;           // the output levels
};

struct AmpPageContext
{
    /** The page switches them on while it shows them. */
    struct Meters
    {
        AmpHistory &section, &mic1, &mic2, &room, &direct;
    };

    MoxParameterList& parameters;
    ControlContext controls;
    Meters meters;
    EditorState& editorState;                // head or cabinet
};

struct SettingsContext
{
    MoxParameterList& parameters;            // with the user's settings
    ControlContext controls;
    EditorUpdates& updates;                  // tells the rest of the window of a changed setting
    QvSamplerEngine& engine;                 // only its read-outs, the velocity layers and the round robin's reset

    /** After a MIDI setting was written: the audio thread's copies of them follow. */
    std::function<void()> applyMidiSettings;

    /** Another folder with sample libraries. A refusal says why, in the user's language. */
    std::function<juce::Result (const juce::File&)> setInstrumentDirectory;
};

}
