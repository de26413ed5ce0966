#include "core/routing/ParameterRouting.h"

#include "base/PitchRatio.h"
#include "core/Instrument.h"
#include "core/routing/RoutingTable.h"

#include <algorithm>

namespace norx
{

/** One parameter, or several in a row. The value is stored before `apply` runs, unless the route does that itself. */
struct ParameterRouting::Row
{
    enum Storing { stored, itself };

    IndexRange range;
    Storing storing;
    void (*apply) (ParameterRouting&, Instrument&, int index, int offset, float value);
};

// clang-format off
#define ROUTE [] ([[maybe_unused]] ParameterRouting& r, [[maybe_unused]] Instrument& i, \
                  [[maybe_unused]] int index, [[maybe_unused]] int offset, [[maybe_unused]] float value)
#define ON (value > 0.5f)

/** Parameters without a row are read where they are used. Amp section and effects rack have tables of their own. */
constexpr ParameterRouting::Row ParameterRouting::rows[]
{
    { "M-Doubling Wid"_param,       Row::stored, ROUTE { r.command (VoiceCommandType::ReleaseAll); } },
    { "M-Doubling Tog"_param,       Row::itself, ROUTE { r.setDoubling (ON); } },
    { "M-Capo"_param,               Row::itself, ROUTE { r.setCapo ((int) value); } },
    { "M-Pitch Bend"_param,         Row::itself, ROUTE { r.setPitchBend (value); } },
    { "M-Vibrato"_param,            Row::itself, ROUTE { r.setVibrato (value); } },
    { "S-Strum Toggle"_param,       Row::itself, ROUTE { r.toggle (index, ON, &PlayerSwitches::setStrumMode); } },
    { "S-Hum ST Each"_param,        Row::stored, ROUTE { i.strumming.strummer.gapRangePercent = (int) value; } },
    { "S-Hum Strum Vel"_param,      Row::stored, ROUTE { i.strumming.strummer.velocityRange = (int) value; } },
    { "S-Chord Mode"_param,         Row::stored, ROUTE { i.strumming.chooseChord(); } },
    { "S-Transpose"_param,          Row::itself, ROUTE { r.transposeChords ((int) value); } },
    { "S-SEQ Sync Tog"_param,       Row::stored, ROUTE { i.strumming.retime(); } },
    { "S-SEQ Swing"_param,          Row::stored, ROUTE { i.strumming.sequencer.setSwing ((int) value); } },
    { "S-SEQ Quantize"_param,       Row::stored, ROUTE { i.strumming.sequencer.setStepLength ((int) value); } },
    { "S-SEQ Time Sig"_param,       Row::stored, ROUTE { i.strumming.sequencer.setTimeSignature ((int) value); } },
    { "R-Sync Toggle"_param,        Row::stored, ROUTE { i.riffer.timingChanged(); } },
    { "T-Sync Toggle"_param,        Row::stored, ROUTE { i.playerSwitches.retimeTab(); } },
    { { "Str 6 Tuner"_param, "Str 1 Tuner"_param },
                                    Row::itself, ROUTE { r.tune (offset, value); } },
    { "Hold Pedal Tog"_param,       Row::stored, ROUTE { r.moveHoldPedal(); } },
    { "S-Mod Time"_param,           Row::itself, ROUTE { r.store (index, std::trunc (value)); } },
    { "Cycle Mode Switch"_param,    Row::stored, ROUTE { r.setCycleMode ((int) value); } },
    { "M-Capo Logic Switch"_param,  Row::stored, ROUTE { r.setReach ((int) value); } },
    { "Num Host Params"_param,      Row::itself, ROUTE {} },
    { { "S-Chord Root 1"_param, "S-Dt Chord R"_param },
                                    Row::stored, ROUTE { i.strumming.chordChanged (offset); } },
    { { "S-Chord Type 1"_param, "S-Dt Chord T"_param },
                                    Row::stored, ROUTE { i.strumming.chordChanged (offset); } },
    { { "S-Chord Pos 1"_param, "S-Dt Chord P"_param },
                                    Row::stored, ROUTE { i.strumming.chordChanged (offset); } },
    { { "S-Dt Chord Bass"_param, "S-Dt Chord Treble"_param },
                                    Row::stored, ROUTE { i.strumming.detectedNotesChanged(); } },
    { "S-Chord Index"_param,        Row::stored, ROUTE { i.strumming.chooseChord(); } },
    { "S-Pattern Index"_param,      Row::stored, ROUTE { i.strumming.choosePattern ((int) value); } },
    { "S-TempoMode"_param,          Row::stored, ROUTE { i.strumming.retime(); } },
    { "S-SEQ Play Tog"_param,       Row::itself, ROUTE { r.playSequencer (ON); } },
    { "R-Play Toggle"_param,        Row::itself, ROUTE { r.toggle (index, ON, &PlayerSwitches::setRiffPlay); } },
    { "R-Sync Host Playback Toggle"_param,
                                    Row::stored, ROUTE { if (ON || ! i.applyingState)      // a song has its own
                                                             r.set ("R-Sync Toggle"_param, ON ? 1.0f : 0.0f); } },
    { "T-Play Toggle"_param,        Row::itself, ROUTE { r.playTab (ON); } },
    { "T-Playback Toggle"_param,    Row::stored, ROUTE { if (ON && i.isLive())
                                                             r.set ("T-Sync Toggle"_param, 1.0f); } },
    { "T-Track Index"_param,        Row::itself, ROUTE { r.chooseTrack ((int) value); } },
    { "Master Tune"_param,          Row::stored, ROUTE { i.engine.setMasterTuning ((int) value); } },
    { "Max Voices"_param,           Row::stored, ROUTE { r.limitVoices(); } },
    { "Vel Sensitivity"_param,      Row::stored, ROUTE { i.engine.setVelocitySensitivity (value * 0.01f); } },
    { { "Pedal-HM2-Dist"_param, "Pedal-HM2-Treble"_param },
                                    Row::itself, ROUTE {} }      // they follow the amplifier
};
// clang-format on

