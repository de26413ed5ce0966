#pragma once

#include "amp/models/Voicing.h"
#include "amp/stages/knobs/MasterControl.h"

namespace norx
{

/** The "65 Twang". Its knobs run from 1 to 10. */
class QvGuitarAmpTwinReverb final : public AmpProcessor
{
public:
    QvGuitarAmpTwinReverb();

    void setBright (bool shouldBeBright) { bright.setValue (shouldBeBright); }

    SingleValueControl volume { 3.5 }, bass { 5.5 }, middle { 5.5 }, treble { 5.5 };
    MasterControl master;

private:
    SingleValueControl bright { 0 };    // a switch is a knob with two positions
    Voicing voicing;
};

}
