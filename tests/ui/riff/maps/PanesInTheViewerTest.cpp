/*
 * Drives the riff viewer with simulated mouse, keys and menu entries, then checks what it paints,
 * what the riff holds and how far the history has moved. Each test runs once per kind of map, on a
 * riff built by the fixture: notes joined by a legato, a mark, chords, a strum and modulation
 * points. Helpers turn a tick plus a note or value into a point on the viewer, which holds only
 * for the current scroll, zoom and lane. The longest test keeps an old picture, repaints just the
 * areas reported dirty and compares that with a full painting.
 */
#include "../DirtyAreas.h"
#include "../views/ViewerBench.h"

#include "ui/riff/lanes/chords/ChordSelector.h"

namespace norx
{
namespace
{

/** Either map with the lanes around it, and something of every kind in them. */
struct PanesInTheViewer : testing::TestWithParam<bool>, ViewerBench
{

    // The member initialisers further down run before this body, so first, middle and mark already
    // exist here.
    PanesInTheViewer()
    {
        first->legato = middle->legato = RiffLegato::slide;
        putNote (1, 5, 3000, 3300);
        putNote (1, 9, 6000, 6300);
        putChord (0, 0, 0, 1920);
        putChord (0, 7, 1920, 3840);
        riff.addNote (mark);

        // The tests find these points again by tick and value, such as (2880, 30) for a drag, so a
        // change here moves their targets too.
        for (const auto& [tick, value] : { std::pair (0, 10), { 960, 100 }, { 2880, 30 }, { 4800, 90 }, { 6720, 50 } })
            putPoint (modulation, tick, (float) value, ControlPoint::curve);

        // True stands for the Roll and false for the Tab, as in the suite's name generator.
        settings.riffStringView = ! GetParam();
        change (settings.riffControllerLaneVisible, true);
        map().setViewPositionY (map().getHeight());
    }

    // The row comes from the note as it is now, so the result is out of date once the note changes
    // lane. The tick is free and may lie outside the note, which gives an empty place in the same
    // row.
    juce::Point<int> on (const NotePtr& note, int tick)
    {
        const auto rows = map().getRows();
        return at (tick, getMapArea().getY() + map().getY() + rows.laneBounds (rows.laneOf (*note)).getStart() + 6);
    }

    // Uses the scale of the current lane, so showSlot has to select the wanted lane first.
    juce::Point<int> inLane (int tick, int value)
    {
        auto& lane = driver.find<ControllerMap>();
        const LaneGeometry geometry (context, context.getCurrentLane(), lane.getHeight());
        return at (tick, lane.getViewport()->getY() + geometry.valueToY ((float) value));
    }

    RiffMapBase& map() { return viewer.activeMap(); }
    juce::Point<int> inChords (int tick) { return at (tick, driver.centreOf (driver.find<ChordComponent>()).y); }
    void showSlot (int slot)
    {
        // Writing the field tells nobody, hence the call to the host after it.
        riff.topSlot = slot;
        context.host.controllerSlotChanged();
    }
    size_t countNotes() const { return riff.collectNotes (true, true).size(); }

