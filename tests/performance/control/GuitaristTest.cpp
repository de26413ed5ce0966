/*
 * Plays short key sequences on a simulated guitar and compares the voice commands that come out
 * with expected texts. A test builds a Guitar, chains set, on, off, control and wait on it, and
 * then reads heard(), lastPlace() or ringing(), or looks into engine.heard itself. Time passes
 * only as the guitar is told to wait, so delayed noises and slides need a wait before they can be
 * checked. heard() returns what has come since its last call, which lets one guitar serve several
 * checks in a row. Later tests compare two guitars or play random pieces and check general rules
 * instead of fixed texts.
 */
#include "GuitarLayout.h"
#include "performance/Guitar.h"
#include "support/RandomKeys.h"

#include <gtest/gtest.h>

#include <set>

namespace norx
{

namespace
{
using Playing = std::function<void (Guitar&)>;
// A scene and the commands it must cause. In the expected text + starts a note, - releases it and
// x cuts it off where another takes over; the articulation stands before the colon and the
// recorded note after it. A trailing number retunes the recording: "+17:45-2" plays the recording
// of 45 two semitones lower, so that key 43 is what sounds.
struct Case
{
    const char* name;
    Playing playing;
    const char* expected;
};

void check (std::initializer_list<Case> cases)
{
    for (const auto& c : cases)
    {
        // Each scene gets its own guitar, because latches, the hand's position and held strings
        // would otherwise carry over and make the result depend on the order of the table.
        Guitar guitar;
        c.playing (guitar);
        EXPECT_EQ (guitar.heard(), c.expected) << c.name;
    }
}

// Puts the capo on and then places the hand by a direct call, as setting the parameter is not
// relied on to do both. Position 0 is passed whatever the fret, yet the scene "capo" expects
// "0/2@2", so the hand ends up at the capo and not behind it. Keys are transposed by the capo:
// with fret 2, key 45 sounds as 47.
Guitar& withCapo (Guitar& guitar, int fret)
{
    guitar.set (Param::capo, (float) fret).module.setCapoPosition (0);
    return guitar;
}

// Like Case, but the expected text is the place of the last note, written as string/fret@hand
// position, or "none" if the note could not be placed. Strings count from 0, the lowest, and are
// tuned to 40, 45, 50, 55, 59 and 64.
struct PlaceCase
{
    const char* name;
    Playing playing;
    const char* expected;
};

void checkPlaces (std::initializer_list<PlaceCase> cases)
{
    for (const auto& c : cases)
    {
        Guitar guitar;
        c.playing (guitar);
        EXPECT_EQ (guitar.lastPlace(), c.expected) << c.name;
    }
}
}

// The fret follows from the tuning: key 72 on string 5 is 72 - 64 = fret 8, and a hand that
// reaches four frets beyond its position must move from 0 to 4, no further. In the two slides from
// 46 to 48 the finger moves from fret 1 to 3, so the hand moves by 2. With power chords a second
// string slides as well, from fret 3 to 5, but the hand must still end at 2 and not at 4.
TEST (Guitarist, FindsStringAndFret)
{
    // Switches capoLogic off, which widens the reach. Key 64 shows the difference: with it off the
    // note is taken on string 4 at fret 5 (59 + 5), with the default setting on the open string 5.
    // The return type is spelled out because a lambda would otherwise return a copy of the guitar,
    // and the keys would be played on that copy.
    const auto wide = [] (Guitar& g) -> Guitar& { return g.set (Param::capoLogic, 0); };

    // clang-format off
    checkPlaces ({
        { "low E",                          [&] (auto& g) { wide (g).on (40); }, "0/0@0" },
        { "open A",                         [&] (auto& g) { wide (g).on (45); }, "1/0@0" },
        { "wide reach: high E on string 4", [&] (auto& g) { wide (g).on (64); }, "4/5@0" },
        { "four frets: open high E",        [] (auto& g) { g.on (64); }, "5/0@0" },
        { "the hand moves just far enough", [] (auto& g) { g.on (72); }, "5/8@4" },
        { "capo",                           [] (auto& g) { withCapo (g, 2).on (40); }, "0/2@2" },
        { "forced string out of reach",     [] (auto& g) { g.on (36).on (50); }, "none@0" },
        { "forced string, hand follows",    [] (auto& g) { g.on (31, 100).on (50); }, "0/10@6" },
        { "force serves one note",          [] (auto& g) { g.on (32, 20).on (59).off (59).on (59); }, "4/0@0" },
        { "capo key sets the hand",         [] (auto& g) { g.set (Param::capoLogic, 0).on (37).on (45).off (45)
                                                            .on (52); },
                                            "1/7@5" },
        { "capo key out of reach",          [] (auto& g) { g.set (Param::capoLogic, 0).on (37).on (52); }, "none@0" },
        { "the hand slides along",          [] (auto& g) { g.set (Param::autoLegato, 2).on (46).on (48); }, "1/3@2" },
        { "once for two strings",           [] (auto& g) { g.set (Param::autoLegato, 2)
                                                            .set (Param::playMode, PlayMode::powerChords).on (46)
                                                            .on (48); },
                                            "2/5@2" },
        { "not from where it isn't",        [] (auto& g) { g.set (Param::autoLegato, 2).on (46).on (72).on (52); },
                                            "1/7@4" },
        { "force key ends capo set",        [] (auto& g) { g.on (37).on (32, 20).on (45); }, "1/0@0" },
        { "open string first",              [] (auto& g) { g.set (Param::openStringFirst, 1).on (37).on (47).on (55); },
                                            "3/0@7" },
        { "open string switched off",       [] (auto& g) { g.set (Param::openStringFirst, 1)
                                                            .set (Param::openString + 3, 0).on (37).on (47).on (55); },
                                            "1/10@7" },
    });
    // clang-format on
}

// A latch key acts on the notes after it, even when it has been let go, as with 26 before the palm
// mute. Two latches held together split by velocity: after 24 and 26 the note at velocity 60 takes
// the muted recording and the one at 90 the sustained one. In every retuned result the recorded
// note plus its offset is the key played: "+16:50-3" is 47, and with the low string tuned down
// "+91:41-2" is 39 and "+91:41-1" is 40.
TEST (Guitarist, ChoosesTheRecording)
{
    // clang-format off
    check ({
        { "sustain",                     [] (auto& g) { g.on (45); }, "+90:45" },
        { "full velocity is a harmonic", [] (auto& g) { g.on (45, 127); }, "+23:45" },
        { "or a pop",                    [] (auto& g) { g.set (Param::accentMode, 0).on (45, 127); }, "+41:45" },
        { "palm mute",                   [] (auto& g) { g.on (26).off (26).on (45); }, "+29:45" },
        { "split, soft and hard",        [] (auto& g) { g.on (24).on (26).off (24).off (26).on (45, 60).on (50, 90); },
                                         "+29:45 +89:50" },
        { "sustain again after a split", [] (auto& g) { g.on (24).on (26).off (24).off (26).on (24).on (45, 60); },
                                         "+90:45" },
        { "slide in on an upper string", [] (auto& g) { g.on (27).on (52); }, "+65:52" },
        { "natural harmonic",            [] (auto& g) { g.on (25).on (47); }, "+18:47" },
        { "harmonic, corrected",         [] (auto& g) { g.on (25).on (43); }, "+17:45-2" },
        { "harmonic in drop D",          [] (auto& g) { g.set (Param::tuner, -2).on (25).on (47); }, "+16:50-3" },
        { "low string tuned down",       [] (auto& g) { g.set (Param::tuner, -2).on (39).off (39).on (40).off (40)
                                                         .on (43); },
                                         "+91:41-2 -91:41-2 +91:41-1 -91:41-1 +91:43" },
        { "cycle plus on string 2",      [] (auto& g) { g.set (Param::cyclePlus, 1)
                                                         .set (Param::playMode, PlayMode::keyboard)
                                                         .on (33, 90).on (55).on (33).on (55).on (33).on (55).on (33)
                                                         .on (55); },
                                         "+89:55 +89:54+1 +89:56-1 +89:55" },
        { "not pinched in a strum",      [] (auto& g) { g.control (118, 100).on (45, 127); }, "+90:45" },
        { "muted by controller 118",     [] (auto& g) { g.control (118, 100).control (118, 60).on (45); }, "+90:45" },
    });
    // clang-format on

    Guitar muted;
    // The last scene of the table is played again, because its text "+90:45" is the same as that
    // of a plain note. That the note is muted shows only in the state and in the flags of the
    // command.
    muted.control (118, 100).control (118, 60).on (45);
    EXPECT_EQ (muted.state.ccMuteMode, MuteMode::mute);
    EXPECT_TRUE (muted.engine.heard.back().command.mutedNote);
    EXPECT_TRUE (muted.engine.heard.back().command.noReleaseNoise);
}

// Two notes can join only if they are on the same string: 45 and 47 are frets 0 and 2 of string 1.
// The joined note cuts the first one (x) instead of releasing it (-), so a plain "-" in the text
// shows that no join took place. When the upper key is lifted, the string falls back to a key that
// is still down: with 46, 50 and 48 pressed and 50 already up, letting go of 48 leads to 46 and
// passes over 50.
TEST (Guitarist, JoinsNotesOnAString)
{
    // Sets the join that is used without a latch key: 1 gives hammer-ons and pull-offs, 2 gives
    // slides. A slide needs a finger on a fret to start from, so with 2 the step from the open
    // string 45 to 47 is played as two separate notes.
    const auto legato = [] (Guitar& g, int kind) -> Guitar& { return g.set (Param::autoLegato, (float) kind); };

    // clang-format off
    check ({
        { "hammer-on stops the first note", [&] (auto& g) { legato (g, 1).on (45).on (47); }, "+90:45 x90:45 +11:47" },
        { "pull-off",                       [&] (auto& g) { legato (g, 1).on (47).on (45); }, "+90:47 x90:47 +35:45" },
        { "slide up",                       [&] (auto& g) { legato (g, 2).on (46).on (48); }, "+90:46 x90:46 +84:48" },
        { "a harmonic ends the note",       [] (auto& g) { g.on (31).on (47).on (25).on (47); },
                                            "+91:47 x91:47 +18:47" },
        { "and a note the harmonic",        [] (auto& g) { g.on (25).on (47).on (24).on (31).on (47); },
                                            "+18:47 x18:47 +91:47" },
        { "no slide from an open string",   [&] (auto& g) { legato (g, 2).on (45).on (47); }, "+90:45 -90:45 +90:47" },
        { "keyboard: both sound",           [] (auto& g) { g.set (Param::playMode, PlayMode::keyboard).on (45)
                                                            .on (47); },
                                            "+90:45 +90:47" },
        { "solo: any note ends the other",  [] (auto& g) { g.set (Param::playMode, PlayMode::solo).on (45).on (64); },
                                            "+90:45 -90:45 +86:64" },
        { "latched hammer-on, lifted",      [] (auto& g) { g.on (29).on (45).wait (60).on (47).off (47); },
                                            "+90:45 x90:45 +11:47 -11:47 x11:47 +35:45" },
        { "a latch soon after another",     [] (auto& g) { g.on (29).on (47).wait (20).on (24).on (29).wait (30)
                                                            .on (45).wait (60).on (47); },
                                            "+90:47 -90:47 +90:45 x90:45 +11:47" },
        { "back past a key let go",         [] (auto& g) { g.on (29).on (46).wait (60).on (50).on (48).off (50)
                                                            .off (48); },
                                            "+90:46 x90:46 +11:50 x11:50 +35:48 -35:48 x35:48 +35:46" },
        { "nor from the capo",              [&] (auto& g) { legato (withCapo (g, 2), 2).on (45).on (48); },
                                            "+90:47 -90:47 +90:50" },
        { "nor away from it",               [] (auto& g) { withCapo (g, 5).on (45).on (27, 90); }, "+90:50" },
        { "no slide behind the capo",       [] (auto& g) { withCapo (g, 5).on (28).on (47).wait (60).on (42)
                                                           .wait (300); },
                                            "+90:52" },
        { "lifted on a string tuned down",  [] (auto& g) { g.set (Param::tuner, -2).on (28).on (41).wait (60).on (39)
                                                            .off (39); },
                                            "+91:41 x91:41 +59:41-2 -59:41-2 x59:41-2 +85:43-2" },
        { "slid to it first, then lifted",  [] (auto& g) { g.set (Param::tuner, -2).on (28).on (42).wait (60).on (38)
                                                            .wait (300).heard(); g.on (39).off (39); },
                                            "-91:40-2 +91:41-2 -91:41-2 x91:41-2 +91:40-2" },
        { "key 27 slides what sounds away", [] (auto& g) { g.on (48).on (53).on (45).on (27, 90); },
                                            "+90:48 +89:53 -90:48 +90:45 x89:53 x90:45 +72:52+1" },
    });
    // clang-format on

    Guitar slide;      // four frets under the slide latch: fret by fret, faster and faster
    // Key 32 at velocity 20 forces string 1 for the next note only, so it is pressed again before
    // the second one. On that string 48 is fret 3 and 52 is fret 7, which gives five starts, 3 to
    // 7. The final wait has to outlast the whole slide, or the last frets would be absent.
    slide.on (28, 20).on (32, 20).on (48).wait (60).on (32, 20).on (52, 100).wait (200);
    std::vector<int> frets;
    std::vector<long> times;
    for (const auto& [time, command] : slide.engine.heard)
        if (command.type == VoiceCommandType::StartNote && command.articulationId != 50)
        {
            frets.push_back (command.playedFret);
            times.push_back (time);
        }
    EXPECT_EQ (frets, (std::vector { 3, 4, 5, 6, 7 }));
    // Stops the test here if a fret is missing, since the comparisons below read up to times[4].
    ASSERT_EQ (times.size(), 5u);
    // The gap between times[0] and times[1] is left out: it contains the 60 ms for which the first
    // note was held, not the pace of the slide.
    EXPECT_GT (times[2] - times[1], times[3] - times[2]);
    EXPECT_GT (times[3] - times[2], times[4] - times[3]);
}

// 45 and 47 both lie on string 1. With the pedal down nothing is released, so on a guitar the
// second note must still end the first, while a keyboard keeps both ringing. The texts end in a
// space because ringing() puts one after each note.
TEST (Guitarist, ThePedalKeepsOneNoteAStringExceptOnAKeyboard)
{
    for (const int playMode : { PlayMode::guitar, PlayMode::keyboard })
    {
        Guitar guitar;
        guitar.set (Param::playMode, (float) playMode).set (Param::holdPedal, 1).on (45).on (47);
        EXPECT_EQ (guitar.ringing(), playMode == PlayMode::guitar ? "90:47 " : "90:45 90:47 ");
    }
}

// The waits are chosen around the delays: 15 ms is enough for the release noise that comes after
// 10 ms, and 60 ms for the later fret noise. A new key after 20 ms falls between the two, so it
// finds the release noise already played but still prevents the fret noise. Noises that belong to
// no pitch are written with note 0, as in "+75:0", and a fast chord of three notes has just one of
// them.
TEST (Guitarist, AddsNoisesAndDoubles)
{
    // clang-format off
    check ({
        { "release noise after 10 ms",      [] (auto& g) { g.on (47).off (47, 20).wait (15); },
                                            "+90:47 -90:47 +49:47" },
        { "none for an open string",        [] (auto& g) { g.on (45).off (45).wait (15); }, "+90:45 -90:45" },
        { "nor for one on the capo",        [] (auto& g) { withCapo (g, 2).on (45).off (45).wait (15); },
                                            "+90:47 -90:47" },
        { "none with the hold pedal",       [] (auto& g) { g.set (Param::holdPedal, 1).on (47).off (47).wait (15); },
                                            "+90:47 -90:47" },
        { "fret noise after the last note", [] (auto& g) { g.set (Param::fretSound, 1).on (47).off (47).wait (60); },
                                            "+90:47 -90:47 +49:47 +6:47" },
        { "cancelled by a new note",        [] (auto& g) { g.set (Param::fretSound, 1).on (47).off (47).wait (20)
                                                            .on (52).wait (60); },
                                            "+90:47 -90:47 +49:47 +89:52" },
        { "fast chord: one stroke noise",   [] (auto& g) { g.set (Param::strokeNoise, 1).on (45).on (52).on (57); },
                                            "+90:45 +75:0 +89:52 +88:57" },
        { "fifth",                          [] (auto& g) { g.set (Param::playMode, PlayMode::powerChords).on (45)
                                                            .off (45); },
                                            "+90:45 +89:52 -90:45 -89:52" },
        { "octave down from string 4",      [] (auto& g) { g.set (Param::playMode, PlayMode::octaves)
                                                            .set (Param::capoLogic, 0).on (64).off (64); },
                                            "+87:64 +89:52 -87:64 -89:52" },
        { "pick scrape until its note-off", [] (auto& g) { g.on (101).off (101); }, "+52:0 -52:0" },
        { "scratches alternate",            [] (auto& g) { g.on (89).on (89); }, "+53:0 +51:0" },
        { "repeat strikes again",           [] (auto& g) { g.on (45).on (98).off (98); }, "+90:45 +90:45 -90:45" },
        { "a chord repeats after its keys", [] (auto& g) { g.on (45).on (52).on (98).off (45).off (52).off (98)
                                                            .on (98); },
                                            "+90:45 +89:52 +90:45 +89:52 -90:45 -89:52 -90:45 -89:52 +90:45 +89:52" },
        { "nothing to repeat",              [] (auto& g) { g.on (98).off (98); }, "" },
    });
    // clang-format on

    for (const bool fingerPicked : { false, true })
    {
        // The level of the string is set to zero by hand, so although fretSound is on, neither the
        // release noise nor the fret noise may follow, however long the wait. The same guitar goes
        // on to the second check, which works because the first heard() has already taken its
        // commands away.
        Guitar faded;       // a finger that has nothing left to stop
        faded.set (Param::fretSound, 1).engine.fingerPicked = fingerPicked;
        faded.engine.stringLevel = 0.0f;
        EXPECT_EQ (faded.on (47).off (47).wait (500).heard(), "+90:47 -90:47");
        EXPECT_EQ (faded.on (54).on (27).off (54).wait (500).heard(), "+89:54 x89:54 +72:54 -72:54") << "slid out";
    }

    Guitar soft;
    // With autoOffVelocity at 0 the release velocity of the key is used: the last command after 15
    // ms is the release noise, and it must carry the 20 of the note-off, not the 100 of the
    // note-on.
    soft.set (Param::autoOffVelocity, 0).on (47, 100).off (47, 20).wait (15);
    EXPECT_EQ (soft.engine.heard.back().command.velocity, 20);
}

TEST (Guitarist, TakesTheStringOfAMidiGuitarFromItsChannel)
{
    Guitar guitar;
    guitar.state.midiGuitarMode = true;
    // Fills the table in reverse, so string 0 listens to channel 5 and string 5 to channel 0. A
    // mix-up of string and channel numbers would go unnoticed if they were equal.
    for (size_t string = 0; string < 6; ++string)
        guitar.state.midiGuitarChannels[string] = 5 - (int) string;

    // Sends one event that names its string by the channel and lets a millisecond pass, so that
    // the engine has handled it before the new commands are read. The result therefore holds only
    // what this event caused.
    const auto send = [&] (QvMidiEvent event, int channel) {
        event.channel = (std::uint8_t) channel;
        event.channelNamesString = true;
        guitar.engine.send (event);
        return guitar.wait (1).heard();
    };

    guitar.set (Param::playMode, PlayMode::powerChords);     // the fifth goes to the next string
    // Channel 5 puts 52 on string 0 at fret 12, far from where a key would be placed, and the
    // fifth, 59, on string 1 at fret 14. The note-off on the same channel has to end both.
    EXPECT_EQ (send (QvMidiEvent::noteOn (52, 100), 5), "+91:52 +90:59");
    EXPECT_EQ (send (QvMidiEvent::noteOff (52, 64), 5), "-91:52 -90:59");

    // The wait lets the delayed noises of the chord before it play out, so they can't turn up in
    // the checks below.
    guitar.set (Param::playMode, PlayMode::keyboard).wait (15);
    // The same pitch is held on strings 1 and 2. A search by note number alone could end the wrong
    // one, so the note-off on channel 3 must release string 2 and nothing else.
    send (QvMidiEvent::noteOn (52, 100), 4);
    send (QvMidiEvent::noteOn (52, 100), 3);
    EXPECT_EQ (send (QvMidiEvent::noteOff (52, 64), 3), "-89:52");
    EXPECT_EQ (guitar.wait (15).heard(), "+48:52");              // the other string is still held

    // Channel 9 is not in the table, so the note gets its string as an ordinary key does, and its
    // note-off must find it again in the same way.
    EXPECT_EQ (send (QvMidiEvent::noteOn (64, 100), 9), "+87:64");           // a keyboard beside it
    EXPECT_EQ (send (QvMidiEvent::noteOff (64, 64), 9), "-87:64");
}

TEST (Guitarist, OnlyTheLowestFrettedStringBends)
{
    Guitar guitar;
    // Both notes are at fret 2, so the first, on the lower string, follows the wheel and the
    // second does not.
    guitar.on (47).on (52);                        // strings 1 and 2
    EXPECT_TRUE (guitar.engine.heard[0].command.followPitchBend);
    EXPECT_FALSE (guitar.engine.heard[1].command.followPitchBend);

    Guitar bent;
    // Key 41 is fret 1 on string 0 and thus lower than the note already held. It still must not
    // follow, because the wheel is away from its rest position when it starts.
    bent.set (Param::pitchBend, 0.5f).on (47).on (41);
    EXPECT_FALSE (bent.engine.heard.back().command.followPitchBend);

    // With polyBender on, the rule of the lowest string no longer holds and the second note bends
    // as well.
    Guitar poly;
    poly.set (Param::polyBender, 1).on (47).on (52);
    EXPECT_TRUE (poly.engine.heard[1].command.followPitchBend);
}

TEST (Guitarist, PlaysChordsFromTheKeyboard)
{
    // Sets the chord before strumToggle hands the keys over to the strummer. The chord has frets
    // 3, 2, 0, 0, 0 and 3, which gives the notes 43, 47, 50, 55, 59 and 67 that appear in the
    // expected strokes. The velocity decides how many strings a stroke reaches: at 50 it stops
    // after three, at 127 it takes all six.
    const auto strum = [] (Guitar& g) -> Guitar& {
        g.chord.set (0, 7);         // G major
        return g.set (Param::strumToggle, 1);
    };

    // clang-format off
    check ({
        { "string keys pluck the chord",        [&] (auto& g) { strum (g).on (65).off (65); }, "+89:50 -89:50" },
        { "a hard chord key mutes and scrapes", [&] (auto& g) { strum (g).on (37, 100); }, "# +53:0" },
        { "stroke and its end",                 [&] (auto& g) { strum (g).on (72, 50).wait (40).off (72); },
                                                "+75:0 +91:43 +90:47 +89:50 -91:43 -90:47 -89:50 ~" },
        { "with all force it isn't pinched",    [&] (auto& g) { strum (g).on (72, 127).wait (40); },
                                                "+75:0 +91:43 +90:47 +89:50 +88:55 +87:59 +86:67" },
        { "but one string is",                  [&] (auto& g) { strum (g).on (65, 127); }, "+22:50" },
        { "muted, though harmonics are on",     [&] (auto& g) { strum (g).on (25).on (79, 50).wait (40); },
                                                "# +75:0 +30:43 +29:47 +28:50" },
        { "dead stroke",                        [&] (auto& g) { strum (g).on (77, 80).on (77, 80); },
                                                "# +75:0 # +78:0" },
        { "outside the keys",                   [&] (auto& g) { strum (g).on (33).on (87); }, "" },
    });
    // clang-format on

    // Changing the chord is no stroke: the same scratch is far softer than from its own key.
    Guitar hand;
    // The list holds the mute, the scratch that comes with the chord key and the scratch of key
    // 89, in this order. Both keys are pressed at velocity 100, so a difference in level can't
    // come from the touch.
    const auto& heard = strum (hand).on (37, 100).on (89, 100).engine.heard;
    ASSERT_EQ (heard.size(), 3u);
    EXPECT_LT (heard[1].command.transitionLevel, 0.05f * heard[2].command.transitionLevel);

    // A string sounds once, whatever the play mode of the keys.
    for (const int playMode : { 0, 1, 2, 3, 4 })
    {
        Guitar guitar;
        // Two strokes and a single string follow each other without a release. The expected list
        // has one entry for each string, in the order in which they last started: the second
        // stroke ran from string 5 down to 0, and key 65 then struck string 2 again, which moved
        // 89:50 to the end.
        strum (guitar).set (Param::playMode, (float) playMode).on (72).wait (40).on (76).wait (40).on (65);
        EXPECT_EQ (guitar.ringing(), "86:67 87:59 88:55 90:47 91:43 89:50 ") << playMode;
    }

    Guitar keys;
    // These keys set parameters instead of playing. The strummer is switched off by the last of
    // them, so no further key could be read as a chord or stroke key on this guitar.
    strum (keys).on (61).on (85, 127).on (97, 10);
    EXPECT_EQ (keys.parameters[Param::patternIndex], 1);
    EXPECT_EQ (keys.parameters[Param::sequencerPlay], 1);
    EXPECT_EQ (keys.parameters[Param::strumTime], 1);
    EXPECT_EQ (keys.parameters[Param::strumToggle], 0);

    Guitar detecting;      // C, E and G with a key below 48: a chord; a single one above only sits on top
    // All three keys are pressed softly and held together, for the chord is recognised from what
    // is down at the same time. 36 is a C, and root 0 stands for it.
    strum (detecting).set (Param::chordMode, 1).on (36, 30).on (40, 30).on (43, 30);
    EXPECT_EQ (detecting.parameters[Param::detectedRoot], 0);
    EXPECT_EQ (detecting.parameters[Param::detectedType], 0);
}

TEST (Guitarist, SendsOnlyWhatMayBeAssignedToTheControllers)
{
    Guitar guitar;
    guitar.control (7, 127).control (6, 1).control (99, 1).control (119, 127).control (118, 10);
    // Five controllers are sent and just one may reach the assignable slots. The test ends here if
    // the list is empty, because the next line reads its first entry.
    ASSERT_EQ (guitar.parameters.moved.size(), 1u);
    EXPECT_EQ (guitar.parameters.moved[0].slot, 11);
    EXPECT_EQ (guitar.engine.roundRobinResets, 1);
    EXPECT_EQ (guitar.engine.heldStops, 1);
}

// Between a key's press and its release the mode, the chord or the fret changes, so the release
// can't be worked out anew from the current settings; it has to end what the press really started.
// For a doubled note this includes the second string, even when doubling has been switched off in
// the meantime.
TEST (Guitarist, EndsWhatAKeyBegan)
{
    // Leaves the guitar in the middle of a slide on string 1 from fret 3 to 7. The last wait is
    // only 50 ms, so the scenes that use it act while the finger is still on its way.
    const auto slide = [] (Guitar& g) -> Guitar& {
        return g.on (28, 20).on (32, 20).on (48).wait (60).on (32, 20).on (52, 100).wait (50);
    };
    // A string key is held while the finger slides from chord to chord: from fret 1 towards 9, and then elsewhere.
    const auto slideTo = [] (Guitar& g, int lastFret) -> Guitar& {
        for (size_t slot = 0; const int fret : { 1, 9, lastFret })
        {
            auto& chord = g.slots[slot++];
            chord.setAll (0, ChordShape::userType, ChordShape::customPosition, -1);
            chord.frets = { fret, 0, 0, 0, 0, 0 };
        }
        return g.set (Param::strumToggle, 1).on (36).on (62).on (28).on (37, 30).wait (100).on (38, 30);
    };
    // clang-format off
    const struct { const char* name; Playing playing; } cases[]
    {
        { "doubled, then harmonics",         [] (auto& g) { g.set (Param::playMode, PlayMode::powerChords).on (45)
                                                             .on (25).off (45); } },
        { "doubled, then no longer",         [] (auto& g) { g.set (Param::playMode, PlayMode::octaves).on (45)
                                                             .set (Param::playMode, PlayMode::guitar).off (45); } },
        { "let go while the finger slides",  [&] (auto& g) { slide (g).off (52).off (48).wait (300); } },
        { "muted while the finger slides",   [&] (auto& g) { slide (g).on (91).wait (300); } },
        { "a dead string, then a new chord", [] (auto& g)
          {
              // The string of key 62 is dead in the first chord. Key 37 brings in slot 1 while the
              // key is still held, and the release must not leave behind a note that may have
              // begun then.
              g.chord.set (0, 2);
              g.slots[1].set (0, 7);
              g.set (Param::strumToggle, 1).on (62).on (37, 30).off (62);
          } },
        { "the next chord mutes the string on which a finger slides", [&] (auto& g) { slideTo (g, -1).off (62); } },
        { "the next chord wants the fret that it is passing",         [&] (auto& g) { slideTo (g, 2).off (62); } },
        { "the mouse chose another chord when it had moved on",       [&] (auto& g)
          {
              // After 500 ms the finger has arrived. The chord is then replaced directly, without
              // a key, so the strummer isn't told of it, and the release must still find the note
              // that is sounding.
              slideTo (g, 12).wait (500).chord.set (0, 2);
              g.off (62);
          } }
    };
    // clang-format on
    for (const auto& c : cases)
    {
        Guitar guitar;
        c.playing (guitar);
        // Without this check a scene that played nothing at all would pass.
        EXPECT_FALSE (guitar.engine.heard.empty()) << c.name;
        // Slides and delayed releases get time to finish, so that a note started late by a clock
        // is caught too.
        guitar.wait (500);
        EXPECT_EQ (guitar.ringing(), "") << c.name;
    }

    Guitar redirected;      // a finger on its way to another fret goes there, not on to the first
    // Halfway from 48 to 52 the string gets a new target, 50. A single ringing note shows that the
    // old slide was dropped and didn't go on beside the new one.
    slide (redirected).on (32, 20).on (50, 100).wait (300);
    EXPECT_EQ (redirected.ringing(), "58:50 ");
}

TEST (Guitarist, JoinsTheArticulationOfTheLastLatchAfterNaturalHarmonics)
{
    Guitar guitar;
    // The second hammerPull comes right after the natural harmonic, with which it doesn't combine.
    // It has to join the latch before that, slideInOut, so the note still begins with a recording
    // from the slideIn group.
    for (const int key :
         { KeySwitch::slideInOut, KeySwitch::hammerPull, KeySwitch::naturalHarmonic, KeySwitch::hammerPull })
        guitar.on (key).off (key);
    guitar.on (55);
    EXPECT_TRUE (Group::isIn (guitar.engine.heard.back().command.articulationId, Group::slideIn)) << guitar.heard();
}

// Two guitars get the same keys from the user, but on the second one players borrow the
// articulation now and then. Once every borrower has given it back, the second must be in the mode
// that the first is in, as if the borrowing had never taken place.
TEST (Guitarist, PlaysTheKeyboardAsIfNoPlayerHadBorrowedIt)
{
    // A fixed seed makes every run take the same steps, so a failure can be repeated.
    juce::Random dice (1);
    // Presses and releases a random latch key on all the guitars given. The key is drawn once,
    // before the loop, so that both guitars get the same one. An empty player stands for the user.
    // The returned text goes into the story that is printed when a check fails.
    const auto tap = [&dice] (std::initializer_list<Guitar*> guitars, std::optional<Borrower> player) {
        const auto key = KeySwitch::pinchHarmonic + dice.nextInt (8);
        for (auto* guitar : guitars)
            for (auto event : { QvMidiEvent::noteOn (key, 100), QvMidiEvent::noteOff (key, 64) })
            {
                event.player = player;
                guitar->engine.send (event);
                guitar->wait (1);
            }
        return " " + std::to_string (key);
    };

    for (int round = 0; round < 2000; ++round)
    {
        Guitar alone, shared;
        std::string story;
        bool wasUserLast = true;
        // Between 2 and 9 steps, as nextInt (8) gives 0 to 7.
        for (int step = 2 + dice.nextInt (8); --step >= 0;)
        {
            const auto who = (Borrower) dice.nextInt (numBorrowers);
            switch (dice.nextInt (4))
            {
                case 0:
                    story += tap ({ &alone, &shared }, {});
                    wasUserLast = true;
                    break;
                case 1:
                    for (auto* guitar : { &alone, &shared })
                        guitar->on (52).wait (50).off (52);
                    story += " note";
                    break;
                case 2:
                    // Only the shared guitar is told, for the other has never had a borrower. A
                    // player may leave without having tapped at all, and this must do no harm.
                    shared.module.giveBackArticulation (who);
                    story += " " + std::to_string ((int) who) + " leaves";
                    break;
                case 3:
                    story += " " + std::to_string ((int) who) + " taps" + tap ({ &shared }, who);
                    wasUserLast = false;
                    break;
            }
        }
        // All borrowers leave before the comparison, including those that left earlier or never
        // came.
        for (int who = 0; who < numBorrowers; ++who)
            shared.module.giveBackArticulation ((Borrower) who);
        // The modes are compared at once only if no player tapped after the user's last latch.
        // Otherwise they are compared after the next note, below.
        if (wasUserLast)
        {
            EXPECT_EQ (shared.state.articulationMode, alone.state.articulationMode) << "at once," << story;
        }

        // The next note may still belong to a latch, and the next latch joins what it finds.
        for (const int key : { 0, (int) KeySwitch::hammerPull })
        {
            for (auto* guitar : { &alone, &shared })
                guitar->on (key).on (52).wait (50).off (52);
            EXPECT_EQ (shared.state.articulationMode, alone.state.articulationMode) << key << story;
        }
    }
}

/** Anything in any order: whatever is asked for was recorded, and once all keys are up, every string is silent and
    every note in MIDI out has ended. NORX_PIECES gives the number of pieces. */
TEST (Guitarist, LeavesNoNoteHangingAndNoneSilent)
{
    // Pairs of group and root note for all recordings, so that a command can be looked up by
    // exactly what it asks for.
    std::set<std::pair<int, int>> recorded;
    for (const auto& groups : { guitar::libraryGroups(), guitar::commonGroups() })
        for (const auto& group : groups)
            for (const int note : group.rootNotes)
                recorded.emplace (group.id, note);

    // 400 pieces are played if the variable isn't set.
    const auto count = juce::SystemStats::getEnvironmentVariable ("NORX_PIECES", "400").getIntValue();
    for (std::uint32_t seed = 1; seed <= (std::uint32_t) count; ++seed)
    {
        Guitar guitar;
        // Wraps the handler that is already there and calls it first. It is copied into the lambda
        // before the assignment; a reference to onChange would make the new handler call itself
        // without end. The additions react to changes that come in the midst of playing: switching
        // strumToggle drops running clocks and pending notes, and chordMode selects which chord
        // the strummer reads.
        guitar.parameters.onChange = [&, slots = guitar.parameters.onChange] (int index, float value) {
            slots (index, value);
            if (index == Param::strumToggle)
            {
                guitar.engine.queueStopAllClocks();
                guitar.module.clearPendingNotes();
            }
            if (index == Param::capoLogic)
                guitar.module.setCapoPosition (guitar.state.capoPosition);
            if (index == Param::chordMode)
                guitar.strummer.chord = value > 0.5f ? &guitar.detected : &guitar.chord;
        };
        // The second number is the root, where 7 was G above, so the 24 slots go through all
        // twelve roots twice.
        for (int slot = 0; slot < 24; ++slot)
            guitar.slots[(size_t) slot].set (slot, slot % 12);
        // Tunes all strings alike by 0, 1 or 2 semitones down. The tuning changes with every
        // second seed: seeds 2 and 3 give -1, seeds 4 and 5 give -2, and 6 and 7 are back at 0.
        for (int string = 0; string < numStrings; ++string)
            guitar.set (Param::tuner + string, -(float) (seed / 2 % 3));

        RandomKeys random (seed);
        random.play ([&] (int index, float value) { guitar.parameters.setParameterValue (index, value, false); },
                     [&] (int key, int velocity) { velocity > 0 ? guitar.on (key, velocity) : guitar.off (key); },
                     [&] (int milliseconds) { guitar.wait (milliseconds); });
        // A second is left for slides, release noises and late stops before the guitar must be
        // silent.
        guitar.wait (1000);
        EXPECT_EQ (guitar.ringing(), "") << "seed " << seed;
        EXPECT_EQ (guitar.engine.hangingNotes(), std::vector<int>()) << "seed " << seed;
        // Only starts are looked up. A missing recording would give a silent note, which the
        // checks for ringing and hanging notes can't notice.
        for (const auto& [time, c] : guitar.engine.heard)
            EXPECT_TRUE (c.type != VoiceCommandType::StartNote || recorded.contains ({ c.articulationId, c.note }))
                << "seed " << seed << ": group " << c.articulationId << ", note " << c.note;
    }
}

// An offset of 0 means that the recorded harmonic has the pitch of the key, as for 47. For 43 the
// recording of 45 is retuned by -2, so the cell of that fret must not be shown as sounding.
TEST (Guitarist, ShowsOnlyHarmonicsThatSoundWhereTheyAreTouched)
{
    std::array<int, 2> seen {};
    for (int key = 40; key <= 83; ++key)
    {
        Guitar guitar;
        guitar.on (25).on (key);
        for (const auto& [time, c] : guitar.engine.heard)
            if (c.type == VoiceCommandType::StartNote)
            {
                const auto& cell = guitar.state.fretboardCells[(size_t) c.playedString][(size_t) c.playedFret];
                EXPECT_EQ (cell.sounding, c.pitchOffset == 0) << key;
                // The comparison serves as index: element 1 counts harmonics played as recorded,
                // element 0 the retuned ones.
                ++seen[c.pitchOffset == 0];
            }
    }
    // Both kinds must have occurred, or the comparison above would have tested only one side.
    EXPECT_GT (std::min (seen[0], seen[1]), 0);
}

// From the open string 45 no slide is possible, so 47 is played as a new note. cyclePlus may take
// neighbouring recordings and retune them, as in "+89:54+1", but here each of the 12 rounds must
// give 47 without an offset.
TEST (Guitarist, ARefusedSlideTakesTheRecordingOfItsOwnFret)
{
    Guitar guitar;
    guitar.set (Param::autoLegato, 2).set (Param::cyclePlus, 1);
    for (int round = 0; round < 12; ++round)
    {
        // Calls heard() only to empty it, which also removes the release noise of the round
        // before.
        guitar.on (45).heard();
        EXPECT_EQ (guitar.on (47).heard(), "-90:45 +90:47") << round;
        guitar.off (47).off (45).wait (200);
    }
}

}
