/*
 * Puts together the echo's page: the panel of taps, the level rings, the meters, the send controls
 * and one row of controls that serves the selected tap. The row's tables name the first tap's
 * parameters, and updateTapControls() moves the controls on to those of the selected tap, after a
 * refresh() as well as after a selection by mouse. The timer takes a point from each history and
 * passes it to the rings and meters. setLive() empties the histories, switches them on or off and
 * puts the displays to rest.
 */
#include "ui/effects/echo/QvDelayUIV1.h"

#include "amp/fx/DelayNoteValues.h"
#include "ui/effects/common/EffectColours.h"
#include "ui/kit/values/ComboBoxes.h"
#include "ui/kit/values/Sliders.h"

namespace norx
{

using namespace BinaryData;

namespace
{

constexpr int tempo = "FX-Delay-BPM"_param, followsHost = "FX-Delay-BPMSync"_param, echoSend = "FX-Delay-Send"_param,
              reverbSend = "FX-Delay-Send-Reverb"_param;

// clang-format off
constexpr ControlSpec sendFaders[] =
{
    { FXSlider01_png, { 1161, 38, 14, 229 }, "DelaySendAll",    echoSend,   0.1 },
    { FXSlider01_png, { 1207, 38, 14, 229 }, "DelaySendReverb", reverbSend, 0.1 }
};

constexpr ControlSpec sendFields[] =
{
    { noPicture, { 1150, 279, 35, 26 }, "DelaySendAll",    echoSend,   0.1, "sendAllVSlider" },
    { noPicture, { 1196, 279, 35, 26 }, "DelaySendReverb", reverbSend, 0.1, "sendReverbVSlider" }
};

// The row of the selected tap, with the parameters of the first.
constexpr ControlSpec tapSwitchRows[] =
{
    { FXSwitch02_png,    { 360, 269, 26, 26 }, "DelayOnOff",     TapParameter::enabled },
    { FXSwitchLocut_png, { 743, 269, 26, 26 }, "DelayLCFSwitch", TapParameter::lowCutOn },
    { FXSwitchHicut_png, { 838, 269, 26, 26 }, "DelayHCFSwitch", TapParameter::highCutOn }
};

constexpr ControlSpec tapFieldRows[] =
{
    { noPicture, { 392, 269, 60, 26 }, "DelayTime",    TapParameter::time,     1.0,  "Delay Time Slider" },
    { noPicture, { 487, 269, 60, 26 }, "DelayVolGain", TapParameter::volume,   0.1,  "VolumeGainSlider" },
    { noPicture, { 582, 269, 60, 26 }, "DelayPan",     TapParameter::pan,      1.0,  "PAN Slider" },
    { noPicture, { 677, 269, 60, 26 }, "DelayFB",      TapParameter::feedback, 1.0,  "Feedback Slider" },
    { noPicture, { 772, 269, 60, 26 }, "DelayLCFFreq", TapParameter::lowCut,   5.0,  "Lowcut Freq Slider" },
    { noPicture, { 867, 269, 60, 26 }, "DelayHCFFreq", TapParameter::highCut,  50.0, "Highcut Freq Slider" }
};

// These have no parameter: they are pictures that mark the field to their right, such as the
// volume icon at x 458 for the field at 487.
constexpr ControlSpec tapIcons[] =
{
    { .picture = FXSwitchvolume_png,   .bounds = { 458, 269, 26, 26 }, .name = "VolumeLabel" },
    { .picture = FXSwitchPan_png,      .bounds = { 553, 269, 26, 26 }, .name = "PanImage" },
    { .picture = FXSwitchFeedback_png, .bounds = { 648, 269, 26, 26 }, .name = "FeedbackImage" }
};
// clang-format on

}

// The reference members have to be bound in this list. They can use the controls because the base
// class is built before them.
QvDelayUIV1::QvDelayUIV1 (const EffectsContext& effects, juce::OpenGLContext& openGL)
    : EffectEditorBase (
        effects, openGL,
        { FXBGEcho_png, "FX-Delay-Toggle"_param, "FX-Delay-LowcutFreq6"_param, PresetKind::FxEcho, 20 }),
      inputMeter (controls.add<FXMeter> ({ Meter02_png, { 1150, 40, 35, 225 }, "InMeter" })),
      reverbSendMeter (controls.add<FXMeter> ({ Meter04_png, { 1196, 40, 35, 225 }, "SendReverbMeter" })),
      sendMeter (controls.add<FXMeter> ({ Meter02_png, { 1242, 40, 35, 225 }, "SendMeter" })),
      tempoField (addField ({ noPicture, { 284, 232, 60, 26 }, "BPM", tempo, 1.0, "Delay BPM Slider" })),
      tapName (addName ({ 332, 269, 30, 26 })),
      removeButton (controls.add<FXClickButton> ({ FXSwitchX_png, { 933, 269, 26, 26 }, "DelayRemove" })),
      tapSwitches (controls.addAll<FXStateButton> (tapSwitchRows)),
      tapFields (controls.addAll<QvTextSlider> (tapFieldRows))
{
    addAndMakeVisible (tapPanel);
    controls.addAll<FXLabel> (tapIcons);
    controls.add<FXStateButton> ({ RiffButtonTempo_png, { 255, 232, 26, 26 }, "BPMSync", followsHost });
    addSendLock ({ 1251, 283, 18, 18 }, "DelaySendLock", context.displays.getEchoSendLock(),
                 controls.addAll<FXSlider> (sendFaders), controls.addAll<QvTextSlider> (sendFields));
    addGridBox();

    tapName.setName ("PointName");
    // The field is disabled while the echo follows the host, but has to go on showing the host's
    // tempo.
    tempoField.showValueWhenDisabled();
    tempoField.dragToEveryValue();
    // Goes through refreshTempoDisplay(), so that a change of the user's tempo does not replace
    // the host's on show while the echo is synced.
    tempoField.onParameterChange = [this] { refreshTempoDisplay(); };
    // The panel has already refreshed itself when it calls this, so only the row below has to
    // follow.
    tapPanel.onSelection = [this] { updateTapControls(); };

    removeButton.onClick = [this] {
        // Without a selection the index is -1, which would address the parameter before the first
        // tap's. Removing clears this one flag; the tap's other values stay for when it is placed
        // again.
        if (const auto tap = tapPanel.getSelectedTap(); tap >= 0)
            values.setOn (TapParameter::activated + tap, false);
    };
}

QvDelayUIV1::~QvDelayUIV1() { setLive (false); }

void QvDelayUIV1::addGridBox()
{
    juce::StringArray names;

    for (const auto& noteValue : DelayNoteValues)
        names.add ("1/" + juce::String (noteValue.name));

    constexpr ControlSpec row { IconSelection_png, { 936, 232, 60, 26 }, "DelayGrid", "FX-Delay-Grid"_param };
    auto& box = controls.add<FXComboBox> (row, names);
    box.onParameterChange = [&box] { box.hidePopup(); };        // an open list would tick the old value
}

void QvDelayUIV1::refresh()
{
    // Comes first because it may select another tap, which it does not report; the row then reads
    // the new selection.
    tapPanel.refresh();
    updateTapControls();
    refreshTempoDisplay();
}

void QvDelayUIV1::updateTapControls()
{
    const auto tap = tapPanel.getSelectedTap();

    // Controls and table are walked with one index, so they have to keep the same order and
    // length.
    for (size_t i = 0; i < tapSwitches.size(); ++i)
        showSelected (*tapSwitches[i], tapSwitchRows[i].parameter, tap);

    for (size_t i = 0; i < tapFields.size(); ++i)
        showSelected (*tapFields[i], tapFieldRows[i].parameter, tap);

    tapName.setEnabled (tap >= 0);

    // With no tap, the disabled name keeps its last text and colour, as -1 is no index into the
    // colours.
    if (tap < 0)
        return;

    tapName.setText (tapPanel.getTapName (tap), juce::dontSendNotification);
    tapName.setColour (juce::Label::textColourId, pointColours[tap]);
}

void QvDelayUIV1::refreshTempoDisplay()
{
    const auto isSynced = values.isOn (followsHost);
    tempoField.setEnabled (! isSynced);
    // Set without a notification, because the host's tempo is only to be shown and not to be taken
    // for an entry by the user.
    tempoField.setValue (isSynced ? context.parameters.getHostTempo().bpm : values.get (tempo),
                         juce::dontSendNotification);
}

//==============================================================================
void QvDelayUIV1::setLive (bool live)
{
    auto& unit = context.displays.getEchoHistories();
    // Old points go first, so that the rings do not start with levels from before the page was
    // opened.
    drain (unit.getAll());
    unit.historiesOn = live;

    rings.reset();

    for (auto* meter : { &inputMeter, &reverbSendMeter, &sendMeter })
        meter->setValues (meterFloorDb, meterFloorDb);
}

void QvDelayUIV1::timerCallback()
{
    auto& unit = context.displays.getEchoHistories();

    // The histories are checked together before one is popped, so that left and right advance in
    // step.
    if (! havePoints (unit.getAll()))
        return;

    const auto left = unit.returnHistoryL.popPoint(), right = unit.returnHistoryR.popPoint();
    rings.pushLevels (left, right);
    // Uses the points already popped for the rings; popping again would take the next ones.
    sendMeter.setValues (left.levelDb, right.levelDb);
    inputMeter.setValues (unit.inHistoryL.popPoint(), unit.inHistoryR.popPoint());
    reverbSendMeter.setValues (unit.reverbSendHistoryL.popPoint(), unit.reverbSendHistoryR.popPoint());
}

}
