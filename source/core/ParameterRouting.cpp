/*
 * Turns a parameter change into what the instrument has to do about it. routeParameterChange()
 * checks the value, looks up the index in a table of rows, stores the value unless the row does
 * that itself, and runs the row's function, which calls a method here or a part of the instrument
 * directly. Methods that compare new with old depend on the old value still being stored when they
 * start. Several act only once the instrument is live or prepared, and until then just keep the
 * value. Voice commands go through play(), which picks the way to the engine.
 */
#include "core/ParameterRouting.h"

#include "base/PitchRatio.h"
#include "core/Instrument.h"

#include <algorithm>

namespace norx
{

/** Parameters first..last. The value is stored before `apply` runs, except where the route does that itself. */
struct ParameterRouting::Row
{
    // A route marked `itself` still finds the old value in the parameter, so it can work out a
    // difference, ignore a repeat or store something other than what was asked.
    enum Storing { stored, itself };

    int first, last;
    Storing storing;
    void (*apply) (ParameterRouting&, Instrument&, int offset, float value);
};

// The lambdas capture nothing, so they convert to the plain function pointer in Row; whatever a
// route needs has to come in through these four arguments.
#define ROUTE [] ([[maybe_unused]] ParameterRouting& r, [[maybe_unused]] Instrument& i, \
                  [[maybe_unused]] int offset, [[maybe_unused]] float value)
#define ON (value > 0.5f)

