/*
 * Shows the riff editor's options as a column of headings, each with a box or slider below it.
 * showValues fills the controls from the settings and the document; after that, each handler
 * carries a change back. The metronome goes to the document, the other options to the shared
 * settings and, as text, to the stored preferences.
 */
#include "ui/riff/page/pane/RifferOptionPanel.h"

#include "base/ArticulationTables.h"
#include "base/SharedTables.h"
#include "base/files/ConfigStore.h"
#include "ui/kit/Painting.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/kit/values/ComboBoxes.h"
#include "ui/riff/page/BoxItems.h"

namespace norx
{

namespace
{
/** In the order of the controls. */
constexpr Texts headings[] { "Export", "NoteDisp", "Metronome", "MetronomeVel", "CursorMode", "FeedbackOfInfoBar" };
// The handlers and showValues compare with these rows: 1 is staying, and 0 is yes.
constexpr Texts cursorModeKeys[] { "riffMoveToStart", "riffStayAtCurrent" }, yesNoKeys[] { "Yes", "No" };

constexpr ControlSpec boxRow { BinaryData::IconSelection_png };
// A heading and its control take 29 pixels each, including the line above the control or below it.
constexpr int optionHeight = 58;
}

RifferOptionPanel::RifferOptionPanel (RiffEditorContext& editor, DocumentValues& documentValues)
    : context (editor), document (documentValues), exportMode (controls.add<QvSimpleCustomComboBox> (boxRow)),
      noteDisplay (controls.add<QvSimpleCustomComboBox> (boxRow)),
      metronomeSound (controls.add<QvSimpleComboBox> (boxRow)),
      metronomeVelocity (controls.add<QvTextSlider> ({ .name = "metronome velocity" })),
      cursorMode (controls.add<QvSimpleCustomComboBox> (boxRow)),
      infoBarFeedback (controls.add<QvSimpleCustomComboBox> (boxRow))
{
    setOpaque (true);

    // Controls are reached by child index here and in resized, so they must be added in the order
    // of the headings.
    for (int option = 0; option < getNumChildComponents(); ++option)
        getChildComponent (option)->setTitle (juce::translate (headings[option]));

    setTranslatedItems (exportMode, assignmentModeKeys);
    setTranslatedItems (noteDisplay, noteLabelKeys);
    setTranslatedItems (metronomeSound, metronomeSounds, &MetronomeSound::key);
    setTranslatedItems (cursorMode, cursorModeKeys);
    setTranslatedItems (infoBarFeedback, yesNoKeys);
    metronomeVelocity.setRange (0, 127, 1);
    // Runs before the handlers are attached, so that filling in the values isn't stored as a
    // choice.
    showValues();

    onRowChosen (exportMode, [this] (int row) {
        context.settings.riffExportMode = row;
        context.riffer.setExportMode (row);
        // The preference holds a name and not the row, so assignmentModes must be in the same
        // order as the keys shown in the box.
        setPreference ("riffExportMode", assignmentModes[row]);
    });

    onRowChosen (noteDisplay, [this] (int row) {
        context.settings.riffNoteDisplay = row;
        setPreference ("riffNoteDisp", noteLabelKeys[row]);
        context.host.repaintActiveMap();
    });

    // Sound and velocity are set as a pair, so either control sends both. The sound's handler
    // calls this one; a box without a chosen row counts as sound 0.
    metronomeVelocity.onValueChange = [this] {
        document.setMetronome ({ std::max (0, getRow (metronomeSound)), (int) metronomeVelocity.getValue() });
    };
    onRowChosen (metronomeSound, [this] (int) { metronomeVelocity.onValueChange(); });

    onRowChosen (cursorMode, [this] (int row) {
        context.settings.riffStayAtCurrent = row == 1;
        context.riffer.endMode = row == 1 ? QvRiffer::stayAtEnd : QvRiffer::returnToStart;
        // The preference says the opposite of the setting: staying at the end is stored as
        // "false".
        setPreference ("riffAutoBackToStart", row == 1 ? "false" : "true");
    });

    onRowChosen (infoBarFeedback, [this] (int row) {
        context.settings.riffInfoBarFeedback = row == 0;
        setPreference ("riffInfoBarFeedbackEnabled", row == 0 ? "true" : "false");
    });
}

// The reverse of the handlers' mapping; a row changed there has to change here too.
void RifferOptionPanel::showValues()
{
    const auto metronome = document.getMetronome();

    showRow (exportMode, context.settings.riffExportMode);
    showRow (noteDisplay, context.settings.riffNoteDisplay);
    showRow (metronomeSound, metronome.sound);
    metronomeVelocity.setValue (metronome.velocity, juce::dontSendNotification);
    showRow (cursorMode, context.settings.riffStayAtCurrent ? 1 : 0);
    showRow (infoBarFeedback, context.settings.riffInfoBarFeedback ? 0 : 1);
}

void RifferOptionPanel::resized()
{
    // Option 2 has its heading at 116 and its control from 146 to 171, between the lines that
    // paint draws at 145 and 174.
    for (int option = 0; option < (int) std::size (headings); ++option)
        getChildComponent (option)->setBounds (2, option * optionHeight + 30, getWidth() - 4, 26);
}

void RifferOptionPanel::paint (juce::Graphics& g)
{
    g.fillAll (Palette::darkGround);
    g.setFont (getFontForLanguage (mediumFontSpec.createFont()).withHeight (14.0f));

    for (int option = 0; option < (int) std::size (headings); ++option)
    {
        const int top = option * optionHeight;

        g.setColour (juce::Colours::black);
        g.fillRect (0, top + 29, getWidth(), 1);
        g.fillRect (0, top + optionHeight, getWidth(), 1);

        g.setColour (juce::Colours::white);
        g.drawText (juce::translate (headings[option]), 6, top, getWidth() - 6, 28, juce::Justification::centredLeft);
    }
}

}
