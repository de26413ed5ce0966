/*
 * Runs a switchable distortion, a switchable chorus, a fixed gain, the amplifier's own voicing and
 * the master, in this order. Two voicings are described here: a small one for the distortion,
 * moved by a single knob, and the main one with five. The chorus comes before the main voicing, so
 * the equaliser and the bands work on the direct and the delayed sound together.
 */
#include "amp/models/QvGuitarAmpJC120.h"

namespace norx
{

namespace GAMP_JC120
{
using namespace rows;

namespace Distortion
{
// Kept apart by the namespace, as the main voicing has a Knob and tables of the same names.
enum Knob { distortion };

// clang-format off
static constexpr FilterRow shelf[]
{
    highShelf (20000, 1, -9)
};

static constexpr BandRow bands[]
{
    { 20, 20000, tovrinModel (0) }
};

// With the two lower points both at 0 there are just two ends: the shelf comes down from 20000 Hz
// to 5000 Hz as the knob goes to 10.
static constexpr BindingRow bindings[]
{
    { distortion, band (1),   Drives::inputLevel,      { 10, 0, 0 }, { driveLevel (0.8), 0, 0 } },
    { distortion, postEq (1), Drives::filterFrequency, { 10, 0, 0 }, { 5000, 20000, 20000 } }
};

static constexpr VoicingTable voicing
{
    {},
    { 0, {}, KnobPoints { { 10, 0, 0 }, { -9, 0, 0 } }, bands },
    shelf,
    { bindings }
};
// clang-format on
}

// Same order as the knobs handed to the voicing.
enum Knob { volume, bass, middle, treble, bright };

// clang-format off
static constexpr FilterRow equaliser[]
{
    lowShelf  (125, 0.5, -12),
    peak      (200, 0.5, 5),
    peak      (600, 0.5, -6),
    peak      (4400, 0.4, 5),
    lowPass   (20000, 1, 2)
};

static constexpr FilterRow trebleControl[]
{
    highShelf (3000, 0.5, 0)
};

static constexpr BandRow bands[]
{
    { 20,   200,   cmhkModel (-3) },
    { 200,  3000,  cmModel (-3, 1) },
    { 3000, 20000, cmModel (-3, 1) }
};

// bright is a knob with two places. Off, it gives the values of the equaliser's rows; on, filter
// 4, for example, goes from 4400 to 6500 Hz and from 5 to 10. The volume changes the bands' levels
// here only above 5.
static constexpr BindingRow bindings[]
{
    { treble, postEq (1), Drives::filterGain,      { 10, 5, 0 }, { 0, 0, -15 } },
    { volume, band (1),   Drives::outputLevel,     { 10, 5, 0 }, { -3, 0, 0 } },
    { volume, band (2),   Drives::inputLevel,      { 10, 5, 0 }, { 3, 0, 0 } },

    { bass,   preEq (1),  Drives::filterGain,      { 10, 5, 0 }, { -6, -12, -18 } },
    { bass,   preEq (2),  Drives::filterGain,      { 10, 5, 0 }, { 11, 5, 0 } },
    { middle, preEq (3),  Drives::filterGain,      { 10, 5, 0 }, { 0, -6, -15 } },
    { treble, preEq (4),  Drives::filterGain,      { 10, 5, 0 }, { 14, 5, 0 } },

    // The switch moves the equaliser's own values, to which the knobs add.
    { bright, preEq (1),  Drives::filterFrequency, { 1, 0, 0 },  { 50, 125, 125 } },
    { bright, preEq (1),  Drives::filterGain,      { 1, 0, 0 },  { -1, -12, -12 } },
    { bright, preEq (2),  Drives::filterFrequency, { 1, 0, 0 },  { 80, 200, 200 } },
    { bright, preEq (2),  Drives::filterGain,      { 1, 0, 0 },  { 1, 5, 5 } },
    { bright, preEq (3),  Drives::filterFrequency, { 1, 0, 0 },  { 550, 600, 600 } },
    { bright, preEq (3),  Drives::filterGain,      { 1, 0, 0 },  { -7, -6, -6 } },
    { bright, preEq (4),  Drives::filterFrequency, { 1, 0, 0 },  { 6500, 4400, 4400 } },
    { bright, preEq (4),  Drives::filterGain,      { 1, 0, 0 },  { 10, 5, 5 } },
    { bright, preEq (5),  Drives::filterFrequency, { 1, 0, 0 },  { 14000, 20000, 20000 } }
};

static constexpr VoicingTable voicing
{
    equaliser,
    { 5, KnobPoints { { 10, 5, 0 }, { 12, 0, -12 } }, KnobPoints { { 10, 5, 0 }, { -9, 0, -6 } }, bands },
    trebleControl,
    { bindings }
};
// clang-format on
}

QvGuitarAmpJC120::QvGuitarAmpJC120()
    : master (makeKnobCurve ({ 10, 5, 0 }, { 9, 0, -18 }), 5), drive (GAMP_JC120::Distortion::voicing, { &distortion }),
      voicing (GAMP_JC120::voicing, { &volume, &bass, &middle, &treble, &bright })
{
    driveSwitch.addChild (drive);
    chorusSwitch.addChild (chorus);

    addChild (driveSwitch);
    addChild (chorusSwitch);
    addChild (fixedGain);
    addChild (voicing);
    addChild (master);
}

void QvGuitarAmpJC120::setDistortion (float value)
{
    // Set before the switch, so that the stage comes in with the new value; it plays from 0.1 up
    // and is off below.
    distortion.setValue (value);
    driveSwitch.setEnabled (value >= 0.1f);
}

}
