#include "tab/player/TabHands.h"

#include "base/engine/ParameterIndex.h"

#include <algorithm>

namespace norx
{

QvVoiceCommand TabHands::makeCommand (VoiceCommandType type, int string, int fret) const
{
    QvVoiceCommand command;
    command.type = type;
    command.string = numStrings - string;
    command.fret = openFret (string) + fret;
    return command;
}

bool TabHands::canPlay (const QvTabNote& note) const noexcept
{
    return note.fret >= 0 && openFret (note.string) + note.fret <= highestFret && ! note.effect.deadNote;
}

void TabHands::playNote (const QvTabNote& note, const QvTabBeat& beat, int velocity)
{
    const auto& effect = note.effect;
    if (! canPlay (note))
        return;

    if (effect.hasHarmonic)
    {
        static constexpr int recordedHarmonics[] { 3, 5, 7, 9, 12 };
        if (effect.harmonic.type != TabHarmonic::natural || openFret (note.string) != 0)
            tapKey (KeySwitch::pinchHarmonic);
        else if (std::ranges::count (recordedHarmonics, note.fret) == 0)
            return;
    }

    auto command = makeCommand (VoiceCommandType::StartNote, note.string, note.fret);
    command.velocity = effect.accentuated || effect.heavyAccentuated
                         ? 126
                         : std::max (1, humanize (velocity) / (beat.anyPalmMute ? 2 : 1));
    command.attackOffset = beat.fadeIn ? 2.0f : 0.0f;
    command.followPitchBend = beat.hasTremoloBar || effect.hasBend;
    command.liveParameterUpdates = effect.vibrato;

    if (beat.tapping && note.fret > 0)
        command.articulationId = Group::hammerOn - command.string;
    else if (beat.popping)
        command.articulationId = Group::pop - command.string;
    execute (command);
}

void TabHands::startNote (int string, int fret, int velocity, int group)
{
    if (fret < 0 || openFret (string) + fret > highestFret)
        return;

    auto command = makeCommand (VoiceCommandType::StartNote, string, fret);
    command.velocity = humanize (velocity);
    command.articulationId = group == picked ? picked : group - command.string;
    execute (command);
}

void TabHands::releaseNote (int string, int fret)
{
    execute (makeCommand (VoiceCommandType::ReleaseNote, string, fret));
}

void TabHands::stopNote (int string, int fret) { execute (makeCommand (VoiceCommandType::StopNote, string, fret)); }

void TabHands::sendToAll (VoiceCommandType type) { execute ({ type, {} }); }

//==============================================================================
void TabHands::pressKey (int key, int velocity) { sendKey (QvMidiEvent::noteOn (key, std::clamp (velocity, 1, 127))); }

void TabHands::tapKey (int key)
{
    pressKey (key);
    sendKey (QvMidiEvent::noteOff (key, 80));
}

void TabHands::sendKey (QvMidiEvent event)
{
    event.player = Borrower::tab;
    context.engine.handleMidiEvent (event);
}

void TabHands::bend (double quarterTones)
{
    const auto range = context.parameters.parameterValue ("Bend Range"_param);
    moveWheel (Param::pitchBend, (float) std::clamp (quarterTones / (2.0 * range), -1.0, 1.0));
}

void TabHands::setVibrato (bool on) { moveWheel ("M-Vibrato"_param, on ? 1.0f : 0.0f); }

void TabHands::moveWheel (int parameter, float value) { context.parameters.borrow (parameter, value, Borrower::tab); }

}
