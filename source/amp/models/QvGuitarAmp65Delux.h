#pragma once

#include "amp/models/PanelCircuit.h"
#include "amp/nodes/SwitchableNodes.h"
#include "amp/stages/FilterChain.h"
#include "amp/stages/knobs/MasterControl.h"

namespace norx
{

/** The "65 Delight", a clean amplifier without a distortion. Its knobs run from 1 to 10. */
class QvGuitarAmp65Delux final : public PanelCircuit
{
public:
    QvGuitarAmp65Delux();

    void setBright (bool shouldBeBright);

    SingleValueControl treble { 5.5 }, middle { 5.5 }, bass { 5.5 };
    MasterControl volume, master;

private:
    FilterChain equaliser;
    FilterChain trebleShelves;      // one of them plays: the normal or the bright one
    SwitchableNodes brightSwitch;
};

}