/** Parameters without a row are read where they are used. */
const ParameterRouting::Row ParameterRouting::rows[]
{
    {   8,   8, Row::stored, ROUTE { r.command (VoiceCommandType::ReleaseAll); } },         // M-Doubling Wid
    {   9,   9, Row::itself, ROUTE { r.setDoubling (ON); } },                               // M-Doubling Tog
    {  15,  15, Row::itself, ROUTE { r.setCapo ((int) value); } },                          // M-Capo
    {  16,  16, Row::itself, ROUTE { r.setPitchBend (value); } },                           // M-Pitch Bend
    {  17,  17, Row::itself, ROUTE { r.setVibrato (value); } },                             // M-Vibrato
    {  18,  18, Row::itself, ROUTE { r.toggle (18, ON, &PlayModes::setStrumMode); } },      // S-Strum Toggle
    {  26,  26, Row::stored, ROUTE { i.strummer.gapRangePercent = (int) value; } },         // S-Hum ST Each
    {  27,  27, Row::stored, ROUTE { i.strummer.velocityRange = (int) value; } },           // S-Hum Strum Vel
    {  28,  28, Row::stored, ROUTE { r.chooseChord(); } },                                  // S-Chord Mode
    {  29,  29, Row::itself, ROUTE { r.transposeChords ((int) value); } },                  // S-Transpose
    {  30,  30, Row::stored, ROUTE { r.retimeSequencer(); } },                              // S-SEQ Sync Tog
    {  31,  31, Row::stored, ROUTE { i.sequencer.setSwing ((int) value); } },               // S-SEQ Swing
    {  32,  32, Row::stored, ROUTE { i.sequencer.setStepLength ((int) value); } },          // S-SEQ Quantize
    {  33,  33, Row::stored, ROUTE { i.sequencer.setTimeSignature ((int) value); } },       // S-SEQ Time Sig
    {  35,  35, Row::stored, ROUTE { i.riffer.setMetronome (ON); } },                       // R-Metronome
    {  36,  36, Row::stored, ROUTE { i.riffer.setInsertVelocity ((int) value); } },         // R-Insert Vel
    {  37,  37, Row::stored, ROUTE { r.pendingChanges.mark (37); } },                       // R-Sync Toggle
    {  40,  40, Row::stored, ROUTE { r.retimeTab(); } },                                    // T-Sync Toggle
    {  47, 201, Row::stored, ROUTE { r.pendingChanges.mark (47 + offset); } },              // effects rack
    { 202, 303, Row::stored, ROUTE { i.ampRouting.route (202 + offset); } },                // amp section
    { 306, 311, Row::stored, ROUTE { r.moveHand (0); } },                                   // Str 6 Tuner .. 1
    { 313, 313, Row::stored, ROUTE { i.holdPedalMoved(); } },                               // Hold Pedal Tog
    { 321, 321, Row::itself, ROUTE { r.store (321, std::trunc (value)); } },                // S-Mod Time
    { 323, 323, Row::stored, ROUTE { r.setCycleMode ((int) value); } },                     // Cycle Mode Switch
    { 325, 325, Row::stored, ROUTE { r.setReach ((int) value); } },                         // M-Capo Logic Switch
    { 336, 336, Row::itself, ROUTE {} },                                                    // Num Host Params
    { 337, 361, Row::stored, ROUTE { r.updateChord (offset); } },                           // S-Chord Root 1 .. 24, Dt
    { 362, 386, Row::stored, ROUTE { r.updateChord (offset); } },                           // S-Chord Type 1 .. 24, Dt
    { 387, 411, Row::stored, ROUTE { r.updateChord (offset); } },                           // S-Chord Pos 1 .. 24, Dt
    { 412, 413, Row::stored, ROUTE { r.keepDetectedFrets(); } },                            // S-Dt Chord Bass, Treble
    { 414, 414, Row::stored, ROUTE { r.chooseChord(); } },                                  // S-Chord Index
    { 416, 416, Row::stored, ROUTE { r.choosePattern ((int) value); } },                    // S-Pattern Index
    { 417, 417, Row::stored, ROUTE { r.retimeSequencer(); } },                              // S-TempoMode
    { 418, 418, Row::itself, ROUTE { r.playSequencer (ON); } },                             // S-SEQ Play Tog
    { 419, 419, Row::itself, ROUTE { r.toggle (419, ON, &PlayModes::setRiffPlay); } },      // R-Play Toggle
    { 420, 420, Row::stored, ROUTE { r.set (37, ON ? 1.0f : -1.0f); } },                    // R-Sync Host Playback
    { 421, 421, Row::itself, ROUTE { r.playTab (ON); } },                                   // T-Play Toggle
    { 422, 422, Row::stored, ROUTE { if (ON && i.isLive()) r.set (40, 1.0f); } },           // T-Playback Toggle
    { 423, 423, Row::itself, ROUTE { r.chooseTrack ((int) value); } },                      // T-Track Index
    { 424, 424, Row::stored, ROUTE { i.engine.setMasterTuning ((int) value); } },           // Master Tune
    { 425, 425, Row::stored, ROUTE { r.limitVoices(); } },                                  // Max Voices
    { 426, 426, Row::stored, ROUTE { i.engine.setVelocitySensitivity (value * 0.01f); } },  // Vel Sensitivity
    { 437, 464, Row::stored, ROUTE { i.ampRouting.route (437 + offset); } },                // solo and mute, pedals
    { 465, 468, Row::itself, ROUTE {} },                                                    // Pedal-HM2-...: follow
    { 469, 474, Row::stored, ROUTE { i.ampRouting.route (469 + offset); } },                // Pedal-MT2-...
};

#undef ON
#undef ROUTE

//==============================================================================
/** Controls and hosts end their list of spaces before the user's own response, which presets and songs can choose. */
static float getHighestValue (const QvParam& parameter)
{
    const auto choosesSpace = parameter.index == "FX-Reverb-IRType"_param;
    return choosesSpace ? (float) ReverbSettings::userResponse : parameter.maxValue.load();
}

