/*
 * Runs a fixed equaliser, an oversampled gain and clipper, and the level.
 */
#include "amp/models/PedalDeluxe5E3.h"

namespace norx
{

namespace GPedalDeluxe
{
using namespace rows;

// clang-format off
static constexpr FilterRow equaliser[]
{
    lowShelf  (50, 0.75, -36),
    peak      (300, 0.2, 15),
    highShelf (12000, 0.6, -9)
};
// clang-format on
}

PedalDeluxe5E3::DriveControl::DriveControl()
    : SingleValueControl (5), gain (*this, makeKnobCurve ({ 10, 5, 0 }, { 6, 0, -6 }))
{
    // The gain follows this knob and sets how hard the clipper behind it is driven.
    addChild (gain);
    addChild (clipper);
}

PedalDeluxe5E3::PedalDeluxe5E3()
    : level (makeKnobCurve ({ 10, 5, 0 }, { 6, 0, -6 }), 5), preEq (GPedalDeluxe::equaliser)
{
    addChild (preEq);
    // drive plays inside the oversampler; added here as well, it would distort the sound twice.
    addChild (oversampler);
    addChild (level);
}

}
