#include "ui/editor/amp/AmpHeadTables.h"

#include "base/parameters/ParameterTable.h"
#include "ui/editor/amp/AmpHeadBounds.h"

namespace norx
{

namespace
{

using namespace BinaryData;
using namespace AmpHeadBounds;

constexpr ControlSpec knob (Picture picture, Bounds bounds, const char* tooltip, int parameter)
{
    const auto isSelector = parameterTable[parameter].kind == ParameterKind::Int;
    return { picture, bounds, tooltip, parameter, isSelector ? 1.0 : 0.1 };
}

constexpr ControlSpec powerSwitch (Picture picture, Bounds bounds)
{
    return { picture, bounds, "AMPSwitchC", "AMP-Enabled"_param };
}

//==== 57 Delight
// clang-format off
constexpr ControlSpec delight57Switches[] =
{
    { _57Switch01_png, Delight57::preOverdrive, "AmpPedalC", "AMP-57D-PreODEnabled"_param }
};

constexpr ControlSpec delight57Knobs[] =
{
    knob (_57Knob01_png, Delight57::knob (0), "AmpToneC", "AMP-57D-Tone"_param),
    knob (_57Knob01_png, Delight57::knob (1), "AmpGainC", "AMP-57D-Gain"_param),
    knob (_57Knob01_png, Delight57::knob (2), "AmpMasterC", "AMP-57D-Master"_param)
};

//==== 65 Twang
constexpr ControlSpec twang65Switches[] =
{
    { TwinSwitch01_png, Twin65::bright,       "AmpBrightC", "AMP-65T-Bright"_param },
    { TwinSwitch01_png, Twin65::preOverdrive, "AmpPedalC", "AMP-65T-PreODEnabled"_param }
};

constexpr ControlSpec twang65Knobs[] =
{
    knob (TwinKnob01_png, Twin65::knob (0), "AmpVolumeC", "AMP-65T-Volume"_param),
    knob (TwinKnob01_png, Twin65::knob (1), "AmpTrebleC", "AMP-65T-Treble"_param),
    knob (TwinKnob01_png, Twin65::knob (2), "AmpMiddleC", "AMP-65T-Mid"_param),
    knob (TwinKnob01_png, Twin65::knob (3), "AmpBassC", "AMP-65T-Bass"_param),
    knob (TwinKnob01_png, Twin65::knob (4), "AmpPedalDriveC", "AMP-65T-PreOD-Drive"_param),
    knob (TwinKnob01_png, Twin65::knob (5), "AmpPedalLevelC", "AMP-65T-PreOD-Level"_param),
    knob (TwinKnob01_png, Twin65::knob (6), "AmpMasterC", "AMP-65T-Master"_param)
};

//==== 65 Delight
constexpr ControlSpec delight65Switches[] =
{
    { TwinSwitch01_png, Twin65::bright,       "AmpBrightC", "AMP-65Delux-Bright-Toggle"_param },
    { TwinSwitch01_png, Twin65::preOverdrive, "AmpPedalC", "AMP-65Delux-PreODEnabled"_param }
};

constexpr ControlSpec delight65Knobs[] =
{
    knob (TwinKnob01_png, Twin65::knob (0), "AmpVolumeC", "AMP-65Delux-Volume"_param),
    knob (TwinKnob01_png, Twin65::knob (1), "AmpTrebleC", "AMP-65Delux-Treble"_param),
    knob (TwinKnob01_png, Twin65::knob (2), "AmpMiddleC", "AMP-65Delux-Mid"_param),
    knob (TwinKnob01_png, Twin65::knob (3), "AmpBassC", "AMP-65Delux_Bass"_param),
    knob (TwinKnob01_png, Twin65::knob (4), "AmpPedalDriveC", "AMP-65Delux-Reverb"_param),
    knob (TwinKnob01_png, Twin65::knob (5), "AmpPedalLevelC", "AMP-65Delux-Speed"_param),
    knob (TwinKnob01_png, Twin65::knob (6), "AmpMasterC", "AMP-65Delux-Intensity"_param)
};

//==== Jazz 120
constexpr ControlSpec jazz120Switches[] =
{
    { JC120Button01_png, Jazz120::bright, "AmpBrightC", "AMP-JC120-Bright"_param }
};

constexpr ControlSpec jazz120Knobs[] =
{
    knob (JC120Knob01_png, Jazz120::knob (0), "AmpVolumeC", "AMP-JC120-Volume"_param),
    knob (JC120Knob01_png, Jazz120::knob (1), "AmpTrebleC", "AMP-JC120-Treble"_param),
    knob (JC120Knob01_png, Jazz120::knob (2), "AmpMiddleC", "AMP-JC120-Mid"_param),
    knob (JC120Knob01_png, Jazz120::knob (3), "AmpBassC", "AMP-JC120-Bass"_param),
    knob (JC120Knob01_png, Jazz120::knob (4), "AmpMasterC", "AMP-JC120-Master"_param),
    knob (JC120Knob01_png, Jazz120::knob (5), "AmpDistortionC", "AMP-JC120-Distortion"_param),
    knob (JC120Knob01_png, Jazz120::knob (6), "AmpChorusSpeedC", "AMP-JC120-Speed"_param),
    knob (JC120Knob01_png, Jazz120::knob (7), "AmpChorusDepthC", "AMP-JC120-Depth"_param),
    knob (JC120Knob01_png, Jazz120::knob (8), "AmpChorusC", "AMP-JC120-Chorus"_param)
};

//==== Lead 800
constexpr ControlSpec lead800Switches[] =
{
    { JCM800Light01_png, Lead800::preOverdrive, "AmpPedalC", "AMP-Rock800-PreODEnabled"_param }
};

constexpr ControlSpec lead800Knobs[] =
{
    knob (JCM800Knob01_png, Lead800::knob (0), "AmpPresenceC", "AMP-Rock800-Presence"_param),
    knob (JCM800Knob01_png, Lead800::knob (1), "AmpBassC", "AMP-Rock800-Bass"_param),
    knob (JCM800Knob01_png, Lead800::knob (2), "AmpMiddleC", "AMP-Rock800-Mid"_param),
    knob (JCM800Knob01_png, Lead800::knob (3), "AmpTrebleC", "AMP-Rock800-Treble"_param),
    knob (JCM800Knob01_png, Lead800::knob (4), "AmpMasterC", "AMP-Rock800-Master"_param),
    knob (JCM800Knob01_png, Lead800::knob (5), "AmpGainC", "AMP-Rock800-Preamp"_param)
};

//==== Metal Treble and Metal Double
constexpr ControlSpec channelLamps[] =
{
    { TripleLight02_png, Metal::channelLamp (0) },
    { TripleLight03_png, Metal::channelLamp (1) },
    { TripleLight04_png, Metal::channelLamp (2) }
};
// clang-format on

struct MetalControls
{
    std::array<ControlSpec, 3> channels, modes;
    std::array<ControlSpec, 18> knobs;
};

/** Both amplifiers' parameters have the same order: the chosen channel, the knobs, the modes. */
constexpr MetalControls createMetalControls (int channelParameter)
{
    constexpr const char* tooltips[] {
        "AmpPresenceC", "AmpMasterC", "AmpGainC", "AmpBassC", "AmpMiddleC", "AmpTrebleC"
    };
    MetalControls controls;
    auto parameter = channelParameter;

    for (int channel = 0; auto& button : controls.channels)
        button = { TripleSwitch02_png, Metal::channelButton (channel++), "AmpChannelC", channelParameter };

    for (int i = 0; auto& row : controls.knobs)
    {
        row = knob (TripleKnob01_png, Metal::knob (i), tooltips[i % 3 + (i < 9 ? 0 : 3)], ++parameter);
        ++i;
    }

    for (int i = 0; auto& mode : controls.modes)
        mode = { TripleSwitch03_png, Metal::modeSwitch (i++), "AmpModeC", ++parameter };

    controls.modes.back().picture = TripleSwitch02_png;         // channel 1 has two modes, the others three
    return controls;
}

constexpr auto metalTreble = createMetalControls ("AMP-Triple-ChannelIndex"_param),
               metalDouble = createMetalControls ("AMP-Double-ChannelIndex"_param);

// clang-format off
constexpr AmpHeadTable tables[] =
{
    { "57 Delight", _57AMP_png, 0, powerSwitch (_57Switch01_png, Delight57::power),
      { _57Light01_png, Delight57::lamp }, delight57Switches, delight57Knobs },

    { "65 Twang", TwinAMP_png, 1, powerSwitch (TwinSwitch01_png, Twin65::power),
      { TwinLight01_png, Twin65::lamp }, twang65Switches, twang65Knobs },

    { "65 Delight", _65DelightAMP_png, 2, powerSwitch (TwinSwitch01_png, Twin65::power),
      { TwinLight01_png, Twin65::lamp }, delight65Switches, delight65Knobs },

    { "Jazz 120", JC120AMP_png, 3, powerSwitch (JC120Button02_png, Jazz120::power),
      { JC120Light01_png, Jazz120::lamp }, jazz120Switches, jazz120Knobs },

    { "Lead 800", JCM800AMP_png, 4, powerSwitch (JCM800Light01_png, Lead800::power),
      {}, lead800Switches, lead800Knobs },

    { "Metal Treble", TripleAMP2_png, 6, powerSwitch (TripleSwitch01_png, Metal::power),
      { TripleLight01_png, Metal::lamp }, {}, metalTreble.knobs,
      metalTreble.channels, channelLamps, metalTreble.modes },

    { "Metal Double", DoubleAMP_png, 7, powerSwitch (TripleSwitch01_png, Metal::power),
      { TripleLight01_png, Metal::lamp }, {}, metalDouble.knobs,
      metalDouble.channels, channelLamps, metalDouble.modes }
};
// clang-format on

}

std::span<const AmpHeadTable> getAmpHeadTables() { return tables; }

}
