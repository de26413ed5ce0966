/*
 * Puts four pedals behind one switch, with the first selected at the start.
 */
#include "amp/models/QvGuitarPedalModule.h"

#include <algorithm>

namespace norx
{

// Has to grow with the constructor's list, or selectPedal cannot reach a new pedal.
static constexpr int lastPedal = 3;

QvGuitarPedalModule::QvGuitarPedalModule() : pedalSwitch ({ &deluxe, &champ, &ts808, &bossHm2 })
{
    pedalSwitch.select (0);
    addChild (pedalSwitch);
}

void QvGuitarPedalModule::selectPedal (int index) { pedalSwitch.select (std::clamp (index, 0, lastPedal)); }

}
