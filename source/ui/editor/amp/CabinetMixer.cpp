/*
 * Builds the strips of the cabinet mixer from a table whose rows follow the order of
 * CabinetMixer::Channel, which also numbers the columns in CabinetBounds and the entries of meters
 * and faders. A knob or fader that starts a drag hands itself to the shared value label, and a
 * fader first gathers the faders that are to move with it. The links are not parameters: their
 * buttons are read at that moment, so a change of them counts from the next drag.
 */
#include "ui/editor/amp/CabinetMixer.h"

#include "ui/kit/values/PanKnob.h"

namespace norx
{

namespace
{

using namespace BinaryData;

struct Strip
{
    const char *knobTooltip, *faderTooltip;
    // The knob pans, except in the direct strip, where it sets a delay. The master's noParameter
    // isn't used, as addStrip makes no invert button there.
    int knob, fader, mute, solo, invert;
};

// clang-format off
constexpr Strip strips[] =
{
    { "LMicPanC", "LMicGainC", "AMP-Cabinet Mic1 Pan"_param, "AMP-Cabinet Mic1 Gain"_param,
      "AMP-Cabinet Mic1 Mute"_param, "AMP-Cabinet Mic1 Solo"_param, "AMP-Cabinet Mic1 Inverted"_param },
    { "RMicPanC", "RMicGainC", "AMP-Cabinet Mic2 Pan"_param, "AMP-Cabinet Mic2 Gain"_param,
      "AMP-Cabinet Mic2 Mute"_param, "AMP-Cabinet Mic2 Solo"_param, "AMP-Cabinet Mic2 Inverted"_param },
    { "RoomMicPanC", "RoomMicGainC", "AMP-Cabinet Room Pan"_param, "AMP-Cabinet Room Gain"_param,
      "AMP-Cabinet Room Mute"_param, "AMP-Cabinet Room Solo"_param, "AMP-Cabinet Room Inverted"_param },
    { "DIDelayC", "DIC", "AMP-Cabinet DI Delay"_param, "AMP-Cabinet DI Gain"_param,
      "AMP-Cabinet DI Mute"_param, "AMP-Cabinet DI Solo"_param, "AMP-Cabinet DI Inverted"_param },
    { "MasterPanC", "MasterGainC", "AMP-Cabinet Pan"_param, "AMP-Cabinet Master"_param,
      "AMP-Cabinet Mute"_param, "AMP-Cabinet Solo"_param, noParameter }
};
// clang-format on

/** Every new delay is a jump in the sound, so the value is written only when the knob is let go. */
class DelayKnob : public QvKnob
{
public:
    DelayKnob (ControlContext context, const ControlSpec& spec) : QvKnob (context, spec) { setTextValueSuffix ("ms"); }

private:
    void valueChanged() override
    {
        // During a drag only the display follows; a change outside of one goes the base class's
        // way at once.
        if (isInGesture())
            valueShown();
        else
            QvKnob::valueChanged();
    }

    void stoppedDragging() override
    {
        // Compared as floats, because 0.1 as a double differs from 0.1f: a knob let go where it
        // began would otherwise write its value again.
        if ((float) getValue() != getParameterValue())
            writeParameter ((float) getValue());

        QvKnob::stoppedDragging();
    }
};

}

CabinetMixer::CabinetMixer (juce::Component& view, ControlContext context, ValueLabel& label)
    : valueLabel (label), controls (view, context)
{
    for (int channel = 0; channel < CabinetBounds::numChannels; ++channel)
        addStrip (channel);
}

void CabinetMixer::addStrip (int channel)
{
    namespace at = CabinetBounds;
    const auto& strip = strips[channel];

    meters.push_back (&controls.add<FXMeter> ({ AmpMeter02_png, at::meter (channel) }));

    const ControlSpec knobRow { CabMixKnob01_png, at::knob (channel), strip.knobTooltip, strip.knob,
                                channel == direct ? 0.1 : 1.0 };
    auto& knob =
        channel == direct ? static_cast<QvKnob&> (controls.add<DelayKnob> (knobRow)) : controls.add<PanKnob> (knobRow);
    knob.onDragStart = [this, &knob] { valueLabel.setSlider (&knob); };

    auto& fader =
        controls.add<QvKnob> ({ CabMixSlider01_png, at::fader (channel), strip.faderTooltip, strip.fader, 0.01 });
    faders.push_back (&fader);
    fader.onDragStart = [this, &fader, channel] {
        linkFadersTo (channel);
        valueLabel.setSlider (&fader);
    };

    controls.add<QvStateButton> ({ CabButtonMute3_png, at::mute (channel), "MuteChannelC", strip.mute });
    controls.add<QvStateButton> ({ CabButtonSolo3_png, at::solo (channel), "SoloChannelC", strip.solo });

    if (channel != master)
    {
        controls.add<QvStateButton> ({ CabButtonInvert3_png, at::invert (channel), "InvertC", strip.invert });
        // Pushed for channels 0 to 3 in turn, so a channel's number is its index here too, but the
        // master's would lie past the end.
        links.push_back (&controls.add<QvStateButton> ({ CabButtonLink3_png, at::link (channel), "LinkGainC" }));
    }
}

void CabinetMixer::linkFadersTo (int channel)
{
    // With the links of mic1 and room on, dragging room's fader collects faders 0 and 2, the
    // dragged one included.
    std::vector<QvKnob*> linked;

    // A typed value is meant for one fader: a partner at its end would keep it from being reached.
    if (channel != master && links[(size_t) channel]->getToggleState() && ! valueLabel.isApplyingTypedValue())
        for (size_t other = 0; other < links.size(); ++other)
            if (links[other]->getToggleState())
                linked.push_back (faders[other]);

    // Set even when the list is empty, or the partners of an earlier drag would still follow.
    faders[(size_t) channel]->setLinkedKnobs (linked);
}

}
