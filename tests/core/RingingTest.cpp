/*
 * Tests which voices go on sounding after their keys are up, and how loud the noise of a released
 * note is. The fixture drives a whole installed instrument: a key event renders audio, and the
 * voices left in the engine are then boiled down to a text of string numbers to compare. The last
 * test uses its own coded library instead, whose recordings do end. Settings and voices carry over
 * from one table row to the next, so the loops put back or overwrite what a row changed.
 */
#include "base/engine/KeySwitches.h"
#include "base/engine/SampleGroups.h"
#include "support/InstalledInstrument.h"

namespace norx
{

/** What goes on ringing when its keys are up. The recordings never end by themselves. */
struct RingingTest : testing::Test, protected InstalledInstrument
{
    RingingTest() : InstalledInstrument (endlessGuitar())
    {
        set (Param::strokeNoise, 0.0f);
        set (Param::autoLegato, 0.0f);
        render (512);
    }

    void set (int index, float value) { parameters().setParameterValue (index, value, false); }
    void press (int key, int velocity = 100) { render (2048, noteOn (key, velocity)); }
    // In MIDI a note-on with velocity 0 counts as a note-off, so a release takes the same path as
    // a press, with the same 2048 samples after it.
    void letGo (int key) { press (key, 0); }

    /** The strings of the notes that aren't fading out, from the lowest; noises have none. */
    std::string ringing()
    {
        // Asking moves time on by 4096 samples, so a second call may give another answer.
        render (4096);
        // A multiset keeps duplicates: two voices on string 1 give "11", where a set would give
        // "1". It also sorts, so the order of the voices in the engine doesn't matter.
        std::multiset<int> strings;
        for (const auto* voice : instrument.engine.getActiveVoices())
            if (! voice->isQuickStopped() && voice->parameters.playedString >= 0)
                strings.insert (voice->parameters.playedString);

        std::string text;
        for (const int string : strings)
            text += std::to_string (string);
        return text;
    }

