#pragma once

#include "base/engine/EngineAccess.h"

namespace norx
{

/** Sends one voice command after a while. The owner fills it and starts it without firing at the start.
    Audio thread only. */
class QvCtrlMsgDelay : public QvClock
{
public:
    bool onTick() override
    {
        engine->executeVoiceCommand (command);
        return true;
    }

    EngineAccess* engine = nullptr;
    QvVoiceCommand command;
};

}
