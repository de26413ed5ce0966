/*
 * Plays chord changes as hands and hosts produce them, with overlaps, gaps, repeated notes and
 * early releases, and checks which chord is detected in the end. A test first plans key presses
 * and releases in milliseconds; play() then carries out the plan in order of time and returns the
 * name of the chord the strummer would use. What is expected comes from the same recogniser, given
 * the plain list of keys. Each plan starts again at 0, but keys that are still held stay down from
 * one play() to the next.
 */
#include "performance/Guitar.h"

#include <gtest/gtest.h>

#include <map>

namespace norx
{

/** Chords that a hand shows in detect mode. Times are in milliseconds. */
struct ChordKeysTest : testing::Test
{
    using Keys = std::vector<int>;

    ChordKeysTest()
    {
        guitar.set (Param::strumToggle, 1).set (Param::chordMode, 1);
        // The strummer normally reads the chord from the slots; here it must follow the one that
        // the module detects, which is also what play() names.
        guitar.strummer.chord = &guitar.detected;
    }

    /** One key after the other, from a moment on. */
    void press (const Keys& keys, double from, double pause = 2.0)
    {
        for (size_t i = 0; i < keys.size(); ++i)
            plan.emplace (from + pause * (double) i, keys[i]);
    }

    void letGo (const Keys& keys, double from, double pause = 1.0)
    {
        // A release is stored as the negative key, which works because no test uses key 0.
        for (size_t i = 0; i < keys.size(); ++i)
            plan.emplace (from + pause * (double) i, -keys[i]);
    }

    /** Plays what was planned, and returns the chord that is strummed then. */
    juce::String play()
    {
        // Planned times count from here, however much was played before.
        const auto start = guitar.engine.time;
        for (const auto& [time, key] : std::exchange (plan, {}))
        {
            // Each event is followed by one sample, so events planned for one moment would give a
            // negative wait. Three keys at 1000 ms go out at samples 44100, 44101 and 44102.
            guitar.engine.render ((int) std::max (0l, start + std::lround (time * 44.1) - guitar.engine.time));
            guitar.engine.send (key > 0 ? QvMidiEvent::noteOn (key, 100) : QvMidiEvent::noteOff (-key, 64));
            guitar.engine.render (1);
        }
        // Leaves a second for the detection to settle before the chord is read.
        guitar.wait (1000);
        return guitar.strummer.chord.load()->getName();
    }

    /** Empty: it is none. */
    static juce::String nameOf (const Keys& keys)
    {
        ChordShape chord;
        // Every key may be the root, as the number of candidates is that of the keys.
        const auto found = recogniseChord (chord, (int) keys.size(), keys, false);
        return found.type == ChordShape::userType ? juce::String() : chord.getName();
    }

    Guitar guitar;
    // Several keys may share a moment. They keep the order in which they were planned, and some
    // tests rely on this to put a release before a press.
    std::multimap<double, int> plan;

