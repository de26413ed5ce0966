#pragma once

#include "base/parameters/MoxParameterList.h"
#include "core/LiveState.h"
#include "core/strumming/ChordBank.h"
#include "core/strumming/StrumAccess.h"
#include "performance/generators/QvSequencer.h"
#include "performance/generators/QvStrummer.h"

namespace norx
{

/** All that strum mode plays with: the chords, the patterns, and the two clocks that strike them.

    The audio thread plays copies of its own. What other threads change it takes up with its next block, what it changes
    itself at once. */
class Strumming final : public StrumAccess
{
public:
    Strumming (EngineAccess&, MoxParameterList&, EditorUpdates&, const LiveState&, juce::CriticalSection& documentLock);

    //==== the pages' way to them; message thread
    ChordShape getChord (int slot) const override;
    void setChord (int slot, const ChordShape&) override;
    ChordBankRef getChordBank() const override;
    QvSEQPattern getPattern (int slot) const override;
    void setPattern (int slot, const QvSEQPattern&) override;
    void editPattern (int slot, const QvSEQPattern&) override;

    //==== files and songs; any thread but the audio thread. False: the file can't be read, nothing has changed
    bool loadChordBank (const juce::String& folder, const juce::String& name,
                        const juce::String& extension = ".chords");
    bool loadPattern (int slot, const juce::String& folder, const juce::String& name,
                      const juce::String& extension = ".strumseq");

    /** Another bank: its roots, types and positions become those of the parameters. */
    void takeChords (std::span<const ChordShape>);

    /** For the selected slot the grid's parameters follow. */
    void takePattern (int slot, const QvSEQPattern&);

    /** After `patterns` was changed: the sequencer plays the slot as it is now from its next step on. */
    void patternChanged (int slot);
    QvSEQPattern& currentPattern();

    /** After a song was loaded: the strummer strikes its chords. */
    void refreshChords();

    //==== any thread: parameters have changed
    void chordChanged (int slot);                // its root, type or position
    void detectedNotesChanged();                 // its bass or its top note
    void chooseChord();
    void transpose (int semitones);
    void choosePattern (int slot);
    void retime();                               // the sequencer goes on at its new tempo, one step from now

    //==== any thread
    void play();
    void stop();
    double getTempo() const;                     // of the host or the pattern

    //==== audio thread
    void takeUpChanges();                        // at the start of a block

    ChordBank chords;

    // The document lock guards these: hosts save and restore on any thread.
    ChordBankRef chordBankRef;
    std::array<QvSEQPattern, 8> patterns;

    QvStrummer strummer;
    QvSequencer sequencer;
    ChordShape detectedChord;                    // the audio thread's, as the guitarist recognises it

private:
    void renewChord (int slot);
    void takeUpChord();
    void updateExportedChord();
    void patternWasEdited (const QvSEQPattern&);
    double getPeriod() const;

    EngineAccess& engine;
    MoxParameterList& parameters;
    EditorUpdates& updates;
    const LiveState& live;
    juce::CriticalSection& documentLock;

    struct PatternSettings
    {
        std::atomic<int> timeSignature { 2 }, quantize { 2 }, tempo { 120 };
    };
    std::array<PatternSettings, 8> patternSettings;              // what other threads need of them

    ChordShape selectedChord;                    // the audio thread's
    std::atomic<bool> selectedChordPending { true }, detectedChordPending { true };
    std::atomic<bool> playPending { false }, retimePending { false };
};

}
