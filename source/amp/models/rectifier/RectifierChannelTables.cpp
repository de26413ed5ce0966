/*
 * Holds the sound of channels 2 and 3 as data: for each mode the equalisers around the channel's
 * core, what the Gain knob does to the first of them, where the tone filters begin, and levels.
 * The two tables at the end refer to the arrays by span, so the arrays need static storage. Gain
 * bindings and the tone column name a filter by its place, counted from 1, so a row added or
 * removed shifts the numbers of those behind it. Pre-equaliser rows hold the values for low gain,
 * which the bindings repeat: change both together.
 */
#include "amp/models/rectifier/DualRectifierCh2Ch3.h"

namespace norx::MesaDouble3CH
{

using namespace rows;

//======================================================================================================================
// Filters. In the post-equalisers the four tone knobs' filters follow one another: bass, mid, treble, presence.

// clang-format off
static constexpr FilterRow ch2PreEqMod[]
{
    // Filter 1, driven by the last row of ch2GainMod: the cut of 21 dB holds up to Gain 1.5 and
    // shrinks to 15 dB at 10.
    lowShelf (80, 1.25f, -21),
    peak (150, 0.6f, 1.5f), peak (500, 0.75f, -3.5f), peak (1500, 0.55f, 6.5f),
    lowPass (1800, 1, 2)
};
static constexpr FilterRow ch2PreEqVin[]
{
    lowShelf (80, 1.1f, -20),
    peak (120, 0.7f, 3), peak (500, 0.75f, -3.5f), peak (1500, 0.55f, 6.5f),
    lowPass (1800, 1, 2)
};
// The peak at 150 Hz has 0 dB and is flat at low gain, but it can't go: ch3GainMod raises it to 4
// dB at Gain 10, and filters 3 to 5 would lose their numbers.
static constexpr FilterRow ch3PreEqMod[]
{
    lowShelf (60, 1.1f, -30),
    peak (150, 0.5f, 0), peak (500, 0.75f, -3), peak (1500, 0.55f, 6.5f),
    lowPass (1900, 1, 2)
};
static constexpr FilterRow ch3PreEqVin[]
{
    lowShelf (90, 1.1f, -23),
    peak (150, 0.5f, 0), peak (500, 0.75f, -4.5f), peak (1400, 0.55f, 4),
    lowPass (1700, 1, 2)
};

static constexpr FilterRow ch2PostEqMod[]
{
    // Four fixed filters come first, so bass is filter 5, as the tone column of channel2Table
    // says. The tone filters stand at 0 dB, which is what their knobs give at 5.
    highShelf (1800, 1, 7.5f), peak (75, 1, 3), peak (150, 0.75f, 3), peak (600, 1, -3),
    peak (150, 0.6f, 0), peak (1100, 0.75f, 0), peak (3300, 0.55f, 0), highShelf (1300, 1, 0)
};
static constexpr FilterRow ch2PostEqVin[]
{
    // Three fixed filters here, so the tone filters begin at 4.
    highShelf (2000, 1, 7.5f), peak (120, 1, 3), peak (750, 1, -3),
    peak (170, 0.7f, 0), peak (1100, 0.75f, 0), peak (3300, 0.55f, 0), highShelf (1300, 1, 0)
};
static constexpr FilterRow ch2PostEqRaw[]
{
    highShelf (1500, 1, 6), peak (500, 1, -3),
    peak (150, 1, 0), peak (800, 0.75f, 0), peak (2400, 0.55f, 0), highShelf (960, 1, 0)
};
static constexpr FilterRow ch3PostEqMod[]
{
    // One fixed filter, so the tone filters begin at 2.
    peak (75, 1, 3),
    peak (150, 0.5f, 0), peak (1100, 0.75f, 0), peak (3300, 0.55f, 0), highShelf (1300, 1, 0)
};
static constexpr FilterRow ch3PostEqVin[]
{
    // No fixed filters: bass is filter 1, and the equaliser is flat with all tone knobs at 5.
    peak (150, 0.5f, 0), peak (1000, 0.75f, 0), peak (3000, 0.55f, 0), highShelf (1250, 1, 0)
};
static constexpr FilterRow ch3PostEqRaw[]
{
    peak (150, 1, 0), peak (850, 0.75f, 0), peak (2600, 0.55f, 0), highShelf (1100, 1, 0)
};
// clang-format on

//======================================================================================================================
// The Gain knob on the pre-equalisers: nothing moves below 1.5.

static constexpr int gain = 0;
// Knob positions run downwards, and the values of a binding stand in the same order: { 600, 500,
// 500 } is 600 Hz at 10 and 500 Hz at both 1.5 and 0. Equal second and third values are what keeps
// the lowest part of the knob still.
static constexpr std::array<float, 3> from1To10 { 10, 1.5f, 0 };

// clang-format off
static constexpr BindingRow ch2GainMod[]
{
    { gain, preEq (2), Drives::filterGain,      from1To10, { 5.5f, 1.5f, 1.5f } },
    { gain, preEq (3), Drives::filterGain,      from1To10, { -3, -3.5f, -3.5f } },
    { gain, preEq (3), Drives::filterFrequency, from1To10, { 600, 500, 500 } },
    { gain, preEq (4), Drives::filterFrequency, from1To10, { 1100, 1500, 1500 } },
    { gain, preEq (5), Drives::filterFrequency, from1To10, { 1300, 1800, 1800 } },
    { gain, preEq (1), Drives::filterGain,      from1To10, { -15, -21, -21 } }
};
// Moves two things more than ch2GainMod: the frequency of filter 2 and the gain of filter 4. From
// Gain 1.5 to 10 the low shelf goes from -20 to -13 dB and the low pass from 1800 down to 1300 Hz,
// so the tubes get more bass and less treble.
static constexpr BindingRow ch2GainVin[]
{
    { gain, preEq (2), Drives::filterGain,      from1To10, { 5.5f, 3, 3 } },
    { gain, preEq (2), Drives::filterFrequency, from1To10, { 170, 120, 120 } },
    { gain, preEq (3), Drives::filterGain,      from1To10, { -3, -3.5f, -3.5f } },
    { gain, preEq (3), Drives::filterFrequency, from1To10, { 600, 500, 500 } },
    { gain, preEq (4), Drives::filterGain,      from1To10, { 4.8f, 6.5f, 6.5f } },
    { gain, preEq (4), Drives::filterFrequency, from1To10, { 1100, 1500, 1500 } },
    { gain, preEq (5), Drives::filterFrequency, from1To10, { 1300, 1800, 1800 } },
    { gain, preEq (1), Drives::filterGain,      from1To10, { -13, -20, -20 } }
};
static constexpr BindingRow ch3GainMod[]
{
    { gain, preEq (2), Drives::filterGain,      from1To10, { 4, 0, 0 } },
    { gain, preEq (3), Drives::filterGain,      from1To10, { -2.5f, -3, -3 } },
    { gain, preEq (3), Drives::filterFrequency, from1To10, { 600, 500, 500 } },
    { gain, preEq (4), Drives::filterFrequency, from1To10, { 1100, 1500, 1500 } },
    { gain, preEq (5), Drives::filterFrequency, from1To10, { 1300, 1900, 1900 } },
    { gain, preEq (1), Drives::filterGain,      from1To10, { -27, -30, -30 } }
};
// Filter 4 gains level with the knob here, from 4 to 5 dB, where ch2GainVin lowers it from 6.5 to
// 4.8.
static constexpr BindingRow ch3GainVin[]
{
    { gain, preEq (2), Drives::filterGain,      from1To10, { 4, 0, 0 } },
    { gain, preEq (3), Drives::filterGain,      from1To10, { -4, -4.5f, -4.5f } },
    { gain, preEq (3), Drives::filterFrequency, from1To10, { 600, 500, 500 } },
    { gain, preEq (4), Drives::filterGain,      from1To10, { 5, 4, 4 } },
    { gain, preEq (4), Drives::filterFrequency, from1To10, { 1000, 1400, 1400 } },
    { gain, preEq (5), Drives::filterFrequency, from1To10, { 1250, 1700, 1700 } },
    { gain, preEq (1), Drives::filterGain,      from1To10, { -18, -23, -23 } }
};

//======================================================================================================================
const RectifierChannelTable channel2Table
{
    { -46, -55, -73 },
    { {
        // pre-EQ      post-EQ       gain bindings  tone from  mid knob        output
        { ch2PreEqMod, ch2PostEqMod, ch2GainMod,    5,         { 6, 0, -9 },   0 },
        { ch2PreEqVin, ch2PostEqVin, ch2GainVin,    4,         { 6, 0, -9 },   0 },
        { {},          ch2PostEqRaw, {},            3,         { 9, 0, -9 },   1 }
    } }
};

// The master curve lies 5 dB above that of channel 2 at all three points. Raw has no pre-equaliser
// and therefore no bindings; its Gain knob works only inside the core.
const RectifierChannelTable channel3Table
{
    { -41, -50, -68 },
    { {
        { ch3PreEqMod, ch3PostEqMod, ch3GainMod,    2,         { 6, 0, -9 },   0 },
        { ch3PreEqVin, ch3PostEqVin, ch3GainVin,    1,         { 6, 0, -9 },   0 },
        { {},          ch3PostEqRaw, {},            1,         { 6, 0, -9 },   0 }
    } }
};
// clang-format on

}
