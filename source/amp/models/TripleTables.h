/*
 * Declares the three channels' tables; extern gives the const definitions external linkage.
 */
#pragma once

#include "amp/models/TripleChannel.h"

namespace norx::GAMP_MESATRIPLE
{

extern const TripleChannelTable channel1, channel2, channel3;

}
