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

    /** 0 volume, 1 bass, 2 middle, 3 treble, 4 bright (on above 0.5), 5 master; other indices are ignored. */
    void setParameter (int index, float value);
    void setBright (bool shouldBeBright) { bright.setValue (shouldBeBright); }

    SingleValueControl volume { 3.5 }, bass { 5.5 }, middle { 5.5 }, treble { 5.5 };
    MasterControl master;

private:
    SingleValueControl bright { 0 };    // a switch is a knob with two positions
    Voicing voicing;
};

} // namespace norx
