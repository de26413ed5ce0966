/*
 * Runs a six-filter equaliser into a single distorted band and then the master. gain moves both
 * the band and the filters in front of it; tone moves the last two filters.
 */
#include "amp/models/QvGuitarAmp57D.h"

namespace norx
{

namespace GAMP_57
{
using namespace rows;
// The bindings use these as places in the list given to the voicing, gain first.
enum Knob { gain, tone };

// clang-format off
static constexpr FilterRow equaliser[]
{
    lowShelf  (30, 1, -6),
    peak      (50, 0.35, 6),
    highShelf (90, 0.5, 0),
    lowPass   (15000, 1, 3),

    highShelf (4000, 0.5, 0),       // the tone control
    highShelf (300, 0.6, 0)
};

static constexpr BandRow bands[]
{
    { 20, 20000, cmModelARSmooth (-3, 1, 0.1, 0.2, 15000) }
};

// Both tone shelves are flat at 6. Turned up, the one at 300 Hz rises to 15; turned down, the one
// at 4000 Hz falls to -36. Below 5 the gain leaves the equaliser alone and changes the band.
static constexpr BindingRow bindings[]
{
    { tone, preEq (5), Drives::filterGain,       { 12, 6, 1 },   { 0, 0, -36 } },
    { tone, preEq (6), Drives::filterGain,       { 12, 6, 1 },   { 15, 0, 0 } },
    { gain, band (1),  Drives::inputLevel,       { 12, 3.5, 1 }, { 21, 0, -3 } },
    { gain, band (1),  Drives::lowPassFrequency, { 12, 3.5, 1 }, { 9000, 15000, 20000 } },
    { gain, preEq (1), Drives::filterGain,       { 12, 5, 1 },   { 0, -6, -6 } },
    { gain, preEq (2), Drives::filterFrequency,  { 12, 5, 1 },   { 60, 50, 50 } },
    { gain, preEq (2), Drives::filterQ,          { 12, 5, 1 },   { 0.3, 0.35, 0.35 } },
    { gain, preEq (3), Drives::filterGain,       { 12, 5, 1 },   { 5, 0, 0 } }
};

static constexpr VoicingTable voicing
{
    equaliser,
    { 3.5, {}, KnobPoints { { 12, 3.5, 1 }, { -9, -3, -9 } }, bands },
    {},
    { bindings }
};
// clang-format on
}

QvGuitarAmp57D::QvGuitarAmp57D()
    : master (makeKnobCurve ({ 12, 6, 1 }, { 9, 0, -18 }), 6), voicing (GAMP_57::voicing, { &gain, &tone })
{
    addChild (voicing);
    addChild (master);
}

}
