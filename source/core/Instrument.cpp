#include "core/Instrument.h"

namespace norx
{

Instrument::Instrument (QvPluginExtAPI& processor, int streamBufferFrames)
    : riffHost (*this, processor),
      engine (QvSampleDatabase::getInstance(), streamBufferFrames),
      libraries (engine, streamBufferFrames)
{
    engine.setControlModule (&controlModule);
    engine.setConfigurator (configurator);
    engine.setOutput (soundPath);
    engine.setMidiOutChannels (&parameters.performance);
    applyMidiSettings();
    riffer.setExportMode (parameters.settings.riffExportMode);
    riffer.endMode = parameters.settings.riffStayAtCurrent ? PyrRiffer::stayAtEnd : PyrRiffer::returnToStart;
    parameters.setRouter (&router);
    sequencer.setPatternSource (strumPatterns.data());
    keyboard.onScreenKey = [this] (int note, int velocity)
    {
        controller.postPlayedEvent (velocity > 0 ? QvMidiEvent::noteOn (note, velocity)
                                                 : QvMidiEvent::noteOff (note, 64));
    };
    controlModule.onBeginBlock = [this] { takeUpRiff(); };
}

//==============================================================================
void Instrument::prepare (double engineRate)
{
    // Players with a tempo of their own keep it at the new rate.
    auto& tempo = parameters.tempo;
    for (auto* step : { &tempo.sequencerStep, &tempo.tabStep })
        *step *= tempo.sampleRate / engineRate;

    parameters.setSampleRate (engineRate);
    riffer.setSampleRate (engineRate);
    soundPath.prepare (engineRate);
}

void Instrument::applyPendingChanges()
{
    takeUpChord();
    tabPlayer.takeUpChanges();
    router.pendingChanges.take ([this] (int index)
    {
        if (index == Param::holdPedal)
            holdPedalMoved();
        else if (index == Param::sequencerPlay)
            startSequencerClock();
        else if (index == Param::sequencerSync)
            retimeSequencerClock();
        else if (index == Param::tabPlay)
            startTabClock();
        else if (index == "T-Sync Toggle"_param)
            retimeTabClock();
        else if (index < "AMP-Enabled"_param)
        {
            fxRouting.apply (index);
            soundPath.wakeEffects();
        }
        else
        {
            ampRouting.apply (index);
            soundPath.wakeAmplifier();
        }
    });
}

void Instrument::takeUpStops()
{
    engine.takeUpRequests();
    takeUpRiff();
}

void Instrument::takeUpRiff()
{
    if (! riffEventsAreQueued)
        riffer.beginBlock();

    // It may have stopped between a string's key and the note that was to come there.
    if (const bool isPlaying = riffer.isPlaying(); std::exchange (riffWasPlaying, isPlaying) && ! isPlaying)
        controlModule.freeString();
}

void Instrument::applyMidiSettings()
{
    sendsMidi = parameters.settings.midiOut;
    parameters.performance.midiGuitarMode = parameters.settings.midiGuitarMode;
    for (size_t string = 0; string < parameters.settings.midiGuitarChannels.size(); ++string)
        parameters.performance.midiGuitarChannels[string] = parameters.settings.midiGuitarChannels[string];
    engine.setPerStringMidiChannels (parameters.settings.perStringChannels);
}

void Instrument::selectLibrary (const juce::String& name)
{
    libraries.select (name);
    editorState.tuningSaved = true;
}

void Instrument::holdPedalMoved()
{
    if (isInAudioBlock())
        engine.holdPedalMoved();
    else
        router.pendingChanges.mark (Param::holdPedal);
}

void Instrument::finishChanges()
{
    const juce::ScopedLock sl (standInLock);
    libraries.waitUntilLoaded();
    applyPendingChanges();
    soundPath.finishChanges();
}

//==============================================================================
double Instrument::getSequencerTempo() const
{
    const int ownTempo = patternSettings[(size_t) parameters.parameterInt (Param::patternIndex)].tempo;
    return parameters.parameterOn (Param::sequencerSync) || ownTempo <= 0 ? parameters.getHostTempo().bpm : ownTempo;
}

double Instrument::getSequencerPeriod() const
{
    static constexpr double speeds[] { 1.0, 2.0, 0.5 };
    const auto mode = juce::jlimit (0, 2, parameters.parameterInt (Param::sequencerTempoMode));
    return parameters.tempo.tempo / getSequencerTempo() / speeds[mode];
}

double Instrument::getTabPeriod() const
{
    return parameters.parameterOn ("T-Sync Toggle"_param) ? 1.0 : parameters.tempo.tempo / tabPlayer.getSongTempo();
}

void Instrument::patternChanged (int slot)
{
    const auto& pattern = strumPatterns[(size_t) slot];
    auto& settings = patternSettings[(size_t) slot];
    settings.timeSignature = pattern.timeSignature;
    settings.quantize = pattern.quantize;
    settings.tempo = pattern.tempo;
    sequencer.commitPattern (slot);
}

void Instrument::startSequencerClock()
{
    if (! isInAudioBlock())
        return router.pendingChanges.mark (Param::sequencerPlay);
    if (! parameters.parameterOn (Param::sequencerPlay))
        return;                                  // switched off meanwhile

    auto& tempo = parameters.tempo;
    tempo.sequencerStep = tempo.beatsPerSample;
    engine.queueStartClock (sequencer, getSequencerPeriod(), sequencer.getStepMultiplier(), &tempo.sequencerStep, 0.0);
}

void Instrument::retimeSequencerClock()
{
    if (! isInAudioBlock())
        return router.pendingChanges.mark (Param::sequencerSync);

    parameters.tempo.sequencerStep = parameters.tempo.beatsPerSample;
    sequencer.retime (getSequencerPeriod());
}

void Instrument::startTabClock()
{
    if (! isInAudioBlock())
        return router.pendingChanges.mark (Param::tabPlay);
    if (! parameters.parameterOn (Param::tabPlay) || ! tabPlayer.hasSong())
        return;

    parameters.tempo.tabStep = parameters.tempo.beatsPerSample;
    engine.queueStartClock (tabPlayer, getTabPeriod(), 1.0, &parameters.tempo.tabStep, 0.0);
}

void Instrument::retimeTabClock()
{
    if (! isInAudioBlock())
        return router.pendingChanges.mark ("T-Sync Toggle"_param);
    if (! tabPlayer.hasSong())
        return;

    parameters.tempo.tabStep = parameters.tempo.beatsPerSample;
    tabPlayer.retime (getTabPeriod());
}

//==============================================================================
bool Instrument::loadChordBank (const juce::String& folder, const juce::String& name, const juce::String& extension)
{
    const juce::ScopedLock sl (documentLock);
    auto slots = chords.getChords();

    ChordBankRef wanted;
    wanted.folder = folder;
    wanted.name = name;
    if (! loadChordBankFile (wanted, chordBankRef, slots, extension))
        return false;

    setChords (slots);
    parameters.updateModifiedState (ChordBank::rootParameter (0));
    return true;
}

bool Instrument::loadStrumPattern (int slot, const juce::String& folder, const juce::String& name,
                                   const juce::String& extension)
{
    const juce::ScopedLock sl (documentLock);
    auto pattern = strumPatterns[(size_t) slot];
    if (! pattern.loadFile (folder, name, extension))
        return false;

    setPattern (slot, pattern);
    controller.postEditorUpdate (EditorUpdate::StrumPatternChanged);
    return true;
}

void Instrument::setPattern (int slot, const QvSEQPattern& pattern)
{
    const juce::ScopedLock sl (documentLock);
    strumPatterns[(size_t) slot] = pattern;
    patternChanged (slot);
    if (slot == parameters.parameterInt (Param::patternIndex))
        parameters.setParameterValue (Param::patternIndex, (float) slot, false);
}

//==============================================================================
void Instrument::chordChanged (int slot)
{
    if (slot == ChordBank::detectedSlot)
        chords.update (slot);                    // a page may ask before the next block

    (slot == ChordBank::detectedSlot ? detectedChordPending : selectedChordPending) = true;
    if (isInAudioBlock())
        takeUpChord();
}

void Instrument::setChords (std::span<const ChordShape> newChords)
{
    parameters["S-Transpose"_param].setValue (0.0f);
    parameters["S-Transpose"_param].notifyControls();
    for (int slot = 0; slot < (int) newChords.size(); ++slot)
    {
        const auto& chord = newChords[(size_t) slot];
        const std::pair<int, int> values[] { { ChordBank::positionParameter (slot), chord.position },
                                             { ChordBank::typeParameter (slot), chord.type },
                                             { ChordBank::rootParameter (slot), chord.root } };
        for (const auto& [index, value] : values)
        {
            parameters[index].setValue ((float) value);
            parameters[index].notifyControls();
        }
        chords.setFrets (slot, chord.frets);
    }
    chords.chordBankUnchanged = true;
    chordChanged (0);
}

void Instrument::takeUpChord()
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

void Instrument::updateKeyboardColourMode()
{
    using Keyboard = QvMidiKeyboardState;
    const auto& state = parameters.performance;
    const bool playsHarmonics = state.articulationMode == ArticulationMode::NaturalHarmonic;
    keyboard.setDisplayMode (parameters.parameterOn (Param::strumToggle) ? Keyboard::strumming
                             : state.capoSetMode                         ? Keyboard::capoSet
                             : playsHarmonics                            ? Keyboard::harmonics
                                                                         : Keyboard::normal);
}

}
