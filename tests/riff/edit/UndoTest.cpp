#include "riff/edit/EditedRiff.h"
#include "riff/files/RiffXmlWriter.h"
#include "support/ui/Messages.h"

#include <gtest/gtest.h>

namespace norx
{
namespace
{

using Id = RiffPropertyId;

/** Gives commands of every kind, with arguments that an editor might pass and some that it shouldn't. */
struct RandomEditor : EditedRiff
{
    explicit RandomEditor (int seed) : random (seed) {}

    juce::Random random;

    int from (int low, int high) { return low + random.nextInt (high - low + 1); }
    bool coin() { return random.nextBool(); }
    int tick() { return coin() ? from (0, 32) * 240 : from (0, 7680); }    // many ties
    int delta() { return coin() ? from (-2, 2) * 240 : from (-50, 50); }
    int lane() { return std::array { 0, 2, 65 }[from (0, 2)]; }
    ChordShape chord() { return { from (0, 11), from (0, 40) }; }
    Id strumProperty() { return (Id) from ((int) Id::strumBegin, (int) Id::strumUpperString); }
    StrumBlockPtr newStrum() { return riff.makeStrumBlock (from (0, 3), tick() / 40, 90, 9, 0, 0, tick()); }
    ChordBlockPtr newChord() { return makeChordBlock (from (0, 1), from (0, 11), { tick(), tick() }); }

    template <typename List>
    List some (List list)
    {
        const int share = from (1, 6);
        std::erase_if (list, [&] (auto&) { return from (1, share * share) != 1; });
        return list;
    }

    template <typename List>
    List copies (const List& list)
    {
        List made;
        for (size_t i = 0; i < std::min<size_t> (list.size(), 80); ++i)
            made.push_back (list[i]->clone (*this));
        return made;
    }

    void fill()
    {
        for (int i = 0; i < 150; ++i)
            commands.addNoteAt (from (0, RiffLane::fx), tick());
        for (int i = 0; i < 8; ++i)
        {
            commands.addStrumBlock (newStrum());
            commands.addChordBlock (newChord());
            commands.addCCCurve (lane(), 1, 0, { { tick(), 10.0f }, { tick(), 90.0f }, { tick(), 50.0f } });
        }
    }

