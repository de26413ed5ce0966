#include "riff/edit/EditedRiff.h"
#include "riff/model/Fingering.h"

#include <gtest/gtest.h>

namespace norx
{
namespace
{

using Id = RiffPropertyId;
using Flags = std::set<RiffRegenerationFlag>;

struct RiffCommands : testing::Test, EditedRiff
{
    NotePtr putHarmonic (int pitch)
    {
        auto note = putNote (0, pitch - 40, 0, 100);
        note->articulation = RiffArticulation::naturalHarmonic;
        return note;
    }
};

TEST (RiffNoteMoves, KeepTheNoteOnTheNeck)
{
    using Move = std::function<void (RiffEditCommands&, const NotePtr&)>;
    const auto pitch = [] (int to) -> Move {
        return [=] (auto& c, auto& n) { c.moveNotesInPitchToStrings ({ n }, { -1 }, to - n->getMidiNote(), 0); };
    };
    const auto fret = [] (int to) -> Move { return [=] (auto& c, auto& n) { c.setNoteFret (n, to); }; };
    const auto across = [] (int by) -> Move { return [=] (auto& c, auto& n) { c.moveNotesOnStrings ({ n }, by, 0); }; };
    const Move up5 = [] (auto& c, auto& n) { c.moveNotesInPitchToStrings ({ n }, { 5 }, 5, 0); };
    const Move unfitted = [] (auto& c, auto& n) { c.moveNotesInPitchToStrings ({ n }, { -1 }, -3, 0); };

    // clang-format off
    const struct { int string, fret; Move move; std::vector<int> place; } cases[]
    {
        { 2, 5, pitch (60), { 60, 2, 10 } },  { 2, 5, pitch (46), { 46, 1, 1 } },  { 0, 5, pitch (70), { 70, 2, 20 } },
        { 0, 5, pitch (37), { 38, 0, -2 } },  { 5, 5, pitch (87), { 86, 5, 22 } }, { 0, 5, fret (-2), { 38, 0, -2 } },
        { 5, 5, fret (30), { 69, 5, 5 } },    { 1, 7, across (1), { 52, 2, 2 } },  { 1, 2, across (1), { 59, 2, 9 } },
        { 5, 20, across (-2), { 72, 3, 17 } }, { 0, -2, across (-1), { 38, 0, -2 } }, { 5, 20, up5, { 86, 5, 22 } },
        { 3, 1, unfitted, { 53, 2, 3 } }
    };
    // clang-format on

    for (const auto& c : cases)
    {
        EditedRiff edited;
        const NotePtr note = edited.putNote (c.string, c.fret, 0, 100);
        c.move (edited.commands, note);
        EXPECT_EQ (placesOf ({ note })[0], c.place) << &c - cases;
    }
}

TEST_F (RiffCommands, HarmonicsOnlyTakeStringsThatGiveThem)
{
    const NoteList notes { putHarmonic (50) };
    commands.moveNotesInPitchToStrings (notes, { 4 }, 2, 0);
    commands.forceStringAndFret (notes, { 3 }, { -1 });
    EXPECT_EQ (placesOf (notes), (Rows { { 52, 1, 14 } }));
    commands.forceStringAndFret (notes, { 0 }, { -1 });
    EXPECT_EQ (notes[0]->string, 0);

    EXPECT_EQ (fitNotesToStrings (*this, { notes[0], putNote (1, 3, 0, 9) }, 10), (std::vector { -1, 3 }));
}

TEST_F (RiffCommands, NotesAreAddedPastedAndTied)
{
    riff.quantize = 3;
    ASSERT_EQ (getGridTicks(), 240);
    const auto first = commands.addNoteOnString (2, 5, 1000);
    commands.deleteNote (commands.addNoteAt (RiffLane::fx, 0));
    EXPECT_EQ (requests, (Flags { RiffRegenerationFlag::notes, RiffRegenerationFlag::fxLane }));

    EXPECT_EQ (commands.pasteNotes ({ first->clone (*this) }, 1205), 1445);
    commands.setNoteLegato (first, RiffLegato::slide);
    EXPECT_EQ (spansOf (allNotes()), (Rows { { 960, 1225 }, { 1205, 1445 } }));
    commands.setNoteLegato (first, RiffLegato::none);
    EXPECT_EQ (first->end, 1205);
}

TEST_F (RiffCommands, VelocitiesAreRampedRoundedAndFixed)
{
    const auto note = putNote (0, 0, 480, 500);
    const auto block = putStrum (StrumType::down, 960, 1200, 30, 1);
    commands.rampElementVelocities (riff.getVelocityLane().getElements(), { 0, 960 }, 40, 100, false);
    EXPECT_EQ (std::pair (note->velocity, block->getNotes()[0]->velocity), std::pair (70, 100));
    commands.rampElementVelocities (riff.getVelocityLane().getElements(), { 0, 960 }, 40, 100, true);
    EXPECT_EQ (note->velocity, 80);

    for (const auto& row : Rows { { 0, 0, 0 }, { 1, 0, 30 }, { 8, 10, 30 }, { 32, 30, 60 }, { 126, 125, 127 } })
    {
        commands.setNoteVelocity (note, row[0]);
        commands.roundAllVelocities();
        EXPECT_EQ (note->velocity, row[1]);
        commands.setNoteVelocity (note, row[0]);
        commands.fixAllVelocities();
        EXPECT_EQ (note->velocity, row[2]);
    }
}

TEST (RiffBulkEdits, GiveTheseSpans)
{
    using Edit = std::function<void (RiffEditCommands&, const NoteList&)>;
    const Edit expand = [] (auto& c, auto& n) { c.expandNotes ({ n[0] }); };

    // clang-format off
    const struct { Rows before; Edit edit; Rows after; } cases[]
    {
        { { { 100, 102 }, { 200, 303 } }, [] (auto& c, auto&) { c.roundAllNoteOffs(); }, { { 200, 305 } } },
        { { { 101, 500 }, { 103, 104 } }, [] (auto& c, auto&) { c.roundAllNoteOns(); }, { { 100, 500 } } },
        { { { 0, 600 }, { 480, 960 } }, [] (auto& c, auto&) { c.deoverlapAll(); }, { { 0, 480 }, { 480, 960 } } },
        { { { 0, 1000 } }, expand, { { 0, 1920 } } },
        { { { 0, 1000 }, { 2400, 2500 } }, expand, { { 0, 2400 }, { 2400, 2500 } } },
        { { { 0, 1000 }, { 5000, 5100 } }, expand, { { 0, 3840 }, { 5000, 5100 } } },
        { { { 0, 90 }, { 0, 90 }, { 40, 90 } }, [] (auto& c, auto& n) { c.restrictNotes (n); },
          { { 0, 40 }, { 0, 40 }, { 40, 90 } } },
        { { { 0, 480 }, { 960, 1200 } }, [] (auto& c, auto& n) { c.glueNotes ({ n[0] }); }, { { 0, 1200 } } },
        { { { 0, 9 }, { 10, 99 }, { 20, 30 } }, [] (auto& c, auto& n) { c.glueNotes (n); }, { { 0, 99 } } },
        { { { 0, 960 } }, [] (auto& c, auto& n) { c.splitNotes (n, 500); }, { { 0, 480 }, { 480, 960 } } },
        { { { 100, 200 } }, [] (auto& c, auto& n) { c.quantizeNotes (n, true, {}); }, { { 120, 220 } } },
        { { { 30690, 30720 } }, [] (auto& c, auto& n) { c.quantizeNotes (n, true, {}); }, { { 30690, 30720 } } },
        { { { 100, 130 } }, [] (auto& c, auto& n) { c.quantizeNotes (n, false, {}); }, { { 100, 240 } } },
        { { { 100, 200 } }, [] (auto& c, auto&) { c.timeStretch (2, 3); }, { { 66, 133 } } }
    };
    // clang-format on

    for (const auto& c : cases)
    {
        EditedRiff edited;
        for (const auto& span : c.before)
            edited.putNote (2, 5, span[0], span[1]);
        c.edit (edited.commands, edited.allNotes());
        EXPECT_EQ (spansOf (edited.allNotes()), c.after) << &c - cases;
    }
}

TEST_F (RiffCommands, AUnisonOnAnotherStringIsNoRepetition)
{
    const auto open = putNote (5, 0, 0, 960), fretted = putNote (4, 5, 3, 960), next = putNote (5, 0, 480, 960);
    commands.deoverlapAll();
    EXPECT_EQ (spansOf (NoteList { open, fretted, next }), (Rows { { 0, 480 }, { 3, 960 }, { 480, 960 } }));

    EXPECT_EQ (commands.glueNotes ({ fretted }).size(), 1u);
    commands.glueNotes ({ open, fretted });
    EXPECT_EQ (spansOf (allNotes()), (Rows { { 0, 960 }, { 3, 960 } }));
}

TEST_F (RiffCommands, HumanizingStaysInTheRiffAndAudible)
{
    riff.setMeasures (1);
    for (int i = 0; i < 100; ++i)
        putNote (0, 0, i % 2 * 1915, i % 2 * 1915 + 4, 1);

    commands.humanizeNotePositions (allNotes(), 50);
    commands.humanizeNoteVelocities (allNotes(), 9);
    std::set<int> begins;

    for (const auto& note : allNotes())
    {
        EXPECT_TRUE (note->begin >= 0 && note->begin < note->end && note->end <= 1920);
        EXPECT_TRUE (note->velocity >= 1 && note->velocity <= 10);
        begins.insert (note->begin);
    }
    EXPECT_GT (begins.size(), 10u);

    const auto hidden = putNote (0, 0, 4000, 4100);
    commands.humanizeNotePositions ({ hidden }, 50);
    EXPECT_EQ (hidden->begin, 4000) << "behind the riff's end";
}

TEST_F (RiffCommands, StrumsKeepRoomForTheirStringsAndFollowTheChords)
{
    const auto strum = putStrum (StrumType::down, 0, 120), noise = putStrum (StrumType::silentStroke, 480, 1480);
    const StrumBlockList both { strum, noise };

    commands.setStrumBlocksValue (both, Id::strumTime, 470.0f);
    EXPECT_EQ ((std::vector { strum->getStrumTime(), strum->end, noise->getStrumTime() }),
               (std::vector { 500, 490, 30 }));
    setTempo (240.0);
    EXPECT_EQ (std::pair (strum->end, strum->getNotes().back()->begin), std::pair (970, 960));
    commands.quantizeStrumBlock (strum, false, {});
    EXPECT_EQ (strum->end, 970);
    commands.setStrumBlocksValue (both, Id::strumTime, -900.0f);
    EXPECT_EQ (strum->getStrumTime(), 0);

    commands.setStrumBlocksValue (both, Id::strumVelocity, 50.0f);
    EXPECT_EQ (noise->velocity, 127);

    putChord (0, 7, 1920, 3840);
    commands.moveStrumBlocks (both, 1920, true);
    EXPECT_EQ (std::pair (strum->getChord().root, noise->getChord().root), std::pair (7, 0));
    commands.setStrumBlockProperty (strum, Id::strumLowerString, 2);
    EXPECT_EQ (strum->getNotes().size(), 3u);
}

TEST_F (RiffCommands, APastedChordMakesRoom)
{
    putChord (0, 0, 0, 1440);
    putChord (0, 2, 1200, 1800);
    putChord (0, 4, 1800, 2400);
    EXPECT_EQ (commands.pasteChordBlock (makeChordBlock (0, 5, { 0, 960 }), 960), 1920);
    EXPECT_EQ (spansOf (riff.getChordBlocks()), (Rows { { 0, 960 }, { 960, 1920 }, { 1920, 2400 } }));
    EXPECT_EQ (requests, (Flags { RiffRegenerationFlag::chordMarkers }));
}

TEST_F (RiffCommands, PointsArePastedAcrossLanesAndQuantized)
{
    putPoint (2, 480, 1.0f);
    putPoint (2, 600, 2.0f);
    const ControlPointList bends { makeControlPoint (0, 0, -100.0f, 1), makeControlPoint (0, 20, 0.0f, 1),
                                   makeControlPoint (0, 110, 100.0f, 1) };
    EXPECT_EQ (commands.pasteCCPoints (bends, 470, 2), 580);
    EXPECT_EQ (positionsOf (pointsOf (2)), (Rows { { 470, 0 }, { 490, 63 }, { 580, 127 }, { 600, 2 } }));

    commands.quantizeCCPoints (bends, {});
    EXPECT_EQ (positionsOf (pointsOf (2)), (Rows { { 480, 63 }, { 600, 127 } }));
    EXPECT_EQ (requestedLanes, std::set { 2 });
}

TEST_F (RiffCommands, ACurveStaysAsItIsBesideItsCopies)
{
    putPoint (2, 960, 0.0f);
    putPoint (2, 1920, 127.0f);
    for (const int tick : { 1920, 0 })
        commands.pasteCCPoints ({ makeControlPoint (2, 0, 0.0f, 1), makeControlPoint (2, 960, 127.0f, 1) }, tick, 2);
    commands.pasteCCPoints ({ makeControlPoint (2, 0, 5.0f, 1) }, 2880, 2);
    commands.quantizeCCPoints (pointsOf (2), {});
    EXPECT_EQ (positionsOf (pointsOf (2)),
               (Rows { { 0, 0 }, { 960, 127 }, { 961, 0 }, { 1919, 127 }, { 1920, 0 }, { 2879, 127 }, { 2880, 5 } }));
}

TEST_F (RiffCommands, AutoModulationShakesLongFrettedNotes)
{
    putPoint (2, 1900, 5.0f);
    commands.applyCcCurvePreset ({ putNote (3, 0, 4000, 6000), putNote (3, 5, 7000, 7400) }, { { 0, 9000 } });
    EXPECT_FALSE (commands.canUndo());

    const NoteList notes { putNote (3, 5, 0, 1920, 100) };
    commands.applyCcCurvePreset (notes, { { 0, 100 } });
    EXPECT_EQ (positionsOf (pointsOf (2)), (Rows { { 0, 0 }, { 480, 100 }, { 1440, 100 }, { 1919, 0 } }));
    EXPECT_NEAR (pointsOf (2)[0]->getHandle().tick, 312, 1);
    EXPECT_NEAR (pointsOf (2)[2]->getHandle().value, 75.0f, 0.01f);

    riff.addNote (makeLegatoNote (0, 80, 960, 1000));
    commands.applyCcCurvePreset (notes, { { 0, 1920 } });
    EXPECT_EQ (positionsOf (pointsOf (2)), (Rows { { 0, 0 }, { 360, 100 }, { 600, 100 }, { 959, 0 } }));

    commands.applyCcCurvePreset ({ notes[0], putNote (3, 5, 2000, 3000, 100) }, {});
    EXPECT_TRUE ((std::set { 80.0f, 90.0f, 110.0f, 120.0f }).contains (pointsOf (2)[1]->value));
}

TEST_F (RiffCommands, TuningKeepsFretsWithinTheLanes)
{
    putNote (0, 0, 0, 10);
    putNote (0, 5, 10, 20);
    tune (0, -3);
    EXPECT_EQ (placesOf (allNotes()), (Rows { { 38, 0, 1 }, { 42, 0, 5 } }));
}

TEST_F (RiffCommands, ClearingABarLeavesTheNextOne)
{
    for (const int tick : { 1919, 1920, 3840 })
    {
        putNote (0, 0, tick, tick + 10);
        putStrum (StrumType::down, tick, tick + 10);
        putPoint (0, tick, 0.0f);
    }

    commands.clearTickRange (1);
    EXPECT_EQ (spansOf (allNotes()), (Rows { { 1919, 1929 }, { 3840, 3850 } }));
    EXPECT_EQ (spansOf (riff.getStrumBlocks()), spansOf (allNotes()));
    EXPECT_EQ (positionsOf (pointsOf (0)), (Rows { { 1919, 0 }, { 3840, 0 } }));
}

TEST_F (RiffCommands, AKeyChangeTakesChordsStrumsAndNotesToTheirDegrees)
{
    const auto tonic = putChord (0, 0, 0, 1920), dominant = putChord (0, 7, 1920, 3840);
    const auto sixth = putChord (1, 9, 9000, 9600);
    const auto strum = putStrum (StrumType::down, 1880, 2400); // humanized
    const auto loose = putStrum (StrumType::down, 5000, 5400);
    const NoteList notes { putNote (1, 3, 0, 99), putNote (2, 2, 0, 99), putNote (4, 0, 1920, 2000),
                           putNote (3, 2, 4000, 4100) };
    const auto names = [&] {
        return tonic->chord.getName() + " " + dominant->chord.getName() + " " + sixth->chord.getName();
    };

    transposeTo (12);
    EXPECT_EQ (names(), "Cm Gm " + ChordShape (8, 0).getName());
    EXPECT_EQ (placesOf (notes), (Rows { { 48, 1, 3 }, { 51, 2, 1 }, { 58, 3, 3 }, { 56, 3, 1 } }));
    commands.undo();

    transposeTo (21);
    EXPECT_EQ (names(), "Am Em F");
    EXPECT_TRUE (strum->getChord().sameFrets (dominant->chord) && loose->getChord().sameFrets (riff.getKeyChord()));
    for (size_t i = 0; i < notes.size(); ++i)
        EXPECT_EQ (notes[i]->getMidiNote() % 12, (std::array { 9, 0, 7, 5 })[i]);
}

TEST (RiffTransposing, EveryNoteOnTheNeckArrivesOnItsPitchClassAndIsPlayable)
{
    for (int root = 1; root < 12; ++root)
    {
        EditedRiff edited;
        for (int string = 0; string < numRiffStrings; ++string)
            for (int fret = 0; fret <= 22; ++fret)
                edited.putNote (string, fret, fret % 2 == 0 ? 0 : (string * 23 + fret) * 1920, 300000);

        edited.riff.setMeasures (256);
        edited.putChord (0, 0, 0, 100);
        edited.putChord (0, 0, 0, 200);                  // under two chords a note still moves once
        const auto notes = edited.allNotes();
        const auto before = placesOf (notes);
        edited.transposeTo (root);

        for (size_t i = 0; i < notes.size(); ++i)
        {
            const auto& note = *notes[i]->asToneNote();
            ASSERT_EQ (note.getMidiNote() % 12, (before[i][0] + root) % 12) << root << " " << i;
            ASSERT_TRUE (edited.isFretPlayable (note.string, note.fret));
            ASSERT_EQ (note.getMidiNote(), edited.openPitches[note.string] + note.fret);
        }
    }
}

TEST_F (RiffCommands, ASlashChordTakesTheBassAlone)
{
    const NoteList notes { putNote (1, 3, 0, 99), putNote (3, 0, 0, 99), putHarmonic (64) };
    commands.transposeNotes (notes, 0, 0, 0, 0, 0, 4);
    EXPECT_EQ (placesOf (notes), (Rows { { 40, 0, 0 }, { 55, 3, 0 }, { 64, 0, 24 } }));
}

}
}
