/*
 * Generates single bars of notes or strums from a riff and a set of options, and checks their
 * timing, velocities and strings. Metre and quantize are taken from the riff, so the tests set
 * them through the riffer before generating. One test sweeps many combinations for rules that hold
 * in general, while the others pin down exact results for arpeggios, strums and chords with hardly
 * any strings.
 */
#include "../../RiffRig.h"

#include "ui/riff/page/pane/RiffGenerator.h"

#include <gtest/gtest.h>

namespace norx
{

// Each test gets a new rig, so a metre set in one doesn't reach the next.
struct Generator : testing::Test, RiffRig
{
};

TEST_F (Generator, FillsExactlyItsBarInEveryMetreAndStyle)
{
    const TimeSignature metres[] { { 1, 4 }, { 2, 4 }, { 3, 4 }, { 4, 4 }, { 5, 4 },   { 6, 8 },
                                   { 6, 4 }, { 7, 8 }, { 8, 4 }, { 9, 8 }, { 13, 16 }, { 128, 128 } };

    for (const auto metre : metres)
    {
        // The remainder by 2 picks the quantize, the next factor of 4 the style and the rest a
        // note number from 0 to 16, so each combination occurs once. Variant 135 gives quantize
        // 10, style 3 and note number 16.
        for (int variant = 0; variant < 2 * 4 * 17; ++variant)
        {
            SCOPED_TRACE (metre.toText() + " " + juce::String (variant));
            riffer.setTimeSignature (metre.numerator, metre.denominator);
            riffer.setQuantize (variant % 2 == 0 ? 4 : 10);

            const auto made = generateBar (riff, { .chord { variant % 12, variant % 41 },
                                                   .chooseVoicing = true,
                                                   .style = variant / 2 % 4,
                                                   .noteNumber = variant / 8,
                                                   .velocity = variant % 3 == 0 ? 1 : 127,
                                                   .velocityVariation = 50,
                                                   .bar = 2 });
            // Plain pointers into made, which owns the elements and has to outlive this list.
            std::vector<const QvRiffElementBase*> all;
            for (const auto& note : made.notes)
                all.push_back (note.get());
            for (const auto& block : made.strumBlocks)
                all.push_back (block.get());

            // Has to stop the test here, since front() on an empty list is undefined.
            ASSERT_FALSE (all.empty());
            ASSERT_EQ (all.front()->begin, 2 * metre.getTicksPerBar());

            for (size_t i = 0; i < all.size(); ++i)
            {
                // Begins have to rise strictly, and the last is held against the start of bar 3,
                // as bars count from 0 and this one is bar 2.
                ASSERT_LT (all[i]->begin, i + 1 < all.size() ? all[i + 1]->begin : 3 * metre.getTicksPerBar());
                ASSERT_GT (all[i]->end, all[i]->begin);
                // Velocities 1 and 127 with a variation of 50 would leave the range if the result
                // weren't limited.
                ASSERT_TRUE (all[i]->velocity >= 1 && all[i]->velocity <= 127);
            }

            for (const auto& block : made.strumBlocks)
                ASSERT_FALSE (block->getNotes().empty());
        }
    }
}

TEST_F (Generator, ArpeggiosStartOnTheBassAndRingUntilTheirStringIsPickedAgain)
{
    const auto notes = generateBar (riff, { .velocity = 70 }).notes;        // C major: the lowest string is silent

    ASSERT_EQ (notes.size(), 8u);
    EXPECT_EQ (notes[0]->getMidiNote(), 48);

    for (auto note = notes.begin(); note != notes.end(); ++note)
    {
        const int string = (*note)->string;
        const auto next = std::find_if (note + 1, notes.end(), [=] (auto& other) { return other->string == string; });

        // Strings 1 and 5 carry the full velocity and the others 70 percent of it: 49 of 70.
        EXPECT_EQ ((*note)->velocity, string == 1 || string == 5 ? 70 : 49);
        EXPECT_EQ ((*note)->end, next == notes.end() ? 1920 : (*next)->begin);
        // The same string is never picked twice in a row.
        EXPECT_TRUE (next == notes.end() || next != note + 1);
    }

    riffer.setTimeSignature (3, 4);
    EXPECT_EQ (generateBar (riff, { .noteNumber = 15 }).notes.size(), 11u);
}

TEST_F (Generator, StrumsAccentTheBeatAndComeBackUpBetween)
{
    const auto blocks = generateBar (riff, { .style = 2, .noteNumber = 15, .velocity = 100 }).strumBlocks;
    // A bar of 1920 has 16 steps of 120, so 15 strums leave one step silent.
    ASSERT_EQ (blocks.size(), 15u);

    for (const auto& block : blocks)
    {
        const int step = block->begin / 120;
        // Steps 0, 4, 8 and 12 are the beats with 100, the other even steps get 80 and the odd
        // ones 70.
        EXPECT_EQ (block->velocity, step % 4 == 0 ? 100 : step % 2 == 0 ? 80 : 70);
        EXPECT_EQ (block->getStrumType(), step % 2);
        EXPECT_LE (block->end, block->begin + 120);

        if (step % 2 == 1)
        {
            EXPECT_EQ (block->getStringSpan().getStart(), 2) << "a medium upstroke takes the four highest strings";
        }
    }

    riffer.setTimeSignature (6, 8);
    // A 6/8 bar lasts 1440 ticks, so the last strum has to fall in its final eighth.
    EXPECT_GE (generateBar (riff, { .style = 2, .noteNumber = 15 }).strumBlocks.back()->begin, 1200);
}

TEST_F (Generator, CopesWithChordsOfOneStringOrNone)
{
    ChordShape chord;
    chord.frets = { -1, -1, -1, -1, -1, -1 };
    // A fret of -1 silences a string; with all six silent the result is empty rather than an
    // error.
    EXPECT_TRUE (generateBar (riff, { .chord = chord }).notes.empty());

    chord.frets[2] = 5;
    // With one string left, the rule against repeating a string has to give way, and the bar still
    // gets its eight notes.
    EXPECT_EQ (generateBar (riff, { .chord = chord }).notes.size(), 8u);
}

}
