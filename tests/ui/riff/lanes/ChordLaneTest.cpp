/*
 * Drives the chord lane and its selector with pointer and keys and checks the blocks, the
 * selection and the undo history that result. The bench starts with C, Am and, after a gap,
 * another C. A row of the gesture table holds a name, the input, the undo step expected of it,
 * empty for none, and the blocks as describe writes them, with a star for a selected one. The last
 * test works on chord shapes alone, without a lane.
 */
#include "LaneBench.h"

#include "ui/riff/lanes/ChordComponent.h"
#include "ui/riff/lanes/chords/ChordSelector.h"

namespace norx
{
namespace
{

using Keys = juce::ModifierKeys;

struct ChordBench : RiffBench
{
    ChordBench() : RiffBench (1000, 540)
    {
        // The method show keeps a height that is already set but replaces the width with the
        // riff's, so the 1 does not matter.
        lane.setSize (1, ChordComponent::preferredHeight);
        show (lane);
    }

    juce::Point<int> on (int tick) const { return at (tick, 10); }
    void use (EditTool tool) { context.setForcedTool (tool); }
    void selectFirstTwo() { selection.chordBlocks.addAll ({ { first, second } }); }
    bool selectorIsOpen() const { return ! driver.findAll<ChordSelector>().empty(); }

    /** A text button of the selector. */
    void press (const char* key) { driver.click (driver.find<juce::Button> (juce::translate (key))); }

    /** A button of one of the selector's columns, counted from the left. */
    void choose (int column, int row)
    {
        // The buttons lie 63 pixels apart across and 24 down, from 60, 186 in the selector. Both
        // numbers count from 0, so choose (2, 0) clicks at 186, 186.
        driver.click (driver.find<ChordSelector>().getPosition().translated (60 + 63 * column, 186 + 24 * row));
    }

    juce::String describe() const
    {
        juce::String text;

        for (const auto& b : riff.getChordBlocks())
            text << b->chord.getName() << ":" << b->begin << "-" << b->end << (b->selected ? "* " : " ");

        return text;
    }

