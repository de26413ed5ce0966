/*
 * Builds an amplifier from an equaliser, two bands, tone filters behind them and a master control.
 * Bass, middle and treble each move a tone filter, and also the equaliser or the bands. The bright
 * switch goes through the same bindings as a knob.
 */
#include "amp/models/QvGuitarAmpTwinReverb.h"

namespace norx
{

namespace GAMP_TWIN
{
using namespace rows;
// The order is that of the knobs given to the voicing. Volume is first, as the first knob is tied
// to the gain.
enum Knob { volume, bass, middle, treble, bright };

// clang-format off
static constexpr FilterRow equaliser[]
{
    lowShelf  (50, 0.75, -18),
    peak      (450, 0.6, -13),
    highShelf (1800, 0.5, 9),
    lowPass   (13000, 1, 4)
};

// The gains are 0, which is also what the bindings give at 5.5, so this stage is flat at first.
static constexpr FilterRow toneControls[]
{
    peak      (90, 0.5, 0),         // bass
    highShelf (300, 0.5, 0),        // middle
    highShelf (300, 0.5, 0)         // treble
};

static constexpr BandRow bands[]
{
    { 20,  750,   cmModelARSmooth (-6, 1, 0.12, 1.2, 3000) },
    { 750, 20000, cmModelARSmooth (-6, 1, 0.15, 1.5, 9000) }
};

// A switch has two positions, so the lower two points of the bright rows coincide: preEq (2) has
// its own 450 at 0 and goes to 600 at 1.
static constexpr BindingRow bindings[]
{
    { bass,   postEq (1), Drives::filterGain,       { 10, 5.5, 1 }, { 9, 0, -3 } },
    { middle, postEq (2), Drives::filterGain,       { 10, 5.5, 1 }, { 6, 0, -6 } },
    { treble, postEq (3), Drives::filterGain,       { 10, 5.5, 1 }, { 6, 0, -6 } },
    { volume, band (1),   Drives::inputLevel,       { 10, 3.5, 1 }, { 24, 0, -3 } },
    { volume, band (2),   Drives::inputLevel,       { 10, 3.5, 1 }, { 24, 0, -3 } },

    { bass,   preEq (1),  Drives::filterFrequency,  { 10, 5.5, 1 }, { 50, 50, 300 } },
    { middle, preEq (2),  Drives::filterGain,       { 10, 5.5, 1 }, { -5, -13, -21 } },
    { treble, band (1),   Drives::lowPassFrequency, { 10, 5.5, 1 }, { 20000, 3000, 1000 } },
    { treble, band (2),   Drives::lowPassFrequency, { 10, 5.5, 1 }, { 20000, 9000, 2500 } },

    // The switch moves the equaliser's own values, to which the knobs add.
    { bright, preEq (1),  Drives::filterFrequency,  { 1, 0, 0 },    { 20, 50, 50 } },
    { bright, preEq (1),  Drives::filterGain,       { 1, 0, 0 },    { -21, -18, -18 } },
    { bright, preEq (2),  Drives::filterFrequency,  { 1, 0, 0 },    { 600, 450, 450 } },
    { bright, preEq (2),  Drives::filterGain,       { 1, 0, 0 },    { -10, -13, -13 } },
    { bright, preEq (2),  Drives::filterQ,          { 1, 0, 0 },    { 0.5, 0.6, 0.6 } },
    { bright, preEq (3),  Drives::filterFrequency,  { 1, 0, 0 },    { 4600, 1800, 1800 } },
    { bright, preEq (3),  Drives::filterGain,       { 1, 0, 0 },    { 18, 9, 9 } },
    { bright, preEq (4),  Drives::filterFrequency,  { 1, 0, 0 },    { 15000, 13000, 13000 } }
};

// The empty braces leave out a curve before the bands. There the volume works through its two
// inputLevel rows, up to 24 at 10, while the gain behind the bands goes to -8.
static constexpr VoicingTable voicing
{
    equaliser,
    { 3.5, {}, KnobPoints { { 10, 3.5, 1 }, { -8, 0, -6 } }, bands },
    toneControls,
    { bindings }
};
// clang-format on
}

QvGuitarAmpTwinReverb::QvGuitarAmpTwinReverb()
    : master (makeKnobCurve ({ 10, 5.5, 1 }, { 9, 0, -18 }), 5.5),
      voicing (GAMP_TWIN::voicing, { &volume, &bass, &middle, &treble, &bright })
{
    addChild (voicing);
    addChild (master);
}

}
