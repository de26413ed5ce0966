#pragma once

#include "amp/fx/FxValues.h"

namespace norx
{

/** How the user shapes the reverb's response. */
struct ReverbSettings
{
    static constexpr int userResponse = 4;      // the place behind those that come with the instrument

    enum class Parameter { bassOn, trebleOn, impulseIndex, size, preDelay, bassGain, trebleGain };

    /** Takes over a value, held in its range. False when nothing changes. */
    bool set (Parameter parameter, float value)
    {
        switch (parameter)
        {
            case Parameter::bassOn: return takeValue (bassOn, value);
            case Parameter::trebleOn: return takeValue (trebleOn, value);
            case Parameter::impulseIndex: return takeValue (impulseIndex, value, 0, userResponse);
            case Parameter::size: return takeValue (sizePercent, value, 1, 150);
            case Parameter::preDelay: return takeValue (preDelayMs, value, 0, 500);
            case Parameter::bassGain: return takeValue (bassGainDb, value, -18.0f, 18.0f, 0.001f);
            case Parameter::trebleGain: return takeValue (trebleGainDb, value, -18.0f, 18.0f, 0.001f);
        }
        return false;
    }

    bool operator== (const ReverbSettings&) const = default;

    bool bassOn = false, trebleOn = false;      // the shelves
    int impulseIndex = 2;                       // Room, Small Hall, Hall, Large Hall, the user's response
    int sizePercent = 100, preDelayMs = 0;
    float bassGainDb = 0.0f, trebleGainDb = 0.0f;
};

}
