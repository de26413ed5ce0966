/*
 * Drags notes, strums, chords, points, the loop and number fields of the riff page, each in two
 * ways. First the drag returns to where it began, with a save and a host's request for the state
 * on the way, and must leave the document as it was before and the selection, history and flags as
 * they were after the press. Then it is done in earnest, must change the document and, the loop
 * aside, be undone in one step. Passage provides the riff and the places to press, in the editor's
 * coordinates, and a table of Drag entries says what to grab and how far to move it.
 */
#include "RiffPage.h"

#include "riff/files/RiffXmlWriter.h"

namespace norx
{
namespace
{

using Offset = juce::Point<int>;

/** The riff page with a passage that shows every lapse: loud notes, one off the grid, a strum on a chord of its own. */
struct Passage : RiffPage
{
    // The members are initialised before this body runs, so chords.front() exists here. The flags
    // are cleared last, after all that could set them.
    Passage()
    {
        settings.riffControllerLaneVisible = settings.riffStringView = true;
        settings.riffTopPanelVisible = false;
        viewer().settingsChanged();

        commands.changeStrumBlocksChord ({ strum }, chords.front()->chord);
        note->offVelocity = 100;
        // The fraction makes it show in document() if a drag of the tempo comes back to a rounded
        // 120.
        riffer.setTempo (120.4f);
        commands.markSaved();

        // What could be redone before a drag still can be after it.
        commands.beginTransaction ("Undone", true);
        commands.setNoteMuted (noise, true);
        commands.undo();
        parameters().clearModifiedFlags();
    }

    RiffViewer& viewer() { return driver.find<RiffViewer>(); }

    Offset onPage (const juce::Component& part, float x, int y) const
    {
        return editor->getLocalPoint (&part, Offset (juce::roundToInt (x), y));
    }

    Offset on (const QvRiffNote& grabbed, int tick)
    {
        auto& map = viewer().activeMap();
        const auto rows = map.getRows();
        return onPage (map, map.tickToX (tick), rows.laneBounds (rows.laneOf (grabbed)).getStart() + 6);
    }

    // A negative yFromTop counts from the lower edge: -2 is two pixels above it, while 2 is two
    // pixels below the upper one. There the table takes hold of the lowest and the highest string.
    Offset onStrum (int tick, int yFromTop)
    {
        auto& map = viewer().activeMap();
        const auto rows = map.getRows().boundsOf (*strum);
        return onPage (map, map.tickToX (tick), yFromTop + (yFromTop < 0 ? rows.getEnd() : rows.getStart()));
    }

    Offset onChord (int tick)
    {
        auto& lane = driver.find<ChordComponent>();
        return onPage (lane, lane.tickToX (tick), 10);
    }

    // The slot is set before the lane is asked for, so that the value is turned into a height on
    // the scale of the lane that is shown.
    Offset onLane (int slot, int tick, float value)
    {
        riff.topSlot = slot;
        auto& lane = driver.find<ControllerMap>();
        const LaneGeometry geometry (view(), view().getCurrentLane(), lane.getHeight());
        return onPage (lane, lane.tickToX (tick), geometry.valueToY (value));
    }

    Offset onLoop (int tick)
    {
        // Each grab sets the same loop again, because undo() doesn't bring it back. With this
        // range, 505 lies at its start, 1915 at its end and 4000 outside.
        riffer.setLoopRange ({ 500, 1920 });
        auto& ruler = driver.find<ScoreHeadComponent>();
        return onPage (ruler, ruler.tickToX (tick), 34);
    }

    Offset onNumber (const char* key) { return driver.centreOf (find (key)); }
    Offset onPosition (size_t index) { return driver.centreOf (*driver.findAll<NotePositionEditor>().at (index)); }

    Offset onVelocity() { return onLane (2, note->begin, (float) note->velocity); }
    Offset onPoint() { return onLane (0, point->tick, point->value); }

