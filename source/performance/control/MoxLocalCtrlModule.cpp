#include "performance/control/MoxLocalCtrlModule.h"

namespace norx
{

namespace Key
{
    enum : int
    {
        pinchHarmonic = 23, sustain, naturalHarmonic, palmMute, slideInOut, legatoSlide, hammerPull, slideGuitar,
        forceString = 31, lastForceString = 36, capoSet = 37, lowestPlayed = 38, firstFretted = 40,
        strumMode = 97, repeat = 98, autoLegato = 99, raking = 100, pickScrape = 101, openStringFirst = 104,
        capoLogic = 107
    };
}

MoxLocalCtrlModule::MoxLocalCtrlModule (EngineAccess& engine, ParameterAccess& parameters, PerformanceState& state,
                                        const TempoState& tempo, EditorUpdates& updates, QvStrummer& strummer,
                                        ChordShape& detectedChord)
    : context { engine, parameters, state, tempo, updates },
      hand (context),
      notes (context, hand),
      placer (context, hand, notes),
      strumKeys (context, hand, notes, strummer, detectedChord)
{
}

void MoxLocalCtrlModule::beginBlock (int)
{
    if (clearRequested.exchange (false))
        clearPendingNotes();
    if (onBeginBlock)
        onBeginBlock();
}

void MoxLocalCtrlModule::endBlock (int numSamples)
{
    context.blockStart += numSamples;
}

void MoxLocalCtrlModule::clearPendingNotes()
{
    strumKeys.clear();
    doublingPairs.clear();
    lastSustainOrMuteKey = capoSetNote = -1;
}

void MoxLocalCtrlModule::zoneStarted()
{
    context.notify (EditorUpdate::SampleRowChanged);
}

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
    const bool hard = velocity >= 64;

    if ((key >= Key::pinchHarmonic && key <= Key::slideGuitar) || key == Key::capoLogic)
        playArticulationKey (key, velocity);
    else if (strumKeys.playNoiseKey (event, command))
        return;
    else if (key == Key::strumMode)
        context.set (Param::strumToggle, hard);
    else if (key == Key::repeat)
        notes.repeat (velocity);
    else if (key == Key::autoLegato)
        context.set (Param::autoLegato, hard ? 2 : 1);
    else if (key == Key::openStringFirst)
        context.set (Param::openStringFirst, hard);
    else if (isStrumming())
        strumKeys.noteOn (event);
    else
        playInNormalMode (event, command);
}

void MoxLocalCtrlModule::playInNormalMode (QvMidiEvent& event, QvVoiceCommand& command)
{
    const int key = event.data1, velocity = event.data2;

    if (key >= Key::forceString && key <= Key::lastForceString)
    {
        hand.followHand = velocity >= 64;
        hand.forceString (key - Key::forceString);
    }
    else if (key == Key::capoSet)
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
    if (key < Key::firstFretted || key > Key::firstFretted + (context.value (Param::capoLogic) != 0 ? 18 : 10))
        return;

    hand.setCapoSetMode (false);
    hand.setHandPosition (key - Key::firstFretted + hand.capo());
    capoSetNote = key;
    command.type = VoiceCommandType::StartNote;
    command.note = 0;
    command.velocity = velocity;
    command.articulationId = Group::scratch1;
}

void MoxLocalCtrlModule::playArticulationKey (int key, int velocity)
{
    using enum ArticulationMode;
    placer.stopSlides();

    // Sustain and palm mute held together: each note chooses by its velocity.
    const auto sustainOrMute = [this, key] (int otherKey, ArticulationMode mode)
    {
        if (lastSustainOrMuteKey == otherKey)
            return SustainPalmMuteSplit;
        lastSustainOrMuteKey = key;
        return mode;
    };

    switch (key)
    {
        case Key::pinchHarmonic:    return hand.setArticulationMode (PinchHarmonic);
        case Key::sustain:          return hand.setArticulationMode (sustainOrMute (Key::palmMute, Sustain));
        case Key::naturalHarmonic:  return hand.setArticulationMode (NaturalHarmonic);
        case Key::palmMute:         return hand.setArticulationMode (sustainOrMute (Key::sustain, PalmMute));
        case Key::slideGuitar:      return hand.setArticulationMode (SlideGuitar);
        case Key::capoLogic:        return context.set (Param::capoLogic, velocity >= 64);

        case Key::slideInOut:
            if (! notes.canSlideOut())
                return hand.setArticulationMode (SlideInOut);
            notes.slideOut (velocity);
            return hand.setArticulationMode (Sustain);

        case Key::legatoSlide:
        case Key::hammerPull:
            hand.followHand = velocity >= 64;
            placer.prepareLatch();
            return hand.setArticulationMode (key == Key::legatoSlide ? LegatoSlideKey : HammerPullKey);

        default: break;
    }
}