    // The base ViewerBench is complete by now, so its helpers can be used in initialisers. The
    // tests rely on the ticks: 2200 lies inside middle, and 1450 is just past its begin.
    ToneNotePtr first = putNote (1, 2, 240, 2000), middle = putNote (1, 7, 1440, 2400);
    NotePtr mark = riffer.makeLegatoNote (0, 80, 480, 960);
    StrumBlockPtr strum = putStrum (StrumType::down, 3840, 4320);
};

INSTANTIATE_TEST_SUITE_P (Both, PanesInTheViewer, testing::Bool(), [] (auto& p) { return p.param ? "Roll" : "Tab"; });

TEST_P (PanesInTheViewer, NothingStaleIsLeftOnTheScreen)
{
    // The component takes ownership of the cached image, so this pointer is never deleted here and
    // is valid only as long as the viewer keeps it.
    auto* const dirty = new DirtyAreas;
    viewer.setCachedComponentImage (dirty);
    auto screen = driver.takePicture();

    // Brings the old picture up to date through the dirty areas alone and compares it with a
    // complete painting. Whatever changed without being reported differs between the two.
    const auto expectFresh = [&] (const char* after) {
        dirty->paintInto (screen, viewer);
        const auto fresh = driver.takePicture();
        // The inner loop counts bytes, not pixels, so each colour channel is compared by itself;
        // with a stride of 4, byte 10 belongs to column 2.
        const juce::Image::BitmapData shown (screen, juce::Image::BitmapData::readOnly),
            wanted (fresh, juce::Image::BitmapData::readOnly);
        // Starts empty, and the union of an empty rectangle with another is the other, so it grows
        // to the bounds of all differing pixels.
        juce::Rectangle<int> stale;

        // The edge of a slanted line comes out a little different under another clip.
        for (int y = 0; y < barRow - 20; ++y)
            for (int x = 0; x < fresh.getWidth() * wanted.pixelStride; ++x)
                if (std::abs (shown.getLinePointer (y)[x] - wanted.getLinePointer (y)[x]) > 24)
                    stale = stale.getUnion ({ x / wanted.pixelStride, y, 1, 1 });

        EXPECT_TRUE (stale.isEmpty()) << after << ": " << stale.toString();
    };

    // Checks the picture while the button is still down, then expects the release to add exactly
    // one history step, and undoes it so that the next drag meets the same riff.
    const auto drag = [&] (const char* what, juce::Point<int> from, int dx, int dy, int keys = 0) {
        const int steps = commands.getHistoryPosition();
        driver.press (from, keys);
        driver.dragTo (from.translated (dx / 2, dy / 2), 1);
        // Painting halfway puts the intermediate state into the old picture. If the second move
        // doesn't report the place it leaves, that state stays visible and the check fails.
        dirty->paintInto (screen, viewer);
        driver.dragTo (from.translated (dx, dy), 1);
        expectFresh (what);
        driver.release();
        EXPECT_EQ (commands.getHistoryPosition(), steps + 1) << what;
        // The areas this changes are painted during the next drag, so traces left by the undo show
        // up there.
        context.host.handleCommand (RiffCommand::undo);
    };

    drag ("a note out of a legato", on (middle, 2200), 300, -42);
    drag ("a note to another string", on (middle, 2200), 0, -22, shift);
    drag ("a copy", on (middle, 2200), 500, 0, alt);
    drag ("a begin", on (middle, 1450), 100, 0);
    // Tick 5000 lies between the notes that end at 3300 and begin at 6000, so nothing is grabbed.
    drag ("a new note", on (middle, 5000), 100, 60, alt);
    drag ("a strum", on (strum->getNotes()[1], 4080), 200, 0);

    showSlot (2);
    drag ("a velocity", inLane (1440, 80), 0, -60);
    drag ("a ramp", inLane (100, 20), 700, -60, alt);

    showSlot (1);
    drag ("a point", inLane (2880, 30), 150, -50);
    drag ("a stroke", inLane (3400, 110), 100, 40, alt);
    // The second point is the one at tick 960; its handle is read from the riff because its place
    // depends on the curve.
    const auto handle = riff.getController (modulation)->getPoints()[1]->handleDisplayPoint();
    drag ("a handle", inLane (handle.tick, (int) handle.value), 60, 20);
    // A frame from tick 2400 to 5200 encloses the points at 2880 and 4800 but not those at 960 and
    // 6720. Being a selection, it bypasses the helper that demands a history step.
    driver.drag (inLane (2400, 120), inLane (5200, 5));
    drag ("two points", inLane (2880, 30), -400, -20);

    driver.click (on (middle, 2200));

    // These build on each other without undo, so the delete has to come last.
    for (const auto& [key, keys] :
         { std::pair (Key::rightKey, shift), { Key::rightKey, ctrl }, { Key::upKey, ctrl }, { Key::deleteKey, 0 } })
    {
        driver.pressKey (key, keys);
        expectFresh ("a key");
    }

    // Undoes everything through the commands, with no input to the viewer; the messages are pumped
    // so that pending updates arrive before the check.
    while (commands.undo()) {}
    pumpMessages();
    expectFresh ("an edit past the viewer");

    driver.moveTo (on (first, 700));
    viewer.setForcedTool (EditTool::Split);
    expectFresh ("the split line");
    // The pointer is at 700 but the line is looked for at 720, so this also checks that it snaps.
    // The same pixel has to change once the tool is gone.
    const auto withLine = driver.takePicture().getPixelAt (on (first, 720).x, getMapArea().getY() + 2);
    viewer.setForcedTool (EditTool::Select);
    EXPECT_NE (driver.takePicture().getPixelAt (on (first, 720).x, getMapArea().getY() + 2), withLine);

    context.playing = true;
    // Setting the flag reports nothing by itself. The full repaint is painted in before the first
    // move, so the check then rests on what playPositionMoved reports.
    viewer.repaint();

    for (const int tick : { 600, 2100, 3900 })
    {
        dirty->paintInto (screen, viewer);
        // The new position has to be in place before the calls, which are given the old one to
        // clear the line there.
        const int old = std::exchange (context.playPosition, tick);
        map().playPositionMoved (old);
        driver.find<ChordComponent>().playPositionMoved (old);
        expectFresh ("playing");
    }

    context.playing = false;
    viewer.repaint();
    dirty->paintInto (screen, viewer);

    // As when a press takes over a number that is still being typed.
    driver.press (at (7600, mapRow), shift);
    // The edit happens while the button is down, and pumping before the release makes the viewer
    // deal with it in that state.
    commands.beginTransaction ("Beside", true);
    commands.moveNotes ({ middle }, 240);
    commands.changeMeasures (9, [this] (int bars) { riffer.setNumberOfMeasures (bars); });
    pumpMessages();
    driver.release();
    expectFresh ("an edit beside a press");
    // The map has to have grown to the nine bars despite the press.
    EXPECT_EQ (map().getWidth(), RiffZoom::margin + juce::roundToInt (map().tickToX (riff.getLengthInTicks())));

    // A key in the middle of a drag is its end.
    showSlot (1);
    selection.notes.selectOnly (middle);
    // With a note and points selected together, dragging a point has to move the note as well.
    selection.pointsOfLane (modulation).addAll (riff.getController (modulation)->getPoints());
    viewer.repaint();
    dirty->paintInto (screen, viewer);
    const int begin = middle->begin;
    driver.press (inLane (2880, 30));
    driver.dragTo (inLane (2880, 30).translated (40, 0));
    driver.holdKeys (alt);
    driver.release();
    // The note stays moved, so the key ended the drag by keeping its result, not by cancelling it.
    EXPECT_GT (middle->begin, begin);
    expectFresh ("a drag that a key ended");
}

TEST_P (PanesInTheViewer, APlayingLegatoMarkKeepsItsIcon)
{
    // Position 900 is inside the mark, which runs from 480 to 960, so it is drawn as playing.
    context.playing = true;
    context.playPosition = 900;
    const auto picture = driver.savePicture (GetParam() ? "playingRoll" : "playingTab");
    float darkest = 1.0f;

    for (int x = 2; x < 12; ++x)
        darkest = std::min (darkest, picture.getPixelAt (on (mark, 480).x + x, on (mark, 480).y).getBrightness());

    // The body has to be white while some pixel near the begin is dark, or the icon would be
    // invisible against it.
    EXPECT_EQ (picture.getPixelAt (on (mark, 800).x, on (mark, 800).y), juce::Colours::white);
    EXPECT_LT (darkest, 0.5f);
}

TEST_P (PanesInTheViewer, TheMenuReachesTheViewersCommands)
{
    // clang-format off
    const std::pair<const char*, size_t> rows[] = {
        { "__RiffDupWin", 5 },  { "__RiffUndo", 4 },    { "__RiffRedo", 5 },    { "__RiffSelAllWin", 5 },
        { "__RiffCopyWin", 5 }, { "__RiffDelWin", 0 },  { "__RiffPasteWin", 5 }, { "__RiffCutWin", 0 },
        { "__RiffPasteWin", 5 }, { "__RiffClrAllWin", 0 } };
    // clang-format on

    driver.click (on (first, 700));

    // The rows form one sequence: duplicating the clicked note turns four into five, undo gives
    // four again, and each later count depends on the rows before it.
    for (const auto& [entry, numNotes] : rows)
    {
        driver.rightClick (at (7600, mapRow));
        user.choose (entry);
        EXPECT_EQ (countNotes(), numNotes) << entry;
    }
}

TEST_P (PanesInTheViewer, EachKeyIsUndoneByItsOpposite)
{
    // The tuple holds copies, so an earlier state can still be compared after middle has changed.
    const auto state = [this] { return std::tuple (middle->begin, middle->string, middle->fret, middle->velocity); };
    driver.click (on (middle, 2200));

    for (const auto& [there, back] : { std::pair (Key::rightKey, Key::leftKey), { Key::upKey, Key::downKey } })
        for (const int keys : { shift, ctrl, ctrl | shift })
        {
            const auto before = state();
            driver.pressKey (there, keys);
            EXPECT_NE (state(), before) << there << " " << keys;
            driver.pressKey (back, keys);
            EXPECT_EQ (state(), before) << back << " " << keys;
        }

    const auto earlier = putNote (1, 7, 960, 1200);
    driver.pressKey (Key::leftKey);
    // Without a modifier the key moves the selection to the note before, rather than moving
    // middle.
    EXPECT_EQ (selection.notes.getList(), NoteList { earlier });

    const auto zoom = context.zoom.get();
    driver.pressKey ('h');
    EXPECT_FLOAT_EQ (context.zoom.get(), zoom * 1.2f);
}

TEST_P (PanesInTheViewer, DragsScrollAtTheEdge)
{
    showSlot (1);
    map().zoomAround (3.0f, 0);

    // These points are computed once, at scroll zero, so each round has to scroll back before the
    // next. Tick 2800 is past the end of first and middle, which makes that drag start on an empty
    // place.
    for (const auto from : { on (first, 700), on (first, 2800), inLane (960, 100), inChords (900) })
    {
        driver.press (from);
        driver.dragTo (from.withX (getMapArea().getRight() + 20));
        driver.release();
        EXPECT_GT (getScroll(), 0) << from.toString();
        map().scrollToX (0);
    }
}

TEST_P (PanesInTheViewer, TheSelectorTakesAFingeringFromItsFretMapAndPopsBackAfterPlaying)
{
    driver.doubleClick (inChords (900));
    auto& selector = driver.find<ChordSelector>();
    const auto before = selector.getChord().frets;
    // The click is given in the fret map's own coordinates and converted, as the driver works in
    // those of the viewer.
    driver.click (viewer.getLocalPoint (&driver.find<QvChordMap>(), juce::Point (160, 14)));
    const auto chosen = selector.getChord().frets;
    EXPECT_NE (chosen, before);

    auto& play = driver.find<PlayButton>();
    driver.click (play);
    EXPECT_TRUE (play.getToggleState());
    // Nothing clicks the button again: it has to pop up by itself as the player runs on.
    EXPECT_TRUE (waitUntil ([&] {
        runPlayer (44100);
        return ! play.getToggleState();
    }));

    driver.savePicture ("selectorInViewer");
    driver.pressKey (Key::returnKey);
    // Return has to write the chosen fingering into the block that was double-clicked.
    EXPECT_EQ (riff.getChordBlockAt (0)->chord.frets, chosen);
}

}
}
