#include "core/routing/FxRouting.h"

#include "core/routing/RoutingTable.h"

namespace norx
{

/** One parameter, or several in a row; the offset tells band or tap. */
struct FxRouting::Row
{
    IndexRange range;
    void (*apply) (FxRouting&, int offset, float value);
};

// clang-format off
#define FX(call) [] (FxRouting& routing, [[maybe_unused]] int offset, [[maybe_unused]] float value) { routing.call; }
#define ON (value > 0.5f)

using Band = EqBand::Parameter;
using Tap = QvDelayV1::TapParameter;
using Room = ReverbSettings::Parameter;

constexpr FxRouting::Row FxRouting::rows[]
{
    { "FX-Bypassed"_param,                  FX (rack.setEnabled (ON)) },     // on means on

    { "FX-Comp-Toggle"_param,               FX (rack.compressor.setEnabled (ON)) },
    { "FX-Comp-AttackTime"_param,           FX (rack.compressor.setAttackMs (value)) },
    { "FX-Comp-ReleaseTime"_param,          FX (rack.compressor.setReleaseMs (value)) },
    { "FX-Comp-SoftKnee"_param,             FX (rack.compressor.setSoftKnee (ON)) },
    { "FX-Comp-Thres"_param,                FX (rack.compressor.setThresholdDb (value)) },
    { "FX-Comp-Ratio"_param,                FX (rack.compressor.setRatio (value)) },
    { "FX-Comp-RMSDetection"_param,         FX (rack.compressor.setRmsDetection (ON)) },
    { "FX-Comp-AutoGain"_param,             FX (rack.compressor.setAutoGain (ON)) },
    { "FX-Comp-AutoRelease"_param,          FX (rack.compressor.setAutoRelease (ON)) },
    { "FX-Comp-MakeupGain"_param,           FX (rack.compressor.setMakeupDb (value)) },
    { "FX-Comp-CFAttackTime"_param,         FX (rack.compressor.setLevelAttackMs (value)) },
    { "FX-Comp-CFReleaseTime"_param,        FX (rack.compressor.setLevelReleaseMs (value)) },

    { "FX-EQ-Toggle"_param,                 FX (rack.equaliser.setEnabled (ON)) },
    { "FX-EQ-MakeupGain"_param,             FX (rack.equaliser.setMakeupGainDb (value)) },
    { { "FX-EQ-FilterType1"_param, "FX-EQ-FilterType8"_param },
                                            FX (rack.equaliser.setBandParameter (offset, Band::filterType, value)) },
    { { "FX-EQ-Freq1"_param, "FX-EQ-Freq8"_param },
                                            FX (rack.equaliser.setBandParameter (offset, Band::frequency, value)) },
    { { "FX-EQ-Q1"_param, "FX-EQ-Q8"_param },
                                            FX (rack.equaliser.setBandParameter (offset, Band::q, value)) },
    { { "FX-EQ-Gain1"_param, "FX-EQ-Gain8"_param },
                                            FX (rack.equaliser.setBandParameter (offset, Band::gain, value)) },
    { { "FX-EQ-Order1"_param, "FX-EQ-Order8"_param },
                                            FX (rack.equaliser.setBandParameter (offset, Band::order, value)) },
    { { "FX-EQ-Activated1"_param, "FX-EQ-Activated8"_param },
                                            FX (rack.equaliser.setBandParameter (offset, Band::activated, value)) },
    { { "FX-EQ-Enabled1"_param, "FX-EQ-Enabled8"_param },
                                            FX (rack.equaliser.setBandParameter (offset, Band::enabled, value)) },
    { { "FX-EQ-Freq-Ex1"_param, "FX-EQ-Freq-Ex8"_param },
                                           FX (rack.equaliser.setBandParameter (offset, Band::upperFrequency, value)) },

    { "FX-Delay-Toggle"_param,              FX (rack.echo.setActive (ON)) },
    { "FX-Delay-Grid"_param,                FX (rack.echo.setGrid (value)) },
    { { "FX-Delay-BPM"_param, "FX-Delay-BPMSync"_param },
                                            FX (applyEchoTempo()) },
    { "FX-Delay-Send"_param,                FX (rack.echo.setSendDb (value)) },
    { "FX-Delay-Send-Reverb"_param,         FX (rack.echo.setReverbSendDb (value)) },
    { { "FX-Delay-Activated1"_param, "FX-Delay-Activated6"_param },
                                            FX (rack.echo.setTapParameter (offset, Tap::activated, value)) },
    { { "FX-Delay-Enabled1"_param, "FX-Delay-Enabled6"_param },
                                            FX (rack.echo.setTapParameter (offset, Tap::enabled, value)) },
    { { "FX-Delay-Time1"_param, "FX-Delay-Time6"_param },
                                            FX (rack.echo.setTapParameter (offset, Tap::steps, value)) },
    { { "FX-Delay-Feedback1"_param, "FX-Delay-Feedback6"_param },
                                            FX (rack.echo.setTapParameter (offset, Tap::feedback, value)) },
    { { "FX-Delay-Pan1"_param, "FX-Delay-Pan6"_param },
                                            FX (rack.echo.setTapParameter (offset, Tap::pan, value)) },
    { { "FX-Delay-VolumeGain1"_param, "FX-Delay-VolumeGain6"_param },
                                            FX (rack.echo.setTapParameter (offset, Tap::volume, value)) },
    { { "FX-Delay-Highcut-Enabled1"_param, "FX-Delay-HighcutEnabled6"_param },
                                            FX (rack.echo.setTapParameter (offset, Tap::highCutOn, value)) },
    { { "FX-Delay-Lowcut-Enabled1"_param, "FX-Delay-LowcutEnabled6"_param },
                                            FX (rack.echo.setTapParameter (offset, Tap::lowCutOn, value)) },
    { { "FX-Delay-Highcut-Freq1"_param, "FX-Delay-HighcutFreq6"_param },
                                            FX (rack.echo.setTapParameter (offset, Tap::highCutFrequency, value)) },
    { { "FX-Delay-Lowcut-Freq1"_param, "FX-Delay-LowcutFreq6"_param },
                                            FX (rack.echo.setTapParameter (offset, Tap::lowCutFrequency, value)) },

    { "FX-Reverb-Toggle"_param,             FX (rack.reverb.setActive (ON)) },
    { "FX-Reverb-BassGainEnabled"_param,    FX (rack.reverb.setParameter (Room::bassOn, value)) },
    { "FX-Reverb-TrebleGainEnabled"_param,  FX (rack.reverb.setParameter (Room::trebleOn, value)) },
    { "FX-Reverb-IRType"_param,             FX (rack.reverb.setParameter (Room::impulseIndex, value)) },
    { "FX-Reverb-Size"_param,               FX (rack.reverb.setParameter (Room::size, value)) },
    { "FX-Reverb-PreDelay"_param,           FX (rack.reverb.setParameter (Room::preDelay, value)) },
    { "FX-Reverb-BassGain"_param,           FX (rack.reverb.setParameter (Room::bassGain, value)) },
    { "FX-Reverb-TrebleGain"_param,         FX (rack.reverb.setParameter (Room::trebleGain, value)) },
    { "FX-Reverb-VolumeGain"_param,         FX (rack.reverb.setVolumeDb (value)) },
    { "FX-Reverb-Send"_param,               FX (rack.reverb.setSendDb (value)) }
};
// clang-format on

#undef ON
#undef FX

bool FxRouting::drives (int index) noexcept { return findRoute<rows> (index) != nullptr; }

bool FxRouting::isLocked (int index) const noexcept
{
    switch (index)
    {
        case "FX-Delay-Send"_param:
        case "FX-Delay-Send-Reverb"_param: return rack.echo.sendLock;
        case "FX-Reverb-Send"_param: return rack.reverb.sendLock;
        default: return false;
    }
}

void FxRouting::apply (int index)
{
    if (const auto* row = findRoute<rows> (index))
        row->apply (*this, index - row->range.first, parameters.parameterValue (index));
}

/** The host's tempo, or the user's own. */
void FxRouting::applyEchoTempo()
{
    const auto followsHost = parameters.parameterOn ("FX-Delay-BPMSync"_param);
    rack.echo.syncToTempo (followsHost ? parameters.tempo.tempo : parameters.parameterValue ("FX-Delay-BPM"_param));
}

//==============================================================================
EqBand FxRouting::getEqBand (const ParameterAccess& parameters, int bandIndex)
{
    // clang-format off
    constexpr std::pair<int, Band> firstIndices[]
    {
        { "FX-EQ-FilterType1"_param,  Band::filterType },
        { "FX-EQ-Freq1"_param,        Band::frequency },
        { "FX-EQ-Q1"_param,           Band::q },
        { "FX-EQ-Gain1"_param,        Band::gain },
        { "FX-EQ-Order1"_param,       Band::order },
        { "FX-EQ-Activated1"_param,   Band::activated },
        { "FX-EQ-Enabled1"_param,     Band::enabled },
        { "FX-EQ-Freq-Ex1"_param,     Band::upperFrequency }
    };
    // clang-format on

    EqBand band;
    for (const auto& [first, parameter] : firstIndices)
        band.set (parameter, parameters.parameterValue (first + bandIndex));
    band.keepEdgesApart();
    return band;
}

ReverbSettings FxRouting::getReverbSettings (const ParameterAccess& parameters)
{
    ReverbSettings settings;
    constexpr int first = "FX-Reverb-BassGainEnabled"_param, last = "FX-Reverb-TrebleGain"_param;
    for (int index = first; index <= last; ++index)
        settings.set (static_cast<Room> (index - first), parameters.parameterValue (index));
    return settings;
}

}
