#include "riff/TestRiff.h"

#include <gtest/gtest.h>

namespace norx
{
namespace
{

struct RiffModel : testing::Test, TestRiff
{
};

using Ints = std::vector<int>;
using Ranges = std::vector<TickRange>;

template <typename List, typename Field>
Ints each (const List& list, Field field)
{
    Ints values;
    for (const auto& item : list)
        values.push_back (std::invoke (field, item));
    return values;
}

TEST_F (RiffModel, NotesPlayTheirKeys)
{
    auto note = putNote (4, 0, 480, 960, 200);
    note->legato = RiffLegato::hammerOnPullOff;
    const auto set = note->getMessageSet();
    EXPECT_EQ ((Ints { set.note.on.getNoteNumber(), set.note.on.getVelocity(), (int) set.note.off.getTimeStamp(),
                       set.string.on.getNoteNumber(), set.legato.on.getNoteNumber() }),
               (Ints { 59, 127, 960, 35, 29 }));

    for (const auto& [articulation, key] :
         { std::pair { 1, 24 }, { 2, 25 }, { 5, 30 }, { 6, 23 }, { 7, 127 }, { -1, 127 } })
    {
        note->articulation = articulation;
        EXPECT_EQ (note->getMessageSet().articulation.on.getNoteNumber(), key);
        EXPECT_EQ (note->getMessageSet().string.on.isNoteOn(), articulation != 2);
    }
    EXPECT_EQ (makeFXNote (80, 7, 0, 1)->getNoteNumber(), 96);
    EXPECT_EQ (makeFXNote (80, 11, 0, 1)->getNoteNumber(), 103);
}

TEST (RiffElements, ReuseTheirSlotsAndMayOutliveTheirOwners)
{
    ToneNotePtr kept;
    {
        TestRiff test;
        NoteList notes;
        for (int i = 0; i < 130; ++i)
            notes.push_back (test.makeToneNoteOnString (i, 80, 0, 0));
        const auto* freed = std::exchange (notes[5], nullptr).get();
        EXPECT_EQ (test.makeToneNoteOnString (0, 80, 0, 0).get(), freed);

        kept = test.putStrum (StrumType::down, 0, 480)->getNotes().front();
        kept->selected = true;
        const auto clone = kept->clone (test);
        EXPECT_TRUE (clone->getMidiNote() == kept->getMidiNote() && clone->end == 480 && ! clone->selected);
    }
    EXPECT_EQ (kept->end, 480);
}

TEST_F (RiffModel, AStrumSpreadsItsNotesInTimeAndVelocity)
{
    putChord (0, 4, 10, 1920);               // begins after the block, but before its last string
    const auto block = riff.makeStrumBlock (StrumType::down, 30, 100, 50, 0, 0, 0);
    EXPECT_EQ (block->end, 120);
    EXPECT_EQ (each (block->getNotes(), &QvRiffToneNote::fret), (Ints { 0, 2, 2, 1, 0, 0 }));
    EXPECT_EQ (each (block->getNotes(), &QvRiffToneNote::begin), (Ints { 0, 5, 11, 17, 23, 28 }));
    EXPECT_EQ (each (block->getNotes(), &QvRiffToneNote::velocity), (Ints { 100, 105, 110, 116, 121, 127 }));

    riff.timeSignature = { 6, 8 };           // milliseconds are the same in eighths
    block->setStrumType (StrumType::up);
    block->setStringRange (0, 4);
    std::vector<QvRiffToneNote> played;
    block->copyNotesForPlayback (played);
    EXPECT_EQ (each (played, &QvRiffToneNote::begin), (Ints { 2, 16, 30 }));
    EXPECT_EQ (each (played, &QvRiffToneNote::cc118Value), (Ints { 100, -1, -1 }));
    EXPECT_EQ (block->getStringSpan(), juce::Range (1, 4));

    block->setStrumType (StrumType::silentStroke);
    EXPECT_TRUE (block->getNotes().empty());
    EXPECT_EQ (std::pair (block->getLowestNoteNumber(), block->getHighestNoteNumber()), std::pair (42, 42));
}

TEST_F (RiffModel, ControllerLanesPlayTheirCurves)
{
    const auto events = [this] (int lane) {
        QvMidiTrack track;
        riff.getController (lane)->renderEvents (track);
        return each (track.events, [] (auto& event) { return (int) event.message.getRawData()[2]; });
    };
    EXPECT_EQ (events (ControllerLane::bend), Ints { 0x40 });
    EXPECT_EQ (events (ControllerLane::expression), Ints { 85 });
    EXPECT_EQ (events (ControllerLane::volume), Ints {});

    // Before its first point a lane is silent; only what the hands do begins at rest.
    for (const auto& [lane, rest] : { std::pair (ControllerLane::volume, -1),
                                      { 11, -1 },
                                      { 21, -1 },
                                      { ControllerLane::sustain, 0 },
                                      { ControllerLane::expression, 85 } })
    {
        const auto point = putPoint (lane, 480, 60.0f);
        EXPECT_EQ (events (lane), rest < 0 ? Ints { 60 } : (Ints { rest, 60 })) << lane;
        EXPECT_EQ (riff.getController (lane)->midiValueAt (240), rest) << lane;
        riff.getController (lane)->removePoint (point);
    }

    for (const auto& [lane, ticks, count] : { std::tuple { 20, 20, 2u }, { 21, 100, 10u }, { 22, 200, 21u } })
    {
        putPoint (lane, 0, 0.0f);
        putPoint (lane, ticks, 127.0f);
        EXPECT_EQ (events (lane).size(), count) << ticks;
    }

    putPoint (2, 0, 0.0f);
    putPoint (2, 480, 100.0f, ControlPoint::step);
    putPoint (2, 960, 10.0f);
    EXPECT_EQ (
        each (Ints { 120, 240, 360, 480, 959, 2000 }, [&] (int t) { return riff.getController (2)->midiValueAt (t); }),
        (Ints { 29, 50, 70, -1, 100, 10 }));

    putPoint (2, 1 << 30, 127.0f);           // the longest curve that a file can hold
    EXPECT_EQ (events (2).back(), 127);

    for (const auto& [value, midi] : { std::pair { 0.4f, 8192 }, { -100.0f, 0 }, { 100.0f, 16383 }, { 50.0f, 12287 } })
        EXPECT_EQ (BendController().valueToMidi (value, true), midi);
}

TEST_F (RiffModel, WhatReturnsFindsItsOldPlaceAmongItsEquals)
{
    const NoteList notes { putNote (2, 5, 0, 10), putNote (2, 5, 0, 20), putNote (2, 5, 0, 30), putNote (2, 1, 0, 40) };
    riff.removeNote (notes[1]);
    riff.addNote (notes[1]);
    for (const int tick : { 5, 0 })
        riff.changeNote (notes[2], [&] { notes[2]->begin = tick; });
    EXPECT_EQ (each (riff.getStringLane (2), &QvRiffNote::end), (Ints { 40, 30, 20, 10 }));

    const ControlPointList points { putPoint (2, 7, 1.0f), putPoint (2, 7, 2.0f) };
    riff.getController (2)->removePoint (points[0]);
    riff.getController (2)->insertPoints ({ &points[0], 1 });
    EXPECT_EQ (riff.getController (2)->getPoints(), points);
    EXPECT_TRUE (isConsistent());
}

TEST_F (RiffModel, RandomChangesKeepEveryNoteInItsLanes)
{
    juce::Random random (1);
    NoteList notes;
    for (int i = 0; i < 60; ++i)
        notes.push_back (putNote (i % 6, i % 4, i / 9, 100));

    for (int step = 0; step < 400; ++step)
    {
        const auto note = notes[random.nextInt (60)];
        const auto change = [&] {
            note->begin = random.nextInt (8);
            note->setMidiNote (50 + random.nextInt (3), random.nextInt (6));
        };
        step % 5 == 0 ? riff.changeNotes (change) : riff.changeNote (note, change);
        ASSERT_TRUE (isConsistent());
    }

    const QvRiff copy (riff);
    riff.removeNotes (std::span (notes).first (50));
    EXPECT_FALSE (riff.addNote (makeToneNoteOnString (0, 80, -1, 0)));
    EXPECT_EQ (riff.collectNotes (true, false).size(), 10u);
    riff = copy;
    EXPECT_EQ (riff.getVelocityLane().getElements().size(), 60u);
    EXPECT_TRUE (isConsistent());
}

TEST_F (RiffModel, OverlapsAndLinksFollowEveryEdit)
{
    const int lane = RiffLane::ofString (3);
    const auto a = putNote (3, 0, 0, 960), b = putNote (3, 2, 480, 1440), c = putNote (3, 4, 1438, 1920);
    EXPECT_EQ (riff.getOverlapRanges (lane), (Ranges { { 480, 960 }, { 1438, 1440 } }));
    EXPECT_EQ (riff.nextOnString (*a), b.get());
    EXPECT_EQ (riff.previousOnString (*c), nullptr);

    const auto block = putStrum (StrumType::down, 900, 1000, 0);
    riff.removeNote (c);
    EXPECT_EQ (riff.getOverlapRanges (lane), (Ranges { { 480, 1000 } }));

    riff.changeNote (b, [&] { b->muted = true; });
    EXPECT_EQ (riff.nextOnString (*a), block->getStringNote (3).get());
    riff.removeStrumBlocks ({ &block, 1 });
    EXPECT_EQ (riff.nextOnString (*a), nullptr);
}

TEST_F (RiffModel, SearchesSeePastShortNotesAndHarmonics)
{
    const auto first = putNote (0, 0, 0, 5000);
    for (int tick = 100; tick < 900; tick += 100)
        putNote (0, 12, tick, tick + 10)->articulation = tick == 200 ? 0 : RiffArticulation::naturalHarmonic;

    const auto& lane = riff.getStringLane (0);
    EXPECT_TRUE (lane.intersects (2000, 2100));
    NoteList sounding;
    lane.forEachNoteFrom ([&] (const NotePtr& note) { sounding.push_back (note); }, { 350, 390 }, true);
    EXPECT_EQ (sounding, NoteList { first });
    EXPECT_EQ (lane.findNextNote (1, true)->begin, 200);
    EXPECT_EQ (lane.findPreviousNote (900, true)->begin, 200);
}

TEST_F (RiffModel, ANewNoteGoesWhereTheHandIs)
{
    putChord (0, 0, 1920, 3840)->chord.frets = { -1, 3, 2, 0, 1, 0 };
    putChord (0, 2, 3840, 5760)->chord.frets = { -1, 5, 7, 7, 7, 5 };
    putNote (2, 9, 7680, 7700);
    putNote (0, 22, 9600, 9700);

    struct Case
    {
        int pitch, tick;
        StringAndFret expected;
    };
    for (const auto& c : { Case { 38, 0, { 0, -2 } },
                           { 40, 0, { 0, 0 } },
                           { 63, 0, { 4, 4 } },
                           { 57, 1920, { 3, 2 } },
                           { 62, 3840, { 3, 7 } },
                           { 65, 7800, { 3, 10 } },
                           { 63, 9800, { -1, -1 } } })
        EXPECT_EQ (riff.chooseStringAndFret (c.pitch, c.tick), c.expected) << c.pitch << " at " << c.tick;

    EXPECT_EQ (riff.makeNoteForLane (9800, 80, 63 - lowestRiffNote)->string, 1);
}

TEST_F (RiffModel, TuningMovesTheStringsNotesAndLosesNone)
{
    const auto low = putNote (0, 0, 0, 10), fretted = putNote (0, 5, 0, 10), harmonic = putNote (0, 12, 0, 10);
    harmonic->articulation = RiffArticulation::naturalHarmonic;

    for (const auto& [open, pitches] : { std::pair { 36, Ints { 38, 41, 52 } }, { 42, Ints { 42, 47, 52 } } })
    {
        openPitches[0] = open;
        riff.applyTuning (0);
        EXPECT_EQ (each (riff.getStringLane (0), &QvRiffNote::getMidiNote), pitches);
        EXPECT_TRUE (isConsistent());
    }
}

TEST_F (RiffModel, GridsPositionsAndScales)
{
    EXPECT_EQ (each (Ints { 0, 7, 8, 13, 99 }, [] (int i) { return parseQuantize (i).ticks; }),
               (Ints { 1920, 15, 640, 20, 20 }));
    EXPECT_EQ (parseTimeSignatureText ("7/8").getTicksPerBar(), 1680);
    EXPECT_FALSE (isValidTimeSignature (3, 6) || isValidTimeSignature (0, 4) || isValidTimeSignature (4, 2048));

    const auto grid = getGrid();
    const auto groove = grid.makeGroovePoints (25.0f);
    EXPECT_EQ (groove, (Ints { 0, 130, 240, 370, 480 }));
    EXPECT_EQ (each (Ints { 65, 66, 1000 }, [&] (int t) { return grid.quantizeTick (t, groove); }),
               (Ints { 0, 130, 960 }));
    EXPECT_EQ (grid.tickToPosition (*grid.parsePosition ("4.2.3.119")).toText(), "4.2.3.119");
    EXPECT_FALSE (grid.parsePosition ("0.1.1.0") || grid.parsePosition ("1.1.1"));
    EXPECT_FALSE (grid.parsePosition ("99999999.1.1.0"));

    EXPECT_EQ (each (Ints { 2, 7, 8, -1 }, [&] (int kind) { return makeChordBlock (kind, 4, {})->chord.type; }),
               (Ints { 5, 9, 41, 41 }));
}

}
}
