/*
 * Puts three channels behind one switch and starts with the third, which has index 2.
 */
#include "amp/models/QvGuitarAmpTriple.h"

#include "amp/models/TripleTables.h"

#include <algorithm>

namespace norx
{

QvGuitarAmpTriple::QvGuitarAmpTriple()
    // clang-format off
    : channels { TripleChannel { GAMP_MESATRIPLE::channel1 },
                 TripleChannel { GAMP_MESATRIPLE::channel2 },
                 TripleChannel { GAMP_MESATRIPLE::channel3 } },
    // clang-format on
      channelSwitch ({ &channels[0], &channels[1], &channels[2] })
{
    channelSwitch.select (2);
    addChild (channelSwitch);
}

// Clamps before it turns the panel number into an index: 0 gives index 0, and 7 gives index 2.
void QvGuitarAmpTriple::selectChannel (int number) { channelSwitch.select (std::clamp (number, 1, 3) - 1); }

}
