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

    /** 0 bright (on above 0.5), 1 treble, 2 volume, 3 middle, 4 bass, 5 distortion (on from 0.1), 6 master, 7 speed and
        8 depth of the chorus, 9 chorus (on from 1); other indices and values that are not finite are ignored. */
    void setParameter (int index, float value);
    void setBright (bool shouldBeBright) { bright.setValue (shouldBeBright); }
    bool isChorusOn() const { return chorusSwitch.isEnabled(); }

    SingleValueControl distortion { 0 }, volume { 5 }, bass { 5 }, middle { 5 }, treble { 5 };
    MasterControl master;
    QvChorus chorus;

private:
    SingleValueControl bright { 0 };    // a switch is a knob with two positions
    Voicing drive;
    SwitchableAmpProcessor driveSwitch, chorusSwitch;
    QvAmpGain fixedGain { -3 };
    Voicing voicing;
};

} // namespace norx
