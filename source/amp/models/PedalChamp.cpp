/*
 * Runs two shelves and a single overdriven band, all moved by one knob, and then the level.
 */
#include "amp/models/PedalChamp.h"

namespace norx
{

namespace GPedalChamp
{
using namespace rows;
// Indexes the knobs given to the voicing, so both orders must agree.
enum Knob { drive };

// clang-format off
static constexpr FilterRow equaliser[]
{
    lowShelf  (180, 0.5, -18),
    highShelf (4000, 0.5, -15)
};

static constexpr BandRow bands[]
{
    { 20, 20000, tovrinModel (0), driveLevel (0.15), 0 }
};

// Filters count from 1. At drive 0 both shelves are flat; at 10 they stand at -36 and -30.
static constexpr BindingRow bindings[]
{
    { drive, preEq (1), Drives::filterGain, { 10, 5, 0 }, { -36, -18, 0 } },
    { drive, preEq (2), Drives::filterGain, { 10, 5, 0 }, { -30, -15, 0 } },
    { drive, band (1),  Drives::inputLevel, { 10, 5, 0 }, { driveLevel (0.3), driveLevel (0.15), 0 } }
};

static constexpr VoicingTable voicing
{
    equaliser,
    { 0, KnobPoints { { 10, 5, 0 }, { 27, 22.5, 18 } }, {}, bands },
    {},
    { bindings }
};
// clang-format on
}

PedalChamp::PedalChamp()
    : level (makeKnobCurve ({ 10, 5, 0 }, { 0, -6, -12 }), 5), voicing (GPedalChamp::voicing, { &drive })
{
    addChild (voicing);
    addChild (level);
}

}
