/*
 * Builds the reverb's page and keeps its room buttons, knobs, spectrum and meters in step with the
 * parameters. Controls write parameters, and refresh() reads them back to show the room and,
 * through showResponse(), its response. The response is analysed again only when its settings or
 * the user's file differ from the last ones. Apart from that, the timer moves the meters from the
 * reverb's histories, which setLive() switches on and off.
 */
#include "ui/effects/reverb/QvReverbUIV1.h"

#include "core/routing/FxRouting.h"
#include "ui/kit/values/Knobs.h"
#include "ui/kit/values/Sliders.h"

namespace norx
{

using namespace BinaryData;

namespace
{

/** A slider whose every value would have the whole response built again: it writes only when it is let go. */
template <typename Control>
class WrittenOnRelease : public Control
{
public:
    using Control::Control;

private:
    void valueChanged() override
    {
        // During a gesture the change is only noted. A change outside one goes straight through
        // and clears the note.
        isUnwritten = this->isInGesture();

        if (! isUnwritten)
            Control::valueChanged();
    }

    void stoppedDragging() override
    {
        // Taking the note back means that a gesture without a change writes nothing. The value is
        // written before the base class hears that the drag has ended.
        if (std::exchange (isUnwritten, false))
            Control::valueChanged();

        Control::stoppedDragging();
    }

