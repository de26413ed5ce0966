/*
 * Tests the editing rules for steps and the conversion of a pattern into riff notes, both without
 * a page. The step tests call insertStep() and setStepEnd() on plain lists. The riff tests share a
 * fixture that holds a riff, its undo history and an inserter: they set the inserter's public
 * fields, add a pattern at a bar, and read the resulting blocks and notes. Positions in the riff
 * are ticks, 120 to a sixteenth and 1920 to a bar of 4/4.
 */
#include "base/engine/KeySwitches.h"
#include "riff/TestRiff.h"
#include "ui/performance/strum/StepEditing.h"
#include "ui/performance/strum/StrumPatternInserter.h"

#include <gtest/gtest.h>

namespace norx
{

constexpr int down = StrumKey::downFromBass, trebleDown = StrumKey::downOnTreble, up = StrumKey::up,
              mutedUp = StrumKey::mutedUp, lowString = StrumKey::strings.front(), highString = StrumKey::strings.back();

// The new step goes in at column 4. A step it can't share that column with is cut to end at 3 if
// it began earlier, as 1 to 7 becomes 1 to 3, and is removed if it begins at 4. Steps on different
// strings stay whole.
TEST (StepEditing, AStrokeHasItsColumnToItselfAndStringsShareOne)
{
    struct Case
    {
        StrumSteps before;
        int note;
        StrumSteps remaining;
    };
    // clang-format off
    const Case cases[]
    {
        { { { lowString, 9, 3, 5 } }, down,       { { lowString, 9, 3, 3 } } },
        { { { up, 9, 4, 6 } },        down,       {} },
        { { { lowString, 9, 4, 5 } }, highString, { { lowString, 9, 4, 5 } } },
        { { { lowString, 9, 2, 5 } }, highString, { { lowString, 9, 2, 5 } } },
        { { { down, 9, 4, 4 } },      highString, {} },
        { { { down, 9, 1, 7 }, { up, 9, 8, 8 } }, highString, { { down, 9, 1, 3 }, { up, 9, 8, 8 } } }
    };
    // clang-format on

    for (auto [steps, note, expected] : cases)
    {
        insertStep (steps, note, 4, 100);
        expected.push_back ({ note, 100, 4, 4 });
        EXPECT_TRUE (steps == expected) << "into lane " << note;
    }
}

// The step under test runs from 2 to 3, with another at 6. An end that would reach a step it can't
// sound with is refused and not shortened to fit: down towards up at 6 stays at 3, though 5 is
// allowed. An end before the step's own start, such as 1, is refused too.
TEST (StepEditing, AStepEndsBeforeTheNextThatItCannotSoundWith)
{
    struct Case
    {
        int note, otherNote, column, end;
    };

    // clang-format off
    for (const auto c : { Case { down, up, 5, 5 }, { down, up, 6, 3 }, { down, lowString, 9, 3 },
                          { lowString, down, 6, 3 }, { lowString, lowString, 6, 3 }, { lowString, highString, 9, 9 },
                          { down, up, 2, 2 }, { down, up, 1, 3 } })
    // clang-format on
    {
        StrumSteps steps { { c.otherNote, 9, 6, 6 }, { c.note, 9, 2, 3 } };
        setStepEnd (steps, 1, c.column);
        EXPECT_EQ (steps[1].end, c.end) << c.note << " beside " << c.otherNote << " to " << c.column;
    }
}

//==============================================================================
struct PatternIntoRiff : testing::Test, TestRiff
{
    /** The strings that sound, as digits from the low one's 0; those of a single note after an "n". */
    std::string strike (int note, int velocity)
    {
        // Adds a single step and undoes it again below, so each call starts from the same riff.
        inserter.addPattern ({ { note, velocity, 0, 0 } }, 0);

        std::string strings;
        for (const auto& single : riff.collectNotes (true, true))
            strings += "n" + std::to_string (single->string);
        for (const auto& block : riff.getStrumBlocks())
            for (const auto& struck : block->getNotes())
                strings += std::to_string (struck->string);

        commands.undo();
        return strings;
    }

