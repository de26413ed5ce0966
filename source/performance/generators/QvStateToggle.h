#pragma once

#include "base/engine/QvClock.h"

namespace norx
{

/** Inverts a flag once, after a while. Audio thread only. */
class QvStateToggle : public QvClock
{
public:
    bool onTick() override
    {
        *target = ! *target;
        return true;
    }

    bool* target = nullptr;        // the owner's
};

}