    void giveCommand()
    {
        auto& c = commands;
        const int l = lane();
        const auto notes = some (allNotes());
        const auto blocks = some (riff.getStrumBlocks());
        const auto chords = some (riff.getChordBlocks());
        const auto points = some (pointsOf (l));
        const auto note = notes.empty() ? c.addNoteAt (20, tick()) : notes[from (0, (int) notes.size() - 1)];
        const auto groove = coin() ? getGrid().makeGroovePoints (60.0f) : std::vector<int>();
        const auto each = [] (const auto& list, auto command) { std::ranges::for_each (list, command); };

        // clang-format off
        const std::function<void()> all[]
        {
            [&] { c.addNoteOnString (from (0, 5), from (-3, 30), tick()); },
            [&] { c.addNotes (copies (notes)); },
            [&] { c.deleteNotes (notes); c.deleteNote (note); },
            [&] { c.pasteNotes (copies (notes), tick()); },
            [&] { c.moveNotes (notes, delta()); },
            [&] { c.moveNotesInPitchToStrings (notes, std::vector (notes.size(), from (-1, 5)), from (-9, 9), 7); },
            [&] { c.moveNotesShiftingFxArticulation (notes, from (-1, 1), delta()); },
            [&] { c.moveNotesOnStrings (notes, from (-3, 3), delta()); },
            [&] { c.forceStringAndFret (notes, { from (-1, 6) }, { from (-1, 12) }); },
            [&] { c.setNoteEnd (note, tick()); },
            [&] { c.shiftNotesBegin (notes, delta()); },
            [&] { c.shiftNotesEnd (notes, delta()); },
            [&] { c.setNoteFret (note, from (-9, 40)); },
            [&] { c.setNoteMuted (note, coin()); c.toggleNotesMuted (notes); },
            [&] { c.setNoteVelocity (note, from (0, 127)); c.shiftNotesOffVelocity (notes, from (-90, 90)); },
            [&] { each (notes, [&] (auto& n) { c.setNoteLegato (n, from (0, 2)); }); },
            [&] { c.setNoteArticulation (note, from (0, 6)); },
            [&] { c.setLegatoNoteType (note, from (0, 1)); c.setFxNoteArticulation (note, from (0, 11)); },
            [&] { c.rampElementVelocities (riff.getVelocityLane().getElements(), { 0, tick() }, 20, 140, coin()); },
            [&] { c.addStrumBlocks ({ newStrum(), newStrum() }); c.pasteStrumBlock (newStrum(), tick()); },
            [&] { c.deleteStrumBlocks (blocks); },
            [&] { c.moveStrumBlocks (blocks, delta(), coin()); },
            [&] { each (blocks, [&] (auto& b) { c.setStrumBlockProperty (b, strumProperty(), from (-2, 7)); }); },
            [&] { c.setStrumBlocksValue (blocks, strumProperty(), (float) delta()); },
            [&] { c.setStrumBlocksEnum (blocks, strumProperty(), from (0, 3)); },
            [&] { c.toggleStrumBlocksMuted (blocks); c.updateStrumBlockChords (blocks); },
            [&] { c.changeStrumBlocksChord (blocks, chord()); },
            [&] { c.pasteChordBlock (newChord(), tick()); },
            [&] { c.deleteChordBlocks (chords); },
            [&] { each (chords, [&] (auto& b) { c.moveChordBlock (b, delta()); c.updateChord (b, chord()); }); },
            [&] { each (chords, [&] (auto& b) { c.setChordBlockBegin (b, tick()); c.setChordBlockEnd (b, tick()); }); },
            [&] { c.addCCPoint (l, makeControlPoint (l, tick(), 64.0f, 1)); },
            [&] { c.deleteCCPointsInRange (l, { tick(), tick() }); c.deleteCCPoints (l, points); },
            [&] { c.pasteCCPoints (copies (points), tick(), lane(), coin() ? std::set { tick() } : std::set<int>()); },
            [&] { each (points, [&] (auto& p) { c.moveCCPoint (l, p, { tick(), (float) from (0, 99) }); }); },
            [&] { each (points, [&] (auto& p) { c.moveCCAnchorPoint (l, p, { tick(), p->value }); }); },
            [&] { c.moveCCPointsInTime (l, points, delta()); },
            [&] { c.shiftCCPointsValue (l, points, (float) delta()); },
            [&] { c.resetCCPointsValue (l, points); c.changeCCPointsCurve (l, points, from (0, 1)); },
            [&] { c.expandNotes (notes); c.applyCcCurvePreset (notes, { { tick(), tick() } }); },
            [&] { setBars (from (1, 20)); },
            [&] { setTempo (from (30, 300)); },
            [&] { c.changeTimeSignature (from (2, 7), 8, [this] (int n, int d) { riff.timeSignature = { n, d }; }); },
            [&] { c.changeSyncState (coin(), [] (bool) {}); },
            [&] { tune (from (0, 5), from (-2, 2)); },
            [&] { transposeTo (from (0, 23)); },
            [&] { c.transposeNotes (notes, from (0, 11), from (0, 11), from (0, 41), from (0, 41), 0, from (-1, 11)); },
            [&] { coin() ? c.newRiff ([] {}) : c.clearRiff(); fill(); },
            [&] { QvRiff other (*this); other.addNotes (copies (notes)); other.tempo = 77.0f; c.loadRiff (other); },
            [&] { c.clearTickRange (from (0, 3)); },
            [&] { coin() ? c.roundAllNoteOns() : c.roundAllNoteOffs(); },
            [&] { coin() ? c.roundAllVelocities() : c.fixAllVelocities(); },
            [&] { c.deoverlapAll(); },
            [&] { c.timeStretch (from (2, 4), from (2, 4)); },
            [&] { coin() ? c.restrictNotes (notes) : (void) c.glueNotes (notes); },
            [&] { c.splitNotes (notes, tick()); },
            [&] { c.quantizeNotes (notes, coin(), groove); c.quantizeCCPoints (points, groove); },
            [&] { each (blocks, [&] (auto& b) { c.quantizeStrumBlock (b, coin(), groove); }); },
            [&] { c.humanizeNotePositions (notes, 30); c.moveChangeStrumBlocks (blocks, 30); },
            [&] { c.humanizeNoteVelocities (notes, 30); c.changeStrumBlocksValueProperty (blocks, 30); }
        };
        // clang-format on

        // Given again, a command merges with itself, or meets elements that are gone.
        const auto& command = all[from (0, (int) std::size (all) - 1)];
        for (int times = from (1, 2); --times >= 0;)
            command();
    }

