#pragma once

#include "amp/models/TripleChannel.h"

namespace norx
{

/** The "Metal Treble": three channels, one of which plays. */
class QvGuitarAmpTriple final : public AmpProcessor
{
public:
    QvGuitarAmpTriple();

    /** 0 is the channel that plays (0 to 2). Then come mode, presence, master, gain, bass, middle and treble of
        channel 1 (1 to 7), of channel 2 (8 to 14) and of channel 3 (15 to 21). Knobs run from 0 to 10; the modes are
        Pushed and Clean in channel 1, Mod, Vin and Raw in the others. A channel or mode out of range becomes the
        nearest one; other indices and values that are not finite are ignored. */
    void setParameter (int index, float value);

private:
    std::array<TripleChannel, 3> channels;
    SwitchableNodes channelSwitch;
};

} // namespace norx
