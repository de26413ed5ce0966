/*
 * Switches strum mode and the three players so that they give way to one another. Each switch is a
 * parameter: a player's setter writes its own first, then ends the others, and starts its player
 * last. Ending the riff also gives back the two parameters that it borrowed. Starting and retiming
 * the tab is work for an audio block, so a call from outside one leaves a mark in the router's
 * pending changes instead.
 */
#include "core/routing/PlayerSwitches.h"

#include "core/Instrument.h"

namespace norx
{

bool PlayerSwitches::isOn (int parameter) const { return instrument.parameters.parameterOn (parameter); }

void PlayerSwitches::store (int parameter, bool on) { instrument.parameters[parameter].setAndShow (on ? 1.0f : 0.0f); }

void PlayerSwitches::setStrumMode (bool on)
{
    if (! on && isOn (Param::sequencerPlay))
        setSequencerPlay (false);        // its keys would be played as notes

    store (Param::strumToggle, on);
    colourKeyboard();

    if (! instrument.riffer.isPlaying() && ! instrument.tabPlayer.isPlaying())
    {
        // Not a block later: the keys that follow in this one would be forgotten while they are down.
        if (instrument.isInAudioBlock())
            instrument.controlModule.clearPendingNotes();
        else
            instrument.controlModule.requestClearPendingNotes();
        instrument.engine.queueStopAllClocks();
    }
}

/** It stays so even if a tab, which may have switched it already, gives it back. */
void PlayerSwitches::requireStrumMode (bool on)
{
    // Lives to the end of the method, so it covers both branches, including the write of a value
    // that is there already.
    const QvParam::NoEdit noEdit (instrument.parameters[Param::strumToggle]);
    if (isOn (Param::strumToggle) != on)
        setStrumMode (on);
    else
        store (Param::strumToggle, on);
}

void PlayerSwitches::setSequencerPlay (bool on)
{
    store (Param::sequencerPlay, on);

    if (! on)
        return instrument.strumming.stop();

    // The riff must give back its play mode and auto legato before the sequencer starts, and strum
    // mode is settled before it plays its first key.
    if (isOn (Param::riffPlay))
        endRiff();
    if (isOn (Param::tabPlay))
        endTab();
    requireStrumMode (true);

    instrument.strumming.play();
}

void PlayerSwitches::setRiffPlay (bool on)
{
    if (! on)
        return endRiff();

    auto& parameters = instrument.parameters;
    store (Param::riffPlay, true);
    parameters.borrow (Param::playMode, PlayMode::guitar, Borrower::riff);
    parameters.borrow (Param::autoLegato, AutoLegato::off, Borrower::riff);

    // Strum mode goes off after the sequencer has stopped and before the tab ends. While the tab
    // still plays, setStrumMode leaves pending notes and clocks alone.
    if (isOn (Param::sequencerPlay))
        setSequencerPlay (false);
    requireStrumMode (false);
    if (isOn (Param::tabPlay))
        endTab();

    instrument.riffer.requestStart();
}

void PlayerSwitches::endRiff()
{
    store (Param::riffPlay, false);
    instrument.riffer.requestStop();
    instrument.parameters.giveBack (Borrower::riff);
}

void PlayerSwitches::setTabPlay (bool on)
{
    if (! on)
        return endTab();

    store (Param::tabPlay, true);
    // Without a song the switch stays on, but nothing starts and the other players go on.
    if (! instrument.tabPlayer.hasSong())         // one that plays is started too: its stop may be on the way
        return;

    if (isOn (Param::sequencerPlay))
        setSequencerPlay (false);
    if (isOn (Param::riffPlay))
        endRiff();
    startTab();
}

void PlayerSwitches::endTab()
{
    // Read before the switch is cleared, or it would be false here. With the switch on and a song
    // loaded, a start may be queued though the player isn't playing yet, and it needs a stop as
    // well.
    const bool mayBeStarting = isOn (Param::tabPlay) && instrument.tabPlayer.hasSong();
    store (Param::tabPlay, false);
    if (mayBeStarting || instrument.tabPlayer.isPlaying())
        instrument.engine.queueStopClock (instrument.tabPlayer);
}

//==============================================================================
double PlayerSwitches::getTabPeriod() const
{
    // With the host at 120 and the song at 90, a quarter note of the tab lasts 120 / 90 = 1.33 of
    // the host's. When synced it lasts exactly one.
    return isOn ("T-Sync Toggle"_param) ? 1.0 : instrument.parameters.tempo.tempo / instrument.tabPlayer.getSongTempo();
}

void PlayerSwitches::startTab()
{
    if (! instrument.isInAudioBlock())
        return instrument.router.pendingChanges.mark (Param::tabPlay);
    // Asked again here, since the switch or the song may have changed between the mark and this
    // block.
    if (! isOn (Param::tabPlay) || ! instrument.tabPlayer.hasSong())
        return;

    auto& tempo = instrument.parameters.tempo;
    // The clock is handed a pointer to this step, so it has to hold the current value before the
    // start is queued.
    tempo.tabStep = tempo.beatsPerSample;
    instrument.engine.queueStartClock (instrument.tabPlayer, getTabPeriod(), 1.0, &tempo.tabStep, 0.0);
}

void PlayerSwitches::retimeTab()
{
    if (! instrument.prepared || ! instrument.tabPlayer.isPlaying())
        return;
    if (! instrument.isInAudioBlock())
        return instrument.router.pendingChanges.mark ("T-Sync Toggle"_param);

    auto& tempo = instrument.parameters.tempo;
    tempo.tabStep = tempo.beatsPerSample;
    instrument.tabPlayer.retime (getTabPeriod());
}

void PlayerSwitches::colourKeyboard()
{
    using Keyboard = QvMidiKeyboardState;
    const auto& state = instrument.parameters.performance;
    const bool playsHarmonics = state.articulationMode == ArticulationMode::NaturalHarmonic;
    // The first match wins: strum mode hides the capo setting, and that hides the harmonics.
    instrument.keyboard.setDisplayMode (isOn (Param::strumToggle) ? Keyboard::strumming
                                        : state.capoSetMode       ? Keyboard::capoSet
                                        : playsHarmonics          ? Keyboard::harmonics
                                                                  : Keyboard::normal);
}

}
