/*
 * Builds the strummer page from tables of pictures and knobs and passes the editor's news on to
 * the pattern area. The controls are bound to parameters, and two of them call back: the strum
 * switch updates the lane buttons, the release switch exchanges the knobs that share a place.
 * Pictures are chosen by language once, in the constructor. Afterwards paint does no more than
 * draw them behind the child components.
 */
#include "ui/performance/strum/TwStrumPanelV2.h"

#include "base/Language.h"
#include "base/engine/ParameterIndex.h"
#include "ui/kit/buttons/PlainToggles.h"
#include "ui/performance/StrummerBounds.h"
#include "ui/performance/strum/StrumPageParts.h"

namespace norx
{

namespace
{
using namespace BinaryData;
namespace At = StrummerBounds;

constexpr int releaseMode = "S-ADSR Switch"_param;
constexpr Bounds wholePage { 0, 0, 1280, 310 };

// A picture for either language; those without words name the same one twice.
struct Decoration
{
    Picture english, chinese;
    Bounds bounds;
};

// clang-format off
constexpr Decoration decorations[]
{
    { StrummerBG01_png,      StrummerBG01_png,      wholePage },
    { StrummerTitle01EN_png, StrummerTitle01CN_png, At::strumCaptions },
    { StrummerTitle02EN_png, StrummerTitle02CN_png, At::patternCaptions },
    { StrummerIconBPM_png,   StrummerIconBPM_png,   At::tempoIcon },
    { RiffIconInsert_png,    RiffIconInsert_png,    At::insertIcon }
};
// clang-format on

constexpr KnobWithValue knobAt (int place, const char* tooltip, int parameter, double interval, const char* name,
                                const char* unit)
{
    return { { Knob01_png, At::strumKnob (place), tooltip, parameter, interval, name }, At::strumValue (place), unit };
}

// clang-format off
constexpr KnobWithValue knobs[]
{
    knobAt (0, "StrumTimeC",        Param::strumTime,         1.0, "Strum Time",          "ms"),
    knobAt (2, "StrokeVolC",        "S-Stroke Vol"_param,     0.1, "Strum Noise Volume",  ""),
    knobAt (3, "HumStrumTimeAllC",  Param::humanizeStrumTime, 1.0, "Strum Time Hum All",  "ms"),
    knobAt (4, "HumStrumTimeEachC", "S-Hum ST Each"_param,    1.0, "Strum Time Hum Each", "%"),
    knobAt (5, "HumStrumVelC",      "S-Hum Strum Vel"_param,  1.0, "Strum Vel Hum",       "")
};
// clang-format on

constexpr auto bodyResonanceKnob = knobAt (1, "BodyResC", "S-Body Response"_param, 0.1, "Body Resonance", "s"),
               muteDepthKnob = knobAt (1, "MuteDepthC", "S-Mute Depth"_param, 1.0, "Mute Depth", "ms");

}

TwStrumPanelV2::TwStrumPanelV2 (const StrummerContext& context)
    : parameters (context.parameters), controls (*this, context.controls), chords (*this, context),
      patterns (*this, context)
{
    for (const auto& decoration : decorations)
        pictures.emplace_back (getCachedImage (isChinese() ? decoration.chinese : decoration.english),
                               decoration.bounds);

    // The callbacks reach members that are built after controls; they are set here, where all
    // members exist.
    controls.add<FXStateButton> ({ FXSwitch01_png, At::strumMode, "StrumModeToggleC", Param::strumToggle })
        .onParameterChange = [this] { patterns.updateLaneButtons(); };
    controls.add<FXStateButton> ({ StrummerButtonAll_png, At::strumTimeMode, "StrumTimeModeC", Param::strumTimeMode });
    controls.add<FXStateButton> ({ StrummerButtonMute_png, At::releaseMode, "StrumADSRModeC", releaseMode })
        .onParameterChange = [this] { updateReleaseControls(); };

    for (const auto& knob : knobs)
        knob.addTo (controls);

    // The components are kept, knob and number together, so that they can be shown and hidden as a
    // pair.
    bodyResonance = bodyResonanceKnob.addTo (controls);
    muteDepth = muteDepthKnob.addTo (controls);
    // Both pairs must have been added by now. Without this call they would lie on top of each
    // other until the switch is first used.
    updateReleaseControls();

    setSize (wholePage.w, wholePage.h);
}

void TwStrumPanelV2::updateReleaseControls()
{
    // Any mode but 0 shows the mute depth, and 0 the body resonance.
    const auto mutes = parameters.parameterInt (releaseMode) != 0;

    for (auto* control : bodyResonance)
        control->setVisible (! mutes);
    for (auto* control : muteDepth)
        control->setVisible (mutes);
}

void TwStrumPanelV2::editorUpdated (EditorUpdate update)
{
    // A sequencer step comes often and merely moves the light; a new tempo or pattern makes the
    // area show its pattern again. Other news is ignored.
    if (update == EditorUpdate::SequencerStep)
        patterns.followSequencer();
    else if (update == EditorUpdate::TempoChanged || update == EditorUpdate::StrumPatternChanged)
        patterns.showPattern();
}

void TwStrumPanelV2::paint (juce::Graphics& g)
{
    for (const auto& [picture, bounds] : pictures)
        if (g.clipRegionIntersects (bounds))
            drawImageAtHalfSize (g, bounds.x, bounds.y, picture);
}

}
