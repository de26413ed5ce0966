#pragma once

#include "base/engine/EngineAccess.h"

namespace norx
{

/** Sends one voice command or MIDI event after a while. The owner fills it and starts it without firing at the start.
    Audio thread only. */
class QvCtrlMsgDelay : public QvClock
{
public:
    bool onTick() override
    {
        if (isVoiceCommand)
            engine->executeVoiceCommand (command);
        else
            engine->handleMidiEvent (event);
        return true;
    }

    EngineAccess* engine = nullptr;
    bool isVoiceCommand = true;
    QvVoiceCommand command;
    QvMidiEvent event;
};

}
