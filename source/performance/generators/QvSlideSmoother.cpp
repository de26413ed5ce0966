#include "performance/generators/QvSlideSmoother.h"

#include <algorithm>
#include <utility>

namespace norx
{

void QvSlideSmoother::prepare (EngineAccess& engineToUse, int from, int to, int noteVelocity, int speedVelocity,
                               int onString, int sourceNoteToUse)
{
    engine = &engineToUse;
    current = from;
    target = to;
    up = to > from;
    velocity = noteVelocity;
    stepMs = 143 - std::max (speedVelocity, 31);
    string = onString;
    sourceNote = sourceNoteToUse;
    ringingNote = -1;
}

bool QvSlideSmoother::onTick()
{
    if (string < 0)
        playNote();
    else
        playFret();

    if (current == target)
    {
        target = -1;
        ringingNote = -1;      // the key that was slid to ends it
        return true;
    }

    current += up ? 1 : -1;
    if (stepMs >= 20)
        stepMs -= 4;
    fireCount += stepMs / 112.0;
    return false;
}

void QvSlideSmoother::stop()
{
    QvClock::stop();
    if (const int note = std::exchange (ringingNote, -1); note >= 0)
        engine->handleMidiEvent (QvMidiEvent::noteOff (note, velocity));
}

void QvSlideSmoother::playNote()
{
    auto event = QvMidiEvent::noteOn (current, velocity);
    event.samplePosition = -1;
    event.generated = false;       // it takes the way of a played key
    engine->handleMidiEvent (event);

    if (const int ended = std::exchange (ringingNote, current); ended >= 0)
    {
        event.status = 0x80;
        event.data1 = static_cast<std::uint8_t> (ended);
        engine->handleMidiEvent (event);
    }
}

void QvSlideSmoother::playFret()
{
    QvVoiceCommand command;
    command.type = VoiceCommandType::StartNote;
    command.string = string;
    command.fret = current;
    command.velocity = velocity;
    command.sourceNote = sourceNote;
    engine->executeVoiceCommand (command);

    if (fireCount > 0.0)
    {
        command.type = VoiceCommandType::ReleaseNote;
        command.fret = previous();
        engine->executeVoiceCommand (command);
    }
}

}