    // Declared before the inserter, which is constructed with it.
    RiffEditCommands commands { *this, riff };
    StrumPatternInserter inserter { *this, commands, { "4/4", "1/16", 1 }, ChordShape (4, 0), 30 };      // E major
};

// Velocity decides how many strings are struck. A downstroke from the bass takes six from 96, four
// at 95 and three at 63; one on the treble takes at most four. Muted strings are passed over and
// the next sounding one is taken, so gapped at 40 gives 0, 2 and 3. If only one string sounds, the
// result is a single note and not a block.
TEST_F (PatternIntoRiff, SofterStrokesReachFewerStrings)
{
    struct Case
    {
        std::array<int, 6> frets;
        int note, velocity;
        const char* strings;
    };
    constexpr std::array six { 0, 2, 2, 1, 0, 0 }, gapped { 3, -1, 0, 0, 0, 3 }, two { -1, 3, 5, -1, -1, -1 },
        one { -1, -1, 5, -1, -1, -1 }, none { -1, -1, -1, -1, -1, -1 };
    // clang-format off
    const Case cases[]
    {
        { six, down, 96, "012345" },     { six, down, 95, "0123" },       { six, down, 63, "012" },
        { six, trebleDown, 96, "2345" }, { six, trebleDown, 64, "1234" }, { six, trebleDown, 63, "234" },
        { six, up, 96, "012345" },       { six, up, 64, "2345" },         { six, up, 32, "345" },
        { six, up, 31, "234" },
        { gapped, down, 40, "023" },     { gapped, trebleDown, 80, "0234" }, { gapped, up, 80, "2345" },
        { two, trebleDown, 40, "12" },   { two, up, 20, "12" },           { one, up, 100, "n2" },
        { none, down, 100, "" }
    };
    // clang-format on

    for (const auto& c : cases)
    {
        inserter.chord.frets = c.frets;
        EXPECT_EQ (strike (c.note, c.velocity), c.strings) << "key " << c.note << " at " << c.velocity;
    }
}

TEST_F (PatternIntoRiff, StepsKeepTheirPlaceLengthAndKindInOneUndoStep)
{
    inserter.chord = ChordShape (2, 0);          // D major: the low string is muted
    inserter.releaseType = 1;
    inserter.strumTime = 400;
    inserter.eachMode = true;

    // Three of the six steps leave something in the riff. Column 16 lies past the pattern's last
    // column 15, column -1 before its first, and key 60 is no strumming key, so those are dropped.
    ASSERT_TRUE (inserter.addPattern ({ { mutedUp, 100, 4, 4 },
                                        { StrumKey::mute, 50, 6, 9 },
                                        { lowString, 20, 14, 1000000000 },
                                        { down, 100, 16, 16 },
                                        { down, 100, -1, 3 },
                                        { 60, 100, 0, 0 } },
                                      2));

    const auto blocks = riff.getStrumBlocks();
    ASSERT_EQ (blocks.size(), 2u);
    // Bar 2 begins at 3840, and column 4 adds 480. With eachMode on, the stored strum time is 1000
    // and not the 400 that was set.
    EXPECT_EQ (std::tuple (blocks[0]->begin, blocks[0]->getStrumTime(), blocks[0]->getStrumType()),
               std::tuple (4320, 1000, (int) StrumType::up));
    EXPECT_EQ (blocks[0]->end, 4320 + 1080);     // a second of strumming, up to the next grid line
    EXPECT_EQ (blocks[0]->getArticulation(), RiffArticulation::palmMute);
    // Stroke noise lasts one column, 4560 to 4680, although the step was drawn from 6 to 9.
    EXPECT_EQ (std::tuple (blocks[1]->begin, blocks[1]->end, blocks[1]->getStrumType(), blocks[1]->getReleaseType()),
               std::tuple (4560, 4680, (int) StrumType::strokeNoise, 1));

    const auto notes = riff.collectNotes (true, true);
    ASSERT_EQ (notes.size(), 1u);
    // The huge end is cut at the bar line, 5760, and the velocity of 20 is raised to 80.
    EXPECT_EQ (std::tuple (notes[0]->begin, notes[0]->end, notes[0]->velocity), std::tuple (5520, 5760, 80));
    // The chord mutes the low string, so its step becomes a note at the damping fret.
    EXPECT_EQ (notes[0]->pitchLane + lowestRiffNote, 40 + inserter.chord.dampingFret (0));

    // One undo must empty the riff again, which makes bar 0 the first free one.
    commands.undo();
    EXPECT_EQ (findFirstFreeBar (riff), 0);

    inserter.chord.setType (ChordShape::userType);
    // In a user chord, a muted string is not struck at all.
    EXPECT_EQ (strike (lowString, 100), "");
    EXPECT_FALSE (inserter.addPattern ({}, 0));
    EXPECT_FALSE (inserter.addPattern ({ { down, 100, 0, 0 } }, 256));
}

TEST_F (PatternIntoRiff, PalmMutedStrokesAreReleasedMutedWhateverTheStrummerDoes)
{
    inserter.releaseType = 0;
    ASSERT_TRUE (inserter.addPattern ({ { mutedUp, 100, 0, 0 }, { down, 100, 4, 4 } }, 0));

    const auto blocks = riff.getStrumBlocks();
    ASSERT_EQ (blocks.size(), 2u);
    EXPECT_EQ (blocks[0]->getReleaseType(), 1) << "as it will be when the song is opened again";
    EXPECT_EQ (blocks[1]->getReleaseType(), 0);
}

TEST_F (PatternIntoRiff, APatternBeginsOnTheRiffsOwnBarLine)
{
    // The note runs one tick past the first bar of 1920, so bar 1 is taken as well and bar 2 is
    // the first free one. It begins at 3840 by the riff's 4/4, where bars of 3/4 would have given
    // 2880.
    putNote (0, 0, 0, 1921);
    inserter.grid = { "3/4", "1/16", 1 };
    ASSERT_TRUE (inserter.fitsRiff());
    inserter.addPattern ({ { down, 100, 0, 0 } }, findFirstFreeBar (riff));
    EXPECT_EQ (riff.getStrumBlocks().front()->begin, 3840);

    for (const auto& [signature, step] : { std::pair { "6/8", "1/16" }, { "4/4Tri", "1/16" }, { "4/4", "1/8" } })
    {
        inserter.grid = { signature, step, 1 };
        EXPECT_FALSE (inserter.fitsRiff()) << signature << " " << step;
    }
}

}
