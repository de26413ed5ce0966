/*
 * Lets the user build a chord on a private copy, by word buttons or on the chord map. Each change,
 * from either side, ends in showChord, which sets the buttons from the copy, so the buttons hold
 * no state of their own. The block is read when it is set or refreshed and is not written here:
 * the owner takes the chord from the callbacks. The three text buttons, and Return and Escape
 * through them, run their action and then hide the selector.
 */
#include "ui/riff/lanes/chords/ChordSelector.h"

#include "base/Language.h"
#include "base/NoteNames.h"
#include "base/SharedTables.h"
#include "performance/chords/ChordTables.h"
#include "ui/kit/looks/QvLookAndFeelV1.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

namespace
{

struct Column
{
    ChordPart part;
    const char* title;
    int numButtons;
};

// The rows must follow ChordPart, whose number gives the column its x in getCell. The button's row
// is also the index that is chosen. The ninth quality is user: its button can light but is
// disabled, since canChooseForChord refuses it.
constexpr Column columns[] = { { ChordPart::root, "__Root", 12 },
                               { ChordPart::quality, "__ChordType", 9 },
                               { ChordPart::extension, "__ChordExtension", 4 },
                               { ChordPart::alteration, "__ChordAlteration", 8 },
                               { ChordPart::bass, "__ChordBass", 12 } };

constexpr int shadowWidth = 20;
constexpr Bounds placeLabel { 37, 37, 200, 20 };
constexpr ControlSpec textButton { BinaryData::BlackControlButton01_png };

/** Neighbours share their outline. */
juce::Rectangle<int> getCell (ChordPart column, int row) { return { 32 + 63 * (int) column, 174 + 24 * row, 60, 25 }; }

juce::String getCaption (ChordPart part, size_t index)
{
    return part == ChordPart::quality    ? chordQualityLabels[index]
         : part == ChordPart::extension  ? chordExtensionNames[index]
         : part == ChordPart::alteration ? chordAlterationNames[index]
                                         : chordRoots[index];
}

juce::Font getCaptionFont()
{
    return isChinese()                        ? bodyFontSpecChinese.createFont()
         : getLanguage() == Language::english ? baseFontSpec.createFont().withHeight (14.0f)
                                              : createSystemFont ("Calibri", "Regular", 15.0f);
}

}

// The play button keeps a reference to the chord member, so later edits and newly set blocks must
// be written into that same object.
ChordSelector::ChordSelector (RiffEditorContext& context, const ChordBlockPtr& blockToEdit)
    : riffer (context.riffer), chordMap (chord, [this] { return riffer.getOpenStringPitches(); }),
      playButton (riffer.getPreviews(), chord), transposeButton (textButton), okButton (textButton),
      cancelButton (textButton)
{
    chordMap.minimumSoundingStrings = 2;
    chordMap.onChange = [this] {
        bassSwitchedOff = false;
        showChord();
    };
    chordMap.onHover = [this] (int string, int fret, int note) {
        // One negative number among the three is enough to mean no place, and the label is
        // emptied.
        placeUnderMouse = std::min ({ string, fret, note }) < 0
                            ? juce::String()
                            : getStringFretDescription (isChinese(), note, string, fret);
        repaint (placeLabel);
    };

    chordMapViewport.setOpaque (false);
    chordMapViewport.setBounds (37, 52, 303, chordMap.getHeight());
    chordMapScrollBar.setBounds (37, 136, 303, 5);
    chordMapScrollBar.scrollOver (chordMap);
    addAndMakeVisible (chordMapViewport);
    addAndMakeVisible (chordMapScrollBar);

    for (const auto& column : columns)
        for (int row = 0; row < column.numButtons; ++row)
            addChoice (column.part, row, getCaption (column.part, (size_t) row), getCell (column.part, row));

    // A custom position has no button, so none is lit for it. At 25 pixels each from 245, three
    // positions fit before the play button at 320.
    for (int position = 0; position < ChordShape::customPosition; ++position)
        addChoice (ChordPart::position, position, chordPositions[position], { 245 + 25 * position, 37, 20, 20 });

    playButton.setBounds (320, 37, 20, 20);
    addAndMakeVisible (playButton);

    addTextButton (transposeButton, 0, "__ChordTranspose",
                   [this] { juce::NullCheckedInvocation::invoke (onTranspose); });
    // OK hides the selector even if there was nothing to confirm; transposing is reported whether
    // or not the chord has changed.
    addTextButton (okButton, 1, "OK", [this] {
        if (chordChanged())
            juce::NullCheckedInvocation::invoke (onConfirm);
    });
    addTextButton (cancelButton, 2, "Cancel", [] {});

    setWantsKeyboardFocus (true);
    setSize (376, 530);
    // Comes last, because it sets the state of the buttons made above.
    setChordBlock (blockToEdit);
}

