/*
 * Holds the settings of three channels as constant tables, from single filters and bands up to
 * whole modes. A mode joins an equaliser, a gain knob with four bands, an optional equaliser
 * behind them and one or two tables of bindings. Bindings name filters and bands by their place,
 * counted from 1, so adding or moving a row means changing the bindings too. The channel tables at
 * the end refer to the mode arrays, from which TripleChannel builds its signal paths.
 */
#include "amp/models/TripleTables.h"

namespace norx::GAMP_MESATRIPLE
{

using namespace rows;

// The numbers index the knob list that TripleChannel::Mode hands to its voicing, so the two orders
// must agree. Gain has to stay first, as the voicing ties its own gain control to the first knob.
enum Knob { gain, bass, middle, treble, presence };

// Knob positions for the three values of a binding, from the top down. With lateKnob the middle
// value belongs to 1.5, which leaves the way from there to 10 for the change to the first value.
static constexpr std::array<float, 3> evenKnob { 10, 5, 0 }, lateKnob { 10, 1.5, 0 };

//======================================================================================================================
// Channel 1, Clean

// clang-format off
static constexpr FilterRow ch1PreEqClean[]
{
    // The numbers of a shelf or peak are frequency, Q and gain. The peak at 2500 has gain 0 until
    // the presence knob moves it, as preEq (5), between -15 and 12.
    lowShelf  (40, 0.5, -15),
    peak      (50, 0.4, 3),
    peak      (600, 0.4, -5.5),
    peak      (2000, 0.4, 6.5),
    peak      (2500, 1, 0),
    lowPass   (3800, 1, 2)
};

// Neighbouring bands share an edge, here 120, 500 and 3000, so the four cover 20 to 20000 without
// a gap. Moving an edge means changing two rows.
static constexpr BandRow ch1BandsClean[]
{
    { 20,   120,   cmhkModel (-9),                              0, 0 },
    { 120,  500,   cmhkModelARSmooth (-9, 0.01, 0.1),           0, 0 },
    { 500,  3000,  cmhkModelARSmooth (-9, 0.015, 0.15),         0, 0 },
    { 3000, 20000, cmhkModelARSmooth (-9, 0.02, 0.2),           0, 0 }
};

// Turning the gain up from 2.5 to 10 flattens the equaliser: preEq (1) goes from -15 to -4, preEq
// (3) from -5.5 to 0 and preEq (4) from 6.5 to 1. The middle value of the preEq rows is the
// filter's own from ch1PreEqClean, so the two are changed together.
static constexpr BindingRow ch1Clean[]
{
    { gain,     band (1),  Drives::inputLevel,       { 10, 2.5, 0 }, { 6, 0, 0 } },
    { gain,     band (1),  Drives::outputLevel,      { 10, 2.5, 0 }, { -12, 0, 0 } },
    { gain,     band (2),  Drives::inputLevel,       { 10, 2.5, 0 }, { 3, 0, 0 } },
    { gain,     band (3),  Drives::outputLevel,      { 10, 2.5, 0 }, { 6, 0, 0 } },
    { gain,     preEq (1), Drives::filterGain,       { 10, 2.5, 0 }, { -4, -15, -15 } },
    { gain,     preEq (2), Drives::filterFrequency,  { 10, 2.5, 0 }, { 80, 50, 50 } },
    { gain,     preEq (2), Drives::filterGain,       { 10, 2.5, 0 }, { 4.5, 3, 3 } },
    { gain,     preEq (3), Drives::filterGain,       { 10, 2.5, 0 }, { 0, -5.5, -5.5 } },
    { gain,     preEq (4), Drives::filterGain,       { 10, 2.5, 0 }, { 1, 6.5, 6.5 } },
    { gain,     preEq (6), Drives::filterFrequency,  { 10, 2.5, 0 }, { 2500, 3800, 3800 } },
    { bass,     preEq (1), Drives::filterGain,       { 10, 5, 0 },   { -5, -15, -25 } },
    { bass,     preEq (2), Drives::filterGain,       { 10, 5, 0 },   { 9, 3, 0 } },
    { bass,     band (2),  Drives::outputLevel,      { 10, 5, 0 },   { 3, 0, -3 } },
    { middle,   preEq (3), Drives::filterGain,       { 10, 5, 0 },   { -6.5, -5.5, -17.5 } },
    { treble,   preEq (6), Drives::filterFrequency,  { 10, 5, 0 },   { 5700, 3800, 2100 } },
    { treble,   band (3),  Drives::outputLevel,      { 10, 5, 0 },   { 9, 6, 3 } },
    { presence, preEq (5), Drives::filterGain,       { 10, 5, 0 },   { 12, 0, -15 } }
};
// clang-format on

//======================================================================================================================
// Channel 1, Pushed

// clang-format off
static constexpr FilterRow ch1PreEqPushed[]
{
    // The low-pass is bound as preEq (6) by both gain and treble, so it has to remain the sixth
    // row.
    lowShelf  (100, 0.5, -30),
    peak      (150, 0.5, 3),
    peak      (950, 1, 0),
    peak      (2000, 0.5, 0),
    peak      (2500, 0.3, 0),
    lowPass   (2000, 1, 2)
};

// None of the bindings in these tables names postEq, so the knobs leave these filters as they are.
static constexpr FilterRow ch1PostEqPushed[]
{
    peak      (1000, 1, -3),
    highShelf (1500, 1, 3)
};

// The last number of a row is the band's output level: band (1) has -6, which is also what its
// bass binding gives at 5. The 9000 in the upper two bands is the low-pass frequency that presence
// gives at 5.
static constexpr BandRow ch1BandsPushed[]
{
    { 20,   120,   cmhkModelARSmooth (-18, 0.01, 0.1, 1000),    3, -6 },
    { 120,  500,   cmhkModelARSmooth (-18, 0.01, 0.1, 3000),    0, 0 },
    { 500,  3000,  cmModelARSmooth (-18, 1, 0.015, 0.15, 9000), 0, 6 },
    { 3000, 20000, cmModelARSmooth (-18, 1, 0.02, 0.2, 9000),   -3, -3 }
};

// The gain makes preEq (2) higher, stronger and wider: from 2.5 to 10 its frequency goes from 150
// to 220, its gain from 3 to 9 and its Q from 0.5 down to 0.3.
static constexpr BindingRow ch1Pushed[]
{
    { gain,     preEq (1), Drives::filterGain,       { 10, 2.5, 0 }, { -19, -30, -30 } },
    { gain,     preEq (2), Drives::filterFrequency,  { 10, 2.5, 0 }, { 220, 150, 150 } },
    { gain,     preEq (2), Drives::filterGain,       { 10, 2.5, 0 }, { 9, 3, 3 } },
    { gain,     preEq (2), Drives::filterQ,          { 10, 2.5, 0 }, { 0.3, 0.5, 0.5 } },
    { gain,     preEq (6), Drives::filterFrequency,  { 10, 2.5, 0 }, { 1800, 2000, 2000 } },
    { bass,     preEq (1), Drives::filterGain,       { 10, 5, 0 },   { -21, -30, -39 } },
    { bass,     preEq (2), Drives::filterGain,       { 10, 5, 0 },   { 3, 3, 0 } },
    { bass,     band (1),  Drives::outputLevel,      { 10, 5, 0 },   { 0, -6, -12 } },
    { middle,   preEq (3), Drives::filterGain,       { 10, 5, 0 },   { 9, 0, -9 } },
    { middle,   band (2),  Drives::outputLevel,      { 10, 5, 0 },   { 3, 0, -3 } },
    { treble,   preEq (6), Drives::filterFrequency,  { 10, 5, 0 },   { 3000, 2000, 1200 } },
    { treble,   band (3),  Drives::outputLevel,      { 10, 5, 0 },   { 9, 6, 0 } },
    { presence, band (3),  Drives::lowPassFrequency, { 10, 5, 0 },   { 20000, 9000, 3000 } },
    { presence, band (4),  Drives::lowPassFrequency, { 10, 5, 0 },   { 20000, 9000, 3000 } }
};
// clang-format on

//======================================================================================================================
// Channel 2

// clang-format off
static constexpr FilterRow ch2PreEq[]
{
    // The three modes of channel 2 share this equaliser, so a change here reaches them all, and
    // ch2Shared counts on its order.
    lowShelf  (100, 0.7, -18),
    peak      (140, 0.75, 7),
    peak      (380, 0.75, -2),
    peak      (1500, 0.5, 5),
    lowPass   (1800, 1, 2)
};
// clang-format on

static constexpr FilterRow ch2PostEqRaw[] { peak (750, 1, -3), highShelf (2000, 1, 5) };
static constexpr FilterRow ch2PostEqVin[] { peak (700, 1, -3), highShelf (1500, 1, 6) };
// Has the same numbers as ch2PostEqRaw, but a change to one does not reach the other.
static constexpr FilterRow ch2PostEqMod[] { peak (750, 1, -3), highShelf (2000, 1, 5) };

// clang-format off
static constexpr BandRow ch2BandsRaw[]
{
    { 20,   150,   cmhkModelARSmooth (-18, 0.01, 0.1, 1000),    -3, -3 },
    { 150,  400,   cmhkModelARSmooth (-18, 0.01, 0.1, 3000),    0, 0 },
    { 400,  3000,  cmhkModelARSmooth (-18, 0.015, 0.15, 6500),  3, 10 },
    { 3000, 20000, cmhkModelARSmooth (-18, 0.02, 0.2, 7500),    0, -3 }
};

// The band edges are the same in the three modes, so that band (3) in ch2Shared means 400 to 3000
// in each.
static constexpr BandRow ch2BandsVin[]
{
    { 20,   150,   cmhkModelARSmooth (-18, 0.01, 0.1, 1000),    -3, -6 },
    { 150,  400,   cmhkModelARSmooth (-18, 0.01, 0.1, 3000),    3, 0 },
    { 400,  3000,  cmModelARSmooth (-18, 1, 0.015, 0.15, 9000), 0, 6 },
    { 3000, 20000, cmModelARSmooth (-18, 1, 0.02, 0.2, 9000),   0, -3 }
};

static constexpr BandRow ch2BandsMod[]
{
    { 20,   150,   cmhkModelARSmooth (-18, 0.01, 0.1, 1000),    -3, 0 },
    { 150,  400,   cmhkModelARSmooth (-18, 0.01, 0.1, 3000),    0, 0 },
    { 400,  3000,  cmModelARSmooth (-18, 1, 0.015, 0.15, 9000), 3, 12 },
    { 3000, 20000, cmhkModelARSmooth (-18, 0.02, 0.2, 9000),    0, 0 }
};

// Goes with each mode's own table. The gain rows have equal values at 1.5 and 0, the filter's own:
// for preEq (1) that is -18, against -12 at 10.
static constexpr BindingRow ch2Shared[]
{
    { gain,     preEq (1), Drives::filterGain,       lateKnob,      { -12, -18, -18 } },
    { gain,     preEq (2), Drives::filterGain,       lateKnob,      { 9, 7, 7 } },
    { gain,     preEq (3), Drives::filterGain,       lateKnob,      { 0, -2, -2 } },
    { gain,     preEq (4), Drives::filterFrequency,  lateKnob,      { 1100, 1500, 1500 } },
    { gain,     preEq (5), Drives::filterFrequency,  lateKnob,      { 1300, 1800, 1800 } },
    { bass,     preEq (1), Drives::filterGain,       evenKnob,      { -15, -18, -26 } },
    { bass,     preEq (2), Drives::filterGain,       evenKnob,      { 10, 7, -2 } },
    { middle,   preEq (3), Drives::filterGain,       evenKnob,      { 4, -2, -11 } },
    { treble,   preEq (4), Drives::filterGain,       evenKnob,      { 9, 5, 1 } },
    { treble,   band (3),  Drives::outputLevel,      evenKnob,      { 16, 12, 8 } }
};

// Without the bass boost, the bass knob moves the output of band (1) here, by 3 either way.
static constexpr BindingRow ch2Raw[]
{
    { bass,     band (1),  Drives::outputLevel,      evenKnob,      { 3, 0, -3 } },
    { middle,   band (2),  Drives::outputLevel,      evenKnob,      { 3, 0, -3 } },
    { presence, band (3),  Drives::lowPassFrequency, evenKnob,      { 8500, 6500, 3500 } },
    { presence, band (4),  Drives::lowPassFrequency, evenKnob,      { 9500, 7500, 4500 } }
};

// The upper two points of the last row coincide, so it has just two ends: -36 at gain 0, where the
// channel starts, and -18 at 10. The bass row also gives -18 at 5, the level with which Mode
// builds the boost.
static constexpr BindingRow ch2Vin[]
{
    { bass,     boost,     Drives::outputLevel,      evenKnob,      { -12, -18, -36 } },
    { middle,   band (2),  Drives::outputLevel,      evenKnob,      { 3, 0, -3 } },
    { presence, band (3),  Drives::lowPassFrequency, evenKnob,      { 8500, 6500, 3500 } },
    { presence, band (4),  Drives::lowPassFrequency, evenKnob,      { 9500, 7500, 4500 } },
    { gain,     boost,     Drives::outputLevel,      { 10, 10, 0 }, { -18, -18, -36 } }
};

// Middle moves band (2) further than in Vin, from -9 to 6 instead of -3 to 3, and presence opens
// both low-passes up to 20000.
static constexpr BindingRow ch2Mod[]
{
    { bass,     boost,     Drives::outputLevel,      evenKnob,      { -12, -18, -36 } },
    { middle,   band (2),  Drives::outputLevel,      evenKnob,      { 6, 0, -9 } },
    { presence, band (3),  Drives::lowPassFrequency, evenKnob,      { 20000, 9000, 3500 } },
    { presence, band (4),  Drives::lowPassFrequency, evenKnob,      { 20000, 9000, 4500 } },
    { gain,     boost,     Drives::outputLevel,      { 10, 10, 0 }, { -18, -18, -36 } }
};
// clang-format on

//======================================================================================================================
// Channel 3

// clang-format off
static constexpr FilterRow ch3PreEqRaw[]
{
    // The three equalisers of channel 3 have the same kinds of filter in the same order, so preEq
    // (1) is the low shelf and preEq (5) the low-pass in each mode.
    lowShelf  (100, 0.7, -15),
    peak      (140, 0.5, 12),
    peak      (500, 0.75, -2.5),
    peak      (1300, 0.6, 7.5),
    lowPass   (2200, 1, 2)
};

static constexpr FilterRow ch3PreEqVin[]
{
    lowShelf  (100, 0.8, -20),
    peak      (150, 0.5, 8.5),
    peak      (550, 0.75, -3),
    peak      (1300, 0.6, 8),
    lowPass   (2200, 1, 2)
};

// The low shelf cuts deepest in this mode, -26 against -20 in Vin and -15 in Raw.
static constexpr FilterRow ch3PreEqMod[]
{
    lowShelf  (100, 0.8, -26),
    peak      (120, 0.5, 8.5),
    peak      (500, 0.75, -2.5),
    peak      (1300, 0.6, 6),
    lowPass   (2000, 1, 2)
};
// clang-format on

static constexpr FilterRow ch3PostEqRaw[] { peak (500, 1, 3), highShelf (1500, 1, 3) };
static constexpr FilterRow ch3PostEqVin[] { highShelf (1800, 1, 3) };
static constexpr FilterRow ch3PostEqMod[] { highShelf (1500, 1, 3) };

// clang-format off
static constexpr BandRow ch3BandsRaw[]
{
    { 20,   100,   cmhkModelARSmooth (-18, 0.01, 0.1, 1000),    0, 0 },
    { 100,  360,   cmhkModelARSmooth (-18, 0.01, 0.1, 3000),    3, 0 },
    { 360,  1800,  cmModelARSmooth (-18, 1, 0.016, 0.16, 9000), 0, 10 },
    { 1800, 20000, cmModelARSmooth (-18, 1, 0.02, 0.2, 9000),   0, -3 }
};

// The edges at 100, 360 and 1800 are those of Raw and Mod too; only the models and levels differ.
static constexpr BandRow ch3BandsVin[]
{
    { 20,   100,   cmhkModelARSmooth (-18, 0.01, 0.1, 1000),    0, -3 },
    { 100,  360,   cmhkModelARSmooth (-18, 0.01, 0.1, 3000),    3, 3 },
    { 360,  1800,  cmModelARSmooth (-18, 1, 0.016, 0.16, 9000), 0, 9 },
    { 1800, 20000, cmModelARSmooth (-18, 1, 0.02, 0.2, 9000),   0, 0 }
};

static constexpr BandRow ch3BandsMod[]
{
    { 20,   100,   cmhkModel (-18),                             -9, -6 },
    { 100,  360,   cmhkModelARSmooth (-18, 0.01, 0.1, 3000),    -3, 3 },
    { 360,  1800,  cmModelARSmooth (-18, 1, 0.016, 0.16, 9000), 3, 10 },
    { 1800, 20000, cmModelARSmooth (-18, 1, 0.02, 0.2, 9000),   0, 0 }
};

// This channel starts with its gain at 10, so the first values of the gain rows apply from the
// start. Middle moves two peaks against each other: from 5 to 10, preEq (2) falls from 12 to 11
// while preEq (3) rises from -2.5 to 1.5.
static constexpr BindingRow ch3Raw[]
{
    { gain,     preEq (3), Drives::filterGain,       lateKnob,      { -4, -2.5, -2.5 } },
    { gain,     preEq (4), Drives::filterFrequency,  lateKnob,      { 900, 1300, 1300 } },
    { gain,     preEq (4), Drives::filterGain,       lateKnob,      { 4, 7.5, 7.5 } },
    { gain,     preEq (5), Drives::filterFrequency,  lateKnob,      { 1200, 2200, 2200 } },
    { bass,     preEq (1), Drives::filterGain,       evenKnob,      { -7, -15, -25 } },
    { bass,     band (1),  Drives::outputLevel,      evenKnob,      { 6, 0, -9 } },
    { middle,   preEq (2), Drives::filterGain,       evenKnob,      { 11, 12, 15.5 } },
    { middle,   preEq (3), Drives::filterGain,       evenKnob,      { 1.5, -2.5, -5.5 } },
    { middle,   band (2),  Drives::outputLevel,      evenKnob,      { 6, 0, -9 } },
    { treble,   preEq (4), Drives::filterGain,       evenKnob,      { 10.5, 7.5, 4.5 } },
    { treble,   band (3),  Drives::outputLevel,      evenKnob,      { 0, -3, -9 } },
    { presence, band (3),  Drives::lowPassFrequency, evenKnob,      { 20000, 9000, 3000 } },
    { presence, band (4),  Drives::lowPassFrequency, evenKnob,      { 20000, 9000, 3000 } }
};

// Bass moves the boost where Raw has band (1), and the gain leaves preEq (3) alone.
static constexpr BindingRow ch3Vin[]
{
    { gain,     preEq (4), Drives::filterFrequency,  lateKnob,      { 1100, 1300, 1300 } },
    { gain,     preEq (4), Drives::filterGain,       lateKnob,      { 4, 8, 8 } },
    { gain,     preEq (5), Drives::filterFrequency,  lateKnob,      { 1200, 2200, 2200 } },
    { bass,     preEq (1), Drives::filterGain,       evenKnob,      { -12, -20, -30 } },
    { bass,     boost,     Drives::outputLevel,      evenKnob,      { -12, -18, -36 } },
    { middle,   preEq (2), Drives::filterGain,       evenKnob,      { 7.5, 8.5, 12 } },
    { middle,   preEq (3), Drives::filterGain,       evenKnob,      { 1, -3, -6 } },
    { middle,   band (2),  Drives::outputLevel,      evenKnob,      { 6, 3, -6 } },
    { treble,   preEq (4), Drives::filterGain,       evenKnob,      { 11, 8, 5 } },
    { treble,   band (3),  Drives::outputLevel,      evenKnob,      { 12, 9, 3 } },
    { presence, band (3),  Drives::lowPassFrequency, evenKnob,      { 20000, 9000, 3000 } },
    { presence, band (4),  Drives::lowPassFrequency, evenKnob,      { 20000, 9000, 3000 } },
    { gain,     boost,     Drives::outputLevel,      { 10, 10, 0 }, { -18, -18, -36 } }
};

// More gain takes the top back: between 1.5 and 10 the low-pass, preEq (5), falls from 2000 to
// 1200, and the peak preEq (4) from 1300 with gain 6 to 900 with gain 3.
static constexpr BindingRow ch3Mod[]
{
    { gain,     preEq (3), Drives::filterGain,       lateKnob,      { -4, -2.5, -2.5 } },
    { gain,     preEq (4), Drives::filterFrequency,  lateKnob,      { 900, 1300, 1300 } },
    { gain,     preEq (4), Drives::filterGain,       lateKnob,      { 3, 6, 6 } },
    { gain,     preEq (5), Drives::filterFrequency,  lateKnob,      { 1200, 2000, 2000 } },
    { bass,     preEq (1), Drives::filterGain,       evenKnob,      { -18, -26, -36 } },
    { bass,     boost,     Drives::outputLevel,      evenKnob,      { -12, -18, -36 } },
    { middle,   preEq (2), Drives::filterGain,       evenKnob,      { 7.5, 8.5, 12 } },
    { middle,   preEq (3), Drives::filterGain,       evenKnob,      { 1.5, -2.5, -5.5 } },
    { middle,   band (2),  Drives::outputLevel,      evenKnob,      { 6, 3, -6 } },
    { treble,   preEq (4), Drives::filterGain,       evenKnob,      { 9, 6, 3 } },
    { treble,   band (3),  Drives::outputLevel,      evenKnob,      { 13, 10, 4 } },
    { presence, band (3),  Drives::lowPassFrequency, evenKnob,      { 20000, 9000, 3000 } },
    { presence, band (4),  Drives::lowPassFrequency, evenKnob,      { 20000, 9000, 3000 } },
    { gain,     boost,     Drives::outputLevel,      { 10, 10, 0 }, { -18, -18, -36 } }
};
// clang-format on

//======================================================================================================================
// Gain knobs: initial value, gain before and behind the bands, bands

static constexpr KnobPoints rising (float inputGain) { return { { 10, 0, 0 }, { inputGain, 0, 0 } }; }

// clang-format off
static constexpr GainKnobTable ch1GainClean
{
    3, KnobPoints { { 10, 2.5, 0 }, { 42, 3, -9 } }, KnobPoints { { 10, 2.5, 0 }, { -15, -6, -12 } }, ch1BandsClean
};
// clang-format on
static constexpr GainKnobTable ch1GainPushed { 3, rising (42), constant (-6), ch1BandsPushed };

// The lower two points of rising coincide, which leaves 0 at knob 0 and the stated gain at 10,
// here 45.
static constexpr GainKnobTable ch2GainRaw { 0, rising (45), constant (-9), ch2BandsRaw };
static constexpr GainKnobTable ch2GainVin { 0, rising (42), constant (-5), ch2BandsVin };
// Mod is the first mode of the channel, so its initial value is the one that sets the channel's
// knob. Vin and Raw repeat the same 0 and should keep doing so.
static constexpr GainKnobTable ch2GainMod { 0, rising (39), constant (-9), ch2BandsMod };

static constexpr GainKnobTable ch3GainRaw { 10, rising (51), constant (-11), ch3BandsRaw };
static constexpr GainKnobTable ch3GainVin { 10, rising (45), constant (-9), ch3BandsVin };
// Has a middle point, unlike rising, yet is close to a straight line: 6 over the first 1.5 of the
// knob is 4 per unit, and 36 over the other 8.5 is about 4.2.
static constexpr GainKnobTable ch3GainMod { 10, KnobPoints { lateKnob, { 42, 6, 0 } }, constant (-9), ch3BandsMod };

//======================================================================================================================
// The modes in the order of their switches

static constexpr bool withBassBoost = true;

// clang-format off
static constexpr TripleChannelTable::Mode ch1Modes[]
{
    { { ch1PreEqPushed, ch1GainPushed, ch1PostEqPushed, { ch1Pushed } } },
    { { ch1PreEqClean,  ch1GainClean,  {},              { ch1Clean } } }
};

// The place in the list is the number setMode takes: 0 is Mod, 1 is Vin and 2 is Raw. The flag has
// to agree with the bindings: Mod and Vin have boost rows and set it, Raw has neither. Without the
// flag the boost stays out of the signal path, and its rows would move something that is not
// heard.
static constexpr TripleChannelTable::Mode ch2Modes[]
{
    { { ch2PreEq, ch2GainMod, ch2PostEqMod, { ch2Shared, ch2Mod } }, withBassBoost },
    { { ch2PreEq, ch2GainVin, ch2PostEqVin, { ch2Shared, ch2Vin } }, withBassBoost },
    { { ch2PreEq, ch2GainRaw, ch2PostEqRaw, { ch2Shared, ch2Raw } } }
};

// Keeps the order of channel 2, so a mode number means the same in both. Each mode has one
// complete table of bindings, so a change for the whole channel has to be made three times.
static constexpr TripleChannelTable::Mode ch3Modes[]
{
    { { ch3PreEqMod, ch3GainMod, ch3PostEqMod, { ch3Mod } }, withBassBoost },
    { { ch3PreEqVin, ch3GainVin, ch3PostEqVin, { ch3Vin } }, withBassBoost },
    { { ch3PreEqRaw, ch3GainRaw, ch3PostEqRaw, { ch3Raw } } }
};
// clang-format on

const TripleChannelTable channel1 { ch1Modes, 1 }, channel2 { ch2Modes, 2 }, channel3 { ch3Modes, 2 };

}