    bool isUnwritten = false;
};

constexpr int roomType = "FX-Reverb-IRType"_param, sendLevel = "FX-Reverb-Send"_param;

// clang-format off
constexpr ControlSpec roomRows[] =
{
    { FXRevRoom_png,      { 200, 80, 60, 60 },  "ReverbRoom" },
    { FXRevSmallhall_png, { 280, 80, 60, 60 },  "ReverbSHall" },
    { FXRevHall_png,      { 200, 160, 60, 60 }, "ReverbHall" },
    { FXRevLargehall_png, { 280, 160, 60, 60 }, "ReverbLHall" }
};
// clang-format on

// The last one has no button: only a preset can bring such a response.
constexpr const char* roomNames[] = { "Room", "Small Hall", "Hall", "Large Hall", "3rd Party" };

/** A knob, and the field that shows the same value. */
struct ShapingRow
{
    // The field takes its tooltip, parameter and interval from the knob, so both edit the same
    // value in the same steps.
    ControlSpec knob;
    int fieldX;
    const char *fieldName, *suffix;
};

// clang-format off
constexpr ShapingRow shapingRows[] =
{
    { { Knob02_png, { 945, 88, 54, 58 },   "ReverbRoomSize",   "FX-Reverb-Size"_param,       1.0 },
      463, "SizeSlider",     "" },
    { { Knob02_png, { 945, 176, 54, 58 },  "ReverbPreDelay",   "FX-Reverb-PreDelay"_param,   1.0 },
      653, "PreDelaySlider", "ms" },
    { { Knob01_png, { 1031, 88, 54, 58 },  "ReverbBassGain",   "FX-Reverb-BassGain"_param,   0.1 },
      748, "BassSlider",     "dB" },
    { { Knob01_png, { 1031, 176, 54, 58 }, "ReverbTrebleGain", "FX-Reverb-TrebleGain"_param, 0.1 },
      843, "TrebleSlider",   "dB" }
};

constexpr ControlSpec shelfSwitches[] =
{
    { FXSwitchBass_png,   { 719, 269, 26, 26 }, "ReverbBassGainSwitch",   "FX-Reverb-BassGainEnabled"_param },
    { FXSwitchTreble_png, { 814, 269, 26, 26 }, "ReverbTrebleGainSwitch", "FX-Reverb-TrebleGainEnabled"_param }
};

constexpr ControlSpec icons[] =
{
    { .picture = FXSwitchvolume_png,   .bounds = { 529, 269, 26, 26 }, .name = "VolumeLabel" },
    { .picture = FXSwitchPredelay_png, .bounds = { 624, 269, 26, 26 } }
};
// clang-format on

}

QvReverbUIV1::QvReverbUIV1 (const EffectsContext& effects, juce::OpenGLContext& openGL)
    : EffectEditorBase (effects, openGL,
                        { FXBGReverb_png, "FX-Reverb-Toggle"_param, sendLevel, PresetKind::FxReverb, 50 }),
      inputMeter (controls.add<FXMeter> ({ Meter02_png, { 1196, 64, 35, 201 }, "InMeter" })),
      outputMeter (controls.add<FXMeter> ({ Meter02_png, { 1242, 64, 35, 201 }, "OutMeter" })),
      roomName (addName ({ 377, 269, 80, 26 })), roomButtons (controls.addAll<FXRadioButton> (roomRows))
{
    addAndMakeVisible (spectrum);
    addShapingControls();
    controls.addAll<FXStateButton> (shelfSwitches);
    controls.addAll<FXLabel> (icons);
    addField ({ noPicture, { 558, 269, 60, 26 }, "ReverbVolGain", "FX-Reverb-VolumeGain"_param, 0.1, "VolGainSlider" },
              "dB");
    auto& sendFader =
        controls.add<FXSlider> ({ FXSlider01_png, { 1230, 38, 14, 229 }, "ReverbSendLevel", sendLevel, 0.1 });
    auto& sendField = addField ({ noPicture, { 1206, 279, 60, 26 }, "ReverbSendLevel", sendLevel, 0.1, "SendSlider" });
    // The fader and the field edit one parameter, so the lock is given both.
    addSendLock ({ 1174, 283, 18, 18 }, "ReverbSendLock", context.displays.getReverbSendLock(), { &sendFader },
                 { &sendField });

    roomName.setColour (juce::Label::textColourId, Palette::accent);

    // The button's index is the value written, so roomRows must keep the order of roomNames.
    for (size_t room = 0; room < roomButtons.size(); ++room)
        roomButtons[room]->onClick = [this, room] { values.set (roomType, (float) room); };
}

// Stops the histories from being filled for a page that is gone.
QvReverbUIV1::~QvReverbUIV1() { setLive (false); }

void QvReverbUIV1::addShapingControls()
{
    for (const auto& row : shapingRows)
    {
        auto& knob = controls.add<WrittenOnRelease<QvKnob>> (row.knob);
        auto& field = controls.add<WrittenOnRelease<QvTextSlider>> ({ noPicture,
                                                                      { row.fieldX, 269, 60, 26 },
                                                                      row.knob.tooltip,
                                                                      row.knob.parameter,
                                                                      row.knob.interval,
                                                                      row.fieldName });

        field.setTextValueSuffix (row.suffix);
        // While one of the pair is dragged the parameter is not written yet, so it can't bring the
        // other along; they set each other directly. Without dontSendNotification the two would
        // keep answering each other.
        knob.onValueChange = [&knob, &field] { field.setValue (knob.getValue(), juce::dontSendNotification); };
        field.onValueChange = [&knob, &field] { knob.setValue (field.getValue(), juce::dontSendNotification); };
    }
}

void QvReverbUIV1::refresh()
{
    const auto room = (int) values.get (roomType);

    // A value without a name leaves the page as it is, the spectrum included.
    if (! juce::isPositiveAndBelow (room, std::size (roomNames)))
        return;

    roomName.setText (roomNames[room], juce::dontSendNotification);

    // Room 4 matches no button, so all four go out and only the name tells what is loaded.
    for (size_t i = 0; i < roomButtons.size(); ++i)
        roomButtons[i]->setToggleState ((int) i == room, juce::dontSendNotification);

    showResponse();
}

void QvReverbUIV1::showResponse()
{
    auto settings = FxRouting::getReverbSettings (values.getAll());
    // The pre-delay is taken out of the settings before they are compared. Turning it from 0 to
    // 250 ms therefore only moves the spectra two layers on, and no new analysis is needed.
    spectrum.setPreDelay (std::exchange (settings.preDelayMs, 0));

    // The path is part of the comparison, because another user file can come with the very same
    // settings.
    const std::pair wanted (settings, context.displays.getUserImpulsePath());

    // Whatever was wanted last is remembered here, so refreshes caused by other parameters cost no
    // analysis. Without a view the layers stay as they are.
    if (std::exchange (analysed, wanted) != wanted)
        if (const auto impulse = context.displays.getImpulseView (settings))
            spectrum.analyseImpulse (*impulse);
}

//==============================================================================
void QvReverbUIV1::setLive (bool live)
{
    auto& unit = context.displays.getReverbHistories();
    // Old points are thrown away before the switch, so the meters don't start with levels from an
    // earlier run.
    drain (unit.getAll());
    unit.historiesOn = live;

    for (auto* meter : { &inputMeter, &outputMeter })
        meter->setValues (meterFloorDb, meterFloorDb);
}

void QvReverbUIV1::timerCallback()
{
    auto& unit = context.displays.getReverbHistories();

    // One point is taken from each of the four histories or from none, which keeps input and
    // output at the same moment.
    if (! havePoints (unit.getAll()))
        return;

    inputMeter.setValues (unit.inHistoryL.popPoint(), unit.inHistoryR.popPoint());
    outputMeter.setValues (unit.outHistoryL.popPoint(), unit.outHistoryR.popPoint());
}

}
