#pragma once

#include "base/engine/ParameterIndex.h"
#include "base/parameters/MoxParameterList.h"
#include "core/EditorState.h"
#include "core/InstrumentRiffHost.h"
#include "core/InstrumentStrumAccess.h"
#include "core/InstrumentTabHost.h"
#include "core/LibraryLoader.h"
#include "core/SoundPath.h"
#include "core/TwLocalPluginController.h"
#include "core/routing/AmpRouting.h"
#include "core/routing/FxRouting.h"
#include "core/routing/ParameterRouting.h"
#include "core/routing/PlayModes.h"
#include "core/state/ChordBank.h"
#include "performance/QvMidiKeyboardState.h"
#include "performance/chords/ChordBankFile.h"
#include "performance/control/MoxLocalCtrlModule.h"
#include "performance/generators/QvSequencer.h"
#include "riff/player/PyrRiffer.h"
#include "tab/player/QvTabPlayer.h"

namespace norx
{

/** Everything that makes one instance of the instrument, in the order in which it is built. The processor feeds it
    with the host's blocks; router and state documents reach its parts here. */
struct Instrument
{
    Instrument (QvPluginExtAPI& processor, int streamBufferFrames);

    /** Held while the audio thread processes a block: what it changes itself acts at once. */
    class AudioBlock
    {
    public:
        explicit AudioBlock (Instrument& i) noexcept : thread (i.audioThread)   { thread = std::this_thread::get_id(); }
        ~AudioBlock()                                                           { thread = std::thread::id(); }
        AudioBlock (const AudioBlock&) = delete;

    private:
        std::atomic<std::thread::id>& thread;
    };

    bool isInAudioBlock() const noexcept         { return audioThread.load() == std::this_thread::get_id(); }

    //==== sound
    /** While no audio runs. */
    void prepare (double engineRate);

    /** Amp section, effects, strummer and players take over what was changed. Audio thread, or any while none runs. */
    void applyPendingChanges();

    /** Audio thread, before the first note of a block: what other threads have stopped or moved falls silent now. */
    void takeUpStops();

    /** While no audio runs: all that was set is in force when this returns, so that two exports are equal. */
    void finishChanges();

    /** Sounding notes are held, or no longer. Any thread; acts as the clocks below do. */
    void holdPedalMoved();

    /** Message thread: the audio thread's copies of the user's MIDI settings follow them. */
    void applyMidiSettings();

    /** Another pickup, or the same as its tuning file has it: edits of the sample map are gone. Any thread but the
        audio thread. */
    void selectLibrary (const juce::String& name);

    //==== players
    /** At the tempo of host or pattern. Any thread: the audio thread starts them, at once or with its next block. */
    void startSequencerClock();
    void startTabClock();

    /** Any thread: a player that runs goes on at its new tempo, one step from now. */
    void retimeSequencerClock();
    void retimeTabClock();

    double getSequencerTempo() const;            // any thread

    //==== chords; the strummer plays a copy that belongs to the audio thread
    /** Any thread: what the strummer strikes has changed. */
    void chordChanged (int slot);

    /** Another bank: its roots, types and positions become those of the parameters. Message thread. */
    void setChords (std::span<const ChordShape> newChords);

    /** Audio thread, at the start of a block and after its own changes. */
    void takeUpChord();

    //==== chord banks and patterns; message thread. False: the file can't be read, nothing has changed
    bool loadChordBank (const juce::String& folder, const juce::String& name,
                        const juce::String& extension = ".chords");
    bool loadStrumPattern (int slot, const juce::String& folder, const juce::String& name,
                           const juce::String& extension = ".strumseq");
    void setPattern (int slot, const QvSEQPattern&);     // for the selected slot the grid's parameters follow
    QvSEQPattern& currentPattern()
    {
        return strumPatterns[(size_t) parameters.parameterInt (Param::patternIndex)];
    }

    /** The slot holds another pattern, or was edited: the sequencer plays it from its next step on. */
    void patternChanged (int slot);

    /** The on-screen keyboard colours its keys by what they do now. Any thread. */
    void updateKeyboardColourMode();

    InstrumentRiffHost riffHost;
    MoxParameterList parameters;
    QvSamplerEngine engine;
    InstrumentTabHost tabHost { *this };
    QvTabPlayer tabPlayer { tabHost };
    PyrRiffer riffer { engine, parameters, riffHost };
    TwLocalPluginController controller { engine, parameters, tabPlayer };
    QvMidiKeyboardState keyboard;

    ChordBank chords { parameters };
    juce::CriticalSection documentLock;          // hosts save and restore on any thread; guards the next two
    ChordBankRef chordBankRef;
    std::array<QvSEQPattern, 8> strumPatterns;
    struct PatternSettings { std::atomic<int> timeSignature { 2 }, quantize { 2 }, tempo { 120 }; };
    std::array<PatternSettings, 8> patternSettings;              // what other threads need of them
    QvStrummer strummer { engine };
    QvSequencer sequencer { engine, controller, [this] { return getSequencerTempo(); } };
    ChordShape selectedChord, detectedChord;     // the audio thread's
    MoxLocalCtrlModule controlModule { engine, parameters, parameters.performance, parameters.tempo,
                                       controller, strummer, detectedChord };
    InstrumentStrumAccess strumAccess { *this };

    NorxConfigurator configurator { engine, parameters, parameters.performance };
    QvGuitarAmpModule ampSection;
    QvFxModuleV1 effectsRack;
    SoundPath soundPath { parameters, configurator, ampSection, effectsRack };

    LibraryLoader libraries;
    PlayModes playModes { *this };
    ParameterRouting router { *this };
    AmpRouting ampRouting { ampSection, parameters, router.pendingChanges, [this] { return isLive(); } };
    FxRouting fxRouting { effectsRack, parameters };

    EditorState editorState;

    /** While the audio thread is kept out, one thread at a time does its work: a host may restore its song while the
        user loads a preset or exports a riff. Taken before the other locks, and never around the callback's. */
    juce::CriticalSection standInLock;

    std::atomic<bool> sendsMidi { false };       // the notes that are played go to the host
    std::atomic<bool> prepared { false };        // a host has prepared the instrument once
    std::atomic<bool> applyingState { false };   // a state document, chord bank or amp preset is being applied
    bool isLive() const noexcept                 { return prepared && ! applyingState; }

    /** For the rest of a host's block. A stop or an edit waits for the next: it would end notes before they begin. */
    bool riffEventsAreQueued = false;

    /** An export has taken the riff away from the host that it follows: it goes on with the host's next block. */
    std::atomic<bool> riffWaitsForHost { false };

private:
    void takeUpRiff();
    double getSequencerPeriod() const;
    double getTabPeriod() const;

    bool riffWasPlaying = false;                 // when the audio thread last asked
    std::atomic<std::thread::id> audioThread {};
    std::atomic<bool> selectedChordPending { true }, detectedChordPending { true };
};

}
