#include "ui/editor/main/MoxMainPanel.h"

#include "base/Language.h"
#include "base/engine/KeySwitches.h"
#include "base/engine/ParameterIndex.h"
#include "ui/editor/main/MainPageBounds.h"
#include "ui/kit/FrameStrip.h"
#include "ui/kit/buttons/IndexButtons.h"
#include "ui/kit/looks/QvLookAndFeelV1.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/kit/values/ComboBoxes.h"
#include "ui/kit/values/PanKnob.h"
#include "ui/kit/values/QvTextSlider.h"

namespace norx
{
namespace
{
using namespace BinaryData;
namespace At = MainPageBounds;
using Mode = ArticulationMode;

constexpr int secondMic = "M-Mic 2 Vol"_param, doublingWidth = "M-Doubling Wid"_param, soundMode = "Sound Mode"_param;

struct Articulation
{
    ControlSpec button;
    int keySwitch;
    Mode mode;

    bool isLitIn (Mode current) const
    {
        return current == Mode::SustainPalmMuteSplit ? mode == Mode::Sustain || mode == Mode::PalmMute
                                                     : mode == current;
    }
};

// clang-format off
constexpr Articulation articulations[]
{
    { { ArtSus_png,     At::sustain,         "SusC" }, KeySwitch::sustain,         Mode::Sustain },
    { { ArtPM_png,      At::palmMute,        "PMC" },  KeySwitch::palmMute,        Mode::PalmMute },
    { { ArtNH_png,      At::naturalHarmonic, "NHC" },  KeySwitch::naturalHarmonic, Mode::NaturalHarmonic },
    { { ArtPH_png,      At::pinchHarmonic,   "PHC" },  KeySwitch::pinchHarmonic,   Mode::PinchHarmonic },
    { { ArtSliIBOD_png, At::slideInOut,      "SIOC" }, KeySwitch::slideInOut,      Mode::SlideInOut },
    { { ArtSliU_png,    At::legatoSlide,     "LSC" },  KeySwitch::legatoSlide,     Mode::LegatoSlideKey },
    { { ArtHP_png,      At::hammerOnPullOff, "HPC" },  KeySwitch::hammerPull,      Mode::HammerPullKey },
    { { ArtSG_png,      At::slideGuitar,     "SGC" },  KeySwitch::slideGuitar,     Mode::SlideGuitar }
};
// clang-format on

constexpr int keySwitchVelocity = 30;

/** A knob or fader with its number below it; the row's name is the number's. */
struct Level
{
    ControlSpec control;
    Bounds readOut;
};

// clang-format off
constexpr Level levels[]
{
    { { Slider02_png, At::levelFader (0), "DIC",           "M-Mic 1 Vol"_param,  0.01, "Direct" },
      At::levelValue (0) },
    { { Slider02_png, At::levelFader (1), "StereoDIC",     secondMic,            0.01, "Stereo" },
      At::levelValue (1) },
    { { Slider02_png, At::levelFader (2), "Master",        "M-Master Vol"_param, 0.01, "Master" },
      At::levelValue (2) },
    { { Knob01_png,   At::panKnob,        "PAN",           "M-Pan"_param,        1.0,  "Pan" },
      At::panValue },
    { { Knob01_png,   At::doublingKnob,   "DoublingWidth", doublingWidth,        1.0,  "Double Width" },
      At::doublingValue },
    { { Knob01_png,   At::capoKnob,       "Capo",          Param::capo,          1.0,  "Capo" },
      At::capoValue },
    { { Slider02_png, At::noiseFader (0), "REL",           "M-Rel Gain"_param,   0.01, "Gain0" },
      At::noiseValue (0) },
    { { Slider02_png, At::noiseFader (1), "FXG",           "M-Fx Gain"_param,    0.01, "Gain1" },
      At::noiseValue (1) },
    { { Slider02_png, At::noiseFader (2), "FSR",           "M-FR Gain"_param,    0.01, "Gain2" },
      At::noiseValue (2) }
};

constexpr ControlSpec switches[]
{
    { FXSwitch01_png,      At::doublingSwitch,  "DoublingToggle",   "M-Doubling Tog"_param },
    { FXSwitch01_png,      At::fingerNoise,     "FingeringSoundC",  Param::fretSound },
    { ButtonHoldpedal_png, At::holdPedal,       "HoldPedalC",       Param::holdPedal },
    { ButtonOSF_png,       At::openStringFirst, "OpenStringFirstC", Param::openStringFirst },
    { ButtonStroke_png,    At::strokeNoise,     "StrokeNoiseC",     Param::strokeNoise }
};

constexpr ControlSpec steppers[]
{
    { ButtonLegato_png, At::autoLegato, "AutoLegatoModeSwitchC", Param::autoLegato },
    { Scale01_png,      At::capoLogic,  "CapoLogicModeC",        Param::capoLogic }
};
// clang-format on

constexpr ControlSpec bendWheel { Wheel01_png, At::pitchBend, "PitchBend", Param::pitchBend, 0.01 },
    vibratoWheel { Wheel01_png, At::vibrato, "ManualVibratoWheel", "M-Vibrato"_param, 0.01 },
    playModeBox { noPicture, At::playMode, "PlayingModeSwitchC", Param::playMode, 0, "PlayMode" },
    soundModeBox { noPicture, At::soundMode, "MicModeC_Electric", soundMode };

constexpr int monoSound = 1;
}

MoxMainPanel::MoxMainPanel (const MainPageContext& page)
    : MultiParametersAutomationControl (page.parameters, { Param::strumToggle, soundMode, Param::riffPlay }),
      context (page), background (getCachedImage (MainBG01_png)),
      captions (getCachedImage (isChinese() ? MainTextEG01CN_png : MainTextEG01EN_png)),
      controls (*this, page.controls), keyboard (page.keyboard, page.parameters.settings.keyboardSkin),
      meter ([&engine = page.engine] (int channel) { return engine.getLevel (channel); }, {})
{
    setLookAndFeel (&getLookAndFeelV1());
    setSize (1280, 310);
    addArticulationButtons();

    for (const auto& [control, readOut] : levels)
    {
        const ControlSpec knob { control.picture, control.bounds, control.tooltip, control.parameter,
                                 control.interval };

        if (control.parameter == "M-Pan"_param)
            controls.add<PanKnob> (knob);
        else
            controls.add<QvKnob> (knob);

        controls
            .add<QvTextSlider> (
                { noPicture, readOut, control.tooltip, control.parameter, control.interval, control.name })
            .setFont (baseFontSpec.createFont().withHeight (14.0f));
    }

    // The width is a delay: every step of it on the way would be heard.
    controls.find<QvKnob> (doublingWidth)->setChangeNotificationOnlyOnRelease (true);

    controls.addAll<QvStateButton> (switches);
    controls.addAll<QvIndexButton> (steppers);
    controls.add<QvBender> (bendWheel);
    controls.add<QvKnob> (vibratoWheel);
    addModeBoxes();

    keyboard.setBounds (At::keyboard);
    keyboard.refreshSkin();
    addAndMakeVisible (keyboard);
    meter.setBounds (At::outputMeter);
    addAndMakeVisible (meter);

    updateArticulationButtons();
    updateEnabledControls();
}

void MoxMainPanel::addArticulationButtons()
{
    for (const auto& articulation : articulations)
    {
        auto& button = controls.add<QvStateButton> (articulation.button);
        articulationButtons.push_back (&button);

        // It only presses the key switch: the guitarist says what is lit.
        button.setClickingTogglesState (false);
        button.setToggleable (true);
        button.onClick = [this, key = articulation.keySwitch] {
            context.controller.postMidiEvent (QvMidiEvent::noteOn (key, keySwitchVelocity));
            context.controller.postMidiEvent (QvMidiEvent::noteOff (key, keySwitchVelocity));
        };
    }
}

void MoxMainPanel::addModeBoxes()
{
    const juce::StringArray playModes { TRANS ("instMode"), TRANS ("kbMode"), TRANS ("soloMode"), TRANS ("fifthMode"),
                                        TRANS ("octaveMode") };
    const FrameStrip playModePictures (getCachedImage (ButtonModesGt_png), playModes.size());
    auto& play = controls.add<QvComboBoxV1> (playModeBox, playModes);

    for (int mode = 0; mode < playModes.size(); ++mode)
        play.addItemImage (playModePictures.getFrame (mode));

    const juce::StringArray soundModes { TRANS ("stereoMode"), TRANS ("monoMode") };
    auto& sound = controls.add<QvComboBoxV1> (soundModeBox, soundModes);
    sound.addItemImage (MicModeMS_png);
    sound.addItemImage (MicModeDI_png);
}

//==============================================================================
void MoxMainPanel::editorUpdated (EditorUpdate update)
{
    if (update == EditorUpdate::ArticulationChanged)
        updateArticulationButtons();
    else if (update == EditorUpdate::KeyboardColoursChanged)
        keyboard.repaint();
    else if (update == EditorUpdate::KeyboardSkinChanged)
        keyboard.refreshSkin();
}

void MoxMainPanel::parameterChanged (int index)
{
    if (index == Param::strumToggle)
        updateArticulationButtons();
    else
        updateEnabledControls();
}

void MoxMainPanel::updateArticulationButtons()
{
    const Mode current = context.parameters.performance.articulationMode;

    for (size_t i = 0; i < articulationButtons.size(); ++i)
        articulationButtons[i]->setToggleState (articulations[i].isLitIn (current), juce::dontSendNotification);

    keyboard.repaint();
}

void MoxMainPanel::updateEnabledControls()
{
    const auto isStereo = context.parameters.parameterInt (soundMode) != monoSound;
    controls.find<QvKnob> (secondMic)->setEnabled (isStereo);
    controls.find<QvTextSlider> (secondMic)->setEnabled (isStereo);

    // A riff brings its own fingering and legato.
    const auto isRiffPlaying = context.parameters.parameterOn (Param::riffPlay);
    controls.find<QvComboBoxV1> (Param::playMode)->setEnabled (! isRiffPlaying);
    controls.find<QvIndexButton> (Param::autoLegato)->setEnabled (! isRiffPlaying);
}

void MoxMainPanel::timerCallback()
{
    meter.timerCallback();
    context.keyboard.showPlayedNotes();
}

void MoxMainPanel::paint (juce::Graphics& g)
{
    drawImageAtHalfSize (g, 0, 0, background);
    drawImageAtHalfSize (g, At::captions.x, At::captions.y, captions);
}

}
