/*
 * Checks the selection of riff elements: its order and range, the undo names it leads to, and what
 * deleting, copying and undoing do to it. The tests put elements into the riff, select them, run
 * edit commands and read back the selection, the riff and the history. An element carries its own
 * selected flag, so the lists and the flags have to change together.
 */
#include "ui/riff/RiffBench.h"

namespace norx
{

struct RiffSelection : testing::Test, RiffBench
{
};

TEST_F (RiffSelection, ListsEachNoteOnceByBeginLaneAndEnd)
{
    // The open strings 0 and 1 sound 40 and 45, so brief and held, at fret 5 of string 0, share
    // the pitch 45. Both begin at 480, and thus their ends decide: 500 comes before 1900. The note
    // low sounds 40 and precedes them.
    const NotePtr low = putNote (0, 0, 480, 960), brief = putNote (1, 0, 480, 500), held = putNote (0, 5, 480, 1900),
                  early = putNote (5, 0, 0, 100);

    for (const auto& note : { held, early, brief, low, held })
        selection.notes.add (note);

    EXPECT_EQ (selection.notes.getList(), (NoteList { early, low, brief, held }));
    EXPECT_EQ (selection.selectionRange(), (TickRange { 0, 1900 }));

    // A muted note stays selected but no longer counts for the range, which shrinks from 1900 to
    // the end of low at 960.
    commands.setNoteMuted (held, true);
    EXPECT_EQ (selection.notes.range(), (TickRange { 0, 960 }));

    // A note that has moved past the others is still found.
    commands.moveNotes ({ early }, 3000);
    selection.notes.remove (early);
    EXPECT_FALSE (early->selected);
    EXPECT_EQ (selection.notes.size(), 3);

    selection.notes.selectOnly (selection.notes.getLast());
    EXPECT_TRUE (held->selected && ! low->selected);
    EXPECT_EQ (selection.notes.range(), (TickRange { 480, 480 }));
}

TEST_F (RiffSelection, TheEarliestStrumLeadsUnlessANoteIsEarlier)
{
    const auto late = putStrum (StrumType::down, 960, 1200), early = putStrum (StrumType::up, 480, 720);
    EXPECT_EQ (selection.velocityChangeName(), "Change Velocity");

    selection.strumBlocks.addAll (StrumBlockList { late, early });
    // This note begins at 480, as early does, and on a tie the strum leads. Once early is
    // deselected, late at 960 comes after the note.
    selection.setElementSelected (true, false, *putNote (0, 0, 480, 600));
    EXPECT_EQ (selection.earliestStrumBlock(), early);
    EXPECT_TRUE (selection.strumBlockComesFirst());
    EXPECT_EQ (selection.velocityChangeName(), "Change Note & Strum Velocity");

    selection.setElementSelected (false, false, *early);
    EXPECT_FALSE (selection.strumBlockComesFirst());
}

TEST_F (RiffSelection, DeletingEverythingIsOneStep)
{
    // With nothing selected, no empty step may enter the history.
    selection.deleteSelected();
    EXPECT_FALSE (commands.canUndo());

    const auto note = putNote (0, 0, 0, 480);
    selection.notes.add (note);
    selection.strumBlocks.add (putStrum (StrumType::down, 960, 1200));
    selection.chordBlocks.add (putChord (0, 7, 0, 1920));
    selection.pointsOfLane (2).add (putPoint (2, 100, 64.0f));
    const auto sizes = [&] {
        return std::vector { riff.collectNotes (true, false).size(), riff.getStrumBlocks().size(),
                             riff.getChordBlocks().size(), riff.getController (2)->getPoints().size() };
    };

    selection.deleteSelected();
    EXPECT_EQ (getHistory(), std::vector<std::string> { "Delete Notes & Chords & Strums & CC" });
    EXPECT_EQ (sizes(), std::vector<size_t> (4, 0));
    EXPECT_TRUE (selection.isEmpty() && host.heard ("repaintChordLane") && host.heard ("repaintActiveMap"));

    commands.undo();
    EXPECT_EQ (sizes(), std::vector<size_t> (4, 1));
    EXPECT_FALSE (note->selected);
}

TEST_F (RiffSelection, CopiesAreFaithfulAndLeaveTheSelectionWhenTheirPasteIsUndone)
{
    const auto strum = putStrum (StrumType::up, 960, 1500, 45, 99);
    commands.setStrumBlockProperty (strum, RiffPropertyId::strumLowerString, 2);
    commands.toggleStrumBlocksMuted ({ strum });
    selection.strumBlocks.add (strum);
    selection.notes.add (putNote (2, 3, 0, 480));
    selection.chordBlocks.add (putChord (0, 7, 1920, 3840));
    selection.pointsOfLane (0).add (putPoint (0, 100, -50.0f));

    selection.copyToClipboard();
    // Keeps the copied elements at hand after the last copyToClipboard has emptied the selection's
    // own clipboard; copy refers into it.
    const auto clip = selection.clipboard;
    const auto& copy = *clip.strumBlocks.at (0);
    EXPECT_EQ (std::tuple (copy.getSpan(), copy.velocity, copy.muted, copy.selected, copy.getNotes().size()),
               std::tuple (strum->getSpan(), 99, true, false, strum->getNotes().size()));

    // The transaction joins the four additions that follow, so that a single undo takes them all
    // out.
    commands.beginTransaction ("Paste", true);
    commands.addNotes (clip.notes);
    commands.addStrumBlocks (clip.strumBlocks);
    commands.pasteChordBlock (clip.chordBlocks.at (0), 3840);
    commands.addCCPoints (0, clip.points.at (0));
    selection.notes.addAll (clip.notes);
    selection.strumBlocks.addAll (clip.strumBlocks);
    selection.chordBlocks.addAll (clip.chordBlocks);
    selection.pointsOfLane (0).addAll (clip.points[0]);

    commands.undo();
    // The undo took the pasted elements out of the riff while they were selected. Rebuilding from
    // the riff must drop them, clear their flags and keep the four originals.
    selection.reselectFromRiff();
    EXPECT_EQ ((std::vector { selection.notes.size(), selection.strumBlocks.size(), selection.chordBlocks.size(),
                              selection.pointsOfLane (0).size() }),
               std::vector (4, 1));
    EXPECT_TRUE (strum->selected && ! copy.selected && ! clip.notes[0]->selected);

    selection.clear();
    selection.copyToClipboard();
    EXPECT_TRUE (selection.clipboard.isEmpty());
}

TEST_F (RiffSelection, AClosedEditorLeavesNothingSelected)
{
    const auto note = putNote (0, 0, 0, 480);
    // The temporary context dies at the end of this statement while the note lives on in the riff,
    // so the context has to clear the flag as it goes.
    RiffEditorContext (services, host).selection.notes.add (note);
    EXPECT_FALSE (note->selected);
}

}