    Instrument& instrument = processor->getInstrument();
};

// Four rounds would pile up four voices for a key if a new stroke didn't end the old one on its
// string. The doubled 47 leaves "11", the two voices of its last stroke. Single notes in keyboard
// mode do pile up: 45 struck four times gives "1111".
TEST_F (RingingTest, AStringSoundsOnceHoweverItIsStruck)
{
    using namespace KeySwitch;
    constexpr auto doubling = "M-Doubling Tog"_param;
    const auto arpeggio = [this] (std::initializer_list<int> keys) {
        for (int round = 0; round < 4; ++round)
            for (const int key : keys)
            {
                press (key);
                letGo (key);
            }
    };
    const auto strokes = [&] {
        set (Param::strumToggle, 1.0f);
        arpeggio ({ StrumKey::downFromBass });
    };
    // clang-format off
    const struct { const char* name; std::function<void()> play; const char* expected; } cases[]
    {
        { "an arpeggio",               [&] { arpeggio ({ 43, 47, 50, 55, 59 }); }, "01234" },
        { "another note on a string",  [&] { arpeggio ({ 45, 47 }); }, "1" },
        { "other recordings",          [&] { arpeggio ({ 47, pinchHarmonic, 47, sustain }); }, "1" },
        { "harmonics",                 [&] { press (naturalHarmonic); arpeggio ({ 47, 45 }); press (sustain); }, "01" },
        { "struck by the repeat key",  [&] { arpeggio ({ 47, 52, polyRepeater }); }, "12" },
        { "doubled",                   [&] { set (doubling, 1.0f); arpeggio ({ 47 }); set (doubling, 0.0f); }, "11" },
        { "strokes",                   strokes, "12345" },
        { "strokes, solo",             [&] { set (Param::playMode, PlayMode::solo); strokes(); }, "12345" },
        { "strokes on a keyboard",     [&] { set (Param::playMode, PlayMode::keyboard); strokes(); }, "12345" },
        { "a keyboard",                [&] { set (Param::playMode, PlayMode::keyboard); arpeggio ({ 45 }); }, "1111" }
    };
    // clang-format on

    set (Param::holdPedal, 1.0f);
    for (const auto& c : cases)
    {
        c.play();
        EXPECT_EQ (ringing(), c.expected) << c.name;
        // Rows may leave the play mode and the strum switch changed. Doubling and the articulation
        // are put back by the rows that change them.
        set (Param::playMode, PlayMode::guitar);
        set (Param::strumToggle, 0.0f);
        instrument.engine.resetVoices();
    }
}

// From C major (x32010) to E minor (022000), strings 1 and 4 change their frets, from 3 to 2 and
// from 1 to 0. Strings 2, 3 and 5 keep theirs and ring on, hence "235". Capo and tuner shift both
// chords alike, so the answer stays the same.
TEST_F (RingingTest, ASoftChordKeyEndsTheStringsWhoseFretChanges)
{
    constexpr int cMajor = 36, eMinor = 40;
    set (Param::strumToggle, 1.0f);
    for (const auto& [capo, tuner, velocity] : { std::tuple (0, 0, 100), { 2, 0, 100 }, { 0, -2, 100 }, { 0, 0, 127 } })
    {
        set (Param::capo, (float) capo);
        for (int string = 0; string < numStrings; ++string)
            set (Param::tuner + string, (float) tuner);
        press (cMajor, 127);
        press (StrumKey::downFromBass, velocity);
        letGo (StrumKey::downFromBass);
        // No stroke follows this key, so whatever rings afterwards was struck as C major.
        press (eMinor, 40);
        EXPECT_EQ (ringing(), "235") << capo << " " << tuner << " " << velocity;
    }
}

/** A finger that leaves its string, from recordings that grow from nothing and end after three seconds. */
TEST (ReleaseNoiseTest, IsSofterOnceTheStringIsSofterThanTheFinger)
{
    CodedLibrary library;
    library.frames = 3 * 44100;
    library.signal = CodedLibrary::Signal::ramp;
    library.groups = { { 90, "Sus5", { 47 } }, { 49, "Rel5", { 47 } }, { 89, "Sus4", { 52 } }, { 48, "Rel4", { 52 } } };
    InstalledInstrument guitar (library);
    const auto press = [&] (int key, int velocity) {
        guitar.render (1024, InstalledInstrument::noteOn (key, velocity));
    };

    struct Case
    {
        double held;
        float softest, loudest;
    };
    for (const auto& c : { Case { 0.03, 1.0f, 1.0f }, // the note has only begun
                           { 0.12, 0.2f, 0.8f },
                           { 1.0, 1.0f, 1.0f },
                           { 2.9, 1.0f, 1.0f },
                           { 3.1, 0.0f, 0.0f } })
    {
        press (47, 100);
        // The press has already rendered 1024 samples of the hold. Pressing 52 adds another 1024
        // before the release: with 2.9 seconds that makes 128914 of the recording's 132300
        // samples, so the note still sounds, while 3.1 seconds is past its end.
        guitar.render ((int) (c.held * 44100.0) - 1024);
        press (52, 100);       // another string, which rings on
        press (47, 0);

        // Without a release noise among the voices the level stays 0, which is all that the last
        // row accepts.
        auto level = 0.0f;
        for (const auto* voice : guitar.processor->getInstrument().engine.getActiveVoices())
            if (Group::isIn (voice->getZone()->config.groupId, Group::releaseNoise))
                level = voice->parameters.transitionLevel;
        EXPECT_GE (level, c.softest) << c.held;
        EXPECT_LE (level, c.loudest) << c.held;
        guitar.processor->getInstrument().engine.resetVoices();
        // Key 52 is still down after the voices are cleared, and must be up before the next row
        // presses it again.
        press (52, 0);
        guitar.render (2048);
    }
}

}
