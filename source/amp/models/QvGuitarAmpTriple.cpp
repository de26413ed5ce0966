#include "amp/models/QvGuitarAmpTriple.h"

#include "amp/models/TripleTables.h"

#include <algorithm>
#include <cmath>

namespace norx
{

QvGuitarAmpTriple::QvGuitarAmpTriple()
    : channels { TripleChannel { GAMP_MESATRIPLE::channel1 },
                 TripleChannel { GAMP_MESATRIPLE::channel2 },
                 TripleChannel { GAMP_MESATRIPLE::channel3 } },
      channelSwitch ({ &channels[0], &channels[1], &channels[2] })
{
    channelSwitch.select (2);
    addChild (channelSwitch);
}

void QvGuitarAmpTriple::setParameter (int index, float value)
{
    if (! std::isfinite (value) || index < 0 || index > 21)
        return;

    const auto choice = static_cast<int> (std::clamp (value, 0.0f, 2.0f));
    if (index == 0)
        return channelSwitch.select (choice);

    auto& channel = channels[static_cast<std::size_t> ((index - 1) / 7)];
    switch ((index - 1) % 7)
    {
        case 0:  return channel.setMode (choice);
        case 1:  return channel.presence.setValue (value);
        case 2:  return channel.master.setValue (value);
        case 3:  return channel.gain.setValue (value);
        case 4:  return channel.bass.setValue (value);
        case 5:  return channel.middle.setValue (value);
        default: return channel.treble.setValue (value);
    }
}

} // namespace norx
