#include "core/routing/PlayModes.h"

#include "core/Instrument.h"

namespace norx
{

bool PlayModes::isOn (int parameter) const { return instrument.parameters.parameterOn (parameter); }

void PlayModes::store (int parameter, bool on)
{
    instrument.parameters[parameter].setAndShow (on ? 1.0f : 0.0f);
}

void PlayModes::setStrumMode (bool on)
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
void PlayModes::requireStrumMode (bool on)
{
    const QvParam::NoEdit noEdit (instrument.parameters[Param::strumToggle]);
    if (isOn (Param::strumToggle) != on)
        setStrumMode (on);
    else
        store (Param::strumToggle, on);
}

void PlayModes::setSequencerPlay (bool on)
{
    store (Param::sequencerPlay, on);

    if (! on)
        return instrument.strumming.stop();

    if (isOn (Param::riffPlay))
        endRiff();
    if (isOn (Param::tabPlay))
        endTab();
    requireStrumMode (true);

    instrument.strumming.play();
}

void PlayModes::setRiffPlay (bool on)
{
    if (! on)
        return endRiff();

    auto& parameters = instrument.parameters;
    store (Param::riffPlay, true);
    parameters.borrow (Param::playMode, 0.0f, Borrower::riff);
    parameters.borrow (Param::autoLegato, 0.0f, Borrower::riff);

    if (isOn (Param::sequencerPlay))
        setSequencerPlay (false);
    requireStrumMode (false);
    if (isOn (Param::tabPlay))
        endTab();

    instrument.riffer.requestStart();
}

void PlayModes::endRiff()
{
    store (Param::riffPlay, false);
    instrument.riffer.requestStop();
    instrument.parameters.giveBack (Borrower::riff);
}

void PlayModes::setTabPlay (bool on)
{
    if (! on)
        return endTab();

    store (Param::tabPlay, true);
    if (! instrument.tabPlayer.hasSong())         // one that plays is started too: its stop may be on the way
        return;

    if (isOn (Param::sequencerPlay))
        setSequencerPlay (false);
    if (isOn (Param::riffPlay))
        endRiff();
    startTab();
}

void PlayModes::endTab()
{
    const bool mayBeStarting = isOn (Param::tabPlay) && instrument.tabPlayer.hasSong();
    store (Param::tabPlay, false);
    if (mayBeStarting || instrument.tabPlayer.isPlaying())
        instrument.engine.queueStopClock (instrument.tabPlayer);
}

//==============================================================================
double PlayModes::getTabPeriod() const
{
    return isOn ("T-Sync Toggle"_param) ? 1.0 : instrument.parameters.tempo.tempo / instrument.tabPlayer.getSongTempo();
}

void PlayModes::startTab()
{
    if (! instrument.isInAudioBlock())
        return instrument.router.pendingChanges.mark (Param::tabPlay);
    if (! isOn (Param::tabPlay) || ! instrument.tabPlayer.hasSong())
        return;

    auto& tempo = instrument.parameters.tempo;
    tempo.tabStep = tempo.beatsPerSample;
    instrument.engine.queueStartClock (instrument.tabPlayer, getTabPeriod(), 1.0, &tempo.tabStep, 0.0);
}

void PlayModes::retimeTab()
{
    if (! instrument.prepared || ! instrument.tabPlayer.isPlaying())
        return;
    if (! instrument.isInAudioBlock())
        return instrument.router.pendingChanges.mark ("T-Sync Toggle"_param);

    auto& tempo = instrument.parameters.tempo;
    tempo.tabStep = tempo.beatsPerSample;
    instrument.tabPlayer.retime (getTabPeriod());
}

void PlayModes::colourKeyboard()
{
    using Keyboard = QvMidiKeyboardState;
    const auto& state = instrument.parameters.performance;
    const bool playsHarmonics = state.articulationMode == ArticulationMode::NaturalHarmonic;
    instrument.keyboard.setDisplayMode (isOn (Param::strumToggle) ? Keyboard::strumming
                                        : state.capoSetMode       ? Keyboard::capoSet
                                        : playsHarmonics          ? Keyboard::harmonics
                                                                  : Keyboard::normal);
}

}
