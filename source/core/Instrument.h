#pragma once

#include "base/engine/ParameterIndex.h"
#include "base/parameters/MoxParameterList.h"
#include "core/EditorState.h"
#include "core/InstrumentRiffHost.h"
#include "core/LibraryLoader.h"
#include "core/LiveState.h"
#include "core/SoundPath.h"
#include "core/TwLocalPluginController.h"
#include "core/routing/AmpRouting.h"
#include "core/routing/FxRouting.h"
#include "core/routing/ParameterRouting.h"
#include "core/routing/PlayerSwitches.h"
#include "core/strumming/Strumming.h"
#include "performance/QvMidiKeyboardState.h"
#include "performance/control/MoxLocalCtrlModule.h"
#include "riff/player/PyrRiffer.h"
#include "tab/player/QvTabPlayer.h"

namespace norx
{

/** Everything that makes one instance of the instrument, in the order in which it is built. The processor feeds it
    with the host's blocks; router and state documents reach its parts here. */
struct Instrument : LiveState
{
    Instrument (QvPluginExtAPI& processor, int streamBufferFrames);

    //==== between threads
    MoxParameterList parameters;
    QvSamplerEngine engine;
    TwLocalPluginController controller { engine, parameters };
    QvMidiKeyboardState keyboard;

    /** While the audio thread is kept out, one thread at a time does its work: a host may restore its song while the
        user loads a preset or exports a riff. Taken before the other locks, and never around the callback's. */
    juce::CriticalSection standInLock;

    /** Hosts save and restore on any thread. Guards what a document holds beside parameters and riff. */
    juce::CriticalSection documentLock;

    //==== players
    Strumming strumming { engine, parameters, controller, *this, documentLock };
    QvTabPlayer tabPlayer { { engine, parameters, controller, strumming.strummer, parameters.tempo } };
    InstrumentRiffHost riffHost;
    PyrRiffer riffer { engine, parameters, riffHost };
    MoxLocalCtrlModule controlModule { engine,     parameters,         parameters.performance, parameters.tempo,
                                       controller, strumming.strummer, strumming.detectedChord };

    //==== sound
    LibraryLoader libraries;
    NorxConfigurator configurator { engine, parameters, parameters.performance };
    QvGuitarAmpModule ampSection;
    QvFxModuleV1 effectsRack;
    SoundPath soundPath { parameters, configurator, ampSection, effectsRack };

    //==== what parameters do
    PlayerSwitches playerSwitches { *this };
    ParameterRouting router { *this };
    AmpRouting ampRouting { ampSection, parameters, router.pendingChanges, *this };
    FxRouting fxRouting { effectsRack, parameters };

    EditorState editorState;
    std::atomic<bool> sendsMidi { false }; // the notes that are played go to the host

    /** For the rest of a host's block. A stop or an edit waits for the next: it would end notes before they begin. */
    bool riffEventsAreQueued = false;

    /** An export, or a sound that was chosen, has taken a player away from the host's song that it follows: it goes on
        with the host's next block. */
    std::atomic<bool> riffWaitsForHost { false }, tabWaitsForHost { false };

    /** A riff is being rendered, piece by piece. Nothing may end its notes between two. */
    std::atomic<bool> isExporting { false };

    //==== while no audio runs
    void prepare (double engineRate);

    /** All that was set is in force when this returns, so that two exports are equal. */
    void finishChanges();

    //==== audio thread
    /** Amp section, effects, strummer and players take over what was changed. Any thread, while no audio runs. */
    void applyPendingChanges();

    /** Before the first note of a block: what other threads have stopped or moved falls silent now. */
    void takeUpStops();

    //==== message thread
    /** The audio thread's copies of the user's MIDI settings follow them. */
    void applyMidiSettings();

    /** Another pickup, or the same as its tuning file has it: edits of the sample map are gone. Any thread but the
        audio thread. */
    void selectLibrary (const juce::String& name);

private:
    void takeUpRiff();

    bool riffWasPlaying = false; // when the audio thread last asked
};

}