    // C F G Am, as a pianist finds them: some keys stay, some move by a step; then chords that share nothing.
    const std::vector<Keys> song { { 36, 40, 43 }, { 36, 41, 45 },    { 38, 43, 47 }, { 36, 40, 45 },
                                   { 38, 41, 45 }, { 40, 43, 47 },    { 36, 40, 43 }, { 37, 41, 44, 47 },
                                   { 42, 46, 49 }, { 38, 45 },        { 38, 43, 47 }, { 40, 47 },
                                   { 37, 40, 44 }, { 36, 40, 43, 46 } };
};

TEST_F (ChordKeysTest, LegatoChangesTheChordAsStaccatoDoes)
{
    // A pianist holds the keys that both chords have, a sequencer strikes them again: also where the last note ends.
    const std::array overlaps { -20.0, -8.0, 0.5, 3.0, 15.0, 40.0, 80.0 };
    // Seven runs shift the overlaps by one each time, so every chord change meets every overlap.
    for (const bool isPianist : { true, false })
        for (size_t first = 0; first < overlaps.size(); ++first)
        {
            press (song[0], 0.0);
            for (size_t i = 1; i < song.size(); ++i)
            {
                // The pianist neither lifts nor strikes a shared key. For the sequencer it stays
                // in both lists, so with a positive overlap its old note ends after the new one
                // has begun, and must not take the key out of the chord.
                Keys leaving = song[i - 1], coming = song[i];
                if (isPianist)
                {
                    std::erase_if (leaving, [&] (int key) { return std::ranges::count (song[i], key) > 0; });
                    std::erase_if (coming, [&] (int key) { return std::ranges::count (song[i - 1], key) > 0; });
                }
                const auto overlap = overlaps[(first + i) % overlaps.size()];
                press (coming, 1000.0);
                // The last key comes 2 ms before the time that the overlap is added to. For three
                // keys an overlap of -20 means 986 ms, before the new chord starts, and 3 means
                // 1009 ms, when all its keys are down.
                letGo (leaving, 1000.0 + 2.0 * (double) coming.size() + overlap);
                EXPECT_EQ (play(), nameOf (song[i])) << isPianist << " " << i << " " << overlap;
            }
            // Lifts the last chord, so that the next run begins with no key held.
            letGo (song.back(), 0.0);
            play();
        }
}

TEST_F (ChordKeysTest, ANoteThatItsHostCutsShortStaysInTheChord)
{
    press (song[0], 0.0);
    // Planned before the press at the same moment, so key 36 goes up and then down again. The
    // release at 1003 ms is its second one and belongs to the old chord.
    letGo ({ 36 }, 1000.0); // where the next note on this key begins,
    press (song[1], 1000.0, 0.0);
    letGo ({ 36, 40, 43 }, 1003.0); // which ends with the last chord
    EXPECT_EQ (play(), nameOf (song[1]));
}

TEST_F (ChordKeysTest, NoKeyStaysDownAfterItsLastNote)
{
    // However short the chords are that follow each other, and in whichever order their host ends and begins them.
    juce::Random dice (1);
    for (int round = 0; round < 300; ++round)
    {
        const bool cutsShort = dice.nextBool();
        const auto pickChord = [&] { return song[(size_t) dice.nextInt ((int) song.size())]; };
        Keys before;
        auto now = 0.0, overlap = 0.0;
        for (int i = 0; i < 4; ++i)
        {
            // About every third chord after the first repeats the one before, so all its keys are
            // shared.
            const auto keys = dice.nextInt (3) == 0 && i > 0 ? before : pickChord();
            // If the old chord would reach into the new one, the shared keys are released right
            // before they are struck again. Their regular release still follows, so two note-offs
            // meet one new note.
            if (cutsShort && overlap > 0.0)
                for (const int key : keys)
                    if (std::ranges::count (before, key) > 0)
                        letGo ({ key }, now);
            press (keys, now, 0.0);
            now += dice.nextBool() ? 20.0 + 80.0 * dice.nextDouble() : 500.0;
            // 0.03 ms is about one sample, the closest that an end can follow a beginning.
            overlap = std::array { -10.0, 0.0, 0.03, 15.0 }[(size_t) dice.nextInt (4)];
            letGo (keys, now + overlap, 0.0);
            before = keys;
        }
        play();

        // Empties the log, so that the "#" looked for below comes from the next chord.
        guitar.heard();
        const auto next = pickChord();
        press (next, 0.0);
        // A key that had stayed down would add its note to this chord and change the name.
        EXPECT_EQ (play(), nameOf (next)) << round;
        EXPECT_TRUE (guitar.heard().find ('#') != std::string::npos) << "it stops what still rings " << round;
        letGo (next, 0.0);
        play();
    }
}

TEST_F (ChordKeysTest, AHandThatLeavesTakesNoNoteOutOfTheChord)
{
    // Stabs and arpeggios, of chords that may grow by a note while they are held; the fingers come up in any order.
    juce::Random dice (1);
    const auto between = [&dice] (double from, double to) { return from + (to - from) * dice.nextDouble(); };
    const Keys added { 46 };
    for (int round = 0; round < 100; ++round)
        for (const auto& chord : song)
        {
            auto keys = chord;
            auto now = 0.0;
            // Either a stab, with gaps of up to 30 ms, or an arpeggio with up to 500 ms between
            // the keys.
            const auto pause = dice.nextBool() ? between (0.0, 30.0) : between (30.0, 500.0);
            for (const int key : chord)
                press ({ key }, now += pause * between (0.7, 1.3));

            keys.push_back (added[0]);
            // The extra note joins only if it lies above the chord and the result has a name. It
            // waits at least 150 ms and 3.5 times the pause, so it comes clearly after the chord;
            // otherwise it is taken out again.
            if (dice.nextBool() && chord.back() < added[0] && ! nameOf (keys).isEmpty())
                press (added, now += between (3.5 * pause + 150.0, 3000.0));
            else
                keys.pop_back();

            const auto expected = nameOf (keys);
            now += dice.nextBool() ? between (5.0, 100.0) : between (100.0, 1000.0);
            // Shuffles the keys, so that they are released in an order unlike that of their
            // pressing.
            for (size_t i = keys.size(); i > 0; --i)
                std::swap (keys[i - 1], keys[(size_t) dice.nextInt ((int) i)]);
            for (const int key : keys)
                letGo ({ key }, now += between (0.0, 30.0));
            // The name must still be that of all keys together, though they left one by one.
            EXPECT_EQ (play(), expected) << round;
        }
}

TEST_F (ChordKeysTest, AStabMayFollowAHeldChord)
{
    press ({ 36, 40, 43 }, 0.0);
    press ({ 38, 42, 45 }, 1000.0);
    letGo ({ 36, 40, 43 }, 1010.0);
    // The new chord is held for just 40 ms from its first key, and the old one overlaps its first
    // 10 ms.
    letGo ({ 38, 42, 45 }, 1040.0);
    EXPECT_EQ (play(), nameOf ({ 38, 42, 45 }));
}

TEST_F (ChordKeysTest, AMelodyOverAHeldChordMayBeLegato)
{
    press ({ 36, 40, 43 }, 0.0);
    press ({ 47 }, 500.0); // C major seventh, then C7
    press ({ 46 }, 1000.0);
    letGo ({ 47 }, 1005.0);
    // Key 47 is still down when 46 arrives and leaves 5 ms later; the held triad has to stay, with
    // 46 in place of 47.
    EXPECT_EQ (play(), nameOf ({ 36, 40, 43, 46 }));
}

TEST_F (ChordKeysTest, AStrokeThatComesWithALegatoChangeSoundsTheNewChord)
{
    const Keys before { 36, 40, 43 }, after { 38, 42, 45 };
    press (before, 0.0);
    press (after, 1000.0);
    // The new keys come at 1000, 1002 and 1004 ms, so the stroke falls after the first of them,
    // while the whole old chord is still held.
    press ({ StrumKey::downFromBass }, 1001.0);
    letGo (before, 1010.0);
    play();

    // Lists the cells that sound on the fretboard by string and then by fret, in the same form as
    // the frets of the detected chord below, so the two texts can be compared.
    std::string frets;
    for (int string = 0; string < numStrings; ++string)
        for (int fret = 0; fret <= highestFret; ++fret)
            if (guitar.state.fretboardCells[(size_t) string][(size_t) fret].sounding)
                frets += std::to_string (string) + "/" + std::to_string (fret) + " ";
    std::string expected;
    // Root 2 with type 0 is D major, the chord of the new keys.
    const ChordShape chord (2, 0);
    for (int string = 0; string < numStrings; ++string)
        if (const auto fret = guitar.detected.frets[(size_t) string]; fret >= 0)
            expected += std::to_string (string) + "/" + std::to_string (fret) + " ";
    EXPECT_EQ (guitar.detected.getName(), chord.getName());
    EXPECT_EQ (frets, expected);
}

}