    ChordComponent& lane = add<ChordComponent> (page);
    ChordBlockPtr first = putChord (0, 0, 0, 480), second = putChord (1, 9, 480, 960),
                  third = putChord (0, 0, 1440, 2400);
};

// Edits settle on the grid and on the neighbours. A move by 1440 takes Am to 1920-2400 and cuts
// the C there back to 1440-1920; a move by 720 would reach 1680 but ends at the C at 1440. The
// dragged end stops at 1560, a sixteenth after its begin. A split at 1900 goes to 1920, while one
// at 1480 would fall on the begin and does nothing. The pencil fills from the last end at 2400 to
// the bar line at 3840.
TEST (ChordLane, Gestures)
{
    // clang-format off
    checkGestures<ChordBench> ({
        { "a click selects one", [] (auto& t) { t.selectFirstTwo(); t.driver.click (t.on (2000)); },
          "", "C:0-480 Am:480-960 C:1440-2400*" },
        { "Ctrl toggles", [] (auto& t) { t.selectFirstTwo(); t.driver.click (t.on (200), ctrl); },
          "", "C:0-480 Am:480-960* C:1440-2400" },
        { "Shift spans", [] (auto& t) { t.driver.click (t.on (200)); t.driver.click (t.on (2000), shift); },
          "", "C:0-480* Am:480-960* C:1440-2400*" },
        { "marquee", [] (auto& t) { t.selectFirstTwo(); t.driver.drag (t.at (1200, 3), t.at (700, 15)); },
          "", "C:0-480 Am:480-960* C:1440-2400" },
        { "a double click fills the gap", [] (auto& t) { t.driver.doubleClick (t.on (1200)); },
          "Add Chord Block", "C:0-480 Am:480-960 C:960-1440* C:1440-2400" },
        { "the pencil, in the key", [] (auto& t) { t.riff.setKey (16); t.driver.click (t.on (3000), alt); },
          "Add Chord Block", "C:0-480 Am:480-960 C:1440-2400 Em:2400-3840*" },
        { "no room", [] (auto& t) { t.use (EditTool::Draw); t.driver.click (t.on (200)); },
          "", "C:0-480 Am:480-960 C:1440-2400" },
        { "the begin", [] (auto& t) { t.driver.drag (t.on (1448), t.on (100)); },
          "Change Chord Block Begin", "C:0-480 Am:480-960 C:960-2400*" },
        { "the end", [] (auto& t) { t.driver.drag (t.on (2392), t.on (100)); },
          "Change Chord Block End", "C:0-480 Am:480-960 C:1440-1560*" },
        { "a move cuts short what it lands on", [] (auto& t) { t.driver.drag (t.on (700), t.on (2140)); },
          "Move Chord Blocks", "C:0-480 C:1440-1920 Am:1920-2400*" },
        { "and ends at the next", [] (auto& t) { t.driver.drag (t.on (700), t.on (1420)); },
          "Move Chord Blocks", "C:0-480 Am:1200-1440* C:1440-2400" },
        { "held at the start", [] (auto& t) { t.selectFirstTwo(); t.driver.drag (t.on (700), t.on (100)); },
          "", "C:0-480* Am:480-960* C:1440-2400" },
        { "Alt copies", [] (auto& t) { t.selectFirstTwo(); t.driver.drag (t.on (200), t.on (2600), alt); },
          "Copy Move Chord Blocks", "C:0-480 Am:480-960 C:1440-2400 C:2400-2880* Am:2880-3360*" },
        { "a copy that comes home is none", [] (auto& t)
          {
              t.driver.press (t.on (700), alt);
              // The way out would place a copy, but the way back has to leave neither a block nor
              // a step.
              t.driver.dragTo (t.on (1300));
              t.driver.dragTo (t.on (700));
              t.driver.release();
          }, "", "C:0-480 Am:480-960* C:1440-2400" },
        { "pushed together by notes", [] (auto& t)
          {
              t.selectFirstTwo();
              // Opened first, so that the chord move joins the step of the notes. C cannot go
              // before 0 and keeps its length; Am would span 240-720 but may not begin before C
              // ends, which leaves 480-720.
              t.commands.beginTransaction ("Move Notes", true);
              t.lane.moveSelectedChordBlocks (-240, false);
          }, "Move Notes", "C:0-480* Am:480-720* C:1440-2400" },
        { "split", [] (auto& t) { t.driver.click (t.on (1900), alt | ctrl); },
          "Split Chord Block", "C:0-480 Am:480-960 C:1440-1920 C:1920-2400*" },
        { "not at an edge", [] (auto& t) { t.use (EditTool::Split); t.driver.click (t.on (1480)); },
          "", "C:0-480 Am:480-960 C:1440-2400*" },
        { "glue", [] (auto& t) { t.use (EditTool::Glue); t.driver.click (t.on (700)); },
          "Glue Chord Blocks", "C:0-480 Am:480-2400*" },
        { "erase", [] (auto& t) { t.selectFirstTwo(); t.use (EditTool::Erase); t.driver.click (t.on (700)); },
          "Delete Chord Block", "C:1440-2400" },
        { "select the same",
          [] (auto& t) { t.driver.rightClick (t.on (200)); t.user.choose (juce::translate ("__RiffSelChords")); },
          "", "C:0-480* Am:480-960 C:1440-2400*" },
        { "apply to the selection", [] (auto& t)
          {
              t.selectFirstTwo();
              // The clicked Am is the pattern for both selected blocks; the third is not selected
              // and stays C.
              t.driver.rightClick (t.on (700));
              t.user.choose (juce::translate ("__RiffApplyChordsToAllSelected"));
          }, "Update Chords", "Am:0-480* Am:480-960* C:1440-2400" },

        { "Return confirms", [] (auto& t)
          {
              t.driver.doubleClick (t.on (700));
              // Starting from Am, column 0 row 2 sets the root D, column 2 row 0 adds the seventh
              // and column 4 row 5 the bass F: Dm7/F.
              t.choose (0, 2);
              t.choose (2, 0);
              t.choose (4, 5);
              t.driver.moveTo (t.driver.template find<ChordSelector>().getPosition().translated (150, 90));
              t.driver.savePicture ("chord-selector");
              t.driver.pressKey (juce::KeyPress::returnKey);
              EXPECT_FALSE (t.selectorIsOpen());
          }, "Change Chord", "C:0-480 Dm7/F:480-960* C:1440-2400" },
        { "Escape cancels", [] (auto& t)
          {
              t.driver.doubleClick (t.on (700));
              t.choose (0, 2);
              t.driver.pressKey (juce::KeyPress::escapeKey);
              EXPECT_FALSE (t.selectorIsOpen());
          }, "", "C:0-480 Am:480-960* C:1440-2400" },
        { "OK without a change", [] (auto& t) { t.driver.doubleClick (t.on (700)); t.press ("OK"); },
          "", "C:0-480 Am:480-960* C:1440-2400" },
        { "Escape still cancels after a click on another block", [] (auto& t)
          {
              // A page that wants the focus can take it from the selector when the lane is
              // clicked, and Escape has to work even then.
              t.page.setWantsKeyboardFocus (true);      // as the viewer does
              t.driver.doubleClick (t.on (700));
              t.driver.click (t.on (200));
              t.driver.pressKey (juce::KeyPress::escapeKey);
              EXPECT_FALSE (t.selectorIsOpen());
          }, "", "C:0-480* Am:480-960 C:1440-2400" },
        { "a click points the selector at another block", [] (auto& t)
          {
              t.driver.doubleClick (t.on (700));
              t.driver.click (t.on (200));
              // The minor quality goes to the block clicked last, which turns C into Cm and leaves
              // Am alone.
              t.choose (1, 1);
              t.press ("OK");
          }, "Change Chord", "Cm:0-480* Am:480-960 C:1440-2400" },
        { "notes and strums are transposed", [] (auto& t)
          {
              const auto note = t.putNote (1, 3, 0, 240);
              const auto strum = t.putStrum (StrumType::down, 240, 480);
              // Begins at 470, ten ticks before C ends, but counts for the Am at 480, as the note
              // below does, so the transposition must leave both unchanged.
              const auto nextStrum = t.putStrum (StrumType::down, 470, 700);     // a little before their chord
              const auto nextNote = t.putNote (1, 3, 470, 700);
              t.driver.doubleClick (t.on (200));
              t.choose (0, 2);
              t.press ("__ChordTranspose");
              // String 1 is 45 when open, so fret 3 sounds 48, and going from C to D adds 2.
              EXPECT_EQ (note->getMidiNote(), 50);
              EXPECT_EQ (strum->getChord().getName(), "D");
              EXPECT_EQ (nextStrum->getChord().getName(), "Am");
              EXPECT_EQ (nextNote->getMidiNote(), 48);
          }, "Transpose Chord", "D:0-480* Am:480-960 C:1440-2400" } });
    // clang-format on
}

TEST (ChordLane, TheSelectorStaysInViewPlaysAndClosesWithItsBlock)
{
    ChordBench t;
    t.putChord (0, 7, 2400, 3000);
    // The double click adds a block at 3000 and opens its selector. That begin lies at x 760 of
    // 1000, which leaves too little room on the right, so the selector ends where the block
    // begins.
    t.driver.doubleClick (t.on (3400));
    EXPECT_EQ (t.driver.find<ChordSelector>().getRight(), t.on (3000).x);

    t.driver.click (t.driver.find<PlayButton>());
    EXPECT_TRUE (t.riffer.getPreviews().isChordAuditionPlaying());

    // Takes back the added block, the last step in the history. The messages are pumped before
    // looking, so that a selector that closes by a posted message is gone by then.
    t.commands.undo();
    pumpMessages();
    EXPECT_FALSE (t.selectorIsOpen());
}

TEST (ChordChoices, EveryChordThatCanBeClickedHasATypeAndWhatNoLongerFitsGoes)
{
    std::set<int> types;
    // An index of -1 leaves the part out, and a choice that the chord does not allow is skipped,
    // as for a button that cannot be clicked. The order matters, since each check sees the chord
    // as the earlier choices left it.
    const auto tryChoice = [] (ChordShape& chord, ChordPart part, int index) {
        if (index >= 0 && canChooseForChord (chord, part, index))
            chooseForChord (chord, part, index);
    };

    for (int quality = 0; quality < 9; ++quality)
        for (int extension = -1; extension < 4; ++extension)
            for (int alteration = -1; alteration < 8; ++alteration)
            {
                ChordShape chord;
                tryChoice (chord, ChordPart::quality, quality);
                tryChoice (chord, ChordPart::extension, extension);
                tryChoice (chord, ChordPart::alteration, alteration);
                EXPECT_NE (chord.type, ChordShape::userType) << quality << " " << extension << " " << alteration;
                types.insert (chord.type);
            }

    // It is not enough that the types are valid: as many different ones have to turn up as the
    // value of userType.
    EXPECT_EQ ((int) types.size(), ChordShape::userType);

    ChordShape chord;
    chooseForChord (chord, ChordPart::extension, 1);
    chooseForChord (chord, ChordPart::alteration, 7);
    // Going to sus4 has to drop the extension and the alteration chosen before it, or the name
    // would be longer than Csus4.
    chooseForChord (chord, ChordPart::quality, 3);
    EXPECT_EQ (chord.getName(), "Csus4");

    chooseForChord (chord, ChordPart::bass, 7);
    EXPECT_EQ (chord.position, ChordShape::customPosition);
    // Choosing the same bass again takes it back, and the custom position goes with it.
    chooseForChord (chord, ChordPart::bass, 7);
    EXPECT_EQ (std::pair (chord.bass, chord.position), std::pair (0, 0));
}

}
}
