/*
 * Stacks the guitar's parts over a buffered backdrop and keeps them in step with the performance
 * state. An editor update refreshes only the part it concerns, while a change of capo, capo logic
 * or strum mode, or of being on screen, refreshes them together through updateAll. Pegs work the
 * other way round: the value of a turned peg goes to retune, which first sets up the undo
 * transaction and then has the context change the tuning.
 */
#include "ui/guitar/InstrumentBody.h"

#include "base/engine/ParameterIndex.h"
#include "riff/edit/RiffEditCommands.h"
#include "ui/guitar/GuitarKnob.h"
#include "ui/kit/values/Knobs.h"

namespace norx
{
namespace
{
using namespace BinaryData;
namespace At = InstrumentBounds;

// clang-format off
constexpr ControlSpec tunerRows[]
{
    { NORXTuner01_png, At::tuners[0], "tuner6", "Str 6 Tuner"_param, 1.0 },
    { NORXTuner01_png, At::tuners[1], "tuner5", "Str 5 Tuner"_param, 1.0 },
    { NORXTuner01_png, At::tuners[2], "tuner4", "Str 4 Tuner"_param, 1.0 },
    { NORXTuner02_png, At::tuners[3], "tuner3", "Str 3 Tuner"_param, 1.0 },
    { NORXTuner02_png, At::tuners[4], "tuner2", "Str 2 Tuner"_param, 1.0 },
    { NORXTuner02_png, At::tuners[5], "tuner1", "Str 1 Tuner"_param, 1.0 }
};

constexpr ControlSpec attackKnobs[]
{
    { KnobNORX_png, At::attackRatioKnob, "__AtkAccRatio", "M-Pick A Ratio"_param, 0.1 },
    { KnobNORX_png, At::attackHumKnob,   "__AtkAccHum",   "M-Pick A Hum"_param,   0.1 }
};

// These read the same two parameters as the knobs above, so a parameter renamed in one table must
// be renamed in the other.
constexpr ControlSpec attackValues[]
{
    { noPicture, At::attackRatioValue, "__AtkAccRatio", "M-Pick A Ratio"_param, 0.1, "Attack Ratio" },
    { noPicture, At::attackHumValue,   "__AtkAccHum",   "M-Pick A Hum"_param,   0.1, "Attack Hum" }
};
// clang-format on
}

InstrumentBody::Backdrop::Backdrop (bool withBackground)
    : background (getCachedImage (withBackground ? GlobalBGEG01_png : noPicture)),
      body (getCachedImage (NORXBody01_png))
{
    // Only the variant with the background fills its whole area; paint later asks isOpaque to
    // learn which variant this is.
    setOpaque (withBackground);
    setBufferedToImage (true);
    setInterceptsMouseClicks (false, false);
    // Pictures are drawn at half their size, so the body's own width is halved as well when it
    // sets the width.
    setSize (withBackground ? 1280 : body.getWidth() / 2, 455);
}

void InstrumentBody::Backdrop::paint (juce::Graphics& g)
{
    if (isOpaque())
        g.fillAll (juce::Colours::black);       // a scaled picture doesn't quite cover its last column

    drawImageAtHalfSize (g, 0, 0, background);
    drawImageAtHalfSize (g, 0, 0, body);
}

//==============================================================================
InstrumentBody::InstrumentBody (const GuitarViewContext& guitar, bool onMainPage)
    : MultiParametersAutomationControl (guitar.parameters, { Param::capo, Param::capoLogic, Param::strumToggle }),
      context (guitar), backdrop (onMainPage), libraryIndicator ({}, { NORXPickup_png, At::librarySwitch }),
      forcedStringMarker (getCachedImage (StringAssignment_png)),
      headstock (ControlSpec { NORXHead_png, At::headstock }),
      fretBoard ([&controller = guitar.controller] (const auto& command) { controller.postVoiceCommand (command); }),
      controls (*this, guitar.controls)
{
    // The size comes from the backdrop, and the backdrop is added first so that it lies behind
    // everything that follows.
    setSize (backdrop.getWidth(), backdrop.getHeight());
    addAndMakeVisible (backdrop);

    for (int string = 0; string < NeckView::numStrings; ++string)
        addTuner (string);

    // It only displays the library, so it is disabled and lets clicks through.
    libraryIndicator.setEnabled (false);
    libraryIndicator.setInterceptsMouseClicks (false, false);
    addAndMakeVisible (libraryIndicator);

    controls.addAll<QvKnob> (attackKnobs);
    controls.addAll<GuitarKnob> (attackValues);

    addChildComponent (forcedStringMarker);
    addAndMakeVisible (headstock);
    addAndMakeVisible (fretBoard);
    // Added hidden, like the marker: updateAll below decides whether they show.
    addChildComponent (pick);
    noteLabel.setBounds (At::noteLabel);
    addAndMakeVisible (noteLabel);
    updateAll();
}

// The index counts from the lowest string while the parameter names count from the highest: string
// 0 takes the first row, "Str 6 Tuner".
void InstrumentBody::addTuner (int string)
{
    auto& peg = controls.add<QvTuner> (tunerRows[string]);
    // The value takes the way through the riff's commands, which makes the turn undoable together
    // with what it does to the riff.
    peg.writeInstead = [this, string] (float value) { retune (string, (int) value); };

    // The label is set before the owner is told, so a listener already finds the new text there.
    peg.onValueChange = [this, string, &peg] {
        noteLabel.setTuning (string, (int) peg.getValue());
        juce::NullCheckedInvocation::invoke (onTunerUsed);
    };

    // A press alone already names the string in the label and tells the owner, hence the direct
    // call of onValueChange. The tuning is noted first because retune compares each later step
    // with it.
    peg.onDragStart = [this, &peg] {
        context.riffCommands.beginTransaction ({}, true);
        tuningAtPress = (int) peg.getValue();
        peg.onValueChange();
    };
}

void InstrumentBody::retune (int string, int semitones)
{
    // Pressed at 0 and turned to -1, the peg begins a transaction; turned back to 0 in the same
    // drag, it restarts that transaction, and only then is the string set to 0 again.
    constexpr auto transaction = "Change Tuner";

    // A riff's drags take back each step before the next. Here the host would record the way back and forth.
    if (semitones == tuningAtPress)
        context.riffCommands.restartTransaction (transaction);
    else
        context.riffCommands.beginTransaction (transaction);

    context.tuneString (string, semitones);
}

//==============================================================================
void InstrumentBody::editorUpdated (EditorUpdate update)
{
    using enum EditorUpdate;

    // This comes before the test for being on screen, because updateAll doesn't translate tooltips
    // and a hidden guitar would keep the old language.
    if (update == LanguageChanged)
        controls.translateTooltips();

    // Updates that arrive off screen are dropped; the watcher calls updateAll when the guitar
    // appears again. Strokes of the pick missed meanwhile are not replayed.
    if (! screen.isShowing())
        return;

    // The articulation counts as a matter of the neck because the harmonic inlays depend on it.
    if (update == SoundingNotesChanged || update == ArticulationChanged || update == HandPositionChanged)
        updateNeck();
    else if (update == PickMovesUp || update == PickMovesDown || update == StringPlayed)
        movePick (update);
    else if (update == ForcedStringChanged)
        updateForcedStringMarker();
    else if (update == LibraryChanged)
        updateLibraryIndicator();
}

void InstrumentBody::updateAll()
{
    updateNeck();
    updateForcedStringMarker();
    updateLibraryIndicator();
    pick.setVisible (context.parameters.parameterOn (Param::strumToggle));
}

void InstrumentBody::updateNeck()
{
    auto view = NeckView::read (context.parameters.performance, context.parameters);

    // A parameter can change while the guitar is hidden, so updateAll gets here off screen too.
    // Without notes no string is left vibrating, and the label keeps its text.
    if (! screen.isShowing())
        view.notes.clear();             // the strings stand still

    // Notes are ordered by string, then fret, so a chord is represented by its highest sounding
    // string. This has to be read before the view is moved into the neck.
    if (! view.notes.empty())
        noteLabel.setNote (view.notes.back().string, view.notes.back().fret, view.notes.back().pitch);

    fretBoard.show (std::move (view));
}

void InstrumentBody::updateForcedStringMarker()
{
    const int string = context.parameters.performance.forcedString;

    // A riff forces a string for nearly every note: the marker would only flicker.
    const auto isShown =
        juce::isPositiveAndBelow (string, NeckView::numStrings) && ! context.parameters.parameterOn (Param::riffPlay);

    // The string is an index into the six marker heights, so the bounds are only asked for once
    // the range is checked.
    if (isShown)
        forcedStringMarker.setBounds (At::forcedString (string));

    forcedStringMarker.setVisible (isShown);
}

void InstrumentBody::updateLibraryIndicator()
{
    // A negative index leaves the indicator as it was.
    if (const auto index = context.library.getLibraryIndex(); index >= 0)
        libraryIndicator.setIndex (index);
}

void InstrumentBody::movePick (EditorUpdate update)
{
    const auto& parameters = context.parameters;
    // In the mode per string the time is multiplied by the six strings: 20 becomes a stroke of
    // 120. Otherwise the parameter is the whole stroke already.
    const auto isTimePerString = parameters.parameterInt (Param::strumTimeMode) != 0;
    const auto strokeTime = parameters.parameterInt (Param::strumTime) * (isTimePerString ? NeckView::numStrings : 1);

    if (update == EditorUpdate::PickMovesUp)
    {
        pick.strokeUp (strokeTime);
    }
    else if (update == EditorUpdate::PickMovesDown)
    {
        pick.strokeDown (strokeTime);
    }
    else
    {
        const auto view = NeckView::read (parameters.performance, parameters);

        // With no note from the last minute the string is -1, which is no place for the pick, so
        // it stays where it is.
        if (const auto string = view.getLastPlayedString (juce::Time::currentTimeMillis()); string >= 0)
            pick.setPosition (string);
    }
}

}
