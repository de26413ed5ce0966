/*
 * Runs an equaliser, whose two filters follow the tone knob, into two distorted bands and the
 * level.
 */
#include "amp/models/PedalTS808.h"

namespace norx
{

namespace GPedalTS808
{
using namespace rows;
// The order of the knobs given to the voicing, not of their declaration in the class.
enum Knob { drive, tone };

// clang-format off
static constexpr FilterRow equaliser[]
{
    lowShelf (50, 0.4, -33),
    lowPass  (750, 1, 1)
};

static constexpr BandRow bands[]
{
    { 20,  700,   cmhkModel (-15), 3, 0 },
    { 700, 20000, cmhkModel (-15) }
};

// Below 5 the tone only lowers the low-pass, from 750 to 300 Hz; above it both filters move up.
static constexpr BindingRow bindings[]
{
    { tone, preEq (1), Drives::filterFrequency, { 10, 5, 0 }, { 100, 50, 50 } },
    { tone, preEq (2), Drives::filterFrequency, { 10, 5, 0 }, { 3000, 750, 300 } }
};

static constexpr VoicingTable voicing
{
    equaliser,
    { 5, KnobPoints { { 10, 5, 0 }, { 18, 12, 6 } }, {}, bands },
    {},
    { bindings }
};
// clang-format on
}

PedalTS808::PedalTS808()
    : level (makeKnobCurve ({ 10, 5, 0 }, { 9, -3, -15 }), 5), voicing (GPedalTS808::voicing, { &drive, &tone })
{
    addChild (voicing);
    addChild (level);
}

}