void ParameterRouting::routeParameterChange (int index, float value)
{
    // NaN would slip through the clamp below, because every comparison with it is false, and the
    // routes that cast to int would then have undefined behaviour.
    if (! std::isfinite (value))
        return;

    const auto& parameter = instrument.parameters[index];
    // Max Voices keeps the number that arrives, even one outside its declared range; Bool values
    // aren't clamped either.
    if (parameter.kind != ParameterKind::Bool && index != "Max Voices"_param)
        value = juce::jlimit (parameter.minValue, getHighestValue (parameter), value);

    // Finds the first row that ends at or after the index, so the rows must stay in ascending
    // order and must not overlap. Index 50 finds 47..201 and gets offset 3. Index 10 finds 15..15,
    // which begins too late, so it has no row and is only stored.
    const auto row = std::find_if (std::begin (rows), std::end (rows), [index] (auto& r) { return index <= r.last; });
    const bool hasRow = row != std::end (rows) && index >= row->first;

    if (! hasRow || row->storing == Row::stored)
        store (index, value);
    if (hasRow)
        row->apply (*this, instrument, index - row->first, value);
}

// Routes use this for their own parameter.
void ParameterRouting::store (int index, float v)    { instrument.parameters[index].setValue (v); }
// Routes use this to change a parameter other than their own, as when a pattern brings its time
// signature along.
void ParameterRouting::set (int index, float v)      { instrument.parameters.setParameterValue (index, v, true); }

// Hands the new state to the play modes only if it differs from the stored one, so that repeating
// a value doesn't start or stop a mode again. The rows that use this are marked `itself`: had the
// value been stored first, the two would always be equal and nothing would happen.
void ParameterRouting::toggle (int index, bool on, void (PlayModes::*change) (bool))
{
    if (on != instrument.parameters.parameterOn (index))
        (instrument.playModes.*change) (on);
}

void ParameterRouting::playSequencer (bool on)
{
    // Before the instrument is live there is nothing to start, so only the wish is kept.
    if (instrument.isLive())
        toggle (Param::sequencerPlay, on, &PlayModes::setSequencerPlay);
    else
        store (Param::sequencerPlay, on ? 1.0f : 0.0f);
}

/** Also when it is on already: it may have been set before there was a song. */
void ParameterRouting::playTab (bool on)
{
    // Goes straight to the play modes, because the comparison in toggle() would swallow a repeated
    // "on".
    if (instrument.isLive())
        instrument.playModes.setTabPlay (on);
    else
        store (Param::tabPlay, on ? 1.0f : 0.0f);
}

