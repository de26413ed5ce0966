#include "performance/generators/QvSlideSmoother.h"

#include <algorithm>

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
}

bool QvSlideSmoother::onTick()
{
    playFret();

    if (current == target)
    {
        target = -1;
        return true;
    }

    current += up ? 1 : -1;
    if (stepMs >= 20)
        stepMs -= 4;
    fireCount += stepMs / 112.0;
    return false;
}

void QvSlideSmoother::playFret()
{
    QvVoiceCommand command;
    command.type = VoiceCommandType::StartNote;
    command.string = string;
    command.fret = current;
    command.velocity = velocity;
    command.sourceNote = sourceNote;
    isPlayingFret = true;
    engine->executeVoiceCommand (command);

    if (fireCount > 0.0)
    {
        command.type = VoiceCommandType::ReleaseNote;
        command.fret = previous();
        engine->executeVoiceCommand (command);
    }
    isPlayingFret = false;
}

}
