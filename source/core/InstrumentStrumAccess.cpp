#include "core/InstrumentStrumAccess.h"

#include "core/Instrument.h"

namespace norx
{

ChordShape InstrumentStrumAccess::getChord (int slot) const
{
    auto chord = instrument.chords.getChord (slot);
    if (slot == ChordBank::detectedSlot)
        chord.frets = instrument.chords.getFrets (slot);
    return chord;
}

void InstrumentStrumAccess::setChord (int slot, const ChordShape& chord)
{
    // A slot has no bass of its own: a stored voicing stands for the frets only if it sounds the same without one.
    auto stored = chord;
    stored.setAll (chord.root, chord.type, chord.position, -1);
    const auto position = stored.sameFrets (chord) ? chord.position : ChordShape::customPosition;

    // While root and type change the frets count as the user's own, so that no stroke meets a chord in between.
    const juce::ScopedLock sl (instrument.documentLock);
    auto& parameters = instrument.parameters;
    instrument.chords.setFrets (slot, chord.frets);
    parameters[ChordBank::positionParameter (slot)].setValue ((float) ChordShape::customPosition);
    parameters.setParameterFromControl (ChordBank::rootParameter (slot), (float) chord.root, nullptr);
    parameters.setParameterFromControl (ChordBank::typeParameter (slot), (float) chord.type, nullptr);
    parameters.setParameterFromControl (ChordBank::positionParameter (slot), (float) position, nullptr);

    instrument.chordChanged (slot);
    if (slot != ChordBank::detectedSlot)                     // which no bank holds
    {
        instrument.chords.chordBankUnchanged = false;
        parameters.markContentModified();                    // other frets may have the same name
    }
    parameters.songChanged();
}

ChordBankRef InstrumentStrumAccess::getChordBank() const
{
    const juce::ScopedLock sl (instrument.documentLock);
    return instrument.chordBankRef;
}

//==============================================================================
QvSEQPattern InstrumentStrumAccess::getPattern (int slot) const
{
    const juce::ScopedLock sl (instrument.documentLock);
    return instrument.strumPatterns[(size_t) slot];
}

void InstrumentStrumAccess::setPattern (int slot, const QvSEQPattern& pattern)
{
    instrument.setPattern (slot, pattern);
    instrument.controller.postEditorUpdate (EditorUpdate::StrumPatternChanged);
    patternWasEdited (pattern);
}

void InstrumentStrumAccess::patternWasEdited (const QvSEQPattern& pattern)
{
    if (! pattern.clean)
        instrument.parameters.markContentModified();
    instrument.parameters.songChanged();
}

void InstrumentStrumAccess::editPattern (int slot, const QvSEQPattern& pattern)
{
    const juce::ScopedLock sl (instrument.documentLock);
    const auto oldTempo = instrument.getSequencerTempo();
    instrument.strumPatterns[(size_t) slot] = pattern;
    instrument.patternChanged (slot);
    patternWasEdited (pattern);

    if (instrument.getSequencerTempo() != oldTempo && instrument.parameters.parameterOn (Param::sequencerPlay))
        instrument.retimeSequencerClock();
}

}
