/*
 * Plays the guitar on the main page with the mouse and with MIDI notes, and checks what the
 * strings, the label, the pegs and the pick make of it. The Guitar fixture opens the editor on
 * samples that sound until they are released, so a string swings until its note is ended. Between
 * an input and its check, play() lets the processor run. The last test fills a PerformanceState by
 * hand instead and reads it through NeckView.
 */
#include "base/engine/KeySwitches.h"
#include "support/ui/OpenEditor.h"
#include "ui/kit/values/Knobs.h"

namespace norx
{
namespace
{
struct Guitar : testing::Test, OpenEditor
{
    Guitar() : OpenEditor (endlessGuitar()) {}

    // Strings are counted from the lowest, the rows of markers the other way round, so string 0
    // lies in row 5. The point is 5 pixels before the end of the fret.
    static juce::Point<int> cell (int string, int fret)
    {
        return { InstrumentBounds::fretEnd[fret] - 5, InstrumentBounds::markerCentre[5 - string][fret] };
    }

    int countSwingingStrings() const
    {
        return (int) std::ranges::count_if (strings, [] (auto* string) { return string->isVibrating(); });
    }

    // This and the strings belong to the open window, so neither may be used after closeEditor().
    NoteLabel& label = driver.find<NoteLabel>();
    const std::vector<QvString*> strings = driver.findAll<QvString>();
};
}

TEST_F (Guitar, TheNeckSoundsAndShowsTheFretThatIsPressedAboveTheCapo)
{
    EXPECT_EQ (label.getText(), "--");
    set (Param::capo, 2);

    driver.press (cell (0, 1));
    play();
    // Fret 1 lies behind the capo at 2, so pressing it gives no note.
    EXPECT_EQ (countSwingingStrings(), 0);
    driver.release();

    driver.press (cell (0, 5));
    const auto sound = play();
    EXPECT_GT (*std::ranges::max_element (sound), 0.0f);
    // The open low string is E1 here, and five frets above it is A1.
    EXPECT_EQ (label.getText(), "String 6, Fret 5, A1");
    EXPECT_TRUE (strings[0]->isVibrating());
    EXPECT_EQ (countSwingingStrings(), 1);

    driver.release();
    play();
    EXPECT_EQ (countSwingingStrings(), 0);
    EXPECT_EQ (label.getText(), "String 6, Fret 5, A1");
}

TEST_F (Guitar, StringsStandStillWhileItIsHiddenAndItCatchesUpAfterwards)
{
    play (noteOn (40));
    EXPECT_EQ (countSwingingStrings(), 1);

    editor->showPage (Page::amp);
    play (noteOn (64));
    EXPECT_EQ (countSwingingStrings(), 0);

    editor->showPage (Page::main);
    // Both notes are still held: 40 from before, and 64, which came while the page was hidden.
    EXPECT_EQ (countSwingingStrings(), 2);
}

TEST_F (Guitar, ANoteThatIsHeldWithTheMouseEndsWithTheWindow)
{
    driver.press (cell (2, 3));
    play();
    ASSERT_EQ (countSwingingStrings(), 1);

    closeEditor();
    play();
    // The button was never released, so it is the closing that has to end the note. The
    // performance is read from the parameters, which outlive the window.
    EXPECT_TRUE (NeckView::read (parameters().performance, parameters()).notes.empty());
}

TEST_F (Guitar, APegTellsItsTuningAndItsTurnCanBeUndoneAfterTheWindowHasClosed)
{
    const auto pegs = driver.findAll<QvTuner>();
    auto& history = processor->getInstrument().riffer.getEditCommands();

    driver.click (*pegs[5]);
    EXPECT_EQ (label.getText(), "String 1, Tune 0, E3");
    EXPECT_FALSE (history.canUndo());

    const auto peg = driver.centreOf (*pegs[0]);
    driver.press (peg);
    driver.dragTo (peg.translated (0, 20));
    // Ten pixels turn the peg by one semitone, and downwards means lower: 20 pixels give -2.
    EXPECT_EQ (parameters().parameterInt (Param::tuner), -2);
    driver.dragTo (peg);
    EXPECT_EQ (parameters().parameterInt (Param::tuner), 0);
    EXPECT_FALSE (history.canUndo());

    driver.dragTo (peg.translated (0, 20));
    driver.dragTo (peg.translated (0, 10));
    driver.release();
    EXPECT_EQ (parameters().parameterInt (Param::tuner), -1);
    EXPECT_EQ (label.getText(), "String 6, Tune -1, D#1");
    EXPECT_TRUE (processor->getInstrument().riffer.isRiffSaved()) << "nobody has touched it";

    closeEditor();
    // The whole drag, with its turns to -2 and back to -1, is a single step. The history belongs
    // to the processor, so it works without a window.
    EXPECT_TRUE (history.undo());
    EXPECT_EQ (parameters().parameterInt (Param::tuner), 0);
    EXPECT_FALSE (history.canUndo());
}

TEST_F (Guitar, ThePickAppearsInStrumModeAndCrossesTheStrings)
{
    EXPECT_TRUE (driver.findAll<QvPick>().empty());
    set (Param::strumToggle, 1);

    const auto& pick = *driver.find<QvPick>().getChildComponent (0);

    for (const auto& [stroke, end] : { std::pair { EditorUpdate::PickMovesUp, juce::Point (11, 0) },
                                       std::pair { EditorUpdate::PickMovesDown, juce::Point (0, 66) } })
    {
        processor->getInstrument().controller.postEditorUpdate (stroke);
        EXPECT_TRUE (waitUntil ([&pick, place = end] { return pick.getPosition() == place; }));
    }

    play (noteOn (StrumKey::downFromBass));
    play();
    driver.savePicture ("guitar-strumming");
}

TEST_F (Guitar, TheViewOfTheNeckKeepsTheHandOnItAndPicksMarkers)
{
    PerformanceState state;
    const auto read = [&] { return NeckView::read (state, parameters()); };

    state.capoPosition = 5;
    // With the capo logic the hand ends 4 frets above the capo, 5 + 4 = 9, and without it 12
    // above, 5 + 12 = 17. At capo 18 that would be 30, which is cut to 22.
    EXPECT_EQ (read().hand.lastFret, 9);
    set (Param::capoLogic, 0);
    EXPECT_EQ (read().hand.lastFret, 17);
    state.capoPosition = 18;
    EXPECT_EQ (read().hand.lastFret, 22);

    auto& note = state.fretboardCells[3][7];
    note.sounding = true;
    note.timeMs = 1000;
    // A note counts as the last one played for less than 60000 ms: 60999 - 1000 = 59999 is in
    // time, 61000 - 1000 = 60000 is too late.
    EXPECT_EQ (read().getLastPlayedString (60999), 3);
    EXPECT_EQ (read().getLastPlayedString (61000), -1);

    using namespace BinaryData;

    for (const auto& [id, marker] : { std::pair { 21, Articulation2PH_png },
                                      { 0, Articulation2SG_png },
                                      { 86, Articulation2Sus_png },
                                      { 6, noPicture },
                                      { -1, noPicture } })
    {
        note.articulationId = id;
        EXPECT_EQ (read().notes.front().marker.index, marker.index) << id;
    }
}

}
