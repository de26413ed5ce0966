#pragma once

#include "amp/models/PedalBossHM2.h"
#include "amp/models/PedalChamp.h"
#include "amp/models/PedalDeluxe5E3.h"
#include "amp/models/PedalTS808.h"
#include "amp/nodes/SwitchableAmpProcessor.h"
#include "amp/nodes/SwitchableNodes.h"

namespace norx
{

/** The pedal in front of the amplifiers: one of four plays, or none while the module is off, as it is at first. */
class QvGuitarPedalModule final : public SwitchableAmpProcessor
{
public:
    QvGuitarPedalModule();

    /** In the order of the members below; an index out of range becomes the nearest one. */
    void selectPedal (int index);
    int getSelectedPedal() const { return pedalSwitch.getSelected(); }

    PedalDeluxe5E3 deluxe;
    PedalChamp champ;
    PedalTS808 ts808;
    PedalBossHM2 bossHm2;

private:
    SwitchableNodes pedalSwitch;
};

}
