/*
 * Shows the leading element of the selection in a row of controls, and writes what is changed
 * there back to the riff through the commands, the viewer and its active map. The controls are
 * made once, in the constructor. On each refresh, refreshNoteDetails picks a pane, whose show
 * method fills the controls it needs and returns their places; children without a place are
 * hidden. After an edit, edited() sends the selection's change message, so that the controls are
 * filled anew from the riff. Several controls serve both notes and strum blocks, so each pane has
 * to set their enabled state as well as their value.
 */
#include "ui/riff/page/RiffInfoBar.h"

#include "base/ArticulationTables.h"
#include "base/NoteNames.h"
#include "ui/kit/Painting.h"
#include "ui/kit/buttons/PlainToggles.h"
#include "ui/kit/displays/Indicators.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/riff/maps/RiffMapBase.h"
#include "ui/riff/page/BoxItems.h"
#include "ui/riff/page/RiffWordLists.h"
#include "ui/riff/page/SelectionEdits.h"

namespace norx
{

namespace
{
using namespace BinaryData;
using Property = RiffPropertyId;

// The order matters: the chosen row is written as the property's value, and the value is shown as
// the row.
constexpr Texts legatoKeys[] { "__RiffNoLegato", "__RiffLegatoSlide", "__RiffLegatoHP" };
constexpr Texts legatoNoteKeys[] { "__RiffLegatoSO" };
// Row and strum type are the same number, so these keys can't be reordered alone.
constexpr Texts strumTypeKeys[] { "__strumDn", "__strumUp", "__strumMute2", "__strumMute1" };

// These three leave the bounds empty, since refreshNoteDetails places the controls.
constexpr ControlSpec box (const char* tooltip) { return { IconSelection_png, {}, tooltip }; }
constexpr ControlSpec number (const char* tooltip) { return { noPicture, {}, tooltip }; }
constexpr ControlSpec named (Picture picture, const char* name) { return { .picture = picture, .name = name }; }

// Without notification, or showing a value would run onValueChange and count as an edit.
void showValue (juce::Slider& slider, double value) { slider.setValue (value, juce::dontSendNotification); }

/** The box counts the strings as guitarists do, from the highest. */
constexpr int flipString (int stringOrRow) { return numRiffStrings - 1 - stringOrRow; }
}

// The references are bound to what controls.add returns. Members are initialised in the order of
// their declaration, so controls must stay declared before them, and context before the position
// editors.
RiffInfoBar::RiffInfoBar (RiffViewer& view)
    : viewer (view), context (view.getContext()), title (named (noPicture, "riffName")),
      beginEditor (context.riffer, NotePositionEditor::Kind::noteStart),
      endEditor (context.riffer, NotePositionEditor::Kind::noteEnd),
      pointEditor (context.riffer, NotePositionEditor::Kind::controllerPoint),
      noteOnIcon (controls.add<QvSimpleImageComponent> ({ RiffIconNoteOn_png })),
      noteOffIcon (controls.add<QvSimpleImageComponent> ({ RiffIconNoteOff_png })),
      pitchIcon (controls.add<QvSimpleImageComponent> ({ RiffIconPitch_png })),
      velocityIcon (controls.add<QvSimpleImageComponent> ({ RiffIconVel_png })),
      offVelocityIcon (controls.add<QvSimpleImageComponent> ({ RiffIconVelOff_png })),
      stringIcon (controls.add<QvSimpleImageComponent> ({ RiffIconString_png })),
      gradientIcon (controls.add<QvSimpleImageComponent> ({ RiffIconGradient_png })),
      strumTimeIcon (controls.add<QvSimpleImageComponent> ({ TabIconStrumTime_png })),
      pitchBox (controls.add<QvSimpleCustomComboBox> (box ("RiffNotePitch"))),
      strumTypeBox (controls.add<QvSimpleCustomComboBox> (box ("RiffStrumType"))),
      articulationBox (controls.add<QvSimpleCustomComboBox> (box ("RiffNoteArt"))),
      fxBox (controls.add<QvSimpleCustomComboBox> (box ("RiffNoteArt"))),
      legatoBox (controls.add<QvSimpleCustomComboBox> (box ("RiffNoteLeg"))),
      legatoNoteBox (controls.add<QvSimpleCustomComboBox> (box ("RiffNoteLeg"))),
      curveBox (controls.add<QvSimpleCustomComboBox> (named (IconSelection_png, "ccCurve"))),
      stringBox (controls.add<QvSimpleComboBox> (box ("RiffNoteString"))),
      laneBox (controls.add<QvSimpleComboBox> (named (IconSelection_png, "ccLane"))),
      velocity (controls.add<QvTextSlider> (number ("__RiffVel"))),
      offVelocity (controls.add<QvTextSlider> (number ("__RiffOffVel"))),
      gradient (controls.add<QvTextSlider> (number ("RiffStrumVelGradient"))),
      strumTime (controls.add<QvTextSlider> (number ("RiffStrumTime"))),
      pointValue (controls.add<QvTextSlider> (named (noPicture, "ccValue"))),
      releaseButton (controls.add<QvSimpleStateButton> ({ StrummerButtonMute_png, {}, "RiffStrumRelType" }))
{
    setWantsKeyboardFocus (true);       // from a chosen position, when a number beside it is used

    title.setJustificationType (juce::Justification::centred);
    title.setColour (juce::Label::textColourId, juce::Colours::white);
    // The title covers the whole bar, so clicks have to pass through it.
    title.setInterceptsMouseClicks (false, false);
    addAndMakeVisible (title);

    // The boxes are filled before their handlers are connected.
    fillBoxes();
    connectPositions();
    connectBoxes();
    connectSliders();
}

// Fills the lists that stay the same. Those of pitchBox and articulationBox depend on the element
// shown and are made in showPitch and showArticulation.
void RiffInfoBar::fillBoxes()
{
    setTranslatedItems (fxBox, fxNoiseNames, &ArticulationName::key);
    setTranslatedItems (legatoBox, legatoKeys);
    setTranslatedItems (legatoNoteBox, legatoNoteKeys);
    setTranslatedItems (strumTypeBox, strumTypeKeys);
    setTranslatedItems (curveBox, curveTypeKeys);

    articulationBox.setDisplayText (juce::translate ("__articulationLegato"));
    legatoBox.setDisplayText (juce::translate (legatoKeys[0]));

    for (int id = 1; id <= numRiffStrings; ++id)
        stringBox.addItem (juce::String (id), id);

    // The ids start at 1, because a ComboBox keeps 0 for no selection.
    for (int lane = 0; lane < ControllerLane::count; ++lane)
        laneBox.addItem (getControllerLaneName (lane), lane + 1);

    // The box only tells which lane the point is in. It has no handler.
    laneBox.setEnabled (false);
}

//==== editing
void RiffInfoBar::connectPositions()
{
    describeControl (beginEditor, juce::translate ("NoteBeginEd"));
    describeControl (endEditor, juce::translate ("NoteEndEd"));

    // The editors start hidden and appear when a pane gives them a place. The move function
    // decides what an edited position does to the selection.
    const auto connect = [this] (NotePositionEditor& editor, int (*move) (RiffEditorContext&, int)) {
        addChildComponent (editor);
        editor.onSeparateEdit = [this] { context.commands.beginTransaction ({}, true); };

        // Hands the editor the tick that move returned, which need not be the wanted one.
        editor.onEdit = [this, move] (int wanted) {
            const int tick = move (context, wanted);

            // Only a moved beginning scrolls the map. Changes to an end or to controller points
            // leave the view where it is.
            if (move == moveSelectionTo)
                viewer.activeMap().ensureTickVisible (tick);

            edited();
            return tick;
        };
    };

    connect (beginEditor, moveSelectionTo);
    connect (endEditor, moveSelectionEndTo);
    connect (pointEditor, moveSelectedPointsTo);
}

void RiffInfoBar::connectBoxes()
{
    // Every box gets the same ending: the edit first, then edited(), so that the refresh finds the
    // riff as changed. The edit is captured by value, since the handler outlives this method.
    const auto connect = [this] (juce::ComboBox& list, std::function<void (int)> edit) {
        onRowChosen (list, [this, edit] (int row) {
            edit (row);
            edited();
        });
    };

    // Builds a handler that sets one property of the whole selection to the row number, within a
    // transaction of its own. Only the strum type is also played, as the other properties set this
    // way are no strum choice to be heard here.
    const auto setting = [this] (Property property, const char* transaction) {
        return [this, property, transaction] (int row) {
            context.commands.beginTransaction (transaction, true);
            viewer.activeMap().setSelectionProperty (property, row);

            if (property == Property::strumType)
                auditionStrumBlock();
        };
    };

    // showPitch selects the row of the fret or, for a natural harmonic, of its pitch lane. Either
    // row is passed on as the fret property.
    connect (pitchBox, setting (Property::fret, "Change Note's Pitch"));
    connect (fxBox, setting (Property::fxArticulation, "Change Note's Articulation"));
    connect (legatoBox, setting (Property::legato, "Change Note's Legato Type"));
    connect (legatoNoteBox, setting (Property::legatoType, "Change Legato Note's Type"));
    connect (strumTypeBox, setting (Property::strumType, "Change Strum Type"));
    connect (articulationBox, [this] (int row) { changeArticulation (row); });
    // The row counts from the highest string, so it is turned into the riff's own string number
    // first.
    connect (stringBox, [this] (int row) { moveSelectionToString (context, flipString (row)); });

    connect (curveBox, [this] (int row) {
        // The lane is read when the row is chosen. It is the lane from which refreshNoteDetails
        // takes the point shown, so points selected in other lanes keep their curve.
        const int lane = context.getCurrentLane();
        context.commands.beginTransaction ("Change " + getControllerLaneName (lane) + " CC Curve Type", true);
        context.commands.changeCCPointsCurve (lane, context.selection.pointsOfLane (lane).getList(), row);
    });

    // Release type 1 is the pressed button and 0 the other, just as showStrumBlock reads it back.
    releaseButton.onClick = [this] {
        context.commands.beginTransaction ("Change Strum Release Type", true);
        context.commands.setStrumBlocksEnum (context.selection.strumBlocks.getList(), Property::strumReleaseType,
                                             releaseButton.getToggleState() ? 1 : 0);
        edited();
    };
}

void RiffInfoBar::connectSliders()
{
    // A drag opens one transaction without a name, then calls change for each new value. The
    // refresh waits for the end of the drag.
    const auto connect = [this] (QvTextSlider& slider, std::function<void (int)> change) {
        slider.onDragStart = [this] { context.commands.beginTransaction ({}, true); };
        slider.onValueChange = [&slider, change] { change ((int) slider.getValue()); };

        slider.onDragEnd = [this, &slider] {
            // Off-velocity and controller value aren't in the strum pane, so changing them gives
            // no strum to hear. The other sliders play the block once, when the drag is over.
            if (&slider != &offVelocity && &slider != &pointValue)
                auditionStrumBlock();

            edited();
        };
    };

    const auto connectProperty = [&] (QvTextSlider& slider, Property property, const char* transaction) {
        connect (slider, [this, property, transaction] (int value) {
            // The name is given here, with each value, as the transaction opened at the drag's
            // start has none.
            context.commands.restartTransaction (transaction);
            viewer.activeMap().setSelectionProperty (property, value);
        });
    };

    // These ranges are fixed, unlike that of pointValue, which showPoint takes from the point's
    // lane.
    velocity.setRange (0, 127, 1);
    offVelocity.setRange (0, 127, 1);
    gradient.setRange (-100, 100, 1);
    strumTime.setRange (0, 1000, 1);
    strumTime.setTextValueSuffix ("ms");

    connectProperty (offVelocity, Property::offVelocity, "Change Note Off-Velocity");
    connectProperty (strumTime, Property::strumTime, "Update Selected Strum's Time");
    connectProperty (gradient, Property::strumVelocityVariance, "Update Selected Strum's Velocity Gradient");

    connect (pointValue, [this] (int value) { viewer.setSelectedControllerValue ((float) value); });

    // A note is played at each new value, but only if feedback is on and no strum block comes
    // first. A block is left to the end of the drag.
    connect (velocity, [this] (int value) {
        viewer.setSelectedVelocity (value);

        if (const auto note = context.selection.notes.getFirst();
            note != nullptr && context.settings.riffInfoBarFeedback && ! context.selection.strumBlockComesFirst())
            viewer.activeMap().auditionNote (note);
    });
}

// Sets the articulation of the selection and keeps the release type of its strum blocks in line
// with it.
void RiffInfoBar::changeArticulation (int articulation)
{
    // Taken before the change, because the old articulation decides which blocks need a new
    // release type.
    const auto blocks = context.selection.strumBlocks.getList();
    const bool toPalmMute = articulation == RiffArticulation::palmMute;

    // A palm-muted strum is always released muted, and ceases to be with the palm mute.
    auto released = blocks;

    // With one palm-muted and one other block selected, choosing another articulation resets only
    // the first one's release type to 0. Choosing the palm mute sets both to 1.
    if (! toPalmMute)
        std::erase_if (released, [] (auto& block) { return block->getArticulation() != RiffArticulation::palmMute; });

    // clang-format off
    context.commands.beginTransaction (nameTransaction ("Change", { { ! context.selection.notes.isEmpty(), "Note" },
                                                                    { ! blocks.empty(), "Strum" } })
                                         + " Articulation", true);
    // clang-format on
    viewer.activeMap().setSelectionProperty (Property::articulation, articulation);

    // The blocks keep their articulation in that case, so their release type has to stay as well.
    if (articulation != RiffArticulation::naturalHarmonic)      // which strums don't take
        context.commands.setStrumBlocksEnum (released, Property::strumReleaseType, toPalmMute ? 1 : 0);

    auditionStrumBlock();
}

// Plays the earliest selected block. It stays silent without a block, with feedback off or with
// audition off.
void RiffInfoBar::auditionStrumBlock()
{
    if (const auto block = context.selection.earliestStrumBlock();
        block != nullptr && context.settings.riffInfoBarFeedback && context.isAuditionOn())
        viewer.activeMap().auditionStrumBlock (*block);
}

/** The controls show the riff again, also where it took nothing of what was chosen. */
void RiffInfoBar::edited() { context.selection.sendChangeMessage(); }

//==== showing
void RiffInfoBar::refreshTitle()
{
    const auto name = context.riff.name.isEmpty() ? TRANS ("__riffUntitledName") : context.riff.name;
    // The asterisk marks a riff with unsaved changes.
    const auto text = context.riff.isSaved() ? name : name + "*";

    // Spares the making of a font and a repaint when nothing has changed.
    if (text == title.getText())
        return;

    title.setText (text, juce::dontSendNotification);
    // The name's own characters choose the font: ideographs need the Chinese one in whatever
    // language the program runs.
    title.setFont (
        (containsCjkIdeograph (name.toRawUTF8()) ? bodyFontSpecChinese.createFont() : getFontForLanguage ({}))
            .withHeight (18.0f));
}

void RiffInfoBar::refreshNoteDetails()
{
    // Only points in the current lane count. With a note and such a point selected, the note is
    // shown while noteMapsTakeArrowKeys is true, and the point otherwise. Among notes and strum
    // blocks, strumBlockComesFirst decides.
    const auto& selection = context.selection;
    const auto* leader = selection.findLeadingElement();
    const auto point = selection.pointsOfLane (context.getCurrentLane()).getFirst();

    // Where both are selected, the pane that was used last decides.
    const auto places = point != nullptr && (leader == nullptr || ! context.noteMapsTakeArrowKeys) ? showPoint (*point)
                      : selection.strumBlockComesFirst() ? showStrumBlock (*selection.earliestStrumBlock())
                      : leader != nullptr                ? showNote (*selection.notes.getFirst())
                                                         : Places();

    // The panes choose only x and width. All controls share the same top and height.
    for (const auto& place : places)
        place.control.setBounds (place.x, 7, place.width, 26);

    // Goes through all children, so what the last pane showed disappears without being named. A
    // child added to the bar stays hidden until a pane lists it. The title is the exception: it
    // shows when there are no places.
    for (auto* child : getChildren())
    {
        const auto isThis = [child] (const Place& place) { return &place.control == child; };
        child->setVisible (child == &title ? places.empty() : std::ranges::any_of (places, isThis));
    }
}

RiffInfoBar::Places RiffInfoBar::showPoint (const ControlPoint& point)
{
    // The point's lane must exist in the riff, as the result is used without a test.
    const auto& lane = *context.riff.getController (point.laneIndex);

    pointEditor.setPosition (point.tick);
    showRow (laneBox, point.laneIndex);
    // The range comes before the value, because a slider limits its value to the range it has:
    // after a lane that ends at 1, a value of 64 would show as 1.
    pointValue.setRange (lane.minValue, lane.maxValue, 1);
    showValue (pointValue, point.value);
    // Two rows are enough: 0 for a step and 1 for whatever else the type may be.
    showRow (curveBox, point.curveType == ControlPoint::step ? 0 : 1);

    // Groups lie 10 pixels apart: the editor ends at 27 + 120 = 147, so the lane box starts at
    // 157.
    return { { noteOnIcon, 0, 26 },
             { pointEditor, 27, 120 },
             { laneBox, 157, 100 },
             { pointValue, 267, 60 },
             { curveBox, 337, 100 } };
}

// The type of the second parameter follows from the first and isn't deduced, which lets callers
// pass a braced list.
static void append (auto& places, const std::remove_reference_t<decltype (places)>& more)
{
    std::ranges::copy (more, std::back_inserter (places));
}

// Begin, end and velocity have the same places for all kinds of note. The pitch would lie between
// 314 and 401, and that gap stays empty for notes without one.
RiffInfoBar::Places RiffInfoBar::showNote (const QvRiffNote& note)
{
    beginEditor.setPosition (note.begin);
    endEditor.setPosition (note.end);
    showValue (velocity, note.velocity);

    // clang-format off
    Places places { { noteOnIcon, 0, 26 },      { beginEditor, 27, 120 },
                    { noteOffIcon, 157, 26 },   { endEditor, 184, 120 },
                    { velocityIcon, 411, 26 },  { velocity, 438, 60 } };
    // clang-format on

    if (const auto* tone = note.asToneNote())
    {
        showPitch (*tone);
        showValue (offVelocity, tone->offVelocity);
        // A note that is reached by legato shows its articulation but doesn't let it be changed.
        showArticulation (tone->articulation, true, ! context.riff.isLegatoFromPrevious (*tone));
        showRow (legatoBox, tone->legato);
        // Natural harmonics take no legato, so the box is locked for them.
        legatoBox.setEnabled (! tone->isNaturalHarmonic());

        // clang-format off
        append (places, { { pitchIcon, 314, 26 },           { pitchBox, 341, 60 },
                          { offVelocityIcon, 508, 26 },     { offVelocity, 535, 60 },
                          { articulationBox, 605, 120 },    { legatoBox, 735, 120 },
                          { stringIcon, 865, 26 },          { stringBox, 892, 60 } });
        // clang-format on
    }
    else if (note.kind == RiffElementKind::fxNote)
    {
        showRow (fxBox, note.propertyValue (Property::fxArticulation));
        places.push_back ({ fxBox, 508, 150 });
    }
    else
    {
        showRow (legatoNoteBox, note.propertyValue (Property::legatoType));
        places.push_back ({ legatoNoteBox, 508, 120 });
    }

    return places;
}

// The strum type box is 60 pixels wider than the pitch box in a note's pane, which moves the
// velocity from 438 to 498.
RiffInfoBar::Places RiffInfoBar::showStrumBlock (const QvRiffStrumBlock& block)
{
    beginEditor.setPosition (block.begin);
    endEditor.setPosition (block.end);
    showRow (strumTypeBox, block.getStrumType());
    showValue (velocity, block.velocity);

    // clang-format off
    Places places { { noteOnIcon, 0, 26 },      { beginEditor, 27, 120 },
                    { noteOffIcon, 157, 26 },   { endEditor, 184, 120 },
                    { pitchIcon, 314, 26 },     { strumTypeBox, 341, 120 },
                    { velocityIcon, 471, 26 },  { velocity, 498, 60 } };
    // clang-format on

    if (block.isStroke())
        return places;

    // A stroke has returned above with the common controls. The rest is for the other blocks.
    showValue (gradient, block.getVelocityVariance());
    showValue (strumTime, block.getStrumTime());
    showArticulation (block.getArticulation(), false, true);
    showRow (legatoBox, block.getLegato());
    // Set even though it is a constant, since showNote may have left the shared box disabled.
    legatoBox.setEnabled (true);
    releaseButton.setToggleState (block.getReleaseType() == 1, juce::dontSendNotification);
    // A palm mute fixes the release type, as changeArticulation sees to, so there is nothing to
    // choose.
    releaseButton.setEnabled (block.getArticulation() != RiffArticulation::palmMute);

    // clang-format off
    append (places, { { gradientIcon, 568, 26 },        { gradient, 595, 60 },
                      { strumTimeIcon, 665, 26 },       { strumTime, 692, 60 },
                      { articulationBox, 762, 120 },    { legatoBox, 892, 120 },    { releaseButton, 1022, 26 } });
    // clang-format on
    return places;
}

void RiffInfoBar::showPitch (const QvRiffToneNote& note)
{
    const auto& riffer = context.riffer;
    const bool harmonic = note.isNaturalHarmonic();

    // The first pitch and the number of rows. An open string at 40 with 24 frets gives (40, 25):
    // the rows run from 40 to 64, and fret 3 is row 3 with pitch 43. For a harmonic the rows are
    // the riff's pitch lanes.
    const auto pitches = harmonic
                           ? std::pair (lowestRiffNote, RiffLane::numPitches)
                           : std::pair (riffer.openStringPitch (note.string), riffer.getMaxFret (note.string) + 1);

    // Filling the list is the costly part, so it is done only when the pair differs from the one
    // listed. The exchange stores the new pair in the same step.
    if (std::exchange (listedPitches, pitches) != pitches)
    {
        pitchBox.clear (juce::dontSendNotification);

        for (int row = 0; row < pitches.second; ++row)
        {
            pitchBox.addItem (getNoteNameWithOctave (pitches.first + row), row + 1);
            pitchBox.setItemEnabled (row + 1, ! harmonic || riffer.isFretPlayable (0, row, true));
        }
    }

    showRow (pitchBox, harmonic ? note.pitchLane : note.fret);
    showRow (stringBox, flipString (note.string));

    // A harmonic leaves enabled only the strings that have one at its pitch; a fretted note
    // enables all again. String 0 has the last id, numRiffStrings.
    for (int string = 0; string < numRiffStrings; ++string)
        stringBox.setItemEnabled (flipString (string) + 1, ! harmonic || hasNaturalHarmonic (string, note.pitchLane));
}

void RiffInfoBar::showArticulation (int articulation, bool withHarmonic, bool enabled)
{
    constexpr int count = (int) std::size (articulationNames);

    // The number of items tells which of the two lists is in the box, so no flag is needed.
    if (articulationBox.getNumItems() != (withHarmonic ? count : count - 1))
    {
        articulationBox.clear (juce::dontSendNotification);

        // The ids follow the full table even when the harmonic is left out, so an articulation has
        // the same id in both lists.
        for (int row = 0; row < count; ++row)
            if (withHarmonic || row != RiffArticulation::naturalHarmonic)
                articulationBox.addItem (juce::translate (articulationNames[row].key), row + 1);
    }

    showRow (articulationBox, articulation);
    articulationBox.setEnabled (enabled);
}

}
