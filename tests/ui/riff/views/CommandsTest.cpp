#include "ViewerBench.h"

#include "ui/riff/page/SelectionEdits.h"

namespace norx
{

namespace
{

using Names = std::vector<std::string>;

struct Editing : ViewerBench
{
    /** Notes, strums, chords and modulation points; a star marks what is selected. */
    std::string describe() const
    {
        juce::StringArray words;

        const auto add = [&] (const char* kind, const auto& elements) {
            for (const auto& e : elements)
                words.add (kind + juce::String (e->begin) + "-" + juce::String (e->end) + (e->selected ? "*" : ""));
        };

        add ("n", riff.collectNotes (true, true, { RiffLane::legato, RiffLane::fx }));
        add ("s", riff.getStrumBlocks());
        add ("c", riff.getChordBlocks());

        for (const auto& point : riff.getController (modulation)->getPoints())
            words.add ("p" + juce::String (point->tick) + (point->selected ? "*" : ""));

        return words.joinIntoString (" ").toStdString();
    }

    void putOneOfEach()
    {
        putNote (0, 0, 130, 290);
        putStrum (StrumType::down, 490, 850);
        putChord (0, 0, 120, 960);
        putPoint (modulation, 250, 64.0f);
    }

    void press (int code, int modifiers = 0) { EXPECT_TRUE (driver.pressKey (code, modifiers)); }
};

struct RiffViewerCommands : testing::Test, Editing
{
};

}

TEST (RiffViewerKeys, EachEditIsOneNamedStep)
{
    using Key = juce::KeyPress;
    struct Case
    {
        int code, modifiers;
        const char* name;
        const char* result;
    };
    const auto* const before = "n130-290 s490-850 c120-960 p250";

    // clang-format off
    const Case cases[] = {
        { 'x', ctrl, "Cut Notes & Strum & CC & Chords", "" },
        { Key::deleteKey, 0, "Delete Notes & Chords & Strums & CC", "" },
        { Key::backspaceKey, 0, "Delete Notes & Chords & Strums & CC", "" },
        { Key::deleteKey, ctrl, "Clear Riff", "" },
        { Key::backspaceKey, ctrl, "Clear Riff", "" },
        { 'q', 0, "Quantize Note & Strum & CC", "n120-280* s480-840* c120-960* p240*" },
        { 'q', alt, "Quantize Notes & Strum Note Off", "n130-240* s490-840* c120-960* p250*" },
        { 'd', ctrl, "Duplicate Notes & Strum & CC & Chord",
          "n130-290 n970-1130* s490-850 s1330-1690* c120-960 c960-1800* p250 p1090*" },
        { 'v', ctrl, "Paste Notes & Strum & CC & Chord",
          "n10-170* n130-290 s370-730* s490-850 c0-840* c840-960 p130* p250" } };
    // clang-format on

    for (const auto& row : cases)
    {
        SCOPED_TRACE (row.name);
        Editing bench;

        bench.press (row.code, row.modifiers);      // nothing is selected yet
        bench.commands.clearUndoHistory();
        bench.putOneOfEach();
        bench.press ('a', ctrl);
        bench.press ('c', ctrl);

        bench.driver.press (bench.at (3000, bench.loopRow));
        bench.press (row.code, row.modifiers);
        bench.driver.release();
        EXPECT_EQ (bench.getHistory(), Names()) << "while the mouse is held";

        bench.press (row.code, row.modifiers);
        EXPECT_EQ (bench.describe(), row.result);
        EXPECT_EQ (bench.getHistory(), Names { row.name });

        const auto unmarked = [] (const juce::String& text) { return text.removeCharacters ("*"); };
        bench.press ('z', ctrl);
        EXPECT_EQ (unmarked (bench.describe()), before);
        bench.press ('z', ctrl | shift);
        EXPECT_EQ (unmarked (bench.describe()), unmarked (row.result));
    }
}

TEST_F (RiffViewerCommands, DigitsForceTools)
{
    struct Case
    {
        int code;
        EditTool tool;
        bool consumed = true;
    };

    // clang-format off
    const Case cases[] = { { '2', EditTool::Strum }, { '3', EditTool::Split }, { '4', EditTool::Glue },
                           { '1', EditTool::Select }, { '5', EditTool::Erase }, { '0', EditTool::Select, false },
                           { '6', EditTool::Draw }, { Key::numberPad0, EditTool::Draw, false }, { '7', EditTool::Mute },
                           { Key::numberPad9, EditTool::Select, false }, { Key::numberPad5, EditTool::Erase } };
    // clang-format on

    auto told = EditTool::Select;
    viewer.onToolChanged = [&] { told = context.noteTools.getForcedTool(); };

    for (const auto& row : cases)
    {
        EXPECT_EQ (driver.pressKey (row.code), row.consumed) << row.code;
        EXPECT_EQ (told, row.tool) << row.code;
        EXPECT_EQ (context.controllerTools.getCurrentTool(), row.tool) << row.code;
    }
}

TEST_F (RiffViewerCommands, PastesAgainAndGrowsTheRiffInTheSameStep)
{
    putNote (0, 0, 480, 2400);
    press ('a', ctrl);
    press ('x', ctrl);
    driver.click (at (960, playRow));
    press ('v', ctrl);
    driver.click (at (7200, playRow));
    press ('v', ctrl);

    EXPECT_EQ (describe(), "n960-2880 n7200-9120*");
    EXPECT_EQ (riff.getMeasures(), 5);
    EXPECT_GT (viewer.activeMap().getWidth(), getMapArea().getWidth());

    press ('z', ctrl);
    EXPECT_EQ (describe(), "n960-2880");
    EXPECT_TRUE (selection.isEmpty());
    EXPECT_EQ (riff.getMeasures(), 4);
    EXPECT_EQ (viewer.activeMap().getWidth(), getMapArea().getWidth());
}

TEST_F (RiffViewerCommands, NothingBeginsAfterTheLongestRiff)
{
    constexpr int end = 256 * 1920;
    setBars (256);
    putNote (0, 0, end - 700, end - 600);
    putNote (1, 0, end - 300, end - 200);
    press ('a', ctrl);

    press ('d', ctrl);
    EXPECT_EQ (selection.notes.size(), 1);
    press ('d', ctrl);
    press ('d', ctrl);
    EXPECT_EQ (getHistory().size(), 2u);
    EXPECT_EQ (selection.selectionRange(), (TickRange { end - 100, end }));
    EXPECT_EQ (riff.getMeasures(), 256);
}

TEST_F (RiffViewerCommands, PointsAloneArePastedIntoTheCurrentLane)
{
    const auto& bend = riff.getController (ControllerLane::bend)->getPoints();
    putPoint (modulation, 240, 127.0f);
    riff.topSlot = 0;
    press ('a', ctrl);
    press ('c', ctrl);
    press ('v', ctrl);
    ASSERT_EQ (bend.size(), 1u);
    EXPECT_EQ (bend[0]->getPosition(), (ControlValue { 0, 100.0f }));
    EXPECT_TRUE (bend[0]->selected);

    press ('z', ctrl);
    putNote (0, 0, 120, 240);
    press ('a', ctrl);
    press ('c', ctrl);
    press ('v', ctrl);
    EXPECT_EQ (describe(), "n0-120* n120-240 p120* p240");
    EXPECT_TRUE (bend.empty());
}

TEST_F (RiffViewerCommands, StrumsKeepTheLanesOfTheirPoints)
{
    putStrum (StrumType::down, 480, 960);
    putPoint (modulation, 600, 127.0f);
    riff.topSlot = 0;
    press ('a', ctrl);
    press ('c', ctrl);
    press ('v', ctrl);
    EXPECT_TRUE (riff.getController (ControllerLane::bend)->getPoints().empty());
}

TEST_F (RiffViewerCommands, ArrowsAndDeleteWalkAlongALane)
{
    for (const int tick : { 1, 2, 3 })
        putPoint (modulation, tick, 10.0f);

    riff.topSlot = 1;
    context.noteMapsTakeArrowKeys = false;
    press ('a', ctrl);

    const std::pair<int, const char*> steps[] = { { Key::rightKey, "p1 p2 p3*" },
                                                  { Key::rightKey, "p1 p2 p3*" },
                                                  { Key::leftKey, "p1 p2* p3" },
                                                  { Key::deleteKey, "p1 p3*" },
                                                  { Key::leftKey, "p1* p3" } };

    for (const auto& [code, result] : steps)
    {
        press (code);
        EXPECT_EQ (describe(), result);
    }

    change (settings.riffControllerLaneVisible, false);
    EXPECT_TRUE (selection.isEmpty());
}

TEST_F (RiffViewerCommands, SwingAndSliders)
{
    const auto first = putNote (0, 0, 125, 200, 80), second = putNote (1, 0, 355, 400, 60);
    const auto low = putPoint (modulation, 0, 10.5f), high = putPoint (modulation, 480, 20.0f);
    riff.topSlot = 1;
    press ('a', ctrl);

    viewer.quantizeWithSwing (60);
    EXPECT_EQ (std::pair (first->begin, second->begin), std::pair (144, 384));

    for (const int drag : { 0, 1 })
    {
        commands.beginTransaction ({}, true);
        viewer.setSelectedVelocity (85 + drag);
        viewer.setSelectedVelocity (90 + drag);
    }

    commands.beginTransaction ({}, true);
    viewer.setSelectedControllerValue (12.0f);
    viewer.setSelectedControllerValue (15.0f);

    EXPECT_EQ (std::pair (first->velocity, second->velocity), std::pair (91, 71));
    EXPECT_EQ (std::pair (low->value, high->value), std::pair (15.5f, 25.0f));
    EXPECT_EQ (getHistory(), (Names { "Quantize Note & CC", "Change Note Velocity", "Change Note Velocity",
                                      "Change 1.Mod CC Value" }));
}

TEST_F (RiffViewerCommands, StrumsThatMoveWithTheirChordsKeepThem)
{
    selection.chordBlocks.add (putChord (0, 0, 0, 1920));
    putChord (0, 7, 1920, 3840);
    const auto strum = putStrum (StrumType::down, 480, 960);
    selection.strumBlocks.add (strum);
    const auto rows = viewer.activeMap().getRows().boundsOf (*strum);
    const int y = getMapArea().getY() + viewer.activeMap().getY() + rows.getStart() + 30;

    driver.drag (at (720, y), at (2640, y));
    EXPECT_EQ (strum->begin, 2400);
    EXPECT_EQ (riff.getChordBlockAt (2400)->chord.getName(), "C");
    EXPECT_EQ (strum->getChord().getName(), "C");
}

TEST (RiffViewerKeys, WhatIsMovedInTimeGoesAsFarAsItIsSentAndBackAndLeavesTheChords)
{
    using Act = void (*) (Editing&);
    struct Case
    {
        const char* what;
        Act select, go, comeBack;
        const char* result;
    };

    static constexpr Act all = [] (Editing& e) { e.press ('a', ctrl); };
    static constexpr Act right = [] (Editing& e) { e.press (juce::KeyPress::rightKey, shift); };
    static constexpr Act left = [] (Editing& e) { e.press (juce::KeyPress::leftKey, shift); };

    // clang-format off
    const Case cases[] = {
        { "by a key", all, right, left,
          "n250-410* s610-970* s5890-7790* c0-1920* c1920-3840* c3840-5760* c5760-7680* p360* p600* p720*" },
        { "by the position", all, [] (Editing& e) { EXPECT_EQ (moveSelectionTo (e.context, 2030), 2030); },
          [] (Editing& e) { moveSelectionTo (e.context, 130); },
          "n2030-2190* s2390-2750* s7670-9570* c0-1920* c1920-3840* c3840-5760* c5760-7680* p2140* p2380* p2500*" },
        { "by a point's position", all, [] (Editing& e) { EXPECT_EQ (moveSelectedPointsTo (e.context, 2140), 2140); },
          [] (Editing& e) { moveSelectedPointsTo (e.context, 240); },
          "n2030-2190* s2390-2750* s7670-9570* c0-1920* c1920-3840* c3840-5760* c5760-7680* p2140* p2380* p2500*" },
        { "no further than the end", all,
          [] (Editing& e) { EXPECT_EQ (moveSelectedPointsTo (e.context, 7000), 2149); },
          [] (Editing& e) { moveSelectedPointsTo (e.context, 240); },
          "n2039-2199* s2399-2759* s7679-9579* c0-1920* c1920-3840* c3840-5760* c5760-7680* p2149* p2389* p2509*" },
        { "points past another", [] (Editing& e)
          {
              const auto points = e.riff.getController (modulation)->getPoints();
              e.selection.pointsOfLane (modulation).addAll ({ { points[0], points[2] } });
          },
          [] (Editing& e) { right (e); right (e); }, [] (Editing& e) { left (e); left (e); },
          "n130-290 s490-850 s5770-7670 c0-1920 c1920-3840 c3840-5760 c5760-7680 p480* p480 p840*" } };
    // clang-format on

    for (const auto& row : cases)
    {
        SCOPED_TRACE (row.what);
        Editing bench;
        for (const int bar : { 0, 1, 2, 3 })
            bench.putChord (0, 2 * bar, 1920 * bar, 1920 * (bar + 1));

        bench.putNote (0, 0, 130, 290);
        const auto strum = bench.putStrum (StrumType::down, 490, 850);
        bench.putStrum (StrumType::down, 5770, 7670);
        for (const int tick : { 240, 480, 600 })
            bench.putPoint (modulation, tick, 64.0f);
        bench.riff.topSlot = 1;

        row.select (bench);
        const auto before = bench.describe();
        row.go (bench);
        EXPECT_EQ (bench.describe(), row.result);
        EXPECT_EQ (strum->getChord().getName(), "C") << "it plays what it did before";

        bench.commands.beginTransaction ({}, true);
        row.comeBack (bench);
        EXPECT_EQ (bench.describe(), before);
        EXPECT_EQ (strum->getChord().getName(), "C");

        while (bench.commands.undo()) {}
        EXPECT_EQ (bench.describe(), before);
    }
}

TEST_F (RiffViewerCommands, AStrumKeepsAChordOfItsOwnUntilItComesUnderAnother)
{
    const auto strum = putStrum (StrumType::down, 480, 960);
    selection.strumBlocks.add (strum);
    putChord (0, 7, 0, 1920);
    putChord (0, 2, 1920, 3840);

    press (Key::rightKey, shift);
    EXPECT_EQ (strum->getChord().getName(), "C");
    moveSelectionTo (context, 1920);
    EXPECT_EQ (strum->getChord().getName(), "D");
}

TEST (RiffViewerKeys, ChordsAloneMoveWholeAndNoFurtherThanTheRiff)
{
    struct Case
    {
        std::vector<TickRange> chords; // all but the first are selected
        int key;
        const char *once, *twice;
    };
    const int left = juce::KeyPress::leftKey, right = juce::KeyPress::rightKey;

    // clang-format off
    const Case cases[] = {
        { { { 0, 1920 }, { 1920, 3840 }, { 3840, 7680 } }, right,
          "c0-1920 c1920-3840* c3840-7680*", "c0-1920 c1920-3840* c3840-7680*" },
        { { { 7200, 7680 }, { 120, 480 }, { 480, 960 } }, left,
          "c0-360* c360-840* c7200-7680", "c0-360* c360-840* c7200-7680" },
        { { { 0, 480 }, { 480, 960 } }, left, "c0-360 c360-840*", "c0-240 c240-720*" } };
    // clang-format on

    for (const auto& row : cases)
    {
        SCOPED_TRACE (row.once);
        Editing bench;
        for (const auto& span : row.chords)
            if (const auto chord = bench.putChord (0, 0, span.first, span.last); span != row.chords.front())
                bench.selection.chordBlocks.add (chord);

        for (const auto* expected : { row.once, row.twice })
        {
            bench.press (row.key, shift);
            EXPECT_EQ (bench.describe(), expected);
        }
    }
}

TEST_F (RiffViewerCommands, TheOverviewFollowsEveryEditByItself)
{
    const auto note = putNote (0, 5, 480, 960);
    const auto strum = putStrum (StrumType::down, 1920, 2880);
    viewer.riffSettingsChanged();

    const auto takeOverview = [this] {
        pumpMessages();
        const auto picture = driver.takePicture();
        const auto area = driver.find<RiffThumbnail>().getScreenBounds() - viewer.getScreenPosition();
        std::vector<juce::Colour> pixels;

        for (int y = area.getY(); y < area.getBottom(); ++y)
            for (int x = area.getX(); x < area.getRight(); ++x)
                pixels.push_back (picture.getPixelAt (x, y));

        return pixels;
    };

    const auto setNumberOfBars = [this] (int bars) { riffer.setNumberOfMeasures (bars); };

    // clang-format off
    const std::pair<const char*, std::function<void()>> edits[] = {
        { "a note in time",     [&] { commands.moveNotes ({ note }, 480); } },
        { "a note in pitch",    [&] { commands.setNoteFret (note, 17); } },
        { "a strum in time",    [&] { commands.moveStrumBlocks ({ strum }, 480, false); } },
        { "a strum's spread",   [&] { commands.setStrumBlocksValue ({ strum }, RiffPropertyId::strumTime, 800.0f); } },
        { "tempo",              [&] { commands.changeTempo (20, [this] (float bpm) { riffer.setTempo (bpm); }); } },
        { "bars",               [&] { commands.changeMeasures (8, setNumberOfBars); } },
        { "another riff",       [&] { commands.newRiff ({}); } } };
    // clang-format on

    const auto before = takeOverview();

    for (const auto& [what, edit] : edits)
    {
        commands.beginTransaction (what, true);
        edit();
        EXPECT_TRUE (takeOverview() != before) << what;
        commands.undo();
        EXPECT_TRUE (takeOverview() == before) << what;
    }
}

TEST_F (RiffViewerCommands, TheMapsKeysMakeStepsOfTheirOwn)
{
    putNote (0, 3, 130, 290);
    press ('a', ctrl);
    press (Key::upKey);
    press ('q');
    press (Key::upKey);

    const auto history = getHistory();
    ASSERT_EQ (history.size(), 3u);
    EXPECT_EQ (history[0], history[2]);
}

TEST_F (RiffViewerCommands, TheFirstRiffOrMidiFileOfADropIsHandedOn)
{
    const juce::TemporaryFile midi (".mid");
    const auto path = midi.getFile().getFullPathName(), stem = path.dropLastCharacters (4);

    EXPECT_FALSE (viewer.isInterestedInFileDrag ({ stem + ".txt", path }));
    EXPECT_FALSE (viewer.isInterestedInFileDrag ({ stem + ".MID" }));
    viewer.setPlaying (true);
    EXPECT_FALSE (viewer.isInterestedInFileDrag ({ path }));

    juce::File opened;
    viewer.onRiffFileDropped = [&] (const juce::File& file) { opened = file; };
    driver.dropFiles ({ 500, mapRow }, { path });
    EXPECT_EQ (opened, juce::File());
    viewer.setPlaying (false);
    driver.dropFiles ({ 500, mapRow }, { stem + ".tavu", path });
    EXPECT_EQ (opened.getFullPathName(), stem + ".tavu");
}

}
