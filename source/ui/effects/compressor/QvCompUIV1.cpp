/*
 * Builds the compressor's page from tables of control specs and feeds its displays from the
 * compressor's histories. Each timer tick takes one history point and pushes it into the scrolling
 * traces, and every fourth tick also updates the three meters. refresh() brings the curve and the
 * enabled states in line with the parameters. setLive() empties the histories, switches them on or
 * off and puts the displays back to silence; the destructor calls it as well, so that recording
 * ends with the page.
 */
#include "ui/effects/compressor/QvCompUIV1.h"

#include "ui/kit/buttons/PlainToggles.h"
#include "ui/kit/buttons/StateButtons.h"
#include "ui/kit/values/Knobs.h"
#include "ui/kit/values/Sliders.h"

namespace norx
{

using namespace BinaryData;

namespace
{

constexpr int attack = "FX-Comp-AttackTime"_param, release = "FX-Comp-ReleaseTime"_param,
              makeup = "FX-Comp-MakeupGain"_param, autoGain = "FX-Comp-AutoGain"_param,
              autoRelease = "FX-Comp-AutoRelease"_param;

// clang-format off
constexpr ControlSpec knobs[] =
{
    { Knob01_png, { 1062, 69, 54, 58 },  "Attack",  attack,  0.1 },
    { Knob01_png, { 1062, 157, 54, 58 }, "Release", release, 1.0 }
};

constexpr ControlSpec switches[] =
{
    { FXSwitchAuto_png, { 1155, 278, 26, 26 }, "AutoGain", autoGain },
    { FXSwitchAuto_png, { 1076, 219, 26, 26 }, "AutoRel",  autoRelease },
    { FXSwitchKnee_png, { 469, 269, 26, 26 },  "SoftKnee", "FX-Comp-SoftKnee"_param }
};

constexpr std::pair<ControlSpec, const char*> fields[] =
{
    { { noPicture, { 498, 269, 60, 26 },  "Threshold", "FX-Comp-Thres"_param, 0.1, "sliderThres" }, "dB" },
    { { noPicture, { 561, 269, 60, 26 },  "Ratio",     "FX-Comp-Ratio"_param, 0.1, "sliderRatio" }, ":1" },
    { { noPicture, { 624, 269, 60, 26 },  "Attack",    attack,                0.1, "sliderAtt" },   "ms" },
    { { noPicture, { 687, 269, 60, 26 },  "Release",   release,               1.0, "sliderRel" },   "ms" },
    { { noPicture, { 1242, 279, 35, 26 }, "ManuGain",  makeup,                0.1, "Gain Makeup" }, "" }
};
// clang-format on

constexpr int ticksPerMeterReading = 4;

}

QvCompUIV1::QvCompUIV1 (const EffectsContext& effects, juce::OpenGLContext& openGL)
    : EffectEditorBase (effects, openGL,
                        { FXBGCompressor_png, "FX-Comp-Toggle"_param, makeup, PresetKind::FxCompressor, 13 }),
      inputMeter (controls.add<FXMeter> ({ Meter02_png, { 1150, 40, 35, 225 }, "InMeter" })),
      reductionMeter (controls.add<FXMeter> ({ Meter03_png, { 1196, 40, 35, 225 }, "GainMeter" })),
      outputMeter (controls.add<FXMeter> ({ Meter02_png, { 1242, 40, 35, 225 }, "OutMeter" }))
{
    addAndMakeVisible (curvePanel);
    controls.addAll<QvKnob> (knobs);
    controls.addAll<FXStateButton> (switches);
    controls.add<QvStateButton> ({ FXSwitchRMS_png, { 750, 269, 60, 26 }, "PeakRms", "FX-Comp-RMSDetection"_param });
    controls.add<FXSlider> ({ FXSlider01_png, { 1252, 38, 14, 229 }, "ManuGain", makeup, 0.1 });

    for (const auto& [spec, suffix] : fields)
        addField (spec, suffix);

    reductionMeter.litImage = false;        // it hangs from the top
    // Gives the meters a defined start, as the timer first reaches them on its fourth tick.
    showOnMeters (silence);
}

// In a destructor the call goes to this class's own setLive(), while its displays still exist.
QvCompUIV1::~QvCompUIV1() { setLive (false); }

void QvCompUIV1::refresh()
{
    curvePanel.refresh();
    // Knob and text field share the release parameter, so each is looked up by its own type and
    // both follow the automatic mode.
    controls.find<QvKnob> (release)->setEnabled (! values.isOn (autoRelease));
    controls.find<QvTextSlider> (release)->setEnabled (! values.isOn (autoRelease));
    controls.find<QvTextSlider> (makeup)->setEnabled (! values.isOn (autoGain));
}

void QvCompUIV1::setLive (bool live)
{
    auto& unit = context.displays.getCompressorHistories();
    // Emptied before the switch is set, so that points of an earlier session are not shown as new
    // ones.
    drain (unit.getAll());
    unit.historiesOn = live;

    history.reset();
    showOnMeters (silence);
}

void QvCompUIV1::timerCallback()
{
    context.displays.popCompressorPoint (levels);
    // The traces follow the first channel alone; the meters show both.
    history.pushValues (levels.inputDb[0], levels.outputDb[0], levels.gainReductionDb);
    // Runs 1, 2, 3, 0: the meters are set at 0, with the point of that tick and not an average of
    // the four.
    ticks = (ticks + 1) % ticksPerMeterReading;

    if (ticks == 0)
        showOnMeters (levels);
}

void QvCompUIV1::showOnMeters (const QvCompressorV1::HistoryPoint& point)
{
    inputMeter.setValues (point.inputDb[0], point.inputDb[1]);
    outputMeter.setValues (point.outputDb[0], point.outputDb[1]);
    // There is one reduction for both channels, so both bars get the same value.
    reductionMeter.setValues (point.gainReductionDb, point.gainReductionDb);
}

}