void MoxLocalCtrlModule::noteOff (const QvMidiEvent& event, QvVoiceCommand& command)
{
    const int key = event.data1;

    if (key == Key::sustain || key == Key::palmMute)
    {
        lastSustainOrMuteKey = -1;
    }
    else if (key == Key::repeat || key == Key::raking)
    {
        notes.endRepeated();
        context.notify (EditorUpdate::SoundingNotesChanged);
    }
    else if (key == capoSetNote)
    {
        capoSetNote = -1;
    }
    else if (key == Key::pickScrape)
    {
        command.type = VoiceCommandType::ReleaseNote;
        command.note = 0;
        command.articulationId = Group::pickScrape;
    }
    else if (isStrumming())
    {
        strumKeys.noteOff (event);
    }
    else if (key >= Key::lowestPlayed && key <= highestNote)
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
    second.generated = true;            // its string is chosen here, not by the first note's channel

    if (isStrumming())
        return second;

    const int played = event.data1;
    const auto playMode = context.value (Param::playMode);
    const bool doubles = (playMode == 3 || playMode == 4) && hand.mode() != ArticulationMode::NaturalHarmonic;
    if (doubles && event.isNoteOn() && command.type == VoiceCommandType::StartNote && command.string >= 0
        && played >= hand.openNote (0) && played <= highestNote + hand.tuner (5))
    {
        const auto step = playMode == 3 ? 1 : 2;
        const auto sounding = command.note + command.pitchOffset;
        const auto fretOn = [&] (int string, int interval) { return sounding + interval - hand.openNote (string); };

        auto string = command.string + step;
        auto interval = playMode == 3 ? 7 : 12;
        if (string >= numStrings || fretOn (string, interval) > highestFret)
        {
            string = command.string - step;
            interval = playMode == 3 ? -5 : -12;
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
            second.data1 = (std::uint8_t) pair->second;
            second.valid = true;
            doublingPairs.remove ((size_t) (pair - doublingPairs.begin()));
        }
    }
    return second;
}

void MoxLocalCtrlModule::prepareVoiceCommand (QvVoiceCommand& command)
{
    switch (command.type)
    {
        case VoiceCommandType::StartNote:      placer.prepareStart (command); break;
        case VoiceCommandType::ReleaseNote:
        case VoiceCommandType::StopNote:       placer.release (command); break;
        case VoiceCommandType::ReleaseAll:
        case VoiceCommandType::MuteAll:
            placer.stopSlides();
            notes.releaseAllRecords (command.type == VoiceCommandType::MuteAll);
            break;
        case VoiceCommandType::NoAction:       break;
    }
    context.notify (EditorUpdate::SoundingNotesChanged);
}

//==============================================================================
void MoxLocalCtrlModule::passToControllers (const QvMidiEvent& event)
{
    enum Slot { noteOnVelocity, noteOffVelocity, pressure, bend, firstController };
    const int number = event.data1, value = event.data2;
    const auto pass = [&] (int slot, float position)
    {
        context.parameters.controllerMoved (slot, position, ! event.generated);
    };
    const auto isBetween = [number] (int first, int last) { return first <= number && number <= last; };

    switch (event.status)
    {
        case 0x80:
        case 0x90:
            if (! isStrumming() && (isBetween (38, 84) || isBetween (89, 96) || isBetween (101, 103)))
                pass (event.isNoteOn() ? noteOnVelocity : noteOffVelocity, (float) value / 127.0f);
            break;

        case 0xd0:  pass (pressure, (float) number / 127.0f); break;
        case 0xe0:  pass (bend, (float) (value * 128 + number) / 16383.0f); break;

        case 0xb0:
            if (number == 118)
                handleMuteController (value);
            else if (number == 119 && value == 127)
                context.engine.resetRoundRobin();
            else if (number != 119 && number != 6 && ! isBetween (98, 101))
                pass (firstController + number, (float) value / 127.0f);
            break;

        default: break;
    }
}

void MoxLocalCtrlModule::handleMuteController (int value)
{
    auto& mode = context.state.ccMuteMode;
    if (mode != 0)
    {
        if (value == 0)
            mode = 0;
    }
    else if (value == 100 || value == 60)
    {
        if (hand.mode() == ArticulationMode::PalmMute)
            context.engine.sendToAllVoices (VoiceCommandType::MuteAll);
        mode = value == 100 ? 1 : 2;
    }
    else if (value == 10)
    {
        context.engine.quickStopHeldVoices();
    }
}

}