    Offset onHandle()
    {
        const auto handle = highPoint->getHandle();
        return onLane (0, handle.tick, handle.value);
    }

    void selectAll (bool inLane = false)
    {
        view().noteMapsTakeArrowKeys = ! inLane;
        select ({ note, loud, soft, noise }, { strum }, point);
        view().selection.pointsOfLane (ControllerLane::bend).add (highPoint);
        // Sent synchronously, so that listeners know of the selection before the mouse goes down.
        view().selection.sendSynchronousChangeMessage();
    }

    void selectNotes() { select ({ note, loud, soft }); }

    std::string document() const { return writeRiffXml (riff)->toString().toStdString(); }

    // Holds what document() doesn't tell: a drag that comes back may leave no extra transaction,
    // no other selection and no modified flag behind.
    auto selectionAndHistory()
    {
        const auto& selection = view().selection;
        return std::tuple (selection.notes.getList(), selection.strumBlocks.getList(), selection.chordBlocks.getList(),
                           selection.pointsOfLane (ControllerLane::bend).getList(), commands.getHistoryPosition(),
                           commands.getNumTransactions(), riff.isSaved(), parameters().isModified());
    }

    // A velocity of 125 is 2 below the highest in MIDI, so an upward drag soon meets the limit.
    // Coming back must still give 125 and the old distance to the softer notes.
    NotePtr loud = putNote (2, 5, 495, 950, 125), soft = putNote (5, 2, 1000, 1400, 20);
    ControlPointPtr highPoint = putPoint (ControllerLane::bend, 900, 95.0f),
                    lastPoint = putPoint (ControllerLane::bend, 3000, 0.0f);
    // The second chord begins where the first one ends, and 200 ticks are free between 3400 and
    // 3600. Moving it to the left therefore meets a neighbour at once, and to the right it crosses
    // a gap first.
    ChordBlockList chords { putChord (0, 0, 1920, 2400), putChord (1, 9, 2400, 3400), putChord (0, 7, 3600, 4000) };
};

struct Drag
{
    const char* what;
    std::function<Offset()> grab; // prepares the page, and tells where to press
    Offset by;
    int keys = 0;
};

}

TEST_F (Passage, ADragThatComesBackRestoresWhatWasThere)
{
    // The order of the table matters: "in pitch" switches to the view without strings, and "a
    // noise" switches back for the entries after it.
    const auto show = [this] (bool strings) {
        settings.riffStringView = strings;
        viewer().settingsChanged();
    };

    // clang-format off
    const Drag drags[]
    {
        { "notes in time and along the frets", [&] { selectAll(); return on (*note, 700); }, { 90, -45 } },
        { "copies of them", [&] { selectAll(); return on (*note, 700); }, { 90, 0 }, alt },
        { "across the strings", [&] { selectNotes(); return on (*note, 700); }, { 0, 70 }, shift },
        { "in pitch", [&] { show (false); selectNotes(); return on (*note, 700); }, { 0, -40 } },
        { "a noise", [&] { show (true); select ({ noise }); return on (*noise, 1500); }, { 0, 50 } },
        { "begins", [&] { selectNotes(); return on (*note, 500); }, { 60, 0 } },
        { "ends", [&] { selectNotes(); return on (*note, 940); }, { -70, 0 } },
        { "a strum under other chords", [&] { select ({}, { strum }); return onStrum (2400, 40); }, { 150, 0 } },
        { "a copy of it", [&] { select ({}, { strum }); return onStrum (2400, 40); }, { 150, 0 }, alt },
        { "its begin", [&] { select ({}, { strum }); return onStrum (1930, 40); }, { 100, 0 } },
        { "its end", [&] { select ({}, { strum }); return onStrum (2870, 40); }, { 100, 0 } },
        { "its highest string", [&] { select ({}, { strum }); return onStrum (2400, 2); }, { 0, 70 } },
        { "its lowest string", [&] { select ({}, { strum }); return onStrum (2400, -2); }, { 0, -70 } },

        { "a chord", [&] { return onChord (2900); }, { -70, 0 } },
        { "a copy of it", [&] { return onChord (2900); }, { -70, 0 }, alt },
        { "its begin", [&] { return onChord (2408); }, { 90, 0 } },
        { "its end", [&] { return onChord (3390); }, { 90, 0 } },

        { "velocities", [&] { selectAll(); return onVelocity(); }, { 0, -70 } },
        { "velocities in tens", [&] { selectAll(); return onVelocity(); }, { 0, 30 }, shift },
        { "a point", [&] { select ({}); return onPoint(); }, { 40, 30 } },
        { "points", [&] { selectAll(); return onPoint(); }, { 40, -60 } },
        { "copies of them", [&] { selectAll(); return onPoint(); }, { 80, 0 }, alt },
        { "a curve", [&] { select ({}); return onHandle(); }, { 60, 20 } },

        { "the loop's start", [&] { return onLoop (505); }, { 40, 0 } },
        { "the loop's end", [&] { return onLoop (1915); }, { -400, 0 } },
        { "another loop", [&] { return onLoop (4000); }, { 80, 0 } },

        { "velocity", [&] { selectNotes(); return onNumber ("__RiffVel"); }, { 0, -90 } },
        { "off-velocity", [&] { selectNotes(); return onNumber ("__RiffOffVel"); }, { 0, -90 } },
        { "strum time", [&] { select ({}, { strum }); return onNumber ("RiffStrumTime"); }, { 0, -90 } },
        { "gradient", [&] { select ({}, { strum }); return onNumber ("RiffStrumVelGradient"); }, { 0, -90 } },
        { "controller value", [&] { selectAll (true); return onNumber ("ccValue"); }, { 0, -90 } },
        { "begin", [&] { selectAll(); return onPosition (0); }, { 0, 70 } },
        { "end", [&] { selectNotes(); return onPosition (1); }, { 0, -70 } },
        { "tempo", [&] { return onNumber ("RiffBpm"); }, { 0, -60 } },
        { "bars", [&] { return onNumber ("Measures"); }, { 0, 60 } }
    };
    // clang-format on

    // A sound that Ctrl+S can save in place.
    auto& sounds = processor->getPresetLibraries().get (PresetKind::Global);
    auto sound = processor->getPresetLibraries().getContents().describe (PresetKind::Global);
    sound.file = sounds.getLibraryFolder().getChildFile ("Drags." + sounds.getExtensions()[0]);
    ASSERT_TRUE (sounds.save (sound));
    juce::MemoryBlock song;

    for (const auto& drag : drags)
    {
        SCOPED_TRACE (drag.what);
        const auto from = drag.grab();
        // Read after grab(), which prepares the page, and before the press, so that a change made
        // by the press alone would show as well.
        const auto before = document();
        driver.moveTo (from);
        driver.press (from, drag.keys);
        const auto pressed = selectionAndHistory();

        driver.dragTo (from + drag.by);
        // Neither the save nor the host's request may end the drag or settle its halfway state, or
        // the way back would no longer restore the start.
        driver.pressKey ('S', ctrl);
        processor->getStateInformation (song); // a host saves when it likes
        driver.dragTo (from);
        driver.release();
        EXPECT_EQ (document(), before);
        EXPECT_EQ (selectionAndHistory(), pressed);

        // Called again for the selection and the loop that it sets up. The drag itself can use the
        // old place, as the document is the same as before.
        driver.moveTo (drag.grab());
        driver.drag (from, from + drag.by, drag.keys);
        EXPECT_NE (document(), before) << "it moved nothing";
        // A whole drag is one transaction, or none for the loop. The undo() below takes it back,
        // so the position doesn't add up from one drag to the next.
        EXPECT_LE (commands.getHistoryPosition(), 1);

        if (commands.undo()) // the loop isn't part of the history
        {
            EXPECT_EQ (document(), before);
        }
    }

    sound.file.deleteFile();
}

}
