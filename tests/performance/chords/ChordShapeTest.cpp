/*
 * Checks the chord shape in both directions: from type, root and bass to frets, and from frets or
 * played notes back to a name and a place on the neck. Further tests cover which strings a partial
 * stroke strikes and when one shape is a part of another. Frets are listed from the lowest string
 * to the highest, as in a chord chart. Most tests run through a table of cases and compare short
 * texts, so a failure shows the chord by name.
 */
#include "performance/chords/ChordShape.h"
#include "performance/chords/ChordTables.h"

#include <gtest/gtest.h>

#include <string>

namespace norx
{

// Stands for a silent string, so that the rows below read like chord charts.
static constexpr int x = -1;
using Frets = std::array<int, 6>;

// Writing the frets alone leaves name and root as they were; the recognition has to follow it.
static ChordShape withFrets (const Frets& frets)
{
    ChordShape chord;
    chord.frets = frets;
    chord.recogniseFromFrets();
    return chord;
}

/** Name and place on the neck: "C/E 3". */
static std::string describe (const ChordShape& chord)
{
    return (chord.getName() + " " + juce::String (chord.position)).toStdString();
}

TEST (ChordShape, StartsAsOpenC)
{
    const ChordShape chord;
    EXPECT_EQ (describe (chord), "C 0");
    EXPECT_EQ (chord.frets, (Frets { x, 3, 2, 0, 1, 0 }));
    // C, E and G are 0, 4 and 7. The list gives eight values, and the remaining four are false.
    EXPECT_EQ (chord.pitchClasses, (std::array<bool, 12> { true, false, false, false, true, false, false, true }));
    EXPECT_EQ (chord.extension, 5);
    EXPECT_EQ (chord.alteration, 9);
}

TEST (ChordShape, FollowsTypeRootAndBass)
{
    ChordShape chord;
    // The root comes first and the bass last: 0 and 4 make C over E.
    chord.setAll (0, 0, 0, 4);
    EXPECT_EQ (describe (chord), "C/E 0");
    EXPECT_EQ (chord.frets, (Frets { 0, 3, 2, 0, 1, 0 }));

    chord.setAll (7, 0, 0, 11);                      // G with B below: under the hand on the A string
    // The A string is 45, so fret 2 gives 47, a B; the low E string falls silent to leave it the
    // lowest note.
    EXPECT_EQ (chord.frets, (Frets { x, 2, 0, 0, 0, 3 }));

    chord.setType (50);                              // no such type: a user chord keeps the frets
    EXPECT_EQ (chord.type, ChordShape::userType);
    EXPECT_EQ (chord.quality, 8);
    EXPECT_EQ (chord.frets, (Frets { x, 2, 0, 0, 0, 3 }));
    EXPECT_EQ (chord.getName(), "GUser");

    // Here the type comes first and the root second, the other way round than in the constructor
    // used below.
    chord.set (21, 0);
    EXPECT_EQ (chord.getName(), "Cm7add11");

    // What a copy contains and where it is damped belong to the copied chord.
    ChordShape copy;
    // The target starts as C, so pitch classes left over from it would show up as a 0 that is
    // still set.
    copy = ChordShape (2, 0);
    EXPECT_TRUE (copy.pitchClasses[2] && ! copy.pitchClasses[0]);
    EXPECT_EQ (copy.deadNoteFret (0), 2);
}

TEST (ChordShape, RecognisesFrets)
{
    // clang-format off
    struct { Frets frets; const char* name; } const cases[]
    {
        { { 3, 2, 0, 0, 0, 3 },   "G 0" },
        { { 0, 3, 2, 0, 1, 0 },   "C/E 3" },         // over a foreign bass
        { { x, 0, 2, 2, 1, 0 },   "Am 0" },
        { { 2, 4, 4, 2, 2, 2 },   "F#m 0" },
        { { x, x, 0, 2, 1, 2 },   "D7 0" },
        { { 0, 1, 2, 3, 4, 5 },   "EUser 3" },
        { { x, x, x, x, x, x },   "C 0" },           // nothing to recognise
    };
    // clang-format on
    for (const auto& row : cases)
    {
        // The stored table has positions 0 to 2 for each type and root. The C over E and the shape
        // without a name come out as 3.
        const auto chord = withFrets (row.frets);
        EXPECT_EQ (describe (chord), row.name);
        // Recognition names what it is given and leaves the frets alone, even if no string sounds.
        EXPECT_EQ (chord.frets, row.frets) << row.name;
    }

    ChordShape user (2, 0);
    user.setType (ChordShape::userType);
    // D is played x x 0 2 3 2. Counting the silent string as open would add pitch class 4.
    EXPECT_FALSE (user.pitchClasses[4]) << "a muted low E string sounds no E";
}

// The number beside the notes limits the roots that are tried. C and C sharp with one candidate
// make C7b9; with two, C sharp may be the root as well, and C#M7 wins. For the three C triads the
// position follows the inversion: 0, 1 and 2.
TEST (ChordShape, RecognisesPlayedNotes)
{
    // clang-format off
    struct { std::initializer_list<int> notes; int candidates; const char* name; } const cases[]
    {
        { { 48, 52, 55 },     3, "C 0" },
        { { 52, 55, 60 },     3, "C 1" },
        { { 55, 60, 64 },     3, "C 2" },
        { { 36, 40 },         1, "C 0" },            // a third alone is a triad
        { { 36, 37 },         1, "C7b9 0" },
        { { 48, 49 },         2, "C#M7 2" },         // simpler types win over earlier roots
        { { 36, 43 },         2, "C5 0" },
        { { 41 },             1, "FUser 3" },
        { {},                 0, "CUser 3" },
    };
    // clang-format on
    for (const auto& row : cases)
    {
        // A new shape for each row, so an unrecognised one shows the default position and not that
        // of the row before.
        ChordShape chord;
        recogniseChord (chord, row.candidates, std::vector<int> (row.notes), false);
        EXPECT_EQ (describe (chord), row.name);
    }
}

TEST (ChordShape, TakesSingleNotesAsBassOrTop)
{
    ChordShape chord;
    chord.placeNote (40);                            // E below
    EXPECT_EQ (chord.frets, (Frets { 0, 3, 2, 0, 1, 0 }));
    chord.placeNote (62);                            // D on top
    // 62 is fret 3 on the B string, 59 + 3. The low E of the step before is gone again, while the
    // open string above stays.
    EXPECT_EQ (chord.frets, (Frets { x, 3, 2, 0, 3, 0 }));
}

TEST (ChordShape, StrikesAPartOfItsStrings)
{
    // For each number of sounding strings, the strings that codes 0 to 11 strike; the middle ones lean low | high.
    // clang-format off
    struct { Frets frets; std::array<const char*, 12> low, high; } const cases[]
    {
        { { 3, 2, 0, 0, 0, 3 },
          { "012345", "01234", "12345", "0123", "2345", "1234", "012", "345", "123", "01", "45", "12" },
          { "012345", "01234", "12345", "0123", "2345", "1234", "012", "345", "234", "01", "45", "34" } },
        { { x, 3, 2, 0, 1, 0 },
          { "12345", "12345", "12345", "1234", "2345", "1234", "123", "345", "234", "12", "45", "23" },
          { "12345", "12345", "12345", "1234", "2345", "1234", "123", "345", "234", "12", "45", "34" } },
        { { x, x, 0, 2, 3, 2 },
          { "2345", "2345", "2345", "2345", "2345", "234", "234", "345", "234", "23", "45", "34" },
          { "2345", "2345", "2345", "2345", "2345", "234", "234", "345", "234", "23", "45", "34" } },
        { { 0, 2, 2, x, x, x },
          { "012", "012", "012", "012", "012", "01", "012", "012", "01", "01", "12", "01" },
          { "012", "012", "012", "012", "012", "01", "012", "012", "01", "01", "12", "01" } },
        { { x, 3, x, 5, x, x },
          { "13", "13", "13", "13", "13", "13", "13", "13", "13", "13", "13", "13" },
          { "13", "13", "13", "13", "13", "13", "13", "13", "13", "13", "13", "13" } },
    };
    // clang-format on
    for (const auto& row : cases)
    {
        ChordShape chord;
        // Only sounding strings matter to a stroke, so the shape needs no recognition here.
        chord.frets = row.frets;
        for (const bool preferLow : { true, false })
            for (int code = 0; code < 12; ++code)
            {
                const auto range = chord.strumRangeForCode (code, preferLow);
                std::string struck;
                // A range may span silent strings. For x 3 x 5 x x just strings 1 and 3 are
                // collected, whatever lies between them.
                for (const int string : chord.soundingStrings())
                    if (range.contains (string))
                        struck += std::to_string (string);
                EXPECT_EQ (struck, (preferLow ? row.low : row.high)[code])
                    << "code " << code << " of " << chord.countSoundingStrings() << " strings";

                // The way back names the same strings.
                const int back = chord.strumCodeForRange (range.first, range.end);
                // Ranges are compared and not codes, because several codes can strike the same
                // strings: with five sounding strings, codes 0, 1 and 2 all mean the whole chord.
                EXPECT_EQ (chord.strumRangeForCode (back, preferLow), range) << "code " << code;
            }
    }

    // Two strings in the middle have one code, wherever they lie.
    ChordShape g (7, 0);
    // Both bounds lie outside the range: 1 and 4 mean strings 2 and 3, and 0 and 3 mean strings 1
    // and 2. By the same count 2 and 4 leave only string 3, for which 0 comes back, the code that
    // also strikes all strings.
    EXPECT_EQ (g.strumCodeForRange (1, 4), 11);
    EXPECT_EQ (g.strumCodeForRange (0, 3), 11);
    EXPECT_EQ (g.strumCodeForRange (2, 4), 0);       // a single string has none
}

TEST (ChordShape, KnowsPartialStrumsOfEachOther)
{
    ChordShape full (7, 0), part = full, other = full;
    // The part keeps strings 0 to 3 of the full chord. The other shape also lacks a string, but
    // frets the A string elsewhere, and that alone makes it no part.
    part.frets[4] = part.frets[5] = x;
    other.frets[5] = x;
    other.frets[1] = 5;

    const auto upper = compareChordShapes (full, part);
    EXPECT_TRUE (upper.contained && ! upper.identical && upper.firstIsOuter);
    // Again the bounds are exclusive: -1 and 4 enclose strings 0 to 3.
    EXPECT_EQ (upper.first, -1);
    EXPECT_EQ (upper.end, 4);
    EXPECT_TRUE (upper.chord.sameFrets (full));

    // With the arguments swapped, the larger shape is the second one.
    EXPECT_FALSE (compareChordShapes (part, full).firstIsOuter);
    EXPECT_TRUE (compareChordShapes (full, full).identical);
    EXPECT_FALSE (compareChordShapes (full, other).contained);

    ChordShape silent;
    silent.frets.fill (x);
    // A shape without any sounding string counts as part of nothing.
    EXPECT_FALSE (compareChordShapes (full, silent).contained);
}

}
