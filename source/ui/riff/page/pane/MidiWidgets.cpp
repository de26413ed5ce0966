/*
 * Lays out a column of MIDI tools and carries out their buttons as edits of the riff. While the
 * column shows, a timer polls refresh, which takes over the chord block under the play position or
 * hands the choice back to the two chord boxes; showChord lights the result on the circle. The
 * dice pass that chord to generateBar and put the outcome in place of the bar at the play
 * position. Humanize works on the selection, time-stretch on the riff as a whole, and swing goes
 * out through a callback.
 */
#include "ui/riff/page/pane/MidiWidgets.h"

#include "performance/chords/ChordTables.h"
#include "ui/kit/Painting.h"
#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/looks/QvLookAndFeelV1.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/kit/values/BoxRows.h"
#include "ui/riff/page/RiffWordLists.h"
#include "ui/riff/page/pane/RiffGenerator.h"
#include "ui/riff/views/SelectionCommands.h"

namespace norx
{

namespace
{
using namespace BinaryData;

constexpr auto textButton = BlackControlButton01_png;

constexpr ControlSpec rootRow { IconSelection_png, { 27, 157, 60, 26 }, "__RiffRootNote" },
    variationRow { IconSelection_png, { 27, 186, 60, 26 }, "__RiffVelVar" },
    noteNumberRow { IconSelection_png, { 27, 215, 90, 26 }, "__RiffNoteNumber" },
    styleRow { IconSelection_png, { 27, 244, 90, 26 }, "__RiffStyle" },
    chordTypeRow { IconSelection_png, { 27, 273, 109, 26 }, "__RiffScale" },
    diceRow { .picture = RifferDiceDice_png, .bounds { 45, 55, 46, 46 }, .name = "Dice" },
    timeRow { noPicture, { 27, 360, 60, 26 }, "__riffTimeSwing" },
    velocityRow { noPicture, { 27, 389, 60, 26 }, "__riffVelSwing" },
    humanizeRow { textButton, { 44, 421, 90, 20 }, "__riffGenC" },
    factorRow { IconSelection_png, { 27, 476, 60, 26 }, "__RiffTimeStretchFactor" },
    stretchRow { textButton, { 44, 508, 90, 20 } }, swingRow { noPicture, { 27, 563, 60, 26 }, "Swing" },
    quantizeRow { textButton, { 44, 595, 90, 20 }, "__RiffQuanSwing" };

// clang-format off
constexpr ControlSpec iconRows[]
{
    { RiffIconKey_png,     { 0, 157, 26, 26 } },    { RiffIconVelHum_png, { 0, 186, 26, 26 } },
    { RiffIconDensity_png, { 0, 215, 26, 26 } },    { RiffIconStyle_png,  { 0, 244, 26, 26 } },
    { RiffIconScale_png,   { 0, 273, 26, 26 } },
    { RiffIconTimeHum_png, { 0, 360, 26, 26 } },    { RiffIconVelHum_png, { 0, 389, 26, 26 } }
};
// clang-format on

constexpr int widgetSeparators[] {
    // Each line lies one pixel above the row below it, as 156 does for the controls at 157, so
    // rows and lines have to be moved together.
    156, 185, 214, 243, 272, 301, 330, 359, 388, 417, 446, 475, 504, 533, 562, 591, 620
};

constexpr std::pair<const char*, int> widgetHeadings[] { { "__RiffMidiHum", 330 },
                                                         { "__RiffMidiTimeStretch", 446 },
                                                         { "__RiffGridSwing", 533 } };

// The ratio is kept as two integers, so that ticks can be scaled without floating point.
struct StretchFactor
{
    const char* text;
    int numerator, denominator;
};

constexpr StretchFactor stretchFactors[] { { "0.5", 1, 2 }, { "0.75", 3, 4 }, { "2/3", 2, 3 },
                                           { "4/3", 4, 3 }, { "3/2", 3, 2 },  { "2", 2, 1 } };

// Both are rows counted from 0, so the stretch box opens on "2/3".
constexpr int firstChordType = 18, firstStretchFactor = 2;

/** The places in the riffer's generatorSettings. */
enum { variationSetting, noteNumberSetting, styleSetting };

/** A tool's amount is used up when the tool is applied. */
int takeAmount (juce::Slider& slider)
{
    const auto amount = (int) slider.getValue();
    // Set without a notification, so that the reset doesn't pass for a change by the user.
    slider.setValue (0.0, juce::dontSendNotification);
    return amount;
}

// The greatest tick at which a collected note, a strum block, a chord block or a controller point
// begins, or 0 where there are none. timeStretch uses it to tell how far the riff would reach.
// Points are kept by tick, so the last of each lane is enough; one at tick 3840 counts as 3839.
int findLatestBegin (const QvRiff& riff)
{
    int latest = 0;

    for (const auto& note : riff.collectNotes (true, false, { RiffLane::legato, RiffLane::fx }))
        latest = std::max (latest, note->begin);
    for (const auto& block : riff.getStrumBlocks())
        latest = std::max (latest, block->begin);
    for (const auto& block : riff.getChordBlocks())
        latest = std::max (latest, block->begin);

    for (int lane = 0; lane < ControllerLane::count; ++lane)
        if (const auto& points = riff.getController (lane)->getPoints(); ! points.empty())
            latest = std::max (latest, points.back()->tick - 1);        // a point may lie on the last bar line

    return latest;
}
}

// The boxes and sliders are references to what controls.add returns, so controls has to be
// declared before them. The watcher is the last member: its callback runs refresh, which needs the
// boxes and the circle to exist. The timer then runs ten times a second, and stops when the column
// is hidden.
MidiWidgets::MidiWidgets (RiffEditorContext& editor, std::function<void()> afterEdit,
                          std::function<void (int)> swingQuantize)
    : context (editor), onEdited (std::move (afterEdit)), circle (RiffDiceChordBG_png, RiffDiceNote_png, 12),
      rootBox (controls.add<QvSimpleCustomComboBox> (rootRow)),
      variationBox (controls.add<QvSimpleCustomComboBox> (variationRow)),
      noteNumberBox (controls.add<QvSimpleCustomComboBox> (noteNumberRow)),
      styleBox (controls.add<QvSimpleCustomComboBox> (styleRow)),
      chordTypeBox (controls.add<QvSimpleCustomComboBox> (chordTypeRow)),
      stretchBox (controls.add<QvSimpleCustomComboBox> (factorRow)), timeAmount (controls.add<QvTextSlider> (timeRow)),
      velocityAmount (controls.add<QvTextSlider> (velocityRow)), swingAmount (controls.add<QvTextSlider> (swingRow)),
      screen (*this, [this] (bool showing) {
          refresh();
          showing ? startTimer (100) : stopTimer();
      })
{
    setSize (136, 620);
    controls.addAll<QvSimpleImageComponent> (iconRows);
    addGeneratorControls();

    timeAmount.setRange (0, 100, 1);
    timeAmount.setTextValueSuffix ("ticks");
    velocityAmount.setRange (0, 50, 1);
    swingAmount.setRange (0, 100, 1);

    // Item ids are the row plus 1, as a combo box keeps id 0 for "nothing selected".
    for (const auto& factor : stretchFactors)
        stretchBox.addItem (factor.text, stretchBox.getNumItems() + 1);

    showRow (stretchBox, firstStretchFactor);

    const auto addButton = [this] (const ControlSpec& row, const char* caption, std::function<void()> action) {
        auto& button = controls.add<FXClickTextButton> (row, juce::translate (caption));
        button.setLookAndFeel (&getLookAndFeelV1());
        button.onClick = std::move (action);
    };

    addButton (humanizeRow, "__riffGen", [this] { humanize(); });
    addButton (stretchRow, "__riffTimeStretch", [this] { timeStretch(); });
    // The amount is taken at the click, and the slider is back at 0 by the time the callback runs.
    addButton (quantizeRow, "Quantize", [this, swingQuantize] { swingQuantize (takeAmount (swingAmount)); });
}

void MidiWidgets::addGeneratorControls()
{
    // Its picture is a little wider than the column.
    circle.setTopLeftPosition (-6, 4);
    // Shrinks the circle around x = 68, the middle of the 136 pixel column.
    circle.setTransform (juce::AffineTransform::scale (0.93f, 0.93f, 68.0f, 78.0f));
    addAndMakeVisible (circle);
    controls.add<FXClickButton> (diceRow).onClick = [this] { generate(); };

    rootBox.addItemList (toStringArray (noteNameTable), 1);

    // Types from userType on get no row here; refresh shows a chord of that kind by a text of its
    // own.
    for (int type = 0; type < ChordShape::userType; ++type)
        chordTypeBox.addItem (chordTypes[(size_t) type].label, type + 1);

    showRow (chordTypeBox, firstChordType);
    rootBox.onChange = chordTypeBox.onChange = [this] { showChord(); };

    // The handler writes through a reference into the riffer's settings, so a choice outlives this
    // column and is shown again by the next one. The settings must stay where they are in memory
    // as long as the box can call it.
    const auto keepInRiffer = [this] (juce::ComboBox& box, const juce::StringArray& items, size_t setting) {
        auto& kept = context.riffer.generatorSettings[setting];
        box.addItemList (items, 1);
        showRow (box, kept);
        onRowChosen (box, [&kept] (int row) { kept = row; });
    };

    keepInRiffer (variationBox, toStringArray (generatorVelocityVariations), variationSetting);
    keepInRiffer (noteNumberBox, toStringArray (generatorNoteNumbers), noteNumberSetting);
    keepInRiffer (styleBox, toStringArray (generatorStyles), styleSetting);
    refresh();
}

//==============================================================================
void MidiWidgets::refresh()
{
    // Both exchanges run on every call, before the early return, so that the next poll compares
    // with the state seen by this one.
    const auto block = context.riff.getChordBlockAt (context.playPosition);
    const bool wasFollowing = std::exchange (following, block != nullptr);
    const bool keyChanged = std::exchange (shownKey, context.riff.getKey()) != context.riff.getKey();

    // Under a block, there is work only when the block was just entered or its chord or fingering
    // differs. Elsewhere, there is work only after leaving a block or when the key has changed;
    // without this test each poll would set the root back to that of the key and undo the user's
    // choice.
    if (following ? wasFollowing && chord.sameChord (block->chord) && chord.sameFingering (block->chord)
                  : ! wasFollowing && ! keyChanged)
        return;

    if (following)
    {
        chord = block->chord;
        chord.rebuildNotes();

        // A user chord has no row to select, so the box keeps its earlier row and merely displays
        // "User".
        const bool isUserChord = chord.type >= ChordShape::userType;
        if (! isUserChord)
            showRow (chordTypeBox, chord.type);

        chordTypeBox.setDisplayText (isUserChord ? "User" : chordTypeBox.getText());
        rootBox.setDisplayText (noteNameTable[chord.root]);
    }

    // After leaving a block the root returns to that of the key, while the type box keeps the row
    // it had.
    showRow (rootBox, following ? chord.root : context.riff.getKeyRoot());
    rootBox.setEnabled (! following);
    chordTypeBox.setEnabled (! following);
    showChord();
}

void MidiWidgets::showChord()
{
    // While following, the chord is the block's own and must not be rebuilt from the boxes, which
    // would lose its fingering.
    if (! following)
        chord.set (getRow (chordTypeBox), getRow (rootBox));

    circle.clearSegments();

    for (int pitchClass = 0; pitchClass < 12; ++pitchClass)
        if (chord.pitchClasses[(size_t) pitchClass])
            circle.lightSegment (pitchClass);

    circle.lightSegment (chord.root);           // the last one is the current one
}

//==============================================================================
void MidiWidgets::generate()
{
    // The last poll may be a tenth of a second old. This brings chord and following up to the play
    // position from which the bar is worked out below.
    refresh();

    // The cursor may stand on the last bar line, where no bar begins.
    const int bar = std::min (context.playPosition / context.riffer.getTicksPerBar(), context.riff.getMeasures() - 1);
    // A chord from a block keeps its frets; one from the boxes gets a voicing drawn for it. The
    // velocity variation is the number at the start of the chosen item's text, and 0 if there is
    // none.
    const auto made = generateBar (context.riff, { .chord = chord,
                                                   .chooseVoicing = ! following,
                                                   .style = getRow (styleBox),
                                                   .noteNumber = getRow (noteNumberBox),
                                                   .velocity = context.riffer.getDefaultVelocity(),
                                                   .velocityVariation = variationBox.getText().getIntValue(),
                                                   .bar = bar });
    // Checked before the transaction begins, so that a chord without a sounding string leaves both
    // the old bar and the history alone.
    if (made.notes.empty() && made.strumBlocks.empty())
        return;

    context.commands.beginTransaction ("Dice Generation", true);
    // Emptied first, as the new elements go into the same bar. All three steps belong to one
    // transaction, so one undo brings the old bar back.
    context.commands.clearTickRange (bar);
    context.commands.addNotes (made.notes);
    context.commands.addStrumBlocks (made.strumBlocks);
    onEdited();
}

// The amounts are taken only once something is known to be selected, so a click without a
// selection leaves the sliders as they are. Position and velocity changes share one transaction,
// named after those that apply. Shifted notes may have swapped places, hence the sort of the
// selection at the end.
void MidiWidgets::humanize()
{
    const auto& notes = context.selection.notes.getList();
    const auto& blocks = context.selection.strumBlocks.getList();
    auto& commands = context.commands;

    if (notes.empty() && blocks.empty())
        return;

    const int time = takeAmount (timeAmount), velocity = takeAmount (velocityAmount);

    if (time == 0 && velocity == 0)
        return;

    commands.beginTransaction (
        nameTransaction ("Humanize", { { time != 0, "Positions" }, { velocity != 0, "Velocities" } }), true);
    // clang-format off
    if (time != 0)          commands.humanizeNotePositions (notes, time);
    if (velocity != 0)      commands.humanizeNoteVelocities (notes, velocity);
    if (time != 0)          commands.moveChangeStrumBlocks (blocks, time);
    if (velocity != 0)      commands.changeStrumBlocksValueProperty (blocks, velocity);
    // clang-format on

    context.selection.notes.sort();
}

void MidiWidgets::timeStretch()
{
    // A negative row, for no choice, falls back to the first factor.
    const auto& factor = stretchFactors[std::max (0, getRow (stretchBox))];
    // Where the latest element would begin: 3840 becomes 5760 at 3/2. The product is formed in 64
    // bits and before the division, so that nothing is rounded off early. The range test below
    // concerns factors above 1, since the others move nothing to a later tick.
    const auto latest = (juce::int64) findLatestBegin (context.riff) * factor.numerator / factor.denominator;

    // What lies beyond the last possible bar could never be seen or heard again.
    if (factor.numerator > factor.denominator && ! context.riffer.getGrid().isTickInRange (latest))
        return;

    context.commands.beginTransaction ("Time-Stretch", true);
    // The stretch is the argument, so it runs first, and the riff is then grown by its result.
    // Both lie in the same transaction.
    growRiffToHold (context, context.commands.timeStretch (factor.numerator, factor.denominator));
    onEdited();
}

//==============================================================================
void MidiWidgets::paint (juce::Graphics& g)
{
    g.fillAll (Palette::darkGround);
    g.setColour (juce::Colours::black);

    for (const int y : widgetSeparators)
        g.fillRect (0, y, getWidth(), 1);

    g.setColour (juce::Colours::white);
    g.setFont (getFontForLanguage (mediumFontSpec.createFont()).withHeight (14.0f));

    for (const auto& [key, y] : widgetHeadings)
        g.drawText (juce::translate (key), 6, y, getWidth() - 6, 29, juce::Justification::centredLeft);
}

}
