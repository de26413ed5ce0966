#include "ui/performance/strum/PatternArea.h"

#include "base/SharedTables.h"
#include "base/engine/ParameterIndex.h"
#include "performance/generators/StrumGrid.h"
#include "riff/player/QvRiffer.h"
#include "ui/kit/Questions.h"
#include "ui/kit/buttons/ClickButtons.h"
#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/buttons/PlainToggles.h"
#include "ui/kit/values/ComboBoxes.h"
#include "ui/performance/StrummerBounds.h"
#include "ui/performance/strum/StrumPageParts.h"
#include "ui/performance/strum/StrumPatternInserter.h"

namespace norx
{

namespace
{
using namespace BinaryData;
namespace At = StrummerBounds;

constexpr int quantize = "S-SEQ Quantize"_param, timeSignature = "S-SEQ Time Sig"_param;
constexpr int numSignatures = 6;         // the others in the table are the old riff files'
constexpr Palette::Argb ownTempoColour { 0xffeb9b0f };

/** In the order of strumLanes. */
// clang-format off
constexpr Picture lanePictures[]
{
    StrumNoteMuteUp01_png, StrumNoteMuteDown02_png, StrumNoteMuteDown01_png, StrumNoteMute01_png, StrumNoteMute02_png,
    StrumNoteUp01_png, StrumNoteDown02_png, StrumNoteDown01_png,
    StrumNoteStr1_png, StrumNoteStr2_png, StrumNoteStr3_png, StrumNoteStr4_png, StrumNoteStr5_png, StrumNoteStr6_png
};

constexpr Picture slotPictures[]
{
    StrumSEQ01_png, StrumSEQ02_png, StrumSEQ03_png, StrumSEQ04_png,
    StrumSEQ05_png, StrumSEQ06_png, StrumSEQ07_png, StrumSEQ08_png
};

constexpr KnobWithValue swing
{
    { Knob01_png, At::patternKnob (0), "SeqSwingC", "S-SEQ Swing"_param, 1.0, "SEQ Swing" }, At::swingValue, "ticks"
};

constexpr ControlSpec gridKnobs[]
{
    { Knob01_png, At::patternKnob (1), "SeqQuanC",     quantize,      1.0 },
    { Knob01_png, At::patternKnob (2), "SeqTimeSignC", timeSignature, 1.0 }
};
// clang-format on

// The two boxes have no room for an arrow; their look knows them by name.
constexpr ControlSpec quantizeBox { noPicture, At::quantizeBox, "SeqQuanC", quantize, 0.0, "seqQuantizeBox" },
    timeSignatureBox { noPicture, At::timeSignatureBox, "SeqTimeSignC", timeSignature, 0.0, "seqTimeSignatureBox" },
    tempoField { noPicture, At::tempo, "HostBpmC", noParameter, 1.0 },
    velocityField { noPicture, At::defaultVelocity, "SeqDefaultVelC", noParameter, 1.0, "SEQ Default Vel" };

}

PatternArea::PatternArea (juce::Component& pageToFill, const StrummerContext& contextToUse)
    : page (pageToFill), context (contextToUse), controls (page, context.controls),
      numberLabel (addLabel (At::sequenceNumber)), velocityLabel (addLabel (At::velocity)),
      nameLabel (addLabel (At::patternName)), infoLabel (addLabel (At::patternInfo)),
      tempoSlider (controls.add<RowTextSlider> (tempoField)),
      patternWindows (page, context.presets, PresetKind::StrumPattern)
{
    addLaneButtons();

    grid.setTopLeftPosition (At::grid.x, At::grid.y);
    grid.onChange = [this] { showPattern(); };
    page.addAndMakeVisible (grid);

    addSlotsAndSettings();
    addTransport();
    addFileButtons();

    updateLaneButtons();
    updateEditButtons();
    showPattern();
}

FXLabel& PatternArea::addLabel (Bounds bounds)
{
    auto& label = controls.add<FXLabel> ({ noPicture, bounds });
    label.setFont (getStrumPageFont (13.0f));
    label.setJustificationType (juce::Justification::centredLeft);
    return label;
}

void PatternArea::addLaneButtons()
{
    const auto post = [&controller = context.controller] (const QvMidiEvent& e) { controller.postMidiEvent (e); };

    for (int lane = 0; lane < (int) strumLanes.size(); ++lane)
    {
        const auto tooltip = "SeqIconC" + std::to_string (lane + 1);
        const ControlSpec row { lanePictures[lane], At::lane (lane), tooltip.c_str() };
        laneButtons.push_back (&controls.add<QvMIDIClickButton> (row, strumLanes[(size_t) lane].note, post));
    }
}

void PatternArea::addSlotsAndSettings()
{
    const auto show = [this] { showPattern(); };

    for (int slot = 0; slot < (int) std::size (slotPictures); ++slot)
    {
        const auto tooltip = "PatternSwitchC" + std::to_string (slot + 1);
        const ControlSpec row { slotPictures[slot], At::patternSlot (slot), tooltip.c_str(), Param::patternIndex };
        controls.add<QvRadioButton> (row, &slotGroup, slot).onParameterChange = show;
    }

    swing.addTo (controls);
    addGridControls();

    auto& velocity = controls.add<QvTextSlider> (velocityField);
    velocity.setFont (getStrumPageFont (14.0f));
    velocity.setRange (1.0, 127.0, 1.0);
    velocity.setValue (context.editorState.defaultStepVelocity, juce::dontSendNotification);
    velocity.onValueChange = [this, &velocity] { context.editorState.defaultStepVelocity = (int) velocity.getValue(); };
}

void PatternArea::addGridControls()
{
    std::vector<ParameterBinding*> gridControls;
    for (auto* knob : controls.addAll<QvKnob> (gridKnobs))
        gridControls.push_back (knob);
    gridControls.push_back (&controls.add<FXComboBox> (quantizeBox, toStringArray (noteValues)));
    gridControls.push_back (
        &controls.add<FXComboBox> (timeSignatureBox, juce::StringArray (timeSignatures, numSignatures)));

    // What the user sets belongs to the pattern. A host may automate the parameters, too, and changes none.
    for (auto* control : gridControls)
    {
        control->onParameterChange = [this] { showPattern(); };
        control->writeInstead = [this, control, index = control->getParameterIndex()] (float value) {
            context.parameters.setParameterFromControl (index, value, control);
            edit (getSlot(), [&] (auto& pattern) {
                (index == quantize ? pattern.quantize : pattern.timeSignature) =
                    context.parameters.parameterInt (index);
            });
        };
    }
}

void PatternArea::addTransport()
{
    // The sequencer starts and stops on the audio thread, in order with the keys that were played.
    auto& play = controls.add<FXStateButton> ({ RiffButtonPlay_png, At::play, "SeqPlayC", Param::sequencerPlay });
    play.onParameterChange = [this] { updateEditButtons(); };
    play.writeInstead = [this] (float value) {
        ControlMessage message;
        message.type = value > 0.5f ? ControlMessage::Type::SequencerPlayOn : ControlMessage::Type::SequencerPlayOff;
        context.controller.postControlMessage (message);
    };

    controls.add<FXStateButton> ({ RiffButtonTempo_png, At::sync, "SeqSyncC", Param::sequencerSync })
        .onParameterChange = [this] { showPattern(); };

    tempoSlider.setFont (getStrumPageFont (14.0f));
    tempoSlider.showValueWhenDisabled();
    tempoSlider.onValueChange = [this] {
        edit (getSlot(), [this] (auto& pattern) { pattern.tempo = (int) tempoSlider.getValue(); });
    };
}

void PatternArea::addFileButtons()
{
    const auto addButton = [this] (const ControlSpec& row, std::function<void()> action) {
        auto& button = controls.add<FXClickButton> (row);
        button.onClick = std::move (action);
        return &button;
    };

    auto& windows = patternWindows;
    windows.onSaved = [this] { showPattern(); };

    controls.add<QvExportClickButton> ({ TabButtonDrag_png, At::exportPattern, "ExportC" }, context.patternExporter);

    // A key may choose another pattern before the user has answered: of that one nobody was asked.
    addButton ({ TabButtonLoad_png, At::loadPattern, "LoadPatternC" }, [this] {
        patternWindows.confirmDiscard ([this, slot = getSlot()] {
            if (slot == getSlot())
                patternWindows.showBrowser();
        });
    });
    addButton ({ StrummerButtonSave_png, At::savePattern, "SavePatternC" }, [&windows] { windows.showSaveDialog(); });
    addButton ({ RiffButtonPre_png, At::previousPattern, "SeqPrevC" }, [&windows] { windows.step (-1); });
    addButton ({ RiffButtonNext_png, At::nextPattern, "SeqNextC" }, [&windows] { windows.step (1); });
    addButton ({ TabButtonRiffer_png, At::toRiff, "Seq2RiffC" }, [this] { sendToRiff(); });

    auto* clear = addButton ({ StrummerButtonNew_png, At::newPattern, "SeqNewC" }, [this] {
        patternWindows.confirmDiscard ([this, slot = getSlot()] {
            if (! context.strum.getPattern (slot).steps.empty())
                edit (slot, [] (auto& pattern) { pattern.steps.clear(); });
        });
    });
    auto& copy = controls.add<QvPopUpClickButtonV1> ({ StrummerButtonCopy_png, At::copyPattern, "SeqCopyC" },
                                                     QvPopUpClickButtonV1::numberedItems (std::size (slotPictures)));
    copy.setPopupCallback ([this] (int item) {
        if (const int slot = getSlot(); item > 0 && item - 1 != slot)
            patternWindows.confirmDiscard ([this, item, slot] { copyPattern (item - 1, slot); });
    });

    whileStopped = { clear, &copy };
}

//==============================================================================
int PatternArea::getSlot() const { return context.parameters.parameterInt (Param::patternIndex); }

void PatternArea::updateLaneButtons()
{
    for (auto* button : laneButtons)
        button->setEnabled (context.parameters.parameterOn (Param::strumToggle));
}

void PatternArea::updateEditButtons()
{
    for (auto* button : whileStopped)
        button->setEnabled (! context.parameters.parameterOn (Param::sequencerPlay));
}

void PatternArea::showPattern()
{
    const auto slot = getSlot();
    const auto pattern = context.strum.getPattern (slot);
    const auto followsHost = context.parameters.parameterOn (Param::sequencerSync);

    numberLabel.setText ("SEQ#" + juce::String (slot + 1), juce::dontSendNotification);
    nameLabel.setText ((pattern.clean ? "" : "*") + pattern.name, juce::dontSendNotification);
    infoLabel.setText (nameAt (timeSignatures, pattern.timeSignature) + " | " + nameAt (noteValues, pattern.quantize)
                           + " | " + juce::String (pattern.tempo),
                       juce::dontSendNotification);
    infoLabel.setColour (juce::Label::textColourId, followsHost ? juce::Colours::white : juce::Colour (ownTempoColour));

    // A host may be faster than a pattern can be.
    const auto tempo = followsHost ? juce::roundToInt (context.parameters.getHostTempo().bpm) : pattern.tempo;
    tempoSlider.setRange (1.0, std::max (300, tempo), 1.0);
    tempoSlider.dragToEveryValue();
    tempoSlider.setValue (tempo, juce::dontSendNotification);
    tempoSlider.setEnabled (! followsHost);
    describeControl (tempoSlider, followsHost ? TRANS ("HostBpmC") : TRANS ("UserBpmC"));

    grid.fitToSteps();
}

//==============================================================================
void PatternArea::edit (int slot, const std::function<void (QvSEQPattern&)>& change)
{
    auto pattern = context.strum.getPattern (slot);
    change (pattern);
    pattern.clean = false;
    context.strum.editPattern (slot, pattern);
    showPattern();
}

void PatternArea::copyPattern (int from, int to)
{
    context.strum.setPattern (to, context.strum.getPattern (from));
    showPattern();
}

void PatternArea::sendToRiff()
{
    auto& parameters = context.parameters;
    auto& riffer = context.riffer;
    auto& commands = riffer.getEditCommands();

    // clang-format off
    const StrumPatternInserter inserter
    {
        .context = riffer,
        .commands = commands,
        .grid = { nameAt (timeSignatures, parameters.parameterInt (timeSignature)),
                  nameAt (noteValues, parameters.parameterInt (quantize)), 1 },
        .chord = context.strum.getChord (parameters.parameterInt (Param::chordIndex)),
        .strumTime = parameters.parameterInt (Param::strumTime),
        .eachMode = parameters.parameterInt (Param::strumTimeMode) == 1,
        .releaseType = parameters.parameterInt ("S-ADSR Switch"_param)
    };
    // clang-format on

    if (! inserter.fitsRiff())
        return Questions::warn (page, TRANS ("IncompatibleTsAndQuantize"));

    if (parameters.parameterOn (Param::riffPlay))
        parameters.setParameterFromControl (Param::riffPlay, 0.0f, nullptr);

    const auto bar = findFirstFreeBar (riffer.getRiff());
    const auto added = inserter.addPattern (context.strum.getPattern (getSlot()).steps, bar);

    if (const auto needed = std::min (maxRiffMeasures, bar + (added ? inserter.countBars() : 1));
        needed > riffer.getRiff().getMeasures())
    {
        commands.beginTransaction ("Add Pattern", ! added);
        commands.changeMeasures (needed, [&riffer] (int bars) { riffer.setNumberOfMeasures (bars); });
    }

    context.riffPage.showRiffAtBar (bar);
}

}
