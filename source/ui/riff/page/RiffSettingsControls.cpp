/*
 * Connects the controls for sync, tempo, bars, time signature, grid and key with the riff; the
 * controls are added to the page itself. Apart from the grid, which goes straight to the riffer,
 * changes pass through the commands, which get the new value and a setter to apply it with. In the
 * other direction, refresh() reads the riffer and the parameters and shows what they hold, and
 * layOut() moves the controls when the page is arranged.
 */
#include "ui/riff/page/RiffSettingsControls.h"

#include "base/SharedTables.h"
#include "ui/kit/Questions.h"
#include "ui/kit/values/BoxRows.h"
#include "ui/kit/values/ComboBoxes.h"
#include "ui/riff/page/TimeSignatureLabel.h"

namespace norx
{

namespace
{
using namespace BinaryData;

constexpr int syncParameter = "R-Sync Toggle"_param, hostPlayback = "R-Sync Host Playback Toggle"_param;

// Sizes are taken as they stand, but layOut replaces positions: it uses the x of each row except
// the key's, of which it uses the y.
constexpr ControlSpec syncRow { RiffButtonTempo_png, { 788, 0, 26, 26 }, "RiffSync", syncParameter },
    tempoRow { noPicture, { 815, 0, 60, 26 }, "RiffBpm" }, signatureRow { noPicture, { 905, 0, 60, 26 }, "RiffTS" },
    gridRow { IconSelection_png, { 997, 0, 80, 26 }, "RiffQuan" }, barsRow { noPicture, { 19, 0, 60, 26 }, "Measures" },
    keyRow { noPicture, { 0, 57, 60, 26 }, "__riffKey" };

/** Shorter beats are no whole number of ticks. */
constexpr int largestSignatureNumber = 128;
}

RiffSettingsControls::RiffSettingsControls (juce::Component& pageToFill, const RiffPageContext& context,
                                            RiffViewer& view)
    : page (pageToFill), parameters (context.parameters), viewer (view), riffer (context.riffer),
      commands (context.commands), controls (page, context.guitar.controls),
      syncButton (controls.add<FXStateButton> (syncRow)), tempo (controls.add<QvTextSlider> (tempoRow)),
      bars (controls.add<QvTextSlider> (barsRow)), timeSignature (controls.add<TimeSignatureLabel> (signatureRow)),
      gridBox (controls.add<QvSimpleCustomComboBox> (gridRow)), keyBox (controls.add<QvSimpleCustomComboBox> (keyRow))
{
    // The button doesn't write the parameter itself, so that the change runs through the commands.
    syncButton.writeInstead = [this] (float value) { changeSync (value > 0.5f); };
    syncButton.onParameterChange = [this] { viewer.riffSettingsChanged(); };

    tempo.showValueWhenDisabled();
    tempo.onValueChange = [this] {
        commands.restartTransaction ("Change Riffer's Tempo");

        // The slider holds whole numbers. A riff at 119.6 rounds to 120, so a slider at 120 leaves
        // the 119.6 alone instead of writing the rounded tempo over it.
        if (tempo.getValue() != std::round ((double) riffer.getRiff().tempo))
            commands.changeTempo (tempo.getValue(), [&player = riffer] (float bpm) { player.setTempo (bpm); });
    };

    bars.setRange (1, maxRiffMeasures, 1);
    bars.dragToEveryValue();
    bars.onValueChange = [this] {
        commands.restartTransaction ("Change Number Of Bars");
        // The setter captures the riffer and not this, so it doesn't depend on the lifetime of
        // these controls.
        commands.changeMeasures ((int) bars.getValue(), [&player = riffer] (int n) { player.setNumberOfMeasures (n); });
    };

    tempo.onDragStart = bars.onDragStart = [this] { commands.beginTransaction ({}, true); };
    timeSignature.onTextChange = [this] { changeTimeSignature (parseTimeSignatureText (timeSignature.getText())); };

    gridBox.addItemList (toStringArray (gridValues), 1);
    onRowChosen (gridBox, [this] (int row) {
        // The grid is set without a transaction, unlike the other settings.
        riffer.setQuantize (row);
        viewer.riffSettingsChanged();
    });

    keyBox.addItemList (toStringArray (chordRoots), 1);
    onRowChosen (keyBox, [this] (int key) { askAboutKey (key); });
}

void RiffSettingsControls::changeSync (bool on)
{
    const auto setter = [&list = parameters] (bool state) {
        list.setParameterFromControl (syncParameter, state ? 1.0f : 0.0f, nullptr);
    };

    commands.beginTransaction (juce::String ("Change Sync State to ") + (on ? "true" : "false"), true);
    commands.changeSyncState (on, setter);
}

void RiffSettingsControls::changeTimeSignature (TimeSignature wanted)
{
    const auto [numerator, denominator] = wanted;

    // Refuses what is invalid, has a number above 128 or is the signature already in force, which
    // would only add an empty transaction.
    if (isValidTimeSignature (numerator, denominator) && std::max (numerator, denominator) <= largestSignatureNumber
        && wanted != riffer.getTimeSignature())
    {
        commands.beginTransaction ("Change Timesignature to " + wanted.toText(), true);
        commands.changeTimeSignature (numerator, denominator,
                                      [&player = riffer] (int n, int d) { player.setTimeSignature (n, d); });
    }

    // Also after a refusal, as the label still holds the text that was typed.
    viewer.riffSettingsChanged();
}

void RiffSettingsControls::askAboutKey (int key)
{
    // Choosing the present key again asks nothing.
    if (key == riffer.getRiff().getKey())
        return;

    const auto question = juce::MessageBoxOptions()
                              .withIconType (juce::MessageBoxIconType::QuestionIcon)
                              .withTitle (TRANS ("Info"))
                              .withMessage (TRANS ("RiffKeyChange"))
                              .withButton (TRANS ("OK"))
                              .withButton (TRANS ("Cancel"));

    // The answer decides only about the notes: 1 transposes them, while any other changes the key
    // and leaves them where they are.
    Questions::ask (page, question, [this, key] (int answer) { changeRiffKey (key, answer == 1); });
}

void RiffSettingsControls::changeRiffKey (int key, bool transpose)
{
    auto& riff = riffer.getRiff();
    // Read before changeKey overwrites it, since transposing needs both keys. Both steps share one
    // transaction.
    const int oldKey = riff.getKey();

    commands.beginTransaction (transpose ? "Transpose Key" : "Change Key", true);
    commands.changeKey (key, [&riff] (int newKey) { riff.setKey (newKey); });

    if (transpose)
        commands.transposeRiffKey (oldKey, key);

    viewer.reselectAfterUndoRedo();
}

//==============================================================================
void RiffSettingsControls::refresh()
{
    const auto& riff = riffer.getRiff();
    const bool synced = parameters.parameterOn (syncParameter), followsHost = parameters.parameterOn (hostPlayback);

    // Loading a riff sets this parameter without a word to its controls.
    syncButton.setToggleState (synced, juce::dontSendNotification);
    // While the host's playback is followed, sync can't be switched here. Tempo and time signature
    // are locked by either parameter.
    syncButton.setEnabled (! followsHost);

    const auto bpm = std::round ((double) riffer.getTempo());       // a host's may be higher than a riff's
    // A host tempo of 340 widens the range to 340; with a fixed end at 300 the slider would cut
    // it.
    tempo.setRange (1, std::max (300.0, bpm), 1);
    tempo.dragToEveryValue();
    tempo.setValue (bpm, juce::dontSendNotification);
    tempo.setEnabled (! synced && ! followsHost);
    timeSignature.setEnabled (! synced && ! followsHost);

    // A refresh in the middle of typing must not replace the text.
    if (! timeSignature.isBeingEdited())
        timeSignature.setText (riffer.getTimeSignatureText(), juce::dontSendNotification);

    bars.setValue (riff.getMeasures(), juce::dontSendNotification);
    showRow (gridBox, riff.quantize);
    showRow (keyBox, riff.getKey());
}

void RiffSettingsControls::layOut (juce::Point<int> origin)
{
    syncButton.setTopLeftPosition (origin.translated (syncRow.bounds.x, 0));
    tempo.setTopLeftPosition (origin.translated (tempoRow.bounds.x, 0));
    timeSignature.setTopLeftPosition (origin.translated (signatureRow.bounds.x, 0));
    gridBox.setTopLeftPosition (origin.translated (gridRow.bounds.x, 0));

    // These two keep to the page's edges and not to the origin. On a page 1000 wide the key box
    // starts at 930 and, being 60 wide, ends 10 pixels before the edge.
    bars.setTopLeftPosition (barsRow.bounds.x, page.getHeight() - 81);
    keyBox.setTopLeftPosition (page.getWidth() - 70, keyRow.bounds.y);
}

// The box's bounds are in the page's coordinates, so the graphics context has to be the page's.
void RiffSettingsControls::paintFrame (juce::Graphics& g) const
{
    g.setColour (Palette::deepAccent);
    g.drawRect (keyBox.getBounds());
}

}
