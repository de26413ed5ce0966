/*
 * Describes an amplifier in tables of filters, bands and knob bindings, and joins its parts in the
 * constructor. The signal runs through two paths side by side, the voicing with a switchable peak
 * behind it and the driven bass, and then through the master control. The bindings let one knob
 * move several settings at once, in the boost as well as in the voicing.
 */
#include "amp/models/QvGuitarAmpJCM800.h"

namespace norx
{

namespace GAMP_JCM800
{
using namespace rows;
// These number the knobs in the list handed to the voicing, so both need the same order. The
// preamp comes first because the voicing ties its gain to the first knob.
enum Knob { preamp, bass, middle, treble, presence };

// clang-format off
static constexpr FilterRow equaliser[]
{
    lowShelf  (100, 0.8, -24),
    peak      (300, 0.5, -5),
    highShelf (650, 0.6, 12),
    lowPass   (3500, 1, 1),

    peak      (1000, 0.75, 0)       // middle
};

static constexpr BandRow bands[]
{
    { 20,   125,   cmhkModel (-9) },
    { 125,  500,   cmModelARSmooth (-9, 1, 0.01, 0.1, 3000) },
    { 500,  2000,  cmModelARSmooth (-9, 1, 0.015, 0.15, 9000) },
    { 2000, 20000, cmhkModelARSmooth (-9, 0.02, 0.2, 9000) }
};

static constexpr FilterRow postEq[]
{
    peak      (1500, 1, 3)
};

static constexpr FilterRow boostFilters[]
{
    highPass  (60, 1, 4),
    lowPass   (270, 1, 6)
};

// The values belong to the knob positions before them: preamp at 10, 2.5 and 0 gives band (1) an
// output level of -9, 0 and 0. In the preEq rows the middle value repeats the filter's own, such
// as -24 for preEq (1), so change both together.
static constexpr BindingRow bindings[]
{
    { middle,   preEq (5), Drives::filterGain,       { 10, 5, 0 },   { 12, 0, -9 } },

    { preamp,   band (1),  Drives::outputLevel,      { 10, 2.5, 0 }, { -9, 0, 0 } },
    { preamp,   band (2),  Drives::inputLevel,       { 10, 2.5, 0 }, { 3, 0, 0 } },
    { preamp,   band (2),  Drives::outputLevel,      { 10, 2.5, 0 }, { -3, 0, 0 } },
    { preamp,   band (3),  Drives::inputLevel,       { 10, 2.5, 0 }, { 3, 0, 0 } },
    { preamp,   band (3),  Drives::outputLevel,      { 10, 2.5, 0 }, { 5, 0, 0 } },
    { preamp,   band (4),  Drives::outputLevel,      { 10, 2.5, 0 }, { -9, 0, 0 } },

    { preamp,   preEq (1), Drives::filterFrequency,  { 10, 2.5, 0 }, { 40, 100, 100 } },
    { preamp,   preEq (1), Drives::filterGain,       { 10, 2.5, 0 }, { -12, -24, -24 } },
    { preamp,   preEq (2), Drives::filterFrequency,  { 10, 2.5, 0 }, { 150, 300, 300 } },
    { preamp,   preEq (2), Drives::filterGain,       { 10, 2.5, 0 }, { 4, -5, -5 } },
    { preamp,   preEq (3), Drives::filterFrequency,  { 10, 2.5, 0 }, { 350, 650, 650 } },
    { preamp,   preEq (4), Drives::filterFrequency,  { 10, 2.5, 0 }, { 1500, 3500, 3500 } },
    { preamp,   boost,     Drives::outputLevel,      { 10, 2.5, 0 }, { -9, -24, -30 } },
    { preamp,   boost,     Drives::inputLevel,       { 10, 2.5, 0 }, { driveLevel (1), 0, 0 } },

    { bass,     preEq (1), Drives::filterGain,       { 10, 5, 0 },   { -12, -24, -48 } },
    { bass,     preEq (2), Drives::filterGain,       { 10, 5, 0 },   { 1, -5, -9 } },
    { bass,     boost,     Drives::outputLevel,      { 10, 5, 0 },   { -10, -16, -39 } },

    { treble,   preEq (3), Drives::filterGain,       { 10, 5, 0 },   { 21, 12, 3 } },
    { treble,   band (3),  Drives::outputLevel,      { 10, 5, 0 },   { 9, 5, 0 } },

    { presence, band (3),  Drives::lowPassFrequency, { 10, 5, 0 },   { 20000, 9000, 2000 } },
    { presence, band (4),  Drives::lowPassFrequency, { 10, 5, 0 },   { 20000, 9000, 2000 } }
};

// The 2.5 matches the preamp's initial value in the header. At 10 the gain is 39 before the bands
// and -10 behind them.
static constexpr VoicingTable voicing
{
    equaliser,
    { 2.5, KnobPoints { { 10, 2.5, 0 }, { 39, 0, -3 } }, KnobPoints { { 10, 2.5, 0 }, { -10, -6, -12 } }, bands },
    {},
    { bindings }
};
// clang-format on
}

// The boost is declared ahead of the voicing, since the voicing takes the boost's drive while it
// is being built.
QvGuitarAmpJCM800::QvGuitarAmpJCM800()
    : master (makeKnobCurve ({ 10, 5, 0 }, { 9, 0, -18 }), 5), boost ({ -31, GAMP_JCM800::boostFilters }),
      voicing (GAMP_JCM800::voicing, { &preamp, &bass, &middle, &treble, &presence }, &boost.getDrive()),
      postEq (GAMP_JCM800::postEq)
{
    postEqSwitch.addChild (postEq);
    mainPath.addChild (voicing);
    mainPath.addChild (postEqSwitch);

    // The boost and mainPath are not added here, as paths already holds both.
    addChild (paths);
    addChild (master);
}

}
