/*
 * Connects the instrument's parts when it is built, and later carries changes into them. Other
 * code marks parameter indices as pending in the router; applyPendingChanges() takes them and
 * passes each to the player, effect or amp code that it concerns. finishChanges() does the same at
 * once for a caller that stands in for the audio thread.
 */
#include "core/Instrument.h"

namespace norx
{

Instrument::Instrument (QvPluginExtAPI& processor, int streamBufferFrames)
    : engine (QvSampleDatabase::getInstance(), streamBufferFrames), riffHost (*this, processor),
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
    keyboard.onScreenKey = [this] (int note, int velocity) {
        controller.postPlayedEvent (velocity > 0 ? QvMidiEvent::noteOn (note, velocity)
                                                 : QvMidiEvent::noteOff (note, 64));
    };
    // The control module calls back at the start of its block, so a riff's stop is noticed there
    // too.
    controlModule.onBeginBlock = [this] { takeUpRiff(); };
}

//==============================================================================
void Instrument::prepare (double engineRate)
{
    parameters.setSampleRate (engineRate);
    riffer.setSampleRate (engineRate);
    soundPath.setSampleRate (engineRate);
}

void Instrument::applyPendingChanges()
{
    strumming.takeUpChanges();
    tabPlayer.takeUpChanges();
    // The amp section gets whatever no branch before it has claimed, so a new index that belongs
    // elsewhere needs its own branch above.
    router.pendingChanges.take ([this] (int index) {
        if (index == Param::holdPedal)
            engine.holdPedalMoved();
        else if (index == Param::tabPlay)
            playerSwitches.startTab();
        else if (index == "T-Sync Toggle"_param)
            playerSwitches.retimeTab();
        else if (FxRouting::drives (index))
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
    // followWithRiff() has already begun the riffer's block when it sets this flag.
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

void Instrument::finishChanges()
{
    const juce::ScopedLock sl (standInLock);
    // The order matters: the library is there before the changes are applied, and the sound path
    // finishes last because applying them wakes effects and amplifier.
    libraries.waitUntilLoaded();
    applyPendingChanges();
    soundPath.finishChanges();
}

}
