#pragma once

#include "amp/stages/QvAmpGainWrap.h"

namespace norx
{

/** A knob that carries its own gain. */
class MasterControl final : public SingleValueControl
{
public:
    MasterControl (const KnobCurve& curve, float initialValue);

    /** Moves the whole knob law up or down by an offset in dB. */
    void shiftCurve (float offset);
    float getGainDb() const { return gain.getGainDb(); }

private:
    const KnobCurve unshiftedCurve;
    QvAmpGainWrap gain;
};

}
