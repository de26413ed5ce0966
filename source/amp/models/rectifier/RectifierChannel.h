#pragma once

#include "amp/models/rectifier/ModeFade.h"
#include "amp/nodes/AmpProcessor.h"
#include "amp/stages/knobs/MasterControl.h"

#include <array>

namespace norx
{

/** A channel of the rectifier amplifier and its part of the panel. Knobs run from 0 to 10. */
class RectifierChannel : public AmpProcessor
{
public:
    /** A mode out of range becomes the nearest one. */
    virtual void setMode (int mode) = 0;

    void copySettings (const RectifierChannel& other);

    SingleValueControl gain { 5 }, bass { 5 }, middle { 5 }, treble { 5 }, presence { 5 };
    MasterControl master;

protected:
    RectifierChannel (float rate, const std::array<float, 3>& masterCurve);

    ModeFade modeFade;
};

}
