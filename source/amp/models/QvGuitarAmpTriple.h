#pragma once

#include "amp/models/TripleChannel.h"

namespace norx
{

/** The "Metal Treble": three channels, one of which plays. */
class QvGuitarAmpTriple final : public AmpProcessor
{
public:
    QvGuitarAmpTriple();

    /** Channels count from 1, as on the panel. One out of range becomes the nearest. */
    void selectChannel (int number);

    /** Knobs run from 0 to 10; the modes are Pushed and Clean in channel 1, Mod, Vin and Raw in the others. */
    TripleChannel& channel (int number) { return channels[(std::size_t) (number - 1)]; }

private:
    std::array<TripleChannel, 3> channels;
    SwitchableNodes channelSwitch;
};

}
