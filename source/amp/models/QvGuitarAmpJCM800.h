#pragma once

#include "amp/models/BassBoost.h"
#include "amp/models/ParallelPaths.h"
#include "amp/models/Voicing.h"
#include "amp/nodes/SwitchableAmpProcessor.h"
#include "amp/stages/knobs/MasterControl.h"

namespace norx
{

/** The "Lead 800", with a driven bass beside its preamp. Its knobs run from 0 to 10. */
class QvGuitarAmpJCM800 final : public AmpProcessor
{
public:
    QvGuitarAmpJCM800();

    /** A presence peak that stands in for the pedal: on while the pedal is off. */
    void setPostEqEnabled (bool shouldBeEnabled) { postEqSwitch.setEnabled (shouldBeEnabled); }

    SingleValueControl preamp { 2.5 }, bass { 5 }, middle { 5 }, treble { 5 }, presence { 5 };
    MasterControl master;

private:
    BassBoost boost;
    Voicing voicing;
    FilterChain postEq;
    SwitchableAmpProcessor postEqSwitch;
    AmpProcessor mainPath;
    ParallelPaths paths { mainPath, boost };
};

}