#undef ON
#undef ROUTE

//==============================================================================
void ParameterRouting::routeParameterChange (int index, float value)
{
    if (! std::isfinite (value) || (instrument.fxRouting.isLocked (index) && ! instrument.openingSong))
        return;

    const auto& parameter = instrument.parameters[index];
    if (parameter.kind != ParameterKind::Bool && index != "Max Voices"_param)
        value = parameter.clamp (value);

    const auto* row = findRoute<rows> (index);
    if (row == nullptr || row->storing == Row::stored)
        store (index, value);
    if (row != nullptr)
        row->apply (*this, instrument, index, index - row->range.first, value);

    if (FxRouting::drives (index))
        pendingChanges.mark (index);
    if (AmpRouting::drives (index))
        instrument.ampRouting.route (index);
}

void ParameterRouting::store (int index, float v) { instrument.parameters[index].setValue (v); }
void ParameterRouting::set (int index, float v) { instrument.parameters.setParameterValue (index, v, true); }

void ParameterRouting::toggle (int index, bool on, void (PlayerSwitches::*change) (bool))
{
    if (on != instrument.parameters.parameterOn (index))
        (instrument.playerSwitches.*change) (on);
    else
        store (index, on ? 1.0f : 0.0f);         // a tab may have switched it, and would give it back
}

void ParameterRouting::playSequencer (bool on)
{
    if (instrument.isLive())
        toggle (Param::sequencerPlay, on, &PlayerSwitches::setSequencerPlay);
    else
        store (Param::sequencerPlay, on ? 1.0f : 0.0f);
}

/** Also when it is on already: it may have been set before there was a song. */
void ParameterRouting::playTab (bool on)
{
    if (instrument.isLive())
        instrument.playerSwitches.setTabPlay (on);
    else
        store (Param::tabPlay, on ? 1.0f : 0.0f);
}

//==============================================================================
void ParameterRouting::play (const QvVoiceCommand& command)
{
    if (instrument.isInAudioBlock())
    {
        auto now = command;
        instrument.engine.executeVoiceCommand (now);
    }
    else if (instrument.isLive())
    {
        instrument.controller.postVoiceCommand (command);
    }
}

void ParameterRouting::command (VoiceCommandType type) { play ({ type, {} }); }

void ParameterRouting::setDoubling (bool on)
{
    auto& engine = instrument.engine;
    const bool was = instrument.parameters.parameterOn ("M-Doubling Tog"_param);
    if (instrument.prepared && was && ! on)
        command (VoiceCommandType::ReleaseAll);
    if (instrument.prepared && ! was && on && engine.getActiveVoiceCount() == 0)
        set ("Max Voices"_param, 256.0f);      // every note takes two

    store ("M-Doubling Tog"_param, on ? 1.0f : 0.0f);
    engine.setDoubling (on);
}