//==============================================================================
void ParameterRouting::play (const QvVoiceCommand& command)
{
    // Inside an audio block the engine can take the command at once, and gets a copy because the
    // caller's is const. From anywhere else it is posted to the controller instead of touching the
    // engine directly. If the instrument isn't live either, the command is dropped.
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

void ParameterRouting::command (VoiceCommandType type)
{
    QvVoiceCommand toAll;
    toAll.type = type;
    play (toAll);
}

void ParameterRouting::setDoubling (bool on)
{
    auto& engine = instrument.engine;
    // Has to be read before store() overwrites it: the two steps below depend on the direction of
    // the change. Switching off releases all notes; switching on raises the voice limit, but only
    // while no voice is sounding. An unprepared instrument gets just the value and the engine's
    // setting.
    const bool was = instrument.parameters.parameterOn (9);
    if (instrument.prepared && was && ! on)
        command (VoiceCommandType::ReleaseAll);
    if (instrument.prepared && ! was && on && engine.getActiveVoiceCount() == 0)
        set ("Max Voices"_param, 256.0f);      // every note takes two

    store (9, on ? 1.0f : 0.0f);
    engine.setDoubling (on);
}

void ParameterRouting::setPitchBend (float bend)
{
    // The wheel noise needs the position that the bend comes from, so the old value is read before
    // the new one is stored.
    const auto old = instrument.parameters.parameterValue (Param::pitchBend);
    playWheelNoise (old, bend, true);
    if (bend == old)
        return;

    store (Param::pitchBend, bend);
    // The bend is a share of the range: 0.5 with a range of 2 semitones bends by 1 semitone, and
    // -0.5 by -1.
    const auto semitones = bend * instrument.parameters.parameterValue ("Bend Range"_param);
    instrument.engine.setPitchBendRatio (ratioOfSemitones (semitones));
}

void ParameterRouting::setVibrato (float depth)
{
    // Vibrato has no lower half to cross, so only the upper threshold can make a noise. The depth
    // itself is just stored here.
    const auto old = instrument.parameters.parameterValue ("M-Vibrato"_param);
    playWheelNoise (old, depth, false);
    store ("M-Vibrato"_param, depth);
}

/** The finger that takes hold of the string, or lets it go, is heard. */
void ParameterRouting::playWheelNoise (float previous, float next, bool bothSides)
{
    // Arriving exactly on the threshold is not a crossing, but leaving it is: 0.7 to 0.75 stays
    // silent, and 0.75 to 0.8 then sounds. A wheel that rests on one side makes no noise however
    // much it moves there.
    const auto crosses = [=] (float threshold)
    {
        return (previous <= threshold && next > threshold) || (previous >= threshold && next < threshold);
    };
    // One change makes at most one noise, even a jump from -0.8 to 0.8 that crosses both
    // thresholds.
    if (! instrument.isLive() || ! (crosses (0.75f) || (bothSides && crosses (-0.75f))))
        return;

    QvVoiceCommand noise;
    noise.type = VoiceCommandType::StartNote;
    noise.articulationId = previous <= 0.75f ? 93 : 92;
    noise.note = 0;
    noise.velocity = 80;
    noise.prepared = true;
    play (noise);
}

//==============================================================================
void ParameterRouting::setCapo (int capo)
{
    // Only the difference goes to moveHand(), so the old capo must be read before the new one is
    // stored. From capo 2 to capo 5 the hand moves 3 frets from wherever it is now, which keeps
    // any other shift of its position.
    const auto old = instrument.parameters.parameterInt (Param::capo);
    store (Param::capo, (float) capo);
    if (instrument.isLive())
        command (VoiceCommandType::MuteAll);
    moveHand (instrument.parameters.parameterInt (Param::capo) - old);
}

void ParameterRouting::setReach (int logic)
{
    // Moves by nothing, but has the control module take its position again now that the new
    // setting is stored.
    moveHand (0);
    instrument.controller.postEditorUpdate (EditorUpdate::KeyboardColoursChanged);
    instrument.keyboard.setZoneWidth (logic != 0 ? 18 : 10);
}

void ParameterRouting::moveHand (int frets)
{
    // Counts from the current position, not from the nut. Zero frets is a useful call: the string
    // tuners and setReach() use it to set the same position once more after their value has
    // changed.
    instrument.controlModule.setCapoPosition (instrument.parameters.performance.capoPosition + frets);
}

void ParameterRouting::setCycleMode (int mode)
{
    // The engine learns the mode at any time; the round robin starts over only when the instrument
    // is live.
    instrument.engine.setCycleMode (mode);
    if (instrument.isLive())
        instrument.engine.resetRoundRobin();
}

//==============================================================================
void ParameterRouting::updateChord (int slot)
{
    // Root, type and position rows all start their offset at zero, so the three parameters of one
    // chord lead to the same slot: 339, 364 and 389 all give slot 2. Until the instrument is live
    // the values are stored and no chord is built from them here.
    if (! instrument.isLive())
        return;

    instrument.chords.update (slot);
    instrument.chords.chordBankUnchanged = false;
    instrument.chordChanged (slot);
}

void ParameterRouting::keepDetectedFrets()
{
    // The frets come from the detected chord, not from the parameter that changed, and are taken
    // over only within an audio block. A change from elsewhere ends with its stored value.
    if (instrument.isInAudioBlock())
        instrument.chords.setFrets (ChordBank::detectedSlot, instrument.detectedChord.frets);
}

void ParameterRouting::chooseChord()
{
    // Runs for a new chord mode as well as a new index, so both are read from the parameters,
    // where the row has already stored them.
    const bool detects = instrument.parameters.parameterInt (Param::chordMode) != 0;
    const auto slot = instrument.parameters.parameterInt (Param::chordIndex);
    instrument.chordChanged (slot);

    if (detects)
    {
        // When detecting, the sequencer plays the notes of the detected chord, whichever slot is
        // chosen.
        const auto notes = instrument.chords.getChord (ChordBank::detectedSlot).getNoteList();
        instrument.sequencer.setChordNotes ({ notes.begin(), notes.end() });
    }
    else
    {
        // Otherwise it gets a single key that stands for the slot. Slot 14 gives key 50 and
        // belongs to page 14 / 12 = 1; the page is set only if another one is showing.
        const int key[] { slot + 36 };
        instrument.sequencer.setChordNotes (key);
        if (const auto page = slot / 12; page != instrument.parameters.parameterInt (Param::chordPage))
            set (Param::chordPage, (float) page);
    }
}

void ParameterRouting::transposeChords (int semitones)
{
    const auto index = "S-Transpose"_param;
    // The parameter holds the total, while the chords are shifted by the change alone: from 2 to 5
    // they move up by 3. This is why the new total is stored last. Storing it earlier would make
    // the change zero.
    const auto change = semitones - instrument.parameters.parameterInt (index);
    if (change != 0)
    {
        if (instrument.isLive())
        {
            instrument.chords.transpose (change);
            instrument.chords.chordBankUnchanged = false;
            instrument.chordChanged (0);
        }
        // The controls of every root are told even if the instrument isn't live and no chord was
        // moved.
        for (int slot = 0; slot < ChordBank::numSlots; ++slot)
            instrument.parameters[ChordBank::rootParameter (slot)].notifyControls();
    }
    store (index, (float) semitones);
}

//==============================================================================
void ParameterRouting::choosePattern (int slot)
{
    // The slot is used as an index without a check here; it arrives clamped to the range of its
    // parameter, which must therefore not exceed the number of patterns.
    const auto& settings = instrument.patternSettings[(size_t) slot];
    // The pattern is selected first, then its own time signature and step length are set as
    // parameters. A running clock is started again last, when all of them are in place.
    instrument.sequencer.selectPattern (slot);
    set ("S-SEQ Time Sig"_param, (float) settings.timeSignature);
    set ("S-SEQ Quantize"_param, (float) settings.quantize);
    if (instrument.isLive() && instrument.parameters.parameterOn (Param::sequencerPlay))
        instrument.startSequencerClock();
}

void ParameterRouting::retimeSequencer()
{
    // Sync and tempo mode are already stored when this runs, so the clock starts with the new
    // setting. A sequencer that is off needs no clock.
    if (instrument.prepared && instrument.parameters.parameterOn (Param::sequencerPlay))
        instrument.startSequencerClock();
}

void ParameterRouting::retimeTab()
{
    // Asks the player and not the play parameter, which can be on before there is a song.
    if (instrument.prepared && instrument.tabPlayer.isPlaying())
        instrument.startTabClock();
}

/** The tab player may refuse a track. */
void ParameterRouting::chooseTrack (int track)
{
    // Keeps the track that the player answers with, so the parameter shows what is really
    // selected.
    store ("T-Track Index"_param, (float) instrument.tabPlayer.selectTrack (track));
}

void ParameterRouting::limitVoices()
{
    instrument.engine.setPolyphony (instrument.parameters.parameterInt ("Max Voices"_param));
}

//==============================================================================
void ParameterRouting::sampleRateChanged()
{
    // The beats per sample depend on the rate even if the tempo stays: 120 beats a minute are 2 /
    // 44100 a sample at one rate and 2 / 48000 at another.
    tempoChanged();
}

void ParameterRouting::tempoChanged()
{
    // Each player follows only while its own sync is on; otherwise its tempo or step stays as it
    // was. The steps are copied, not calculated, so beatsPerSample must be up to date before this
    // is called.
    auto& tempo = instrument.parameters.tempo;
    if (instrument.parameters.parameterOn ("R-Sync Toggle"_param))
        instrument.riffer.setTempo ((float) tempo.tempo);
    if (instrument.parameters.parameterOn ("T-Sync Toggle"_param))
        tempo.tabStep = tempo.beatsPerSample;
    if (instrument.parameters.parameterOn (Param::sequencerSync))
        tempo.sequencerStep = tempo.beatsPerSample;
}

}
