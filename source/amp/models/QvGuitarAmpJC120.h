#pragma once

#include "amp/models/QvChorus.h"
#include "amp/models/Voicing.h"
#include "amp/nodes/SwitchableAmpProcessor.h"
#include "amp/stages/knobs/MasterControl.h"

namespace norx
{

/** The "Jazz 120": clean, with a distortion and a chorus in front that can be switched on. Its knobs run from 0 to
    10. */
class QvGuitarAmpJC120 final : public AmpProcessor
{
public:
    QvGuitarAmpJC120();

    void setBright (bool shouldBeBright) { bright.setValue (shouldBeBright); }
    /** The distortion is on from 0.1. */
    void setDistortion (float value);

    void setChorusOn (bool shouldBeOn) { chorusSwitch.setEnabled (shouldBeOn); }
    bool isChorusOn() const { return chorusSwitch.isEnabled(); }
    void setChorusSpeed (float value) { chorus.setRate (0.001f + value * 0.0299f); }
    void setChorusDepth (float value) { chorus.setDepth (value * 0.03f); }

    SingleValueControl volume { 5 }, bass { 5 }, middle { 5 }, treble { 5 };
    MasterControl master;
    QvChorus chorus;

private:
    SingleValueControl bright { 0 };    // a switch is a knob with two positions
    SingleValueControl distortion { 0 };
    Voicing drive;
    SwitchableAmpProcessor driveSwitch, chorusSwitch;
    QvAmpGain fixedGain { -3 };
    Voicing voicing;
};

}
