#include "core/FxRouting.h"

#include <algorithm>

namespace norx
{

/** Parameters first..last; the offset tells band or tap. */
struct FxRouting::Row
{
    int first, last;
    void (*apply) (FxRouting&, int offset, float value);
};

#define FX(call) [] (FxRouting& routing, [[maybe_unused]] int offset, [[maybe_unused]] float value) { routing.call; }
#define ON (value > 0.5f)

using Band = EqBand::Parameter;
using Tap = QvDelayV1::TapParameter;
using Room = ReverbSettings::Parameter;

const FxRouting::Row FxRouting::rows[]
{
    // index   what it drives                                                                // FX-
    {  47,  47, FX (rack.setEnabled (ON)) },                                                 // Bypassed: on means on

    {  48,  48, FX (rack.compressor.setEnabled (ON)) },                                      // Comp-Toggle
    {  49,  49, FX (rack.compressor.setAttackMs (value)) },                                  // Comp-AttackTime
    {  50,  50, FX (rack.compressor.setReleaseMs (value)) },                                 // Comp-ReleaseTime
    {  51,  51, FX (rack.compressor.setSoftKnee (ON)) },                                     // Comp-SoftKnee
    {  52,  52, FX (rack.compressor.setThresholdDb (value)) },                               // Comp-Thres
    {  53,  53, FX (rack.compressor.setRatio (value)) },                                     // Comp-Ratio
    {  54,  54, FX (rack.compressor.setRmsDetection (ON)) },                                 // Comp-RMSDetection
    {  55,  55, FX (rack.compressor.setAutoGain (ON)) },                                     // Comp-AutoGain
    {  56,  56, FX (rack.compressor.setAutoRelease (ON)) },                                  // Comp-AutoRelease
    {  57,  57, FX (rack.compressor.setMakeupDb (value)) },                                  // Comp-MakeupGain
    {  58,  58, FX (rack.compressor.setLevelAttackMs (value)) },                             // Comp-CFAttackTime
    {  59,  59, FX (rack.compressor.setLevelReleaseMs (value)) },                            // Comp-CFReleaseTime

    {  60,  60, FX (rack.equaliser.setEnabled (ON)) },                                       // EQ-Toggle
    {  61,  61, FX (rack.equaliser.setMakeupGainDb (value)) },                               // EQ-MakeupGain
    {  62,  69, FX (rack.equaliser.setBandParameter (offset, Band::filterType, value)) },    // EQ-FilterType
    {  70,  77, FX (rack.equaliser.setBandParameter (offset, Band::frequency, value)) },     // EQ-Freq
    {  78,  85, FX (rack.equaliser.setBandParameter (offset, Band::q, value)) },             // EQ-Q
    {  86,  93, FX (rack.equaliser.setBandParameter (offset, Band::gain, value)) },          // EQ-Gain
    {  94, 101, FX (rack.equaliser.setBandParameter (offset, Band::order, value)) },         // EQ-Order
    { 102, 109, FX (rack.equaliser.setBandParameter (offset, Band::activated, value)) },     // EQ-Activated
    { 110, 117, FX (rack.equaliser.setBandParameter (offset, Band::enabled, value)) },       // EQ-Enabled
    { 118, 125, FX (rack.equaliser.setBandParameter (offset, Band::upperFrequency, value)) },// EQ-Freq-Ex

    { 126, 126, FX (rack.echo.setActive (ON)) },                                             // Delay-Toggle
    { 127, 127, FX (rack.echo.setGrid (value)) },                                            // Delay-Grid
    { 128, 129, FX (applyEchoTempo()) },                                                     // Delay-BPM, -BPMSync
    { 130, 130, FX (rack.echo.setSendDb (value)) },                                          // Delay-Send
    { 131, 131, FX (rack.echo.setReverbSendDb (value)) },                                    // Delay-Send-Reverb
    { 132, 137, FX (rack.echo.setTapParameter (offset, Tap::activated, value)) },            // Delay-Activated
    { 138, 143, FX (rack.echo.setTapParameter (offset, Tap::enabled, value)) },              // Delay-Enabled
    { 144, 149, FX (rack.echo.setTapParameter (offset, Tap::steps, value)) },                // Delay-Time
    { 150, 155, FX (rack.echo.setTapParameter (offset, Tap::feedback, value)) },             // Delay-Feedback
    { 156, 161, FX (rack.echo.setTapParameter (offset, Tap::pan, value)) },                  // Delay-Pan
    { 162, 167, FX (rack.echo.setTapParameter (offset, Tap::volume, value)) },               // Delay-VolumeGain
    { 168, 173, FX (rack.echo.setTapParameter (offset, Tap::highCutOn, value)) },            // Delay-Highcut-Enabled
    { 174, 179, FX (rack.echo.setTapParameter (offset, Tap::lowCutOn, value)) },             // Delay-Lowcut-Enabled
    { 180, 185, FX (rack.echo.setTapParameter (offset, Tap::highCutFrequency, value)) },     // Delay-Highcut-Freq
    { 186, 191, FX (rack.echo.setTapParameter (offset, Tap::lowCutFrequency, value)) },      // Delay-Lowcut-Freq

    { 192, 192, FX (rack.reverb.setActive (ON)) },                                           // Reverb-Toggle
    { 193, 193, FX (rack.reverb.setParameter (Room::bassOn, value)) },                       // Reverb-BassGainEnabled
    { 194, 194, FX (rack.reverb.setParameter (Room::trebleOn, value)) },                     // Reverb-TrebleGainEnabled
    { 195, 195, FX (rack.reverb.setParameter (Room::impulseIndex, value)) },                 // Reverb-IRType
    { 196, 196, FX (rack.reverb.setParameter (Room::size, value)) },                         // Reverb-Size
    { 197, 197, FX (rack.reverb.setParameter (Room::preDelay, value)) },                     // Reverb-PreDelay
    { 198, 198, FX (rack.reverb.setParameter (Room::bassGain, value)) },                     // Reverb-BassGain
    { 199, 199, FX (rack.reverb.setParameter (Room::trebleGain, value)) },                   // Reverb-TrebleGain
    { 200, 200, FX (rack.reverb.setVolumeDb (value)) },                                      // Reverb-VolumeGain
    { 201, 201, FX (rack.reverb.setSendDb (value)) }                                         // Reverb-Send
};

#undef ON
#undef FX

void FxRouting::apply (int index)
{
    for (const auto& row : rows)
        if (index >= row.first && index <= row.last)
            return row.apply (*this, index - row.first, parameters.parameterValue (index));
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
    constexpr std::pair<int, Band> firstIndices[]
    {
        { 62, Band::filterType }, { 70, Band::frequency }, { 78, Band::q }, { 86, Band::gain }, { 94, Band::order },
        { 102, Band::activated }, { 110, Band::enabled }, { 118, Band::upperFrequency }
    };

    EqBand band;
    for (const auto& [first, parameter] : firstIndices)
        band.set (parameter, parameters.parameterValue (first + bandIndex));
    band.keepEdgesApart();
    return band;
}

ReverbSettings FxRouting::getReverbSettings (const ParameterAccess& parameters)
{
    ReverbSettings settings;
    for (int index = 193; index <= 199; ++index)
        settings.set (static_cast<Room> (index - 193), parameters.parameterValue (index));
    return settings;
}

}
