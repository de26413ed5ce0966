/*
 * Feeds an equaliser into three separately distorted bands and then into the level knob.
 */
#include "amp/models/PedalBossHM2.h"

namespace norx
{

namespace GPedalBossHM2
{
using namespace rows;

// clang-format off
static constexpr FilterRow equaliser[]
{
    highPass  (60, 1, 4),
    peak      (120, 2, 5),
    lowShelf  (500, 0.6, -20),
    highShelf (2000, 2, -22),
    lowPass   (4000, 1, 3)
};

// A band begins where the last one ends, so that 20 to 20000 Hz is covered without a gap.
static constexpr BandRow bands[]
{
    { 20,   500,   cmhkModel (-18) },
    { 500,  2000,  cmhkModel (-18), 9, -9 },
    { 2000, 20000, cmhkModel (-18), 18, -18 }
};

static constexpr VoicingTable voicing
{
    equaliser,
    { 5, KnobPoints { { 10, 5, 0 }, { 27, 18, 9 } }, {}, bands },
    {},
    {}
};
// clang-format on
}

// distortion is declared before voicing, so it exists when voicing receives it.
PedalBossHM2::PedalBossHM2()
    : level (makeKnobCurve ({ 10, 5, 0 }, { 9, 0, -9 }), 5), voicing (GPedalBossHM2::voicing, { &distortion })
{
    addChild (voicing);
    addChild (level);
}

}