    /** The file, and what it leaves out. */
    std::string document() const
    {
        auto text = writeRiffXml (riff)->toString().toStdString();
        for (const auto& place : placesOf (allNotes()))
            text += testing::PrintToString (place);
        for (const auto& block : riff.getStrumBlocks())
            for (const auto& note : block->getNotes())
                text += std::to_string (note->begin) + " " + std::to_string (note->pitchLane) + " ";
        return text;
    }
};

TEST (RiffUndo, EveryPlaceInAHistoryOfRandomCommandsComesBackExactly)
{
    for (int seed = 1; seed <= 6; ++seed)
    {
        RandomEditor editor (seed);
        auto& commands = editor.commands;
        editor.fill();
        commands.clearUndoHistory();
        std::vector documents { editor.document() };

        const auto isAsItWas = [&] {
            return editor.isConsistent() && editor.document() == documents[commands.getHistoryPosition()];
        };

        for (int step = 0; step < 100; ++step)
        {
            const int before = commands.getHistoryPosition();
            commands.beginTransaction ("Edit", true);

            for (int count = editor.from (1, 3); --count >= 0;)
            {
                editor.giveCommand();
                ASSERT_TRUE (editor.isConsistent()) << "seed " << seed << ", step " << step;
            }

            if (commands.getHistoryPosition() > before)
            {
                documents.resize (before + 1);
                documents.push_back (editor.document());
            }
            if (editor.from (0, 7) == 0)
                commands.undo();
            ASSERT_TRUE (isAsItWas()) << "seed " << seed << ", step " << step;
        }

        ASSERT_GT (commands.getNumTransactions(), 60);
        while (commands.undo())
            ASSERT_TRUE (isAsItWas()) << "seed " << seed << ", back to " << commands.getHistoryPosition();
        while (commands.redo())
            ASSERT_TRUE (isAsItWas()) << "seed " << seed << ", on to " << commands.getHistoryPosition();
        EXPECT_EQ (commands.getHistoryPosition() + 1, (int) documents.size());
    }
}

TEST (RiffEdits, AreAllHeardOfByWhoeverShowsTheRiff)
{
    struct View : juce::ChangeListener
    {
        void changeListenerCallback (juce::ChangeBroadcaster*) override { hasHeard = true; }
        bool hasHeard = false;
    };

    View view;
    RandomEditor editor (1);
    editor.fill();
    editor.commands.addChangeListener (&view);

    for (int step = 0; step < 500; ++step)
    {
        pumpMessages();
        view.hasHeard = false;
        const auto before = editor.document();
        step % 8 == 7 ? (void) editor.commands.undo() : editor.giveCommand();
        const bool hasChanged = editor.document() != before;
        pumpMessages();
        ASSERT_TRUE (view.hasHeard || ! hasChanged) << "step " << step;
    }
}

struct RiffHistory : testing::Test, EditedRiff
{
    const NotePtr note = putNote (2, 5, 0, 480);

