/*
 * Holds the stored table of chord fingerings against three measures: a fresh run of its generator,
 * well-known chords written out by hand, and rules that each fingering must obey. The table is
 * flat: each type takes 36 entries, three positions for each of twelve roots, and the helpers turn
 * names into an index and frets into text. The last test looks at the frets that are given for
 * muted strings.
 */
#include "../tools/chords/VoicingGenerator.h"

#include <gtest/gtest.h>

#include <bit>
#include <string>

namespace norx
{

// Frets -1 3 2 0 1 0 become "x 3 2 0 1 0", the notation of the table of known chords, so both can
// be compared as text and read in a failure.
static std::string chart (const StoredFrets& frets)
{
    std::string text;
    for (const int fret : frets)
        text += (text.empty() ? "" : " ") + (fret < 0 ? std::string ("x") : std::to_string (fret));
    return text;
}

static int typeNamed (std::string_view name)
{
    int type = 0;
    // An unknown name runs off the end, where at() throws; a misspelt row thus fails instead of
    // reading past the table.
    while (chordTypes.at (type).name != name)
        ++type;
    return type;
}

static size_t entryOf (std::string_view type, std::string_view root, int position)
{
    int pitchClass = 0;
    while (root != chordChooserNoteNames.at (pitchClass))
        ++pitchClass;
    // Type 2, pitch class 7 and position 1 give 2 * 36 + 7 * 3 + 1 = 94.
    return (size_t) (typeNamed (type) * 36 + pitchClass * 3 + position);
}

TEST (ChordTable, IsWhatItsGeneratorMakes)
{
    const auto made = voicings::makeTable();
    // The sizes must agree before the loop indexes both tables. Stopping at the first difference
    // keeps one shifted entry from filling the log.
    ASSERT_EQ (made.size(), chordVoicingTable.size());
    for (size_t i = 0; i < made.size(); ++i)
        ASSERT_EQ (chart (made[i]), chart (chordVoicingTable[i])) << "run norx_chord_voicings again: entry " << i;
}

TEST (ChordTable, HoldsTheChordsThatEveryGuitaristKnows)
{
    // clang-format off
    struct { const char* type; const char* root; std::array<const char*, 3> positions; } const known[]
    {
        { "Maj", "C", { "x 3 2 0 1 0",     "x 3 5 5 5 3",     "8 10 10 9 8 8" } },
        { "Maj", "D", { "x x 0 2 3 2",     "x 5 7 7 7 5",     "10 12 12 11 10 10" } },
        { "Maj", "E", { "0 2 2 1 0 0",     "x x 2 4 5 4",     "x 7 9 9 9 7" } },
        { "Maj", "F", { "1 3 3 2 1 1",     "",                "x 8 10 10 10 8" } },
        { "Maj", "G", { "3 2 0 0 0 3",     "3 2 0 0 3 3",     "3 5 5 4 3 3" } },
        { "Maj", "A", { "x 0 2 2 2 0",     "5 7 7 6 5 5",     "x 0 7 9 10 9" } },
        { "min", "A", { "x 0 2 2 1 0",     "5 7 7 5 5 5",     "x 0 10 9 10 8" } },
        { "min", "D", { "x x 0 2 3 1",     "x 5 7 7 6 5",     "" } },
        { "min", "E", { "0 2 2 0 0 0",     "x x 2 4 5 3",     "x 7 9 9 8 7" } },
        { "min", "B", { "x 2 4 4 3 2",     "7 9 9 7 7 7",     "" } },
        { "7",   "E", { "0 2 0 1 0 0",     "0 2 2 1 3 0",     "x 7 9 7 9 7" } },
        { "7",   "B", { "x 2 1 2 0 2",     "",                "" } },
        { "7#9", "E", { "",                "",                "x 7 6 7 8 x" } },
        { "add9", "C", { "x 3 2 0 3 0",    "8 7 5 7 5 x",     "x x 10 9 8 10" } },
        { "5",   "E", { "0 2 2 x x x",     "x 7 9 9 x x",     "x x 2 4 5 x" } },
        { "oct", "C", { "x 3 x 5 x x",     "8 x 10 x x x",    "x x 10 x 13 x" } },
    };
    // clang-format on
    for (const auto& row : known)
        for (int position = 0; position < 3; ++position)
        {
            const std::string wanted = row.positions[position];      // empty: any
            const auto stored = chart (chordVoicingTable[entryOf (row.type, row.root, position)]);
            EXPECT_TRUE (wanted.empty() || stored == wanted) << row.root << row.type << position << ": " << stored;
        }
}

TEST (ChordTable, EveryFingeringIsItsChordWithTheRootBelow)
{
    // The open strings as MIDI notes, from the low E to the high one.
    constexpr std::array<int, 6> open { 40, 45, 50, 55, 59, 64 };
    std::array<double, 3> lowestFrets {};
    int withoutFifth = 0;
    for (int entry = 0; entry < 41 * 36; ++entry)
    {
        const auto& frets = chordVoicingTable[entry];
        // The reverse of entryOf(): entry 94 has root 94 / 3 % 12 = 7 and type 94 / 36 = 2. Bit n
        // of the chord stands for n semitones above the root, whose own bit is always set.
        const int root = entry / 3 % 12, chord = (chordTypes[entry / 36].intervals | 1) & 0xfff;
        int sounding = 0, silent = 0, found = 0, lowestNote = 999, lowestFret = 99;
        for (size_t s = 0; s < 6; ++s)
        {
            ASSERT_TRUE (-1 <= frets[s] && frets[s] <= 18);
            if (frets[s] < 0)
            {
                ++silent;
                continue;
            }
            // Counts the silent strings right before a sounding one. Those below the first
            // sounding string are allowed, and those after the last are never tested, so x 3 x 5 x
            // x passes.
            EXPECT_TRUE (sounding == 0 || silent < 2) << chart (frets) << ": two silent strings in the middle";
            silent = 0;
            ++sounding;
            lowestNote = std::min (lowestNote, open[s] + frets[s]);
            lowestFret = std::min<int> (lowestFret, frets[s]);
            // The open G string, 55, over the root C sets bit 7, the fifth. The difference can't
            // be negative: the lowest note is 40 and the highest root 11.
            found |= 1 << ((open[s] + frets[s] - root) % 12);
        }
        EXPECT_GE (sounding, 2) << entry;
        EXPECT_EQ (lowestNote % 12, root) << entry;
        // No note may be foreign to the chord.
        EXPECT_EQ (found & ~chord, 0) << entry;
        // No note of the chord may be missing, except the fifth at bit 7.
        EXPECT_EQ (chord & ~found & ~(1 << 7), 0) << entry;
        withoutFifth += (chord & ~found) != 0 ? 1 : 0;
        // Each position has 41 * 12 = 492 entries, so adding these shares up gives the mean of the
        // lowest frets. An open string counts as 0.
        lowestFrets[entry % 3] += lowestFret / (41.0 * 12.0);
    }
    // An exact count of the fingerings that leave out their fifth; it has to be adjusted when the
    // generator chooses differently.
    EXPECT_EQ (withoutFifth, 222);
    // On average the three positions must climb the neck, around frets 1, 4 and 7.
    EXPECT_NEAR (lowestFrets[0], 1.0, 0.7);
    EXPECT_NEAR (lowestFrets[1], 4.0, 0.7);
    EXPECT_NEAR (lowestFrets[2], 7.0, 0.7);
}

TEST (ChordTable, DampsAMutedStringWhereTheHandLies)
{
    const auto damped = [] (std::string_view type, std::string_view root, int position) {
        std::string frets;
        const auto entry = (int) entryOf (type, root, position);
        for (int string = 0; string < 6; ++string)
            frets += std::to_string (chordDampingFret (entry, string)) + " ";
        return frets;
    };
    // C is stored as x 3 2 0 1 0. Only the silent string gets a new value, 3; the others keep
    // their own frets.
    EXPECT_EQ (damped ("Maj", "C", 0), "3 3 2 0 1 0 ");
    EXPECT_EQ (damped ("Maj", "D", 0), "2 2 0 2 3 2 ");
    // The type User gives 0 for each string.
    EXPECT_EQ (damped ("User", "C", 0), "0 0 0 0 0 0 ");
}

}
