#pragma once

#include "ui/kit/ControlSpec.h"

#include <span>

namespace norx
{

/** All that sets one amplifier's faceplate apart from the others. */
struct AmpHeadTable
{
    const char* name;
    BinaryData::Picture faceplate;
    int defaultCabinet;
    ControlSpec power, powerLamp;                   // a lamp without a picture: the switch itself lights up
    std::span<const ControlSpec> switches, knobs;

    // Where there are several channels: button and lamp of each, channel 1 first, and the switches of their modes.
    std::span<const ControlSpec> channelButtons {}, channelLamps {}, modeSwitches {};
};

/** By the value of "AMP-Type-Index". */
std::span<const AmpHeadTable> getAmpHeadTables();

}
