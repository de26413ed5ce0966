#include "amp/models/QvGuitarPedalModule.h"

#include <algorithm>

namespace norx
{

static constexpr std::array pedalNames { "delux", "champ", "ts808", "bossHm2" };
static constexpr int lastPedal = static_cast<int> (pedalNames.size()) - 1;

QvGuitarPedalModule::QvGuitarPedalModule() : pedalSwitch ({ &deluxe, &champ, &ts808, &bossHm2 })
{
    pedalSwitch.select (0);
    addChild (pedalSwitch);
}

void QvGuitarPedalModule::selectPedal (int index)
{
    pedalSwitch.select (std::clamp (index, 0, lastPedal));
}

const char* getPedalName (int index)
{
    return pedalNames[static_cast<std::size_t> (std::clamp (index, 0, lastPedal))];
}

int indexOfPedalName (std::string_view name)
{
    const auto found = std::find (pedalNames.begin(), pedalNames.end(), name);
    return found == pedalNames.end() ? 0 : static_cast<int> (found - pedalNames.begin());
}

} // namespace norx