void ChordSelector::addChoice (ChordPart part, int index, const juce::String& caption, juce::Rectangle<int> area)
{
    auto button = std::make_unique<SelectorButton> (caption);
    button->setBounds (area);
    button->onClick = [this, part, index] { choose (part, index); };
    addAndMakeVisible (*button);
    choices.push_back ({ part, index, std::move (button) });
}

void ChordSelector::addTextButton (FXClickTextButton& button, int place, const char* key, std::function<void()> action)
{
    button.setButtonText (juce::translate (key));
    button.setLookAndFeel (&getLookAndFeelV1());
    button.setBounds (43 + 100 * place, 473, 90, 20);
    // The action runs before hiding, and is captured by value because the parameter is gone by the
    // time of the click.
    button.onClick = [this, action] {
        action();
        setVisible (false);
    };
    addAndMakeVisible (button);
}

// The block must not be null, as its chord is read at once.
void ChordSelector::setChordBlock (const ChordBlockPtr& newBlock)
{
    block = newBlock;
    refreshFromBlock();
}

// Drops what was chosen since the last refresh.
void ChordSelector::refreshFromBlock()
{
    chord = block->chord;
    bassSwitchedOff = false;
    showChord();
}

void ChordSelector::choose (ChordPart part, int index)
{
    // Must run before the chord changes, as it compares with the old bass. With root 0 and bass 7,
    // a click on 7 gives the bass back to 0 and sets the flag, so button 0 stays dark. A click on
    // 0 then clears the flag and lights it. With bass and root both 0, clicks on 0 just switch the
    // light.
    if (part == ChordPart::bass)
        bassSwitchedOff = index == chord.bass && ! bassSwitchedOff;
    else if (part == ChordPart::root && index != chord.root)
        bassSwitchedOff = false;

    chooseForChord (chord, part, index);
    showChord();
}

void ChordSelector::showChord()
{
    for (const auto& [part, index, button] : choices)
    {
        button->setEnabled (canChooseForChord (chord, part, index));
        // A notification would count as a click and choose again.
        button->setToggleState (index == getChordChoice (chord, part) && ! (part == ChordPart::bass && bassSwitchedOff),
                                juce::dontSendNotification);
    }

    chordMap.updateRowMarkers();
    repaint();
}

juce::String ChordSelector::getSoundingNotes() const
{
    juce::StringArray names;

    // The pitch is the open string's plus the fret: 40 and fret 3 make 43. Strings that don't
    // sound are left out.
    for (const int string : chord.soundingStrings())
        names.add (getNoteNameWithOctave (riffer.openStringPitch (string) + chord.frets[(size_t) string]));

    return names.joinIntoString (" ");
}

void ChordSelector::paint (juce::Graphics& g)
{
    const auto sheet = getLocalBounds().reduced (shadowWidth);
    juce::DropShadow (juce::Colours::black, shadowWidth, {}).drawForRectangle (g, sheet);
    g.setColour (juce::Colour (0xff1e1e1e));
    g.fillRoundedRectangle (sheet.toFloat(), 6.0f);
    g.setColour (Palette::strongOutline);
    g.drawRoundedRectangle (sheet.toFloat().reduced (1.0f), 6.0f, 2.0f);

    g.setColour (juce::Colours::white);
    g.setFont (getCaptionFont());

    for (const auto& column : columns)
        g.drawFittedText (juce::translate (column.title), getCell (column.part, 0).withY (154).withHeight (20),
                          juce::Justification::centred, 1);

    // The middle columns have nine buttons at most, so rows 10 and 11 are free between the twelve
    // of root and bass. The text spans 112 to 264, centred under the extensions.
    const auto drawBetweenColumns = [&] (const juce::String& text, int row, float height) {
        g.setFont (baseFontSpec.createFont().withHeight (height));
        g.drawFittedText (text, getCell (ChordPart::root, row).withX (112).withWidth (152),
                          juce::Justification::centred, 1);
    };

    drawBetweenColumns (chord.getName(), 10, 22.0f);
    drawBetweenColumns (getSoundingNotes(), 11, 14.0f);
}

/** The line reaches into the chord map's upper margin. */
void ChordSelector::paintOverChildren (juce::Graphics& g)
{
    g.setColour (juce::Colours::white);
    g.setFont (getCaptionFont());
    g.drawText (placeUnderMouse, juce::Rectangle<int> (placeLabel), juce::Justification::centredLeft);
}

/** The shadow lets clicks through to the chord lane. */
bool ChordSelector::hitTest (int x, int y) { return getLocalBounds().reduced (shadowWidth).contains (x, y); }

bool ChordSelector::keyPressed (const juce::KeyPress& key)
{
    // Other keys are passed on.
    if (key != juce::KeyPress::escapeKey && key != juce::KeyPress::returnKey)
        return false;

    (key == juce::KeyPress::returnKey ? okButton : cancelButton).triggerClick();
    return true;
}

}
