#include "core/strumming/Strumming.h"

#include "base/engine/KeySwitches.h"
#include "base/engine/ParameterIndex.h"

namespace norx
{

Strumming::Strumming (EngineAccess& e, MoxParameterList& p, EditorUpdates& u, const LiveState& l,
                      juce::CriticalSection& lock)
    : chords (p), strummer (e), sequencer (e, u, [this] { return getTempo(); }), engine (e), parameters (p),
      updates (u), live (l), documentLock (lock)
{
    sequencer.setPatternSource (patterns.data());
}

//==== chords ==================================================================
ChordShape Strumming::getChord (int slot) const
{
    auto chord = chords.getChord (slot);
    if (slot == ChordBank::detectedSlot)
        chord.frets = chords.getFrets (slot);
    return chord;
}

void Strumming::setChord (int slot, const ChordShape& chord)
{
    // A slot has no bass of its own: a stored voicing stands for the frets only if it sounds the same without one.
    auto stored = chord;
    stored.setAll (chord.root, chord.type, chord.position, -1);
    const auto position = stored.sameFrets (chord) ? chord.position : ChordShape::customPosition;

    // While root and type change the frets count as the user's own, so that no stroke meets a chord in between.
    const juce::ScopedLock sl (documentLock);
    chords.setFrets (slot, chord.frets);
    parameters[ChordBank::positionParameter (slot)].setValue ((float) ChordShape::customPosition);
    parameters.setParameterFromControl (ChordBank::rootParameter (slot), (float) chord.root, nullptr);
    parameters.setParameterFromControl (ChordBank::typeParameter (slot), (float) chord.type, nullptr);
    parameters.setParameterFromControl (ChordBank::positionParameter (slot), (float) position, nullptr);

    renewChord (slot);
    if (slot != ChordBank::detectedSlot)                     // which no bank holds
    {
        chords.chordBankUnchanged = false;
        parameters.markContentModified();                    // other frets may have the same name
    }
    parameters.songChanged();
}

ChordBankRef Strumming::getChordBank() const
{
    const juce::ScopedLock sl (documentLock);
    return chordBankRef;
}

bool Strumming::loadChordBank (const juce::String& folder, const juce::String& name, const juce::String& extension)
{
    const juce::ScopedLock sl (documentLock);
    auto slots = chords.getChords();

    ChordBankRef wanted;
    wanted.folder = folder;
    wanted.name = name;
    if (! loadChordBankFile (wanted, chordBankRef, slots, extension))
        return false;

    takeChords (slots);
    parameters.updateModifiedState (ChordBank::rootParameter (0));
    return true;
}

void Strumming::takeChords (std::span<const ChordShape> newChords)
{
    parameters["S-Transpose"_param].setAndShow (0.0f);
    for (int slot = 0; slot < (int) newChords.size(); ++slot)
    {
        const auto& chord = newChords[(size_t) slot];
        const std::pair<int, int> values[] { { ChordBank::positionParameter (slot), chord.position },
                                             { ChordBank::typeParameter (slot), chord.type },
                                             { ChordBank::rootParameter (slot), chord.root } };
        for (const auto& [index, value] : values)
            parameters[index].setAndShow ((float) value);
        chords.setFrets (slot, chord.frets);
    }
    chords.chordBankUnchanged = true;
    renewChord (0);
}

void Strumming::chordChanged (int slot)
{
    if (slot == ChordBank::detectedSlot)
        updateExportedChord();

    if (! live.isLive())
        return;

    chords.update (slot);
    if (slot != ChordBank::detectedSlot)
        chords.chordBankUnchanged = false;
    renewChord (slot);
}

void Strumming::detectedNotesChanged()
{
    if (live.isInAudioBlock())
        chords.setFrets (ChordBank::detectedSlot, detectedChord.frets);
}

void Strumming::chooseChord()
{
    const auto slot = parameters.parameterInt (Param::chordIndex), page = slot / 12;
    renewChord (slot);
    updateExportedChord();

    if (parameters.parameterInt (Param::chordMode) == 0 && page != parameters.parameterInt (Param::chordPage))
        parameters.setParameterValue (Param::chordPage, (float) page, true);
}

void Strumming::transpose (int semitones)
{
    if (live.isLive())
    {
        chords.transpose (semitones);
        chords.chordBankUnchanged = false;
        renewChord (0);
    }
    for (int slot = 0; slot < ChordBank::numSlots; ++slot)
        parameters[ChordBank::rootParameter (slot)].notifyControls();
}

void Strumming::refreshChords()
{
    renewChord (ChordBank::detectedSlot);
    renewChord (0);
}

/** The next stroke is that of the slot as it is now, if the slot is the one that is strummed. */
void Strumming::renewChord (int slot)
{
    if (slot == ChordBank::detectedSlot)
        chords.update (slot);                    // a page may ask before the next block

    (slot == ChordBank::detectedSlot ? detectedChordPending : selectedChordPending) = true;
    if (live.isInAudioBlock())
        takeUpChord();
}

void Strumming::takeUpChord()
{
    if (detectedChordPending.exchange (false))
    {
        detectedChord.setAll (parameters.parameterInt (Param::detectedRoot),
                              parameters.parameterInt (Param::detectedType),
                              parameters.parameterInt (Param::detectedPosition), -1);
        chords.setFrets (ChordBank::detectedSlot, detectedChord.frets);
    }

    if (selectedChordPending.exchange (false))
        selectedChord = chords.getChord (parameters.parameterInt (Param::chordIndex));

    strummer.chord = parameters.parameterInt (Param::chordMode) != 0 ? &detectedChord : &selectedChord;
}

/** A pattern that is dragged out begins with the keys that choose its chord. */
void Strumming::updateExportedChord()
{
    ChordNotes keys;

    if (parameters.parameterInt (Param::chordMode) != 0)
        keys = chords.getChord (ChordBank::detectedSlot).getNoteList();
    else
        keys.push (StrumKey::firstChord + parameters.parameterInt (Param::chordIndex));

    sequencer.setChordNotes ({ keys.begin(), keys.end() });
}

//==== patterns ================================================================
QvSEQPattern Strumming::getPattern (int slot) const
{
    const juce::ScopedLock sl (documentLock);
    return patterns[(size_t) slot];
}

void Strumming::setPattern (int slot, const QvSEQPattern& pattern)
{
    takePattern (slot, pattern);
    updates.postEditorUpdate (EditorUpdate::StrumPatternChanged);
    patternWasEdited (pattern);
}

void Strumming::editPattern (int slot, const QvSEQPattern& pattern)
{
    const juce::ScopedLock sl (documentLock);
    const auto oldTempo = getTempo();
    patterns[(size_t) slot] = pattern;
    patternChanged (slot);
    patternWasEdited (pattern);

    if (getTempo() != oldTempo)
        retime();
}

void Strumming::patternWasEdited (const QvSEQPattern& pattern)
{
    if (! pattern.clean)
        parameters.markContentModified();
    parameters.songChanged();
}

bool Strumming::loadPattern (int slot, const juce::String& folder, const juce::String& name,
                             const juce::String& extension)
{
    const juce::ScopedLock sl (documentLock);
    auto pattern = patterns[(size_t) slot];
    if (! pattern.loadFile (folder, name, extension))
        return false;

    takePattern (slot, pattern);
    updates.postEditorUpdate (EditorUpdate::StrumPatternChanged);
    return true;
}

void Strumming::takePattern (int slot, const QvSEQPattern& pattern)
{
    const juce::ScopedLock sl (documentLock);
    patterns[(size_t) slot] = pattern;
    patternChanged (slot);
    if (slot == parameters.parameterInt (Param::patternIndex))
        parameters.setParameterValue (Param::patternIndex, (float) slot, false);
}

void Strumming::patternChanged (int slot)
{
    const auto& pattern = patterns[(size_t) slot];
    auto& settings = patternSettings[(size_t) slot];
    settings.timeSignature = pattern.timeSignature;
    settings.quantize = pattern.quantize;
    settings.tempo = pattern.tempo;
    sequencer.commitPattern (slot);
}

QvSEQPattern& Strumming::currentPattern() { return patterns[(size_t) parameters.parameterInt (Param::patternIndex)]; }

void Strumming::choosePattern (int slot)
{
    const auto& settings = patternSettings[(size_t) slot];
    sequencer.selectPattern (slot);
    for (const auto& [index, value] : { std::pair ("S-SEQ Time Sig"_param, settings.timeSignature.load()),
                                        std::pair ("S-SEQ Quantize"_param, settings.quantize.load()) })
    {
        const QvParam::NoEdit noEdit (parameters[index]);        // they are the pattern's
        parameters.setParameterValue (index, (float) value, false);
    }
    if (live.isLive() && parameters.parameterOn (Param::sequencerPlay))
        play();
}

//==== playing =================================================================
double Strumming::getTempo() const
{
    const int ownTempo = patternSettings[(size_t) parameters.parameterInt (Param::patternIndex)].tempo;
    return parameters.parameterOn (Param::sequencerSync) || ownTempo <= 0 ? parameters.getHostTempo().bpm : ownTempo;
}

double Strumming::getPeriod() const
{
    static constexpr double speeds[] { 1.0, 2.0, 0.5 };
    const auto mode = juce::jlimit (0, 2, parameters.parameterInt (Param::sequencerTempoMode));
    return parameters.tempo.tempo / getTempo() / speeds[mode];
}

void Strumming::play()
{
    if (! live.isInAudioBlock())
    {
        playPending = true;
        return;
    }
    if (! parameters.parameterOn (Param::sequencerPlay))
        return;                                  // switched off meanwhile

    auto& tempo = parameters.tempo;
    tempo.sequencerStep = tempo.beatsPerSample;
    engine.queueStartClock (sequencer, getPeriod(), sequencer.getStepMultiplier(), &tempo.sequencerStep, 0.0);
}

void Strumming::retime()
{
    if (! live.prepared || ! parameters.parameterOn (Param::sequencerPlay))
        return;
    if (! live.isInAudioBlock())
    {
        retimePending = true;
        return;
    }

    parameters.tempo.sequencerStep = parameters.tempo.beatsPerSample;
    sequencer.retime (getPeriod());
}

void Strumming::stop()
{
    engine.queueStopClock (strummer);
    engine.queueStopClock (sequencer);
}

void Strumming::takeUpChanges()
{
    takeUpChord();
    if (retimePending.exchange (false))
        retime();
    if (playPending.exchange (false))
        play();
}

}
