#pragma once

#include "base/engine/Loans.h"

namespace norx
{

/** Says what a changed parameter means for engine, players and effects. The core implements it and gives it to the
    parameter list; without one the list only stores the values. */
class ParameterRouter
{
public:
    virtual ~ParameterRouter() = default;

    /** Any thread, the audio thread included. The router itself stores the value with QvParam::setValue. */
    virtual void routeParameterChange (int index, float value) = 0;

    /** The list's tempo record has just taken a new sample rate (processing stopped), or a new tempo or time
        signature (audio thread). */
    virtual void sampleRateChanged() = 0;
    virtual void tempoChanged() = 0;

    /** Any thread. A player has given back its parameters, and with them all that isn't one. */
    virtual void playerLeft (Borrower) {}
};

}
