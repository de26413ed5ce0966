#include "tab/TabRig.h"

#include "performance/control/MoxLocalCtrlModule.h"

namespace norx
{

using Score = ScoreWriter;
using Starts = std::vector<TabRig::Start>;

static const juce::String down =
    "<Arpeggio>Down</Arpeggio><XProperties><XProperty><Int>120</Int></XProperty></XProperties>";

static Score::Note bentNote()
{
    return { 3, 7,
             Score::property ("Bended", "Enable") + Score::property ("BendDestinationValue", "Float", 100)
                 + Score::property ("BendDestinationOffset", "Float", 50) };
}

struct TabWithGuitarist : TabRig
{
    TabWithGuitarist()
    {
        engine.module = &guitarist;
        engine.rate = 2.0 * quarter;
    }

    PerformanceState state;
    ChordShape detected;
    MoxLocalCtrlModule guitarist { engine, parameters, state, tempo, updates, strummer, detected };
};

TEST (TabPlayer, FollowsRepeatsAndEndings)
{
    const juce::String open = "<Repeat start='true'/>", close = "<Repeat end='true' count='2'/>";
    const juce::String first = "<AlternateEndings>1</AlternateEndings>";
    const juce::String second = "<AlternateEndings>2</AlternateEndings>";
    // clang-format off
    const std::pair<std::vector<juce::String>, std::vector<int>> cases[]
    {
        { { open, "", first + close, second, "" },                 { 1, 2, 3, 1, 2, 4, 5 } },
        { { open, first, first + close, second, second, "" },      { 1, 2, 3, 1, 4, 5, 6 } },
        { { open, first + close, "" },                             { 1, 2, 1, 3 } },
        { { "<Repeat end='true' count='3'/>", open, close },       { 1, 1, 1, 2, 3, 2, 3 } },
    };
    // clang-format on

    for (const auto& [marks, order] : cases)
    {
        Score score;
        for (const auto& mark : marks)
            score.bars.push_back (Score::quarters (0, mark));
        TabRig rig;
        ASSERT_TRUE (rig.load (score));
        EXPECT_EQ (getBarOrder (rig.player.getPlace().getTrack()), order);
    }
}

TEST (TabPlayer, PlaysEffectsInTheSongsOwnTime)
{
    const auto slide = [] (int flags) { return Score::property ("Slide", "Flags", flags); };
    const auto harmonic = Score::property ("HarmonicType", "HType", "Natural");
    struct Case
    {
        std::vector<Score::Beat> beats;
        Starts starts, releases;
    };
    // clang-format off
    const Case cases[]
    {
        { { { { { 1, 5, {}, "<Accent>1</Accent>" } } } },
          { { 0, 1, 5 } }, { { 12, 1, 5 }, { 192, 1, 5 } } },
        { { { { { 1, 5, slide (32) } } } },
          { { 0, 1, 9 }, { 20, 1, 5 } },  { { 192, 1, 5 } } },
        { { { { { 1, 5 } }, "Eighth", "<GraceNotes/>" }, { { { 1, 7 } } } },
          { { 0, 1, 5 }, { 12, 1, 7 } }, { { 192, 1, 7 } } },
        { { { { { 1, 5 } }, "Quarter", "<Tremolo>1/2</Tremolo>" } },
          { { 0, 1, 5 }, { 96, 1, 5 } },  { { 192, 1, 5 } } },
        { { { { { 1, 5, Score::property ("Midi", "Number", 50), "<Trill>52</Trill>" } }, "16th" } },
          { { 0, 1, 5 }, { 24, 1, 7 } }, { { 48, 1, 7 }, { 48, 1, 5 } } },
        { { { { { 1, 5, {}, "<Tie origin='true'/>" } } }, { { { 1, 5, {}, "<Tie destination='true'/>" } } } },
          { { 0, 1, 5 } }, { { 384, 1, 5 } } },
        { { { { { 1, 4, harmonic }, { 2, 23 }, { 3, 12, harmonic } } } }, { { 0, 3, 12 } },
          { { 192, 1, 4 }, { 192, 2, 23 }, { 192, 3, 12 } } },
    };
    // clang-format on

    for (auto [beats, starts, releases] : cases)
    {
        beats.push_back ({});
        TabRig rig;
        ASSERT_TRUE (rig.load ({ { { beats } } }));
        rig.playToEnd (2.0);
        EXPECT_EQ (rig.heard(), starts);
        EXPECT_EQ (rig.heard (VoiceCommandType::ReleaseNote), releases);
    }
}

TEST (TabPlayer, EndsWhatTheNextBeatDoesNotContinue)
{
    const auto slowly = down.replace ("120", "480");
    const auto twice = "<Repeat start='true' end='true' count='2'/>", from = "<Tie origin='true'/>";
    const Score::Beat tied { { { 2, 7, {}, "<Tie destination='true'/>" } }, "Whole" };
    // clang-format off
    const struct { std::vector<Score::Bar> bars; Starts starts, releases; } cases[]
    {
        // A stroke that is slower than its beat; a tie that leads out of a repeat.
        { { { { { { { 0, 0 }, { 1, 2 } }, "16th", slowly }, {} } } },
          { { 0, 0, 0 } }, { { 24, 0, 0 }, { 24, 1, 2 } } },
        { { { { { { { 1, 5 } }, "Half" }, { { { 2, 7, {}, from } }, "Half" } }, twice }, { { tied } }, {} },
          { { 0, 1, 5 }, { 192, 2, 7 }, { 384, 1, 5 }, { 576, 2, 7 } },
          { { 192, 1, 5 }, { 384, 2, 7 }, { 576, 1, 5 }, { 1152, 2, 7 } } }
    };
    // clang-format on

    for (const auto& [bars, starts, releases] : cases)
    {
        TabRig rig;
        ASSERT_TRUE (rig.load ({ bars }));
        rig.playToEnd();
        EXPECT_EQ (rig.heard(), starts);
        EXPECT_EQ (rig.heard (VoiceCommandType::ReleaseNote), releases);
    }
}

/** In the hands of the guitarist, half a quarter note into the last beat. */
TEST (TabPlayer, LeavesOnlyTheNewNotesSounding)
{
    const auto natural = Score::property ("HarmonicType", "HType", "Natural");
    const auto pinched =
        Score::property ("HarmonicType", "HType", "Pinch") + Score::property ("HarmonicFret", "HFret", 12);
    const auto slide = Score::property ("Slide", "Flags", 2), dead = Score::property ("Muted", "Enable");
    const juce::String from = "<Tie origin='true'/>", to = "<Tie destination='true'/>", ring = "<LetRing/>";
    const Score::Beat grace { { { 1, 3 } }, "Eighth", "<GraceNotes/>" };
    const Score::Beat highGrace { { { 1, 7 } }, "Eighth", "<GraceNotes/>" };
    const Score::Note trill { 1, 5, Score::property ("Midi", "Number", 50), "<Trill>52</Trill><Vibrato/>" };

    // clang-format off
    const struct { std::vector<Score::Beat> beats; std::vector<int> sounding; bool bends = false; } cases[]
    {
        { { { { { 1, 12 } } }, { { { 1, 12, pinched } } } },                            { 57 } },
        { { { { { 1, 12, pinched } } }, { { { 1, 12 } } } },                            { 57 } },
        { { { { { 1, 12 } } }, { { { 1, 12, natural } } } },                            { 45 } },
        { { { { { 1, 12, natural } } }, { { { 1, 12 } } } },                            { 57 } },
        { { { { { 1, 5 } } }, { { bentNote() } } },                                     { 62 }, true },
        { { { { { 1, 3, slide } } }, { { { 1, 12 } }, "64th" }, { { { 3, 5 } } } },     { 60 } },
        { { { { { 0, 3, slide }, { 1, 5, slide } } }, { { { 0, 6 }, { 1, 8 } } } },     { 46, 53 } },
        { { grace, { { { 1, 5, dead } } }, {} },                                        {} },
        { { grace, { { { 1, 23 } } }, {} },                                             {} },
        { { grace, { { { 1, 12, natural } } }, {} },                                    {} },
        { { {}, grace, { { { 1, 5 } }, "64th" }, {} },                                  {} },
        { { { { trill }, "16th" }, { { { 1, 7, dead } } }, {} },                        {} },
        { { { { { 0, 3, slide }, trill }, "16th" }, { { { 0, 5 } } }, {} },             {} },
        { { { { { 1, 5, slide, from + ring }, { 3, 7, {}, from } }, "Eighth" },
            { { { 1, 5, {}, to }, { 3, 7, {}, to } }, "Eighth" }, {} },                 {} },
        { { { { { 1, 5, natural, from } } }, { { { 1, 5, {}, to }, { 3, 5 } } } },      { 57, 60 } },
        { { { { { 1, 0, slide } } }, highGrace, { { { 1, 2 } } } },                     { 47 } },
        { { { { { 3, 12, slide } }, "Eighth" }, { { { 3, 0, {}, ring } }, "Eighth" },
            { { { 0, 5 } }, "64th" }, {} },                                             {} },
        { { { { { 1, 5, {}, from } } }, {} },                                           {} },
        { { { { { 0, 0, {}, from }, { 1, 3 } }, "64th", down.replace ("120", "480") },
            { { { 0, 0, {}, to } }, "Whole" } },                                        { 40 } },
    };
    // clang-format on

    for (const auto& [beats, sounding, bends] : cases)
    {
        TabWithGuitarist rig;
        ASSERT_TRUE (rig.load ({ { { beats } } }));
        rig.start();
        rig.engine.render (TabRig::quarter * 3 / 2);

        QvVoiceCommand last;
        for (const auto& [time, command] : rig.engine.heard)
            if (command.type == VoiceCommandType::StartNote && command.echoNoteOn)      // no noise
                last = command;
        EXPECT_EQ (rig.engine.hangingNotes(), sounding);
        EXPECT_TRUE (last.followPitchBend || ! bends);
    }
}

/** At velocity 127 the guitarist would pinch them. */
TEST (TabPlayer, PlaysItsLoudestNotesWithoutSqueals)
{
    const juce::String loudest = "<Dynamic>FFF</Dynamic>", accent = "<Accent>8</Accent>";
    const auto popped = loudest + "<Properties>" + Score::property ("Popped", "Enable") + "</Properties>";
    // clang-format off
    const std::pair<Score::Beat, int> cases[]
    {
        { { { { 1, 5 } }, "Quarter", loudest },             Group::sustain },
        { { { { 1, 5, {}, accent } }, "Quarter", loudest }, Group::sustain },
        { { { { 1, 5 } }, "Quarter", loudest + down },      Group::sustain },
        { { { { 1, 5 } }, "Quarter", popped },              Group::pop },
        { { { { 1, 5 } }, "Quarter", popped + down },       Group::pop }
    };
    // clang-format on

    for (const auto& [beat, base] : cases)
    {
        TabWithGuitarist rig;
        rig.parameters["T-Vel Hum"_param] = 20.0f;
        rig.strummer.velocityRange = 20;
        ASSERT_TRUE (rig.load ({ { { std::vector (20, beat) } } }));
        rig.playToEnd();

        int heard = 0;
        for (const auto& [time, command] : rig.engine.heard)
            if (command.type == VoiceCommandType::StartNote && command.playedString == 1)
            {
                EXPECT_EQ (command.articulationId, base - 1) << beat.marks;
                ++heard;
            }
        EXPECT_EQ (heard, 20) << beat.marks;
    }
}

TEST (TabPlayer, BendsStrumsAndGivesTheUsersSettingsBack)
{
    TabRig rig;
    const std::pair<int, float> settings[] { { "Bend Range"_param, 5.0f },
                                             { Param::playMode, PlayMode::solo },
                                             { Param::strumTime, 77.0f },
                                             { Param::tuner + 1, -1.0f } };
    for (const auto& [index, value] : settings)
        rig.parameters[index] = value;
    ASSERT_TRUE (rig.load ({ .bars = { { { { { bentNote() } }, { { { 0, 0 }, { 1, 2 } }, "Half", down } } } },
                             .capo = 2,
                             .tuning = "38 45 50 55 59 64" }));

    rig.start();
    rig.engine.render (TabRig::quarter * 3 / 4);
    EXPECT_FLOAT_EQ (rig.parameters[Param::pitchBend], 4.0f / 24.0f);
    EXPECT_EQ (rig.parameters[Param::tuner], -2.0f);

    rig.engine.render (TabRig::quarter);
    EXPECT_EQ (rig.parameters[Param::pitchBend], 0.0f);
    EXPECT_EQ (rig.heard(), (Starts { { 0, 3, 9 }, { 96, 0, 2 }, { 108, 1, 4 } }));

    rig.engine.removeClock (rig.player);
    for (const auto& [index, value] : settings)
        EXPECT_EQ (rig.parameters[index], value) << index;
    for (const auto index : { Param::tuner, Param::strumToggle, Param::chordMode })
        EXPECT_EQ (rig.parameters[index], 0.0f) << index;
}

TEST (TabPlayer, BendsAlongTheCurveThatIsWritten)
{
    // In hundredths of the note and of a whole tone; then the quarter tones after 10, 50 and 98 hundredths.
    // clang-format off
    const struct { std::vector<std::pair<const char*, int>> curve; std::array<float, 3> heard; } cases[]
    {
        { { { "OriginValue", 0 }, { "MiddleValue", 100 }, { "DestinationValue", 0 } },             { 0.4f, 4, 0 } },
        { { { "OriginValue", 100 }, { "DestinationValue", 100 } },                                 { 4, 4, 4 } },
        { { { "OriginOffset", 50 }, { "DestinationValue", 100 }, { "DestinationOffset", 75 } },    { 0, 0, 4 } }
    };
    // clang-format on

    for (const auto& c : cases)
    {
        auto properties = Score::property ("Bended", "Enable");
        for (const auto& [name, value] : c.curve)
            properties << Score::property ("Bend" + juce::String (name), "Float", value);

        TabRig rig;
        ASSERT_TRUE (rig.load ({ { { { { { { 3, 7, properties } }, "Whole" } } } } }));
        rig.start();
        for (size_t i = 0; const auto hundredths : { 10, 40, 48 })
        {
            rig.engine.render (4 * TabRig::quarter * hundredths / 100);
            EXPECT_NEAR (rig.parameters[Param::pitchBend] * 24.0f, c.heard[i++], 0.25f) << &c - cases;
        }

        const auto midi = rig.player.createMidiFile();
        const auto isBent = [] (const auto* event) {
            return event->message.isPitchWheel() && event->message.getPitchWheelValue() > 16000;
        };
        EXPECT_TRUE (std::ranges::any_of (*midi.value().getTrack (0), isBent)) << &c - cases;
    }
}

TEST (TabPlayer, AnExportHoldsTheRestsAtItsEnd)
{
    TabRig rig;
    ASSERT_TRUE (rig.load ({ .bars = { Score::quarters (0), { .beats = { {}, {}, {}, {} } } } }));
    rig.parameters["T-Swing"_param] = 100;
    juce::MidiFile midi;
    juce::FileInputStream file (juce::File (rig.player.exportToFile (0)));
    ASSERT_TRUE (midi.readFrom (file));
    const auto& track = *midi.getTrack (0);
    EXPECT_EQ (track.getEndTime(), 8 * 480);
    EXPECT_EQ (track.getEventTime (track.getNumEvents() - 2), 8 * 480 - 2) << "others stop at the last event";
}

TEST (TabPlayer, SeeksResumesAndKeepsItsPlace)
{
    TabRig rig;
    auto& player = rig.player;
    EXPECT_FALSE (player.seek (0, 0));
    ASSERT_TRUE (rig.load (
        { .bars = { Score::quarters (0), Score::quarters (4, "<Section/>"), Score::quarters (8) }, .numTracks = 2 }));

    rig.parameters["T-Loop Toggle"_param] = 1.0f;
    EXPECT_TRUE (player.seekToPosition (12000.0 + 5.5));
    EXPECT_EQ (player.getPlace().position, (TabPosition { 1, 2 }));
    rig.parameters["T-Loop Toggle"_param] = 0.0f;

    // In quarter notes: to the beat that comes next, with some patience for hosts that round.
    const std::pair<double, std::optional<TabPosition>> cases[] { { 7.9, { { 2, 0 } } },  { 4.001, { { 1, 0 } } },
                                                                  { -5.0, { { 0, 0 } } }, { 10.0, { { 2, 2 } } },
                                                                  { 11.1, {} },           { 500.0, {} } };
    for (const auto& [quarterNotes, position] : cases)
    {
        EXPECT_EQ (player.seekToPosition (quarterNotes), position.has_value()) << quarterNotes;
        EXPECT_EQ (player.getPlace().position, position.value_or (TabPosition { 2, 2 })) << quarterNotes;
    }

    player.seekToMarker (-1);
    rig.start();
    rig.engine.render (TabRig::quarter * 3 / 2);
    rig.engine.removeClock (player);
    rig.start();
    rig.engine.render (TabRig::quarter / 2);
    player.retime (2.0);
    rig.engine.render (TabRig::quarter * 3 / 2);
    EXPECT_EQ (rig.heard(), (Starts { { 0, 0, 4 }, { 96, 0, 5 }, { 144, 0, 5 }, { 288, 0, 6 } }));

    EXPECT_EQ (player.selectTrack (1), 1);
    EXPECT_EQ (player.selectTrack (2), 1);
    EXPECT_TRUE (player.reloadKeepingPosition (rig.file.getFile()));
    EXPECT_FALSE (rig.load ({ .bars = { Score::quarters (0) }, .tuning = "28 33 38 43" }));
    player.takeUpChanges();
    rig.engine.render (1);
    EXPECT_EQ (rig.heard().back().fret, 5);      // bar 2 of the second track
    EXPECT_EQ (rig.parameters.maxima["T-Track Index"_param], 1.0f);
}

TEST (TabPlayer, ExportsStrokesBendsAndStrumSteps)
{
    juce::File exported;
    {
        TabRig rig;
        EXPECT_EQ (rig.player.exportToFile (0), "");
        ASSERT_TRUE (rig.load (
            { { { { {}, { { { 0, 0 }, { 1, 2 }, { 2, 2 } }, "Quarter", down }, { { bentNote() } }, {} } } } }));
        exported = rig.player.exportToFile (0);
        EXPECT_EQ (exported.getFileName(), rig.file.getFile().withFileExtension ("mid").getFileName());

        juce::MidiFile midi;
        ASSERT_TRUE (midi.readFrom (*exported.createInputStream()));
        std::vector<std::pair<int, int>> keys;
        int highestBend = 0;
        for (const auto* event : *midi.getTrack (0))
            if (const auto& m = event->message; m.isNoteOn())
                keys.emplace_back ((int) m.getTimeStamp(), m.getNoteNumber());
            else if (m.isPitchWheel())
                highestBend = std::max (highestBend, m.getPitchWheelValue());

        EXPECT_EQ (keys, (decltype (keys) { { 479, 24 },
                                            { 479, 31 },
                                            { 480, 40 },
                                            { 521, 32 },
                                            { 522, 47 },
                                            { 563, 33 },
                                            { 564, 52 },
                                            { 959, 34 },
                                            { 960, 62 } }));
        EXPECT_GT (highestBend, 16000);

        QvSEQPattern pattern;
        rig.player.measureToStrumSteps (pattern);
        std::vector<std::array<int, 4>> steps;
        for (const auto& step : pattern.steps)
            steps.push_back ({ step.note, step.velocity, step.begin, step.end });
        EXPECT_EQ (steps, (decltype (steps) { { 72, 100, 4, 7 }, { 67, 100, 8, 11 }, { 78, 30, 12, 15 } }));
    }
    EXPECT_FALSE (exported.exists());
}

TEST (TabPlayer, DoesNotExportWhatWouldFillTheMemory)
{
    const auto xml = Score { { { { { std::vector (100, bentNote()) } } } } }.toXml();
    const auto sameBar =
        xml.fromFirstOccurrenceOf ("<MasterBar>", true, false).upToFirstOccurrenceOf ("</MasterBar>", true, false);
    const auto bytes = Score::zip (xml.replace (sameBar, juce::String::repeatedString (sameBar, 300)));

    TabRig rig;
    ASSERT_TRUE (rig.file.getFile().replaceWithData (bytes.getData(), bytes.getSize()));
    ASSERT_TRUE (rig.player.loadTabFile (rig.file.getFile()));
    EXPECT_EQ (rig.player.exportToFile (0), "");
}

}