    void step (int velocity)
    {
        commands.beginTransaction ("Velocity", true);
        commands.setNoteVelocity (note, velocity);
    }
};

TEST_F (RiffHistory, TheStepsOfADragMergeAndSoNeverPushOlderEntriesOut)
{
    const NoteList notes { note, putNote (3, 5, 0, 480) };
    const auto block = putStrum (StrumType::down, 0, 480);
    const auto chord = putChord (0, 0, 0, 960);
    const auto point = putPoint (2, 0, 0.0f);
    putPoint (2, 9000, 100.0f);

    // clang-format off
    const std::function<void (int)> drags[]
    {
        [&] (int) { commands.moveNotes (notes, 1); },
        [&] (int i) { commands.moveNotesInPitchToStrings (notes, {}, i % 2 * 2 - 1, 1); },
        [&] (int i) { commands.moveNotesOnStrings (notes, i % 2 * 2 - 1, 1); },
        [&] (int) { commands.shiftNotesEnd (notes, 1); },
        [&] (int i) { commands.shiftNotesOffVelocity (notes, i % 2 == 0 ? 9 : -7); },
        [&] (int i) { commands.setElementVelocities (notes, { block }, { i % 99, 5 }, { i % 77 }); },
        [&] (int) { commands.moveStrumBlocks ({ block }, 1, true); },
        [&] (int) { commands.moveNotes (notes, 1); commands.moveStrumBlocks ({ block }, 1, false); },
        [&] (int i) { commands.setStrumBlocksValue ({ block }, Id::strumTime, i % 2 == 0 ? 900.0f : -800.0f); },
        [&] (int) { commands.moveChordBlock (chord, 1); },
        [&] (int i) { commands.moveCCPoint (2, point, { i, 3.0f }); },
        [&] (int i) { commands.moveCCAnchorPoint (2, point, { 4000 + i, 30.0f }); },
        [&] (int i) { setTempo (60 + i % 200); },
        [&] (int i) { setBars (1 + i % 9); }
    };
    // clang-format on

    for (int i = 0; i < 40; ++i)
        step (i);

    for (const auto& drag : drags)
    {
        const auto before = writeRiffXml (riff)->toString();
        for (int i = 0; i < QvUndoManager::maxActions + 100; ++i)
        {
            commands.beginTransaction ("Drag");
            drag (i);
        }

        EXPECT_EQ (commands.getNumTransactions(), 41) << &drag - drags;
        EXPECT_EQ (commands.getTransactionName (40), "Drag");
        commands.undo();
        EXPECT_EQ (writeRiffXml (riff)->toString(), before) << &drag - drags;
    }
}

TEST_F (RiffHistory, SavedFollowsThePositionOfTheLastSave)
{
    step (note->velocity);
    EXPECT_TRUE (riff.isSaved() && ! commands.canUndo() && ! commands.undo() && timesEdited == 0);

    step (1);
    EXPECT_TRUE (! riff.isSaved() && timesEdited == 1);
    commands.markSaved();
    commands.setNoteVelocity (note, 2);                  // the drag goes on
    EXPECT_FALSE (riff.isSaved());
    EXPECT_TRUE (commands.undo() && riff.isSaved());
    EXPECT_TRUE (commands.undo() && ! riff.isSaved());
    EXPECT_EQ (timesEdited, 4);

    step (3);                                            // the same position, on another branch
    EXPECT_FALSE (riff.isSaved() || commands.canRedo());

    setBars (8);
    commands.beginTransaction ("New Riff");
    commands.newRiff ([] {});
    commands.undo();
    riff.name = "Kept";
    commands.markSaved();
    EXPECT_TRUE (commands.redo() && ! riff.isSaved());
    EXPECT_TRUE (commands.undo() && riff.isSaved() && riff.name == "Kept");
    EXPECT_EQ (timesReplaced, 4);
}

TEST_F (RiffHistory, OnlyWhatAFileWouldHoldHasToBeSaved)
{
    setBars (8);
    struct Step
    {
        const char* what;
        std::function<void()> edit;
        bool isSavedThen;
    };
    // clang-format off
    const Step steps[]
    {
        { "a string is tuned", [&] { tune (2, -2); }, true },
        { "and another", [&] { tune (0, -1); }, true },
        { "the riff follows the host", [&] { commands.changeSyncState (true, [] (bool) {}); }, true },
        { "a new riff", [&] { commands.newRiff ({}); }, true },
        { "tuned, too", [&] { tune (2, 0); }, true },
        { "a note in it", [&] { commands.addNote (makeToneNoteOnString (0, 80, 1, 3)); }, false },
        { "tuned once more", [&] { tune (2, -1); }, false },
        { "another new one", [&] { commands.newRiff ({}); }, true },
        { "a converted tab", [&] { commands.loadRiff (QvRiff (riff)); tune (3, -1); }, false }
    };
    // clang-format on

    commands.clearUndoHistory();
    commands.markSaved();
    for (const auto& step : steps)
    {
        commands.beginTransaction (step.what, true);
        step.edit();
        EXPECT_EQ (riff.isSaved(), step.isSavedThen) << step.what;
    }

    const auto expectSavedAsBefore = [&] {
        const int position = commands.getHistoryPosition();
        EXPECT_EQ (riff.isSaved(), position == 0 || steps[position - 1].isSavedThen) << position;
    };
    while (commands.undo())
        expectSavedAsBefore();
    while (commands.redo())
        expectSavedAsBefore();

    commands.newRiff ({});
    commands.addNote (makeToneNoteOnString (0, 80, 0, 0));
    commands.markSaved();
    tune (0, -12);
    EXPECT_FALSE (riff.isSaved()) << "the open string would lie below the lanes: its note is fretted now";
}

TEST_F (RiffHistory, UndoStopsWhereTheRiffWasSavedWhileTheWheelTurned)
{
    commands.beginTransaction ("Wheel", true);
    for (const int velocity : { 81, 82, 83 })
    {
        commands.restartTransaction ("Wheel");
        commands.setNoteVelocity (note, velocity);
        if (velocity == 82)
            commands.markSaved();
    }

    EXPECT_TRUE (commands.undo() && riff.isSaved() && note->velocity == 82);
    EXPECT_TRUE (commands.undo() && ! riff.isSaved() && note->velocity == 80);
}

TEST_F (RiffHistory, ATrimmedHistoryNoLongerLeadsToTheSavedRiff)
{
    for (int i = 0; i < QvUndoManager::maxActions + 5; ++i)
        step (i % 2);

    EXPECT_EQ (commands.getNumTransactions(), QvUndoManager::maxActions);
    while (commands.undo()) {}
    EXPECT_FALSE (riff.isSaved());
}

TEST_F (RiffHistory, IsBoundedInSizeToo)
{
    NoteList notes;
    for (int i = 0; i < 5000; ++i)
        notes.push_back (makeToneNoteOnString (i * 10, 80, i % 6, 5));
    commands.addNotes (notes);

    // Each of these keeps the notes' old and new places, or the notes themselves.
    // clang-format off
    const std::function<void (int)> edits[]
    {
        [&] (int i) { commands.moveNotes (notes, i % 2 == 0 ? 10 : -10); },
        [&] (int i) { i % 2 == 0 ? commands.deleteNotes (notes) : commands.addNotes (notes); },
        [&] (int i) { i % 2 == 0 ? commands.clearRiff() : commands.addNotes (notes); }
    };
    // clang-format on

    for (const auto& edit : edits)
    {
        commands.clearUndoHistory();
        for (int i = 0; i < 400; ++i)
        {
            commands.beginTransaction ("Edit", true);
            edit (i);
        }
        EXPECT_GT (commands.getNumTransactions(), QvUndoManager::minTransactions) << &edit - edits;
        EXPECT_LT (commands.getNumTransactions(), 400) << &edit - edits;
    }
}

TEST_F (RiffHistory, NotesComeBackToAStringThatWasTunedMeanwhile)
{
    // clang-format off
    const std::function<void()> edits[]
    {
        [&] { commands.deleteNote (note); },
        [&] { commands.moveNotesOnStrings ({ note }, 1, 0); },
        [&] { commands.setNoteFret (note, 9); },
        [&] { commands.clearRiff(); },
        [&] { commands.newRiff ([] {}); }
    };
    // clang-format on

    for (const auto& edit : edits)
    {
        commands.beginTransaction ("Edit", true);
        edit();
        openPitches[2] -= 2;                             // as automation does
        riff.applyTuning (2);
        commands.undo();
        EXPECT_EQ (placesOf (allNotes()), (Rows { { openPitches[2] + 5, 2, 5 } })) << &edit - edits;
        EXPECT_TRUE (isConsistent());
    }
}

TEST_F (RiffHistory, UndoLeavesALaterTuningAlone)
{
    step (5);
    openPitches[2] -= 2;
    riff.applyTuning (2);
    commands.undo();
    EXPECT_EQ (placesOf (allNotes()), (Rows { { 53, 2, 5 } }));
}

}
}
