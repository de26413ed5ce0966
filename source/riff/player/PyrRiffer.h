#pragma once

#include "riff/player/QvRiffer.h"

namespace norx
{

/** This guitar's riffer. Its generator runs only while the whole object stands. */
class PyrRiffer final : public QvRiffer
{
public:
    PyrRiffer (EngineAccess& engineToUse, ParameterAccess& parametersToUse, RiffHost& hostToUse)
        : QvRiffer (engineToUse, parametersToUse, hostToUse)
    {
        startThread();
    }

    ~PyrRiffer() override { stopGenerator(); }
};

}