void ParameterRouting::setPitchBend (float bend)
{
    const auto old = instrument.parameters.parameterValue (Param::pitchBend);
    playWheelNoise (old, bend, true);
    store (Param::pitchBend, bend);
    const auto semitones = bend * instrument.parameters.parameterValue ("Bend Range"_param);
    instrument.engine.setPitchBendRatio (ratioOfSemitones (semitones));
}

void ParameterRouting::setVibrato (float depth)
{
    const auto old = instrument.parameters.parameterValue ("M-Vibrato"_param);
    playWheelNoise (old, depth, false);
    store ("M-Vibrato"_param, depth);
}

/** The finger that takes hold of the string, or lets it go, is heard. */
void ParameterRouting::playWheelNoise (float previous, float next, bool bothSides)
{
    const auto crosses = [=] (float threshold) {
        return (previous <= threshold && next > threshold) || (previous >= threshold && next < threshold);
    };
    if (! instrument.isLive() || instrument.isBypassed || ! (crosses (0.75f) || (bothSides && crosses (-0.75f))))
        return;

    QvVoiceCommand noise;
    noise.type = VoiceCommandType::StartNote;
    noise.articulationId = previous <= 0.75f ? Group::wheel2 : Group::wheel1;
    noise.note = 0;
    noise.velocity = 80;
    noise.prepared = true;
    play (noise);
}

/** Sounding notes are held, or no longer. */
void ParameterRouting::moveHoldPedal()
{
    if (instrument.isInAudioBlock())
        instrument.engine.holdPedalMoved();
    else
        pendingChanges.mark (Param::holdPedal);
}

//==============================================================================
void ParameterRouting::setCapo (int capo)
{
    const auto old = instrument.parameters.parameterInt (Param::capo);
    store (Param::capo, (float) capo);
    if (instrument.isLive())
        command (VoiceCommandType::MuteAll);
    moveHand (instrument.parameters.parameterInt (Param::capo) - old);
}

void ParameterRouting::setReach (int logic)
{
    const int position = instrument.parameters.performance.capoPosition;
    instrument.controlModule.setCapoPosition (logic == 1 ? std::min (position, 10) : position);
    instrument.controller.postEditorUpdate (EditorUpdate::KeyboardColoursChanged);
    instrument.keyboard.setZoneWidth (getHighestPosition (logic != 0));
}

void ParameterRouting::moveHand (int frets)
{
    instrument.controlModule.setCapoPosition (instrument.parameters.performance.capoPosition + frets);
}

void ParameterRouting::tune (int string, float semitones)
{
    const auto old = instrument.parameters.parameterValue (Param::tuner + string);
    store (Param::tuner + string, semitones);
    moveHand (0);
    if (instrument.parameters.parameterValue (Param::tuner + string) != old)
        instrument.riffer.tuningChanged (string);
}

void ParameterRouting::setCycleMode (int mode)
{
    instrument.engine.setCycleMode (mode);
    if (instrument.isLive())
        instrument.engine.resetRoundRobin();
}

//==============================================================================
void ParameterRouting::transposeChords (int semitones)
{
    const auto index = "S-Transpose"_param;
    if (const auto change = semitones - instrument.parameters.parameterInt (index); change != 0)
        instrument.strumming.transpose (change);
    store (index, (float) semitones);
}

/** The tab player may refuse a track. */
void ParameterRouting::chooseTrack (int track)
{
    store ("T-Track Index"_param, (float) instrument.tabPlayer.selectTrack (track));
}

void ParameterRouting::limitVoices()
{
    instrument.engine.setPolyphony (instrument.parameters.parameterInt ("Max Voices"_param));
}

//==============================================================================
void ParameterRouting::sampleRateChanged() { tempoChanged(); }

void ParameterRouting::playerLeft (Borrower who) { instrument.controlModule.giveBackArticulation (who); }

void ParameterRouting::tempoChanged()
{
    auto& tempo = instrument.parameters.tempo;
    instrument.riffer.timingChanged();
    if (instrument.parameters.parameterOn ("T-Sync Toggle"_param))
        tempo.tabStep = tempo.beatsPerSample;
    if (instrument.parameters.parameterOn (Param::sequencerSync))
        tempo.sequencerStep = tempo.beatsPerSample;
}
}
