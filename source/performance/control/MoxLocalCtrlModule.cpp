#include "performance/control/MoxLocalCtrlModule.h"

#include "base/engine/KeySwitches.h"
#include "base/engine/MidiSource.h"

namespace norx
{

MoxLocalCtrlModule::MoxLocalCtrlModule (EngineAccess& engine, ParameterAccess& parameters, PerformanceState& state,
                                        const TempoState& tempo, EditorUpdates& updates, QvStrummer& strummer,
                                        ChordShape& detectedChord)
    : context { engine, parameters, state, tempo, updates }, hand (context), notes (context, hand),
      placer (context, hand, notes), strumKeys (context, hand, notes, placer, strummer, detectedChord)
{
}

void MoxLocalCtrlModule::beginBlock (int)
{
    if (clearRequested.exchange (false))
        clearPendingNotes();
    if (onBeginBlock)
        onBeginBlock();
}

void MoxLocalCtrlModule::endBlock (int numSamples) { context.blockStart += numSamples; }

void MoxLocalCtrlModule::clearPendingNotes()
{
    strumKeys.clear();
    doublingPairs.clear();
    lastSustainOrMuteKey = capoSetNote = -1;
}

void MoxLocalCtrlModule::zoneStarted() { context.notify (EditorUpdate::SampleRowChanged); }

//==============================================================================
QvVoiceCommand MoxLocalCtrlModule::processMidiEvent (QvMidiEvent& event)
{
    QvVoiceCommand command;
    const auto original = event;        // the capo shifts a played note in place

    if (event.isNoteOn())
        noteOn (event, command);
    else if (event.isNoteOff())
        noteOff (event, command);

    passToControllers (original);
    return command;
}

void MoxLocalCtrlModule::noteOn (QvMidiEvent& event, QvVoiceCommand& command)
{
    const int key = event.data1, velocity = event.data2;
    const bool hard = isHard (velocity);

    if (KeySwitch::choosesArticulation (key) || key == KeySwitch::capoLogic)
        playArticulationKey (event);
    else if (strumKeys.playNoiseKey (event, command))
        return;
    else if (key == KeySwitch::strumMode)
        context.set (Param::strumToggle, hard);
    else if (key == KeySwitch::polyRepeater)
        notes.repeat (velocity);
    else if (key == KeySwitch::autoLegato)
        context.set (Param::autoLegato, hard ? AutoLegato::slide : AutoLegato::hammerOnPullOff);
    else if (key == KeySwitch::openStringFirst)
        context.set (Param::openStringFirst, hard);
    else if (isStrumKey (event))
        strumKeys.noteOn (event);
    else
        playInNormalMode (event, command);
}

/** The riff editor's notes are notes in strum mode, too. */
bool MoxLocalCtrlModule::isStrumKey (const QvMidiEvent& event) const
{
    return isStrumming() && ! (event.player && isPreview (*event.player));
}

void MoxLocalCtrlModule::playInNormalMode (QvMidiEvent& event, QvVoiceCommand& command)
{
    const int key = event.data1, velocity = event.data2;

    if (KeySwitch::choosesString (key))
    {
        hand.followHand = isHard (velocity);
        hand.forceString (key - KeySwitch::firstString);
    }
    else if (key == KeySwitch::capoForce)
    {
        hand.setCapoSetMode (true);
    }
    else if (key >= hand.openNote (0) && key <= highestNote + hand.tuner (5))
    {
        if (context.state.capoSetMode)
            return playCapoKey (key, velocity, command);

        placer.playLive (event, command);
        hand.staysPut = false;
    }
}

void MoxLocalCtrlModule::playCapoKey (int key, int velocity, QvVoiceCommand& command)
{
    const int fret = key - KeySwitch::firstCapoPosition;
    if (fret < 0 || fret > hand.highestPosition())
        return;

    hand.setCapoSetMode (false);
    hand.setHandPosition (fret + hand.capo());
    capoSetNote = key;
    command.type = VoiceCommandType::StartNote;
    command.note = 0;
    command.velocity = velocity;
    command.articulationId = Group::scratch2;
    command.transitionLevel = movingHandLevel;
}

void MoxLocalCtrlModule::playArticulationKey (const QvMidiEvent& event)
{
    using namespace KeySwitch;
    using enum ArticulationMode;
    const int key = event.data1, velocity = event.data2;
    placer.stopSlides();

    // Sustain and palm mute held together: each note chooses by its velocity. A player's keys aren't held.
    const auto sustainOrMute = [&] (int otherKey, ArticulationMode mode) {
        if (event.player)
            return mode;
        if (lastSustainOrMuteKey == otherKey)
            return SustainPalmMuteSplit;
        lastSustainOrMuteKey = key;
        return mode;
    };
    const auto choose = [&] (ArticulationMode mode) { hand.setArticulationMode (mode, event.player); };

    switch (key)
    {
        case pinchHarmonic: return choose (PinchHarmonic);
        case sustain: return choose (sustainOrMute (palmMute, Sustain));
        case naturalHarmonic: return choose (NaturalHarmonic);
        case palmMute: return choose (sustainOrMute (sustain, PalmMute));
        case slideGuitar: return choose (SlideGuitar);
        case capoLogic: return context.set (Param::capoLogic, isHard (velocity));

        case slideInOut:
            if (! notes.canSlideOut())
                return choose (SlideInOut);
            notes.slideOut (velocity);
            return choose (Sustain);

        case legatoSlide:
        case hammerPull:
            hand.followHand = isHard (velocity);
            placer.prepareLatch();
            return choose (key == legatoSlide ? LegatoSlideKey : HammerPullKey);

        default: break;
    }
}

void MoxLocalCtrlModule::noteOff (const QvMidiEvent& event, QvVoiceCommand& command)
{
    const int key = event.data1;

    if (KeySwitch::choosesArticulation (key))
    {
        if (event.player == Borrower::audition)      // the key is held for as long as its note is being struck
            hand.giveBackArticulation (*event.player);
        else if (! event.player && (key == KeySwitch::sustain || key == KeySwitch::palmMute))
            lastSustainOrMuteKey = -1;
    }
    else if (key == KeySwitch::polyRepeater || key == KeySwitch::raking)
    {
        notes.endRepeated();
        context.notify (EditorUpdate::SoundingNotesChanged);
    }
    else if (key == capoSetNote)
    {
        capoSetNote = -1;
    }
    else if (key == KeySwitch::pickScrape)
    {
        command.type = VoiceCommandType::ReleaseNote;
        command.note = 0;
        command.articulationId = Group::pickScrape;
    }
    else if (isStrumKey (event))
    {
        strumKeys.noteOff (event);
    }
    else if (key >= lowestNote && key <= highestNote)
    {
        placer.stopSlidesOf (key + hand.capo());
        notes.handleLiveNoteOff (event);
    }
}

//==============================================================================
QvMidiEvent MoxLocalCtrlModule::deriveSecondEvent (const QvMidiEvent& event, const QvVoiceCommand& command)
{
    auto second = event;
    second.valid = false;
    second.channelNamesString = false;  // its string is chosen here

    if (isStrumming())
        return second;

    const int played = event.data1;
    const auto playMode = context.value (Param::playMode);
    const bool addsFifth = playMode == PlayMode::powerChords, addsOctave = playMode == PlayMode::octaves;
    const bool doubles = (addsFifth || addsOctave) && hand.mode() != ArticulationMode::NaturalHarmonic;
    if (doubles && event.isNoteOn() && command.type == VoiceCommandType::StartNote && command.string >= 0
        && played >= hand.openNote (0) && played <= highestNote + hand.tuner (5))
    {
        const auto step = addsFifth ? 1 : 2;
        const auto sounding = command.getPitch();
        const auto fretOn = [&] (int string, int interval) { return sounding + interval - hand.openNote (string); };

        auto string = command.string + step;
        auto interval = addsFifth ? 7 : 12;
        if (string >= numStrings || fretOn (string, interval) > highestFret)
        {
            string = command.string - step;
            interval = addsFifth ? -5 : -12;
        }
        if (string < 0 || fretOn (string, interval) < hand.capo() || fretOn (string, interval) > highestFret)
            return second;

        const auto note = played - hand.capo();
        hand.forceString (string);
        second.data1 = (std::uint8_t) (note + interval);
        second.valid = hand.staysPut = true;
        doublingPairs.push ({ note, note + interval });
    }
    else if (event.isNoteOff())
    {
        // A key struck twice has two doubled notes: the last one is returned, the others end here.
        while (const auto* pair = doublingPairs.find ([played] (auto& p) { return p.note == played; }))
        {
            if (second.valid)
                context.engine.handleMidiEvent (second);
            second.data1 = (std::uint8_t) doublingPairs.take (pair).second;
            second.valid = true;
        }
    }
    return second;
}

void MoxLocalCtrlModule::prepareVoiceCommand (QvVoiceCommand& command)
{
    switch (command.type)
    {
        case VoiceCommandType::StartNote: placer.prepareStart (command); break;
        case VoiceCommandType::ReleaseNote:
        case VoiceCommandType::StopNote: placer.release (command); break;
        case VoiceCommandType::ReleaseAll:
        case VoiceCommandType::MuteAll:
            placer.stopSlides();
            notes.releaseAllRecords (command.type == VoiceCommandType::MuteAll);
            break;
        case VoiceCommandType::NoAction: break;
    }
    context.notify (EditorUpdate::SoundingNotesChanged);
}

//==============================================================================
void MoxLocalCtrlModule::passToControllers (const QvMidiEvent& event)
{
    using namespace MidiSource;
    const int number = event.data1, value = event.data2;
    const auto pass = [&] (int slot, float position) {
        context.parameters.controllerMoved (slot, position, ! event.generated);
    };
    const auto isBetween = [number] (int first, int last) { return first <= number && number <= last; };
    const bool isOfNumberedParameter = number == 6 || isBetween (98, 101);       // which take several controllers

    switch (event.status)
    {
        case 0x80:
        case 0x90:
            if (! isStrumming()
                && (isBetween (lowestNote, 84) || isBetween (KeySwitch::scratch, KeySwitch::upstrokeNoise2)
                    || isBetween (KeySwitch::pickScrape, KeySwitch::slide2)))
                pass (event.isNoteOn() ? noteOnVelocity : noteOffVelocity, (float) value / 127.0f);
            break;

        case 0xd0: pass (pressure, (float) number / 127.0f); break;
        case 0xe0: pass (pitchBend, (float) (value * 128 + number) / 16383.0f); break;

        case 0xb0:
            if (number == StrumMark::controller)
                handleMuteController (value);
            else if (number == cycleResetController && value == 127)
                context.engine.resetRoundRobin();
            else if (number != cycleResetController && ! isOfNumberedParameter)
                pass (ofController (number), (float) value / 127.0f);
            break;

        default: break;
    }
}

void MoxLocalCtrlModule::handleMuteController (int value)
{
    auto& mode = context.state.ccMuteMode;
    if (mode != MuteMode::off)
    {
        if (value == StrumMark::end)
            mode = MuteMode::off;
    }
    else if (value == StrumMark::begin || value == StrumMark::beginWithReleaseNoise)
    {
        if (hand.mode() == ArticulationMode::PalmMute)
            context.engine.sendToAllVoices (VoiceCommandType::MuteAll);
        mode = value == StrumMark::begin ? MuteMode::mute : MuteMode::muteWithReleaseNoise;
    }
    else if (value == StrumMark::stopStrings)
    {
        context.engine.quickStopHeldVoices();
    }
}

}
