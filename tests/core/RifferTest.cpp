/*
 * Plays short riffs, mostly at 120 beats a minute, and compares the notes in MIDI out with the
 * samples at which they are due. The fixture loads a riff into a fresh instrument; play() then
 * renders blocks with the host's transport either stopped or running from a given sample, and
 * returns the notes that begin while it keeps those still sounding. Most tests set the switches,
 * play, change something and play on, so the order of calls is part of what they check. Others
 * look at what a riff borrows and gives back, at undo, saved songs, MIDI and sound files, previews
 * and work on several threads.
 */
#include "support/AudioThreadGuard.h"
#include "support/InstalledInstrument.h"

#include <juce_audio_formats/juce_audio_formats.h>

#include <thread>

namespace norx
{

namespace
{
/** One bar at 120: two palm-muted notes, a note that lasts, a strum, a bend. */
const char* const riffText = R"(<Riff Ver="2.1" Measures="1" Time-Signature="4/4" Tempo="120">
    <String ID="6"><Note Velocity="90" Begin="0" End="400" Fret="3" Articulation="PM"/>
                   <Note Velocity="90" Begin="480" End="900" Fret="5" Articulation="PM"/></String>
    <String ID="5"><Note Velocity="90" Begin="960" End="1920" Fret="7"/></String>
    <Strum StrumTime="60" Begin="1440" End="1900" ChordRoot="D"/>
    <cc-Bend><p tick="100" value="50"/><p tick="1000" value="0"/></cc-Bend></Riff>)";

// Four beats at 120 are two seconds at 44100. A beat has 22050 samples, and one of the 1920 ticks
// has 45.9375.
constexpr int samplesPerBar = 88200;

struct RifferTest : testing::Test
{
    // MIDI out must be on, for play() reads the notes from there.
    RifferTest()
    {
        instrument.sendsMidi = true;
        host.playHead.position.setBpm (120.0);
        load (riffText);
    }

    // Loads the text as if it had been saved before. It must be well-formed XML, since attributes
    // are set on it straight away. The star is no part of the name in the end: the MIDI export is
    // expected to be called name + ".mid".
    void load (const juce::String& text)
    {
        auto xml = juce::parseXML (text);
        xml->setAttribute ("Name", name + "*");
        xml->setAttribute ("Saved", true);
        riffer.loadRiff (xml.get(), ".lumo");
    }

    void set (int index, float value) { host.parameters().setParameterValue (index, value, true); }

    /** Renders, with the host's transport running from a sample if one is given. Returns the notes that begin. */
    std::vector<std::pair<int, int>> play (int length, int blockSize = 512, std::optional<int> from = {})
    {
        // Their places count from the start of this call and not from the host's place.
        std::vector<std::pair<int, int>> notes;
        auto& position = host.playHead.position;
        for (int done = 0; done < length; done += blockSize)
        {
            // Without a place the host is stopped, so a short play (512) is also how the tests let
            // the host stop.
            position.setIsPlaying (from.has_value());
            position.setTimeInSamples (from ? *from + done : 0);
            // Quarter notes as if the present tempo had held since sample 0: sample 22050 at 120
            // is 1.0, at 240 it is 2.0.
            position.setPpqPosition (from ? (*from + done) * *position.getBpm() / 60.0 / 44100.0 : 0.0);
            // The last block is cut so that exactly the given length is rendered.
            host.render (std::min (blockSize, length - done));

            for (const auto event : host.midiOut)
                if (const auto message = event.getMessage(); message.isNoteOn())
                {
                    notes.emplace_back (done + event.samplePosition, message.getNoteNumber());
                    sounding.insert (message.getNoteNumber());
                }
                else if (message.isNoteOff())
                {
                    sounding.erase (message.getNoteNumber());
                }
        }
        // Notes outside 38 to 86 are left out of the result, but they stay in sounding, so a
        // hanging one is still found.
        std::erase_if (notes, [] (auto note) { return note.second < 38 || note.second > 86; });
        return notes;
    }

    // Must stand before the references below, which are taken from its processor.
    InstalledInstrument host;
    Instrument& instrument = host.processor->getInstrument();
    PyrRiffer& riffer = instrument.riffer;
    const juce::String name = juce::Uuid().toString();       // exports share a folder with other runs
    // Carried on from one call of play() to the next. A pitch is in it once, however often it has
    // begun.
    std::set<int> sounding;
};
}

TEST_F (RifferTest, KeepsItsOwnStringsBesideAMidiGuitar)
{
    const auto run = [this] {
        set (Param::riffPlay, 1.0f);
        // The 8192 samples more let the last notes end inside the run.
        return play (samplesPerBar + 8192);
    };
    const auto alone = run();
    ASSERT_FALSE (alone.empty());

    host.parameters().settings.midiOut = host.parameters().settings.midiGuitarMode = true;
    // Changed settings take effect through this call.
    instrument.applyMidiSettings();
    // Pitches and samples must both be the same. That means something because the first run was
    // not empty.
    EXPECT_EQ (run(), alone);
    EXPECT_TRUE (sounding.empty());
}

TEST_F (RifferTest, PlaysTheSameInAnyBlocksAloneAndWithTheHost)
{
    for (const auto from : { std::optional<int>(), std::optional (0) })
    {
        // With the host the riff's own switch stays off, and the host's transport starts and ends
        // the playing.
        set ("R-Sync Host Playback Toggle"_param, from ? 1.0f : 0.0f);
        const auto run = [&] (int blockSize) {
            set (Param::riffPlay, from ? 0.0f : 1.0f);
            const auto notes = play (samplesPerBar + 4096, blockSize, from);
            // The host is stopped here, which ends the riff that follows it. The other one has
            // already come to its end.
            play (4096);
            EXPECT_FALSE (host.parameters().parameterOn (Param::riffPlay));
            EXPECT_TRUE (sounding.empty());
            return notes;
        };

        const auto notes = run (64);
        // Three single notes and four strings of the strum.
        ASSERT_EQ (notes.size(), 7u);
        // Tick 480 is one beat, and fret 5 on the lowest string is 40 + 5 = 45.
        EXPECT_NEAR (notes[1].first, 22050, 1);
        EXPECT_EQ (notes[1].second, 45);
        EXPECT_EQ (run (2048), notes);
    }
}

TEST_F (RifferTest, FollowsTheHostIntoTheMiddleAndThroughJumps)
{
    set ("R-Sync Host Playback Toggle"_param, 1.0f);
    // Sample 11025 is tick 240, inside the first note. The run ends at 27025, so the second note,
    // due at 22050, is the one that counts.
    EXPECT_EQ (play (16000, 512, 11025).size(), 1u) << "the note that has begun is left out";
    // Tick 588 lies in the second note, which is palm-muted.
    EXPECT_EQ (host.parameters().performance.articulationMode, ArticulationMode::PalmMute);
    EXPECT_GT (host.parameters().parameterValue (Param::pitchBend), 0.0f);
    // A jump from 27025 to 44000, just before the third note at 44100.
    EXPECT_EQ (play (8000, 512, 44000).size(), 1u);

    host.playHead.position.setBpm (240.0);
    host.playHead.position.setTimeSignature (juce::AudioPlayHead::TimeSignature { 7, 8 });
    // At 240 a bar of four beats takes 44100 samples. The strum begins at 33075 and its 60
    // milliseconds end at 35721, so all seven notes fit into 36000.
    const auto notes = play (36000, 512, 0);
    ASSERT_EQ (notes.size(), 7u);
    EXPECT_NEAR (notes[6].first - notes[3].first, 0.060 * 44100, 100) << "a strum keeps its time at any tempo";

    load (R"(<Riff Ver="2.1" Measures="1" Time-Signature="4/4"><String ID="6">
        <Note Velocity="90" Begin="2000" End="3800" Fret="3"/></String></Riff>)");
    // The note lies at tick 2000, behind a 4/4 bar of 1920 ticks but inside an 8/4 bar of 3840. At
    // 240 that is sample 45937, within the run.
    host.playHead.position.setTimeSignature (juce::AudioPlayHead::TimeSignature { 8, 4 });
    EXPECT_EQ (play (8192, 512, 41000).size(), 1u) << "its bars are as long as the host's";
    host.playHead.position.setTimeSignature (juce::AudioPlayHead::TimeSignature { 4, 4 });
    // In 4/4 the riff ends at sample 44100 again, while the host is already at 49192.
    play (1024, 512, 49192);
    EXPECT_TRUE (sounding.empty()) << "the riff's end has moved in front of the position";

    play (1024);
    set ("R-Sync Host Playback Toggle"_param, 0.0f);
    // Once the following ends, the host's 240 is gone as well.
    EXPECT_EQ (riffer.getTempo(), 120.0f);
}

TEST_F (RifferTest, WhateverStartsItWhileTheSongRollsItJoinsTheSong)
{
    constexpr int beat = samplesPerBar / 4, beatsInRiff = 8, followsHost = "R-Sync Host Playback Toggle"_param;
    // Two ticks, 91 samples: the riff's very first note comes that much later than its beat.
    constexpr int timeForFirstKeys = 2 * beat / 480;
    // Eight quarter notes, one fret higher each time, so that the pitch alone tells which beat of
    // the riff is playing. The tempo of 90 must give way to the host's 120.
    const auto scaleFrom = [] (int fret) {
        juce::String text (R"(<Riff Ver="2.1" Measures="2" Time-Signature="4/4" Tempo="90"><String ID="6">)");
        for (int i = 0; i < beatsInRiff; ++i)
            text << "<Note Velocity='90' Begin='" << i * 480 << "' End='" << i * 480 + 400 << "' Fret='" << fret + i
                 << "'/>";
        return text + "</String></Riff>";
    };

    struct Case
    {
        const char* what;
        // The lowest fret of the scale that should be heard. 0 also tells the loop below to switch
        // the riff off first.
        int fret;
        std::function<void()> start;
    };
    const auto loadScale = [&] (int fret) {
        load (scaleFrom (fret));
        riffer.finishRendering();
    };
    // The instrument is to behave as in live playing, not as in a bounce.
    host.processor->setNonRealtime (false);

    // clang-format off
    const Case cases[]
    {
        { "play off and on", 0, [&] { set (Param::riffPlay, 1.0f); } },
        { "another riff", 8, [&] { loadScale (8); } },
        { "it follows only now", 0, [&]
          {
              // The riff first runs on its own clock while the song is far away, at beat 1000, and
              // joins the song only afterwards.
              set (followsHost, 0.0f);
              set (Param::riffPlay, 1.0f);
              play (512, 512, 1000 * beat);
              set (followsHost, 1.0f);
          } }
    };
    // clang-format on
    for (const auto& [what, fret, start] : cases)
        for (const int blockSize : { 64, 2048, 16384 })
            for (const double place : { 2.3, 6.9, 9.4 })
            {
                SCOPED_TRACE (testing::Message() << what << ", " << blockSize << ", " << place);
                loadScale (0);
                set (followsHost, 1.0f);
                play (512, 512, 0);
                if (fret == 0)
                    set (Param::riffPlay, 0.0f);
                // The song rolls on for a block before the riff is started, so the start doesn't
                // coincide with the host's.
                play (512, 512, 512);
                start();

                // The place lies between two beats, and first is the next whole one: for 2.3 the
                // run begins near sample 50715, and beat 3 is due about 15435 samples later.
                const int from = (int) (place * beat), first = from / beat + 1;
                std::vector<std::pair<int, int>> expected;
                // From 2.3 notes 3, 4 and 5 are due. From 6.9 only note 7 is left, as the riff has
                // no note 8. At 9.4 the riff's eight beats are over, so it begins anew with note 0
                // on beat 10, then 1 and 2.
                for (int i = 0; i < 3; ++i)
                    if (const int note = first + i - (first < beatsInRiff ? 0 : first); note < beatsInRiff)
                        expected.emplace_back ((first + i) * beat - from + (note == 0 ? timeForFirstKeys : 0),
                                               40 + fret + note);
                EXPECT_EQ (play (3 * beat, blockSize, from), expected);
                // Neither joining late nor reaching the end may switch the riff off while the song
                // is rolling.
                EXPECT_TRUE (host.parameters().parameterOn (Param::riffPlay));
                play (512);
            }
}

TEST_F (RifferTest, AShortBarOfTheSongSilencesNoneOfItsNotes)
{
    auto& position = host.playHead.position;
    for (const bool withHost : { true, false })
    {
        set ("R-Sync Host Playback Toggle"_param, withHost ? 1.0f : 0.0f);
        set ("R-Sync Toggle"_param, 1.0f);
        set (Param::riffPlay, withHost ? 0.0f : 1.0f);
        position.setTimeSignature (juce::AudioPlayHead::TimeSignature { 4, 4 });
        const auto roll = [&] (int from, int length) {
            return play (length, 512, withHost ? std::optional (from) : std::nullopt).size();
        };
        // The notes at 0 and 22050. The run stops at 40960, before the one at 44100.
        EXPECT_EQ (roll (0, 40960), 2u) << withHost;
        position.setTimeSignature (juce::AudioPlayHead::TimeSignature { 2, 4 });
        // A bar of 2/4 has 44100 samples, yet the riff must go on behind that: one note at 44100
        // and four strings of the strum from 66150.
        EXPECT_EQ (roll (40960, 40960), 5u) << withHost;
        set (Param::riffPlay, 0.0f);
        play (512);
    }
}

TEST_F (RifferTest, WhatALaneNoLongerSaysIsOverAtOnce)
{
    constexpr int followsHost = "R-Sync Host Playback Toggle"_param, volume = "M-Master Vol"_param, pan = "M-Pan"_param;
    // Values that neither lane writes, so that a return to the user's can't be mistaken for a
    // lane's.
    constexpr float usersVolume = 1.1f, usersPan = 7.0f;
    auto& commands = riffer.getEditCommands();
    const auto point = [this] (int lane, int tick, float value) {
        return riffer.makeControlPoint (lane, tick, value, ControlPoint::step);
    };
    // Both points belong to one transaction, so a single undo takes the fade away.
    const auto addFade = [&] {
        commands.beginTransaction ("Fade", true);
        commands.addCCPoints (ControllerLane::volume,
                              { point (ControllerLane::volume, 200, 60), point (ControllerLane::volume, 300, 0) });
    };

    struct Case
    {
        const char* what;
        // The first adds points before the riff plays, the second takes them away while it is
        // playing.
        std::function<void()> draw, edit;
        // The user's volume if the lane is empty after the edit, or what a remaining point says:
        // the 127 at tick 0 stands for 2.0.
        float volumeAfter;
    };
    // clang-format off
    const Case cases[]
    {
        { "a fade undone", addFade, [&] { commands.undo(); }, usersVolume },
        { "a lane emptied", addFade,
          [&] { commands.deleteCCPointsInRange (ControllerLane::volume, { 0, 1920 }); }, usersVolume },
        { "a fade undone after which a point is left",
          [&] { commands.addCCPoint (ControllerLane::volume, point (ControllerLane::volume, 0, 127)); addFade(); },
          [&] { commands.undo(); }, 2.0f },
        { "all lanes emptied",
          [&] { addFade(); commands.addCCPoint (11, point (11, 100, 0)); commands.addCCPoint (65, point (65, 100, 127)); },
          [&] { commands.newRiff ({}); }, usersVolume }
    };
    // clang-format on
    for (const auto& [what, draw, edit, volumeAfter] : cases)
        for (const bool withHost : { false, true })
        {
            SCOPED_TRACE (testing::Message() << what << withHost);
            load (R"(<Riff Ver="2.1" Measures="1" Time-Signature="4/4" Tempo="120"><String ID="6">
                <Note Velocity="90" Begin="0" End="1900" Fret="3"/></String></Riff>)");
            riffer.finishLoading();
            draw();
            set (volume, usersVolume);
            set (pan, usersPan);
            set (followsHost, withHost ? 1.0f : 0.0f);
            set (Param::riffPlay, withHost ? 0.0f : 1.0f);
            // Sample 20480 is tick 445, behind the fade's last point at 300, so the volume must
            // have reached 0.
            play (20480, 512, withHost ? std::optional (0) : std::nullopt);
            ASSERT_EQ (host.parameters().parameterValue (volume), 0.0f);

            edit();
            // One block is enough. The host goes on exactly where it was, so no jump can explain
            // the change.
            play (512, 512, withHost ? std::optional (20480) : std::nullopt);
            EXPECT_TRUE (riffer.isPlaying());
            EXPECT_NEAR (host.parameters().parameterValue (volume), volumeAfter, 1.0e-5f);
            // No lane for pan is drawn in any of the cases, so the edit has no business with it.
            EXPECT_EQ (host.parameters().parameterValue (pan), usersPan);
            EXPECT_FALSE (host.parameters().parameterOn (Param::holdPedal));
            set (Param::riffPlay, 0.0f);
            play (512);
        }
}

TEST_F (RifferTest, EveryPassOfTheHostsLoopHasAllItsNotesAndNoOthers)
{
    constexpr int beat = samplesPerBar / 4, passes = 4;
    auto& position = host.playHead.position;
    set ("R-Sync Host Playback Toggle"_param, 1.0f);
    position.setIsLooping (true);

    // The loop is one beat long. Hosts round their place in beats, and only some end a block where the loop ends.
    struct Case
    {
        // The note that lies on that beat: fret 3 on beat 0 gives 43, fret 5 on beat 1 gives 45.
        int firstBeat, key, blockSize;
        // Whether the host cuts a block short where the loop ends. If not, the block runs past it.
        bool endsBlock;
    };
    // clang-format off
    for (const auto [firstBeat, key, blockSize, endsBlock] : { Case { 0, 43, 1024, false }, Case { 1, 45, 1024, false },
                                                               Case { 1, 45, 1024, true }, Case { 0, 43, 317, true },
                                                               Case { 1, 45, 817, false }, Case { 1, 45, 4411, false },
                                                               Case { 0, 43, 7351, false } })
    // clang-format on
    {
        SCOPED_TRACE (testing::Message() << firstBeat << " " << blockSize << " " << endsBlock);
        position.setLoopPoints (juce::AudioPlayHead::LoopPoints { (double) firstBeat, firstBeat + 1.0 });
        position.setIsPlaying (true);
        std::vector<int> starts, ends;

        // Stops 100 samples before the last pass is over, so that a fifth one can't begin.
        for (int done = 0, length = 0; done < passes * beat - 100; done += length)
        {
            // Wraps around as a looping host does. With blocks of 1024 the 22nd begins at 21504
            // and runs beyond the loop's 22050 samples, and the next one is announced at 478
            // behind the loop's start.
            const int time = firstBeat * beat + done % beat;
            length = std::min ({ blockSize, passes * beat - 100 - done, endsBlock ? beat - done % beat : blockSize });
            position.setTimeInSamples (time);
            // Rounded to 1/1920 of a beat, a step of about 11.5 samples. This is why the starts
            // below may be 12 samples off.
            position.setPpqPosition (std::round (1920.0 * time / beat) / 1920.0);
            host.render (length);

            for (const auto event : host.midiOut)
                if (const auto message = event.getMessage(); message.isNoteOnOrOff() && message.getNoteNumber() >= 38)
                {
                    EXPECT_EQ (message.getNoteNumber(), key);
                    (message.isNoteOn() ? starts : ends).push_back (done + event.samplePosition);
                }
        }

        ASSERT_EQ (starts.size(), (size_t) passes);
        ASSERT_EQ (ends.size(), (size_t) passes);
        for (size_t pass = 0; pass < starts.size(); ++pass)
        {
            EXPECT_NEAR (starts[pass] - starts[0], (int) pass * beat, 12);
            // The shorter of the two notes lasts 400 of 480 ticks, 18375 samples. If a pass were
            // cut at the loop's end or begun twice, the ends would come sooner.
            EXPECT_GT (ends[pass] - starts[pass], beat * 3 / 4);
        }
        play (1024);
    }
}

TEST_F (RifferTest, WhateverStopsItNothingHangsAndTheUsersSettingsAreBack)
{
    constexpr int followsHost = "R-Sync Host Playback Toggle"_param, pan = "M-Pan"_param;
    // clang-format off
    const std::pair<int, float> usersOwn[] { { Param::pitchBend, 0.0f }, { "M-Vibrato"_param, 0.2f },
                                             { Param::holdPedal, 0.0f }, { "M-Master Vol"_param, 1.1f },
                                             { pan, 7.0f } };
    // clang-format on
    const auto& articulation = host.parameters().performance.articulationMode;
    juce::MemoryBlock song;
    // Reads a parameter out of a saved song, to see what would be written while a lane has hold of
    // it.
    const auto getSavedValue = [&] (int index) {
        host.processor->getStateInformation (song);
        return (float) juce::AudioProcessor::getXmlFromBinary (song.getData(), (int) song.getSize())
            ->getChildByAttribute ("Index", juce::String (index))
            ->getDoubleAttribute ("Value");
    };

    struct Case
    {
        const char* name;
        // The sample the host begins at, or nothing if the riff plays by its own switch.
        std::optional<int> from;
        std::function<void()> stop;
    };
    for (const auto& [what, from, stop] :
         { Case { "the switch", {}, [&] { set (Param::riffPlay, 0.0f); } },
           Case { "the end", {}, [&] { play (samplesPerBar); } }, Case { "the host", 0, [&] { play (512); } },
           Case { "the switch, begun in the middle", 5000, [&] { set (Param::riffPlay, 0.0f); } },
           Case { "no longer following", 0, [&] { set (followsHost, 0.0f); } },
           Case { "another riff", {}, [&] { load (riffText); } },
           Case { "another mode",
                  {},
                  [&] {
                      // The other player takes over from the riff and is then switched off as
                      // well.
                      set (Param::sequencerPlay, 1.0f);
                      play (512);
                      set (Param::sequencerPlay, 0.0f);
                      set (Param::strumToggle, 0.0f);
                  } },
           Case { "the song", {}, [&] { host.processor->setStateInformation (song.getData(), (int) song.getSize()); } },
           Case { "the switch during a bypass",
                  {},
                  [&] {
                      juce::AudioBuffer<float> audio (2, 512);
                      juce::MidiBuffer midi;
                      host.processor->processBlockBypassed (audio, midi);
                      set (Param::riffPlay, 0.0f);
                      host.processor->processBlockBypassed (audio, midi);
                  } },
           Case { "an export", {}, [&] {
                     juce::File (riffer.exportToFile (QvRiffer::soundFile)).deleteFile();
                     sounding.clear();            // the notes end where nobody listens
                 } } })
    {
        SCOPED_TRACE (what);
        // Every lane has its point at tick 0 and the note begins at 240, so by then all the user's
        // values are covered.
        load (R"(<Riff Ver="2.1" Measures="1" Time-Signature="4/4">
            <String ID="6"><Note Velocity="90" Begin="240" End="1900" Fret="3" Articulation="PM"/></String>
            <cc-Bend><p tick="0" value="50"/></cc-Bend><cc-1.Mod><p tick="0" value="99"/></cc-1.Mod>
            <cc-64.Hold><p tick="0" value="127"/></cc-64.Hold><cc-7.Volume><p tick="0" value="20"/></cc-7.Volume>
            <cc-10.Pan><p tick="0" value="0"/></cc-10.Pan></Riff>)");
        for (const auto& [index, value] : usersOwn)
            set (index, value);
        set (followsHost, from ? 1.0f : 0.0f);
        set (Param::riffPlay, from ? 0.0f : 1.0f);
        // Tick 435 without the host or from its start, and 544 for the one begun in the middle:
        // inside the note in all cases.
        play (20000, 512, from);
        EXPECT_TRUE (sounding.contains (43));
        EXPECT_EQ (articulation, ArticulationMode::PalmMute);
        for (const auto& [index, value] : usersOwn)
        {
            EXPECT_NE (host.parameters().parameterValue (index), value) << index;
            if (index != Param::pitchBend)
            {
                // The song must hold what the user has set, not what the lane says at the moment.
                EXPECT_NEAR (getSavedValue (index), value, 1.0e-5f) << index;
            }
        }
        // A control moved by hand while the lane holds it becomes the user's new value: 33 is
        // saved at once, and it is 33 and not 7 that must be back after the stop.
        set (pan, 33.0f);
        EXPECT_EQ (getSavedValue (pan), 33.0f);

        stop();
        // Where the host is still running it goes on from where it was. In the other cases it
        // stays stopped.
        play (1024, 512, host.playHead.position.getIsPlaying() ? std::optional (*from + 20000) : std::nullopt);
        EXPECT_TRUE (sounding.empty());
        EXPECT_FALSE (riffer.isPlaying());
        // No key switch has been pressed here, so Sustain is what the riff had found.
        EXPECT_EQ (articulation, ArticulationMode::Sustain);
        for (const auto& [index, value] : usersOwn)
            EXPECT_NEAR (host.parameters().parameterValue (index), index == pan ? 33.0f : value, 1.0e-5f) << index;
        // Stops the host, if it still runs, before the next case sets its values.
        play (512);
    }
}

TEST_F (RifferTest, EveryRoundOfALoopBeginsAtTheUsersVolume)
{
    load (R"(<Riff Ver="2.1" Measures="1" Time-Signature="4/4" Tempo="120">
        <String ID="6"><Note Velocity="90" Begin="0" End="400" Fret="3"/></String>
        <cc-7.Volume><p tick="960" value="0"/></cc-7.Volume></Riff>)");
    constexpr int followsHost = "R-Sync Host Playback Toggle"_param;
    const auto getVolume = [this] { return host.parameters().parameterValue ("M-Master Vol"_param); };

    riffer.finishLoading();
    riffer.setLoopRange ({ 0, 1920 });
    riffer.setLoopEnabled (true);
    for (const bool withHost : { false, true })
    {
        set (followsHost, withHost ? 1.0f : 0.0f);
        set (Param::riffPlay, withHost ? 0.0f : 1.0f);
        for (int round = 0; round < 3; ++round)
        {
            // One beat, up to tick 480. The lane's point is at 960, so nothing in this round has
            // spoken yet, and the 0 from the round before must not remain.
            play (samplesPerBar / 4, 512, withHost ? std::optional (0) : std::nullopt);
            EXPECT_EQ (getVolume(), 0.9f) << withHost << round;
            // Two beats more, up to tick 1440, behind the point.
            play (samplesPerBar / 2, 512, withHost ? std::optional (samplesPerBar / 4) : std::nullopt);
            EXPECT_EQ (getVolume(), 0.0f) << withHost << round;
            // On its own clock the riff needs the last beat to complete the round. With the host
            // the next round begins with a jump to 0.
            if (! withHost)
                play (samplesPerBar / 4);
        }
        set (Param::riffPlay, 0.0f);
        play (512);
    }
}

TEST_F (RifferTest, TheEchoesOfARiffThatFadedOutStaySilentUntilTheNextNote)
{
    for (const auto index : { "FX-Bypassed"_param, "FX-Reverb-Toggle"_param, "FX-Delay-Toggle"_param })
        set (index, 1.0f);
    load (R"(<Riff Ver="2.1" Measures="1" Time-Signature="4/4" Tempo="120">
        <String ID="6"><Note Velocity="90" Begin="0" End="1900" Fret="3"/></String>
        <cc-7.Volume><p tick="960" value="0"/></cc-7.Volume></Riff>)");
    set (Param::riffPlay, 1.0f);

    // The loudest positive sample in a tenth of a second.
    const auto hear = [this] (const juce::MidiBuffer& midi = {}) {
        const auto audio = host.render (4410, midi);
        return juce::FloatVectorOperations::findMaximum (audio.data(), (int) audio.size());
    };
    EXPECT_GT (hear(), 0.01f) << "the lane begins later";
    play (samplesPerBar);
    ASSERT_FALSE (riffer.isPlaying());
    // The user's volume is back although the echoes may still be ringing, and the next line asks
    // that it doesn't make them audible again.
    EXPECT_EQ (host.parameters().parameterValue ("M-Master Vol"_param), 0.9f);
    EXPECT_LT (hear(), 1.0e-4f);
    EXPECT_GT (hear (InstalledInstrument::noteOn (52)), 0.01f);
}

TEST_F (RifferTest, AStopBeforeAStringsNoteLeavesTheNextNoteFree)
{
    // At 20 beats a minute a tick has about 276 samples. Blocks of 64 are thus far shorter than a
    // tick, and the stop can fall between the choice of the string and its note.
    riffer.setTempo (20.0f);
    // Ten ticks before the second note.
    riffer.locate (470);
    set (Param::riffPlay, 1.0f);
    const auto& string = host.parameters().performance.forcedString;
    // Ends as soon as the riff has chosen a string. 100 blocks are 6400 samples, and the note is
    // about 2756 away.
    for (int block = 0; string < 0 && block < 100; ++block)
        play (64, 64);
    ASSERT_EQ (string, 0);

    set (Param::riffPlay, 0.0f);
    play (64, 64);
    // If the string stayed forced, the next key would be played on it wherever it belongs.
    EXPECT_EQ (string, -1);
}

TEST_F (RifferTest, ALongBlockOfDenseCurvesAllocatesNothing)
{
    // A point on every tick, 0 and 100 in turn, so neither lane has a stretch where nothing
    // changes.
    juce::String points;
    for (int tick = 0; tick < 1920; ++tick)
        points << "<p tick=\"" << tick << "\" value=\"" << tick % 2 * 100 << "\"/>";
    load ("<Riff Ver=\"2.1\" Measures=\"1\" Time-Signature=\"4/4\" Tempo=\"120\"><cc-Bend>" + points
          + "</cc-Bend><cc-1.Mod>" + points + "</cc-1.Mod></Riff>");

    set ("R-Sync Host Playback Toggle"_param, 1.0f);
    // At 300 a block of 8192 samples spans about 446 ticks, which makes some 890 points in the two
    // lanes.
    host.playHead.position.setBpm (300.0);
    host.prepare (44100.0, 8192);
    riffer.finishRendering();
    host.processor->setNonRealtime (false);
    juce::AudioBuffer<float> audio (2, 8192);
    juce::MidiBuffer midi;
    // Room made here, outside the guard, so that filling the buffer needs no allocation while it
    // counts.
    midi.ensureSize (1 << 16);
    for (int block = 0; block < 4; ++block)
    {
        auto& position = host.playHead.position;
        position.setIsPlaying (true);
        position.setTimeInSamples (block * 8192);
        position.setPpqPosition (block * 8192 * 5.0 / 44100.0);
        // Stands directly before the block, so that it counts what the rendering does and not the
        // setting of the position.
        const AudioThreadGuard guard;
        host.processor->processBlock (audio, midi);
        EXPECT_EQ (guard.getCount(), 0) << block << ": " << guard.describe();
    }
}

TEST_F (RifferTest, AStopInsideAHostBlockComesAfterThatBlocksNotes)
{
    set ("R-Sync Host Playback Toggle"_param, 1.0f);
    // Stops 50 samples before the second note, which then falls into the very block that the stop
    // is asked for in.
    play (22000, 512, 0);

    // The instrument's own function is kept, called from the substitute, and put back below. The
    // substitute refers to locals of this test and must not outlive it.
    const auto beginBlock = instrument.controlModule.onBeginBlock;
    instrument.controlModule.onBeginBlock = [&] {
        riffer.requestStop();
        beginBlock();
    };
    // The stop is requested before the block's notes, and the note at 22050 must sound and end all
    // the same.
    EXPECT_EQ (play (2048, 512, 22000).size(), 1u);
    instrument.controlModule.onBeginBlock = beginBlock;
    EXPECT_TRUE (sounding.empty());
}

TEST_F (RifferTest, AnEmptyRiffKeepsTimeAndInheritsNoVibrato)
{
    // No XML at all gives an empty riff.
    riffer.loadRiff (nullptr, ".lumo");
    set ("M-Vibrato"_param, 1.0f);
    set (Param::riffPlay, 1.0f);
    // One beat at 120, 480 ticks.
    play (22050);
    EXPECT_NEAR (riffer.currentTick(), 480, 1);
    // While the riff plays, the user's vibrato of 1 is not in force, although there is no lane
    // that says so.
    EXPECT_EQ (host.parameters().parameterValue ("M-Vibrato"_param), 0.0f);
}

TEST_F (RifferTest, LoopsAndIsEditedWhileItPlays)
{
    riffer.setLoopRange ({ 480, 960 });
    riffer.setLoopEnabled (true);
    set (Param::riffPlay, 1.0f);
    // A loop of one beat with a note at its start gives one note per beat. The run ends 100
    // samples early, before a fifth can begin.
    EXPECT_EQ (play (samplesPerBar - 100).size(), 4u);

    host.processor->setNonRealtime (false);
    // The only variables of this test that both threads write or read while the editing goes on.
    std::atomic<bool> done { false }, heard { false };
    std::thread audioThread ([&] {
        juce::AudioBuffer<float> audio (2, 256);
        juce::MidiBuffer midi;
        midi.ensureSize (4096);
        // Made on the audio thread and after the buffers, so that their own allocations don't
        // count.
        const AudioThreadGuard guard;
        // The output has to be cleared after each block, or it would go in again as input for the
        // next.
        for (; ! done; midi.clear())
        {
            host.processor->processBlock (audio, midi);
            // The note added below: fret 12 on the highest string, 64 + 12 = 76, on channel 1.
            for (const auto event : midi)
                heard = heard || (event.data[0] == 0x90 && event.data[1] == 76);
        }
        EXPECT_EQ (guard.getCount(), 0) << guard.describe();
    });

    const auto note = riffer.makeToneNoteOnString (600, 80, 5, 12);
    riffer.getRiff().addNote (note);
    // At least 100 edits, and then more until the new note has been heard, but no more than 20000,
    // so a lost note fails the test instead of hanging it.
    for (int i = 0; i < 100 || (! heard && i < 20000); ++i)
    {
        // The change is handed over as a function and not made directly, because the audio thread
        // is playing the riff meanwhile.
        riffer.getRiff().changeNote (note, [&] { note->end = 700 + i % 50; });
        riffer.setTempo (200.0f + (float) (i % 7));
        riffer.requestRegeneration (i % 2 == 0 ? RiffRegenerationFlag::notes : RiffRegenerationFlag::everything);
        // Lets the message thread do its part of the work between two edits.
        juce::MessageManager::getInstance()->runDispatchLoopUntil (1);
    }
    // The thread must have ended before the riff is changed further down and before its locals go.
    done = true;
    audioThread.join();
    EXPECT_TRUE (heard);

    riffer.setNumberOfMeasures (300);
    riffer.setLoopRange ({ 4000, 5000 });
    // The loop's end lies at 5000, and with no measures left it must go down to 0 with them.
    riffer.setNumberOfMeasures (0);
    EXPECT_EQ (riffer.getRiff().loopEnd, 0);
}

TEST_F (RifferTest, ALoopOverTheWholeRiffGoesOnHoweverTheRiffBecomesShorter)
{
    const auto loopAll = [this] {
        riffer.setLoopRange ({ 0, 1920 });
        riffer.setLoopEnabled (true);
    };
    // clang-format off
    const std::pair<std::function<void()>, int> cases[]
    {
        { [&] { loopAll(); riffer.setTimeSignature (3, 4); }, 1440 },
        { [&] { load (juce::String (riffText).replace ("<Riff", R"(<Riff loopMode="1" loopEnd="9999")")); }, 1920 },
        { [&]
        {
            loopAll();
            set ("R-Sync Toggle"_param, 1.0f);
            host.playHead.position.setTimeSignature (juce::AudioPlayHead::TimeSignature { 3, 4 });
        }, 1920 }        // a host's signature is none of the riff's business
    };
    // clang-format on

    for (const auto& [shorten, end] : cases)
    {
        load (riffText);
        // The loop's end follows the riff's: three beats of 480 give 1440, a written end of 9999
        // is cut to 1920, and the host's 3/4 changes nothing.
        shorten();
        EXPECT_EQ (std::pair (riffer.getRiff().loopStart, riffer.getRiff().loopEnd), std::pair (0, end));

        // Lets the instrument learn the host's time signature before the riff is rendered.
        play (512);
        riffer.finishRendering();
        set (Param::riffPlay, 1.0f);
        play (samplesPerBar + 8192);
        EXPECT_TRUE (host.parameters().parameterOn (Param::riffPlay));
        // The run is 2098 ticks long. After one round the place is 178 in a loop of 1920, and 658
        // in a loop of 1440.
        EXPECT_LT (riffer.currentTick(), 700);
        set (Param::riffPlay, 0.0f);
    }
}

TEST_F (RifferTest, AFasterHostLeavesTheRiffAsItWasWritten)
{
    // At 120 the 300 milliseconds are 288 ticks and fit into the block's 300. At 240 they are 576
    // and reach far beyond its written end.
    load (juce::String (riffText).replace (R"(StrumTime="60" Begin="1440" End="1900")",
                                           R"(StrumTime="300" Begin="1440" End="1740")"));
    const auto document = [this] { return riffer.createStateXml()->toString().toStdString(); };
    const auto before = document();

    set ("R-Sync Toggle"_param, 1.0f);
    host.playHead.position.setBpm (240.0);
    // A block has to be played for the riff to take over the host's tempo.
    play (512);
    riffer.finishRendering();
    // Changes that might reach the document by way of the message thread get their chance to do
    // so.
    juce::MessageManager::getInstance()->runDispatchLoopUntil (20);
    EXPECT_EQ (document(), before);

    const auto& block = *riffer.getRiff().getStrumBlocks().front();
    EXPECT_EQ (riffer.getTempo(), 240.0f);
    EXPECT_EQ (block.getNotes().back()->begin, 1440 + 576) << "its last string is struck at the host's tempo";
    // The last string is struck behind the block's written end of 1740, and must still have a
    // length.
    EXPECT_GT (block.getNotes().back()->end, block.getNotes().back()->begin);
}

TEST_F (RifferTest, AStopReturnsIntoARiffThatHasBecomeShorter)
{
    riffer.setNumberOfMeasures (3);
    riffer.setLoopRange ({ 0, 5760 });
    riffer.setLoopEnabled (true);
    // Sixty ticks before the loop's end. The 8192 samples are 178 ticks, so the loop begins again
    // and the place is about 118.
    riffer.locate (5700);
    riffer.finishRendering();
    set (Param::riffPlay, 1.0f);
    play (8192);
    ASSERT_LT (riffer.currentTick(), 480) << "the loop has begun again";

    riffer.setNumberOfMeasures (2);
    set (Param::riffPlay, 0.0f);
    play (512);
    // A stop goes back to where the playing began, here 5700. Two bars have 3840 ticks, so the
    // nearest place left is the last tick.
    EXPECT_EQ (riffer.currentTick(), 3839);
}

TEST_F (RifferTest, FollowsTheTunersHoweverTheyMove)
{
    const auto firstNote = [this] {
        // The order matters: the riff is rendered, then the message thread may react to the tuner,
        // and what it asks for is rendered in turn.
        riffer.finishRendering();
        riffer.finishLoading();                  // the message thread has its turn
        riffer.finishRendering();
        set (Param::riffPlay, 1.0f);
        const auto notes = play (2048);
        set (Param::riffPlay, 0.0f);
        play (512);
        return notes.empty() ? 0 : notes[0].second;
    };
    EXPECT_EQ (firstNote(), 43);

    // The lowest value the host can send, which puts the string two semitones down: 43 becomes 41.
    host.parameters()["Str 6 Tuner"_param].getHostParameter()->setValueNotifyingHost (0.0f);
    EXPECT_EQ (firstNote(), 41) << "automation";
    set ("Str 6 Tuner"_param, -1.0f);
    EXPECT_EQ (firstNote(), 42) << "a MIDI controller";
}

TEST_F (RifferTest, ASongRestoredOnAnotherThreadPlaysAtOnce)
{
    set ("R-Sync Host Playback Toggle"_param, 1.0f);
    set ("Str 6 Tuner"_param, -2.0f);
    juce::MemoryBlock song, again;
    host.processor->getStateInformation (song);
    set ("Str 6 Tuner"_param, 0.0f);
    // Empty, so that a strum found later can come only from the song.
    riffer.loadRiff (nullptr, ".lumo");

    // Restores and saves on a thread that is not the message thread, and waits for it. No message
    // has been dispatched when the next lines run.
    std::thread ([&] {
        host.processor->setStateInformation (song.getData(), (int) song.getSize());
        host.processor->getStateInformation (again);
    }).join();
    const auto hasStrum = [] (const juce::MemoryBlock& state) {
        return juce::AudioProcessor::getXmlFromBinary (state.getData(), (int) state.getSize())
                   ->getChildByName ("Riff")
                   ->getChildByName ("Strum")
            != nullptr;
    };
    EXPECT_TRUE (hasStrum (again)) << "saved again before the message thread has had a turn";
    // The string is two semitones down, so fret 3 gives 41 instead of 43.
    EXPECT_EQ (play (2048, 512, 0).at (0).second, 41) << "fret 3 of the string as it is tuned";

    // Waits for the riff of the message thread to become the song's, for about five seconds at
    // most.
    for (int i = 0; i < 1000 && riffer.getRiff().name != name; ++i)
        juce::MessageManager::getInstance()->runDispatchLoopUntil (5);
    EXPECT_EQ (riffer.getRiff().getStrumBlocks().size(), 1u);
    // Opening a song is no change to it, even if part of it arrives later.
    EXPECT_FALSE (host.parameters().isModified());
}

TEST_F (RifferTest, ASongRemembersWhoseTempoTheRiffFollows)
{
    constexpr int followsTempo = "R-Sync Toggle"_param, followsHost = "R-Sync Host Playback Toggle"_param;
    const auto isOn = [this] (int index) { return host.parameters().parameterOn (index); };
    juce::MemoryBlock song;

    for (const auto& [tempo, transport] : { std::pair { 1.0f, 0.0f }, { 0.0f, 0.0f }, { 1.0f, 1.0f } })
    {
        // The order matters: switching this one also moves the tempo switch, which is therefore
        // set after it.
        set (followsHost, transport);
        set (followsTempo, tempo);
        host.processor->getStateInformation (song);
        // Restores over both states of the other switch, so the result can't depend on what was
        // there.
        for (const float other : { 0.0f, 1.0f })
        {
            set (followsHost, other);
            EXPECT_EQ (isOn (followsTempo), other == 1.0f) << "it goes with a click on the other";
            // Set to the opposite of what was saved, so the song has to change it and can't just
            // find it right.
            set (followsTempo, 1.0f - tempo);
            host.processor->setStateInformation (song.getData(), (int) song.getSize());
            EXPECT_EQ (isOn (followsTempo), tempo == 1.0f) << transport << ", " << other;
            EXPECT_EQ (isOn (followsHost), transport == 1.0f);
        }
    }
}

TEST_F (RifferTest, AFailedSaveOrLoadLosesNothing)
{
    auto& riff = riffer.getRiff();
    const auto folder = getAppInfo().getRiffFolder(), file = folder.getChildFile ("a.lumo");
    riffer.setNumberOfMeasures (2);
    // There is no such folder, so nothing can be written. The riff must still count as unsaved,
    // and the song as changed.
    EXPECT_FALSE (riffer.saveRiffFile (folder.getChildFile ("missing/a.lumo")));
    EXPECT_FALSE (riff.isSaved());
    EXPECT_TRUE (host.parameters().isModified());

    folder.createDirectory();
    // XML, but not a riff, so loading refuses it and leaves the riff alone. Its rating is still
    // found in the file after the riff has been saved over it.
    file.replaceWithText ("<Other Rating='4'/>");
    EXPECT_FALSE (riffer.loadRiffFile (file));
    EXPECT_TRUE (riffer.saveRiffFile (file));
    EXPECT_TRUE (riff.isSaved());
    EXPECT_TRUE (riffer.loadRiffFile (file));
    // The rating of 4 from the old file, and the two bars that the refused load must not have
    // touched.
    EXPECT_EQ ((std::array { riff.rating, riff.getMeasures() }), (std::array { 4, 2 }));
}

TEST_F (RifferTest, ExportsMidiWithoutHavingPlayed)
{
    riffer.setTimeSignature (6, 8);
    riffer.setExportMode (RiffExport::stringChannels);
    const juce::File file (riffer.exportToFile (QvRiffer::midiFile));
    EXPECT_EQ (file.getFileName(), name + ".mid");

    juce::MidiFile midi;
    ASSERT_TRUE (midi.readFrom (*file.createInputStream()));
    const auto& track = *midi.getTrack (0);
    // Half a second for a quarter note is the tempo of 120, which doesn't depend on the 6/8 bar.
    EXPECT_EQ (track.getEventPointer (0)->message.getTempoSecondsPerQuarterNote(), 0.5);
    std::map<int, int> channels;
    for (const auto* event : track)
        if (event->message.isNoteOn())
            channels[event->message.getNoteNumber()] = event->message.getChannel();
    // Fret 3 on the lowest string, the one with ID 6, goes to channel 6.
    EXPECT_EQ (channels[43], 6);
    EXPECT_FALSE (channels.contains (31));
    // A kind of export that doesn't exist gives no file name.
    EXPECT_EQ (riffer.exportToFile (2), "");
}

TEST_F (RifferTest, AnExportedRiffComesBackAsItWasFingered)
{
    constexpr int sustain = RiffArticulation::sustain, palmMute = RiffArticulation::palmMute,
                  slideIn = RiffArticulation::slideIn, slideGuitar = RiffArticulation::slideGuitar,
                  pinchHarmonic = RiffArticulation::pinchHarmonic;
    // What a note should be after the way out to MIDI and back. Strings count from 0, the lowest.
    // Notes with a legato last 20 ticks into the next one.
    struct Note
    {
        int string, fret, articulation, legato, begin, end;
    };
    // clang-format off
    const Note notes[]
    {
        { 0, 3, palmMute, 0, 0, 200 },           { 0, 10, palmMute, 0, 240, 480 },   { 1, 12, sustain, 0, 480, 960 },
        { 2, 12, sustain, 0, 480, 960 },         { 3, 5, sustain, 2, 960, 1220 },    { 3, 7, sustain, 1, 1200, 1460 },
        { 3, 9, sustain, 0, 1440, 1680 },        { 4, 8, slideIn, 0, 1680, 1920 },   { 4, 5, sustain, 0, 1920, 2160 },
        { 2, 2, pinchHarmonic, 0, 2160, 2400 },  { 5, 0, slideGuitar, 0, 2400, 2640 },
        { 1, 5, sustain, 1, 2640, 2900 },        { 1, 7, sustain, 0, 2880, 3120 },   { 1, 3, sustain, 2, 3120, 3380 },
        { 1, 5, sustain, 0, 3360, 3600 },        { 1, 5, sustain, 0, 3600, 4000 }
    };
    // clang-format on

    auto& commands = riffer.getEditCommands();
    auto& riff = riffer.getRiff();
    commands.clearRiff();
    riffer.setNumberOfMeasures (3);
    // Three bars of 6/8 have 4320 ticks, enough for the last note's end at 4000.
    riffer.setTimeSignature (6, 8);
    riffer.setTempo (90.0f);
    for (const auto& n : notes)
    {
        const auto note = riffer.makeToneNoteOnString (n.begin, 90, n.string, n.fret);
        std::tie (note->articulation, note->legato, note->end) = std::tie (n.articulation, n.legato, n.end);
        commands.addNote (note);
    }
    // These two lie in lanes of their own, so they are counted apart from the notes on the
    // strings.
    commands.addNotes ({ riffer.makeFXNote (80, 9, 100, 300), riffer.makeLegatoNote (0, 80, 3800, 3900) });

    const juce::File file (riffer.exportToFile (QvRiffer::midiFile));
    commands.newRiff ({});
    // Away from the start, so that the return to 0 after loading can be seen.
    riffer.locate (960);
    ASSERT_TRUE (commands.loadRiffFromMidiFile (file));
    EXPECT_EQ (riffer.currentTick(), 0);
    EXPECT_NEAR (riffer.getTempo(), 90.0f, 0.001f);
    EXPECT_EQ (std::tuple (riffer.getTimeSignatureText(), riff.getMeasures()), std::tuple ("6/8", 3));
    EXPECT_TRUE (riff.getLane (RiffLane::fx).getNotes().size() == 1
                 && riff.getLane (RiffLane::legato).getNotes().size() == 1);

    auto back = riff.collectNotes (true, false);
    // Stable, because two notes begin at 480 and have to stay in the order they were collected in,
    // which is that of the table.
    std::ranges::stable_sort (back, {}, &QvRiffNote::begin);
    ASSERT_EQ (back.size(), std::size (notes));
    for (size_t i = 0; i < back.size(); ++i)
    {
        const auto& n = notes[i];
        const auto& b = *back[i]->asToneNote();
        EXPECT_EQ ((std::array<int, 4> { b.string, b.fret, b.articulation, b.legato }),
                   (std::array { n.string, n.fret, n.articulation, n.legato }))
            << n.begin;
        EXPECT_NEAR (b.begin, n.begin, 3);       // the key switches take their ticks
        EXPECT_NEAR (b.end, n.end, 3);
    }
}

TEST_F (RifferTest, UndoingASettingBringsBackAllThatFollowedIt)
{
    auto& commands = riffer.getEditCommands();
    // The commands get the setting itself as a function, to be called with the new value and again
    // with the old one when undone.
    const auto bars = [this] (int count) { riffer.setNumberOfMeasures (count); };
    const auto tempo = [this] (float bpm) { riffer.setTempo (bpm); };
    const auto tuner = [this] (int value) { set (Param::tuner + 2, (float) value); };
    const auto signature = [this] (int beats, int unit) { riffer.setTimeSignature (beats, unit); };
    const auto state = [this] { return riffer.createStateXml()->toString().toStdString(); };

    bars (4);
    // Ends with the fourth bar, so that fewer bars must shorten it and an undo must bring it back.
    riffer.setLoopRange ({ 1920, 7680 });
    commands.setStrumBlockProperty (riffer.getRiff().getStrumBlocks().front(), RiffPropertyId::strumEnd, 1510);
    // Forgets what has led here, so that position 0 of the history is the first of the states.
    commands.clearUndoHistory();

    // clang-format off
    const std::function<void()> edits[]
    {
        [&] { commands.changeTempo (200.0, tempo); commands.changeTempo (300.0, tempo); },
        [&] { for (const int count : { 2, 1, 5 }) commands.changeMeasures (count, bars); },
        [&] { commands.changeTimeSignature (7, 8, signature); },
        [&] { commands.changeTuning (2, 0, -2, tuner); },
        [&] { commands.transposeRiffKey (0, 21); },
        [&] { commands.timeStretch (1, 2); },
        [&] { commands.changeTempo (299.0, tempo); },
        [&] { commands.clearRiff(); },
        [&] { commands.newRiff ({}); }
    };
    // clang-format on

    std::vector states { state() };
    for (const auto& edit : edits)
    {
        // One transaction for each edit, even where an edit changes the same setting two or three
        // times.
        commands.beginTransaction ("Edit", true);
        edit();
        states.push_back (state());
    }
    ASSERT_EQ (commands.getNumTransactions(), std::ssize (edits));

    // After an undo the position tells how many transactions are still done, and the state noted
    // after that many must be back. The first undo of the nine compares with states[8].
    while (commands.undo())
        EXPECT_EQ (state(), states[(size_t) commands.getHistoryPosition()]) << commands.getHistoryPosition();
    // Four bars of 1920 ticks, as before the first edit.
    EXPECT_EQ (std::tuple (riffer.getTempo(), riffer.getLengthInTicks()), std::tuple (120.0f, 7680));
    while (commands.redo())
        EXPECT_EQ (state(), states[(size_t) commands.getHistoryPosition()]) << commands.getHistoryPosition();
}

TEST_F (RifferTest, TheSoundFileIsTheRiffAsItPlays)
{
    // The rest is long enough for the amplifier to fall asleep.
    load (juce::String (riffText)
              .replace (R"(Measures="1")", R"(Measures="4")")
              .replace ("<cc-Bend>", R"(<Strum StrumTime="60" Begin="6720" End="7600"/><cc-Bend>)"));
    // Eighty windows of a tenth of a second.
    constexpr int length = 4 * samplesPerBar, window = 4410;
    for (const auto index : { "FX-Bypassed"_param, "FX-Reverb-Toggle"_param, "FX-Delay-Toggle"_param,
                              "R-Sync Host Playback Toggle"_param })
        set (index, 1.0f);
    // The mode here and the strum switch below are the user's. The export needs neither and must
    // leave both as they were.
    set (Param::playMode, PlayMode::keyboard);

    // The very first noise of each kind fades in. What still rings afterwards is no part of the file.
    play (samplesPerBar + window, 512, 0);
    play (512);
    set (Param::strumToggle, 1.0f);

    const juce::File file (riffer.exportToFile (QvRiffer::soundFile));
    EXPECT_EQ (host.parameters().parameterInt (Param::playMode), 1);
    EXPECT_TRUE (host.parameters().parameterOn (Param::strumToggle));
    EXPECT_FALSE (host.processor->isSuspended());

    juce::AudioBuffer<float> exported (2, length);
    {
        // The reader takes over the stream, and must be gone before the file is deleted; the
        // braces see to that.
        const std::unique_ptr<juce::AudioFormatReader> reader (
            juce::WavAudioFormat().createReaderFor (file.createInputStream().release(), true));
        ASSERT_NE (reader, nullptr);
        EXPECT_EQ (reader->lengthInSamples, length + 1);
        reader->read (&exported, 0, length, 0, true, true);
    }
    file.deleteFile();
    // Window 70 begins at sample 308700, which is tick 6720, where the late strum begins after the
    // long rest.
    EXPECT_GT (exported.getRMSLevel (0, 70 * window, window), 0.01f);

    // Sample by sample, from an instrument at rest. With the host: the riff's own clock may round to the next sample.
    play (samplesPerBar);
    auto& position = host.playHead.position;
    position.setIsPlaying (true);
    for (int start = 0; start < length; start += window)
    {
        position.setTimeInSamples (start);
        position.setPpqPosition (4.0 * start / samplesPerBar);
        auto live = host.render (window);
        float* channel = live.data();
        // Refers to the samples of live without copying them, so the subtraction happens in place.
        juce::AudioBuffer<float> difference (&channel, 1, window);
        difference.addFrom (0, 0, exported, 0, start, window, -1.0f);
        // What is left may have a thousandth of the exported level. The small constant lets silent
        // windows pass.
        EXPECT_LT (difference.getRMSLevel (0, 0, window), 0.001f * exported.getRMSLevel (0, start, window) + 1.0e-6f)
            << start;
    }
}

TEST_F (RifferTest, ARiffGoesOnWithItsHostAfterAnExport)
{
    set ("R-Sync Host Playback Toggle"_param, 1.0f);
    play (4096, 512, 0);
    EXPECT_TRUE (juce::File (riffer.exportToFile (QvRiffer::soundFile)).deleteFile());
    // From just before the third note: that one and the four strings of the strum, none of them
    // lost through the export.
    EXPECT_EQ (play (samplesPerBar / 2, 512, 44000).size(), 5u);
}

TEST_F (RifferTest, WhenTheHostSwitchesTheInstrumentOffOnlyWhatFollowsItGoesOn)
{
    juce::AudioBuffer<float> audio (2, 512);
    juce::MidiBuffer nothing;
    for (const auto& [way, switchOff] :
         { std::pair<const char*, std::function<void()>> {
               "a bypass", [&] { host.processor->processBlockBypassed (audio, nothing); } },
           { "a pause", [&] { host.processor->reset(); } },
           { "off", [&] { host.prepare (44100.0, 512); } } })
    {
        SCOPED_TRACE (way);
        set ("R-Sync Host Playback Toggle"_param, 1.0f);
        play (4096, 512, 0);
        switchOff();
        // The host says where it is, so the riff can go on: one note and a strum of four.
        EXPECT_EQ (play (samplesPerBar / 2, 512, 44000).size(), 5u);
        play (512);
        EXPECT_TRUE (sounding.empty());

        set ("R-Sync Host Playback Toggle"_param, 0.0f);
        for (const auto player : { Param::riffPlay, Param::sequencerPlay })
        {
            set (player, 1.0f);
            EXPECT_FALSE (play (samplesPerBar / 2).empty());
            switchOff();
            // On its own clock nobody asks for the rest, so the player must be silent and its
            // switch off.
            EXPECT_TRUE (play (samplesPerBar).empty());
            EXPECT_FALSE (host.parameters().parameterOn (player));
        }
        // Off again before the next way is tried.
        set (Param::strumToggle, 0.0f);
    }
}

TEST_F (RifferTest, AHostThatSwitchesOffAndOnDuringAnExportLeavesItUntouched)
{
    for (const auto index : { "FX-Bypassed"_param, "FX-Reverb-Toggle"_param, "FX-Delay-Toggle"_param })
        set (index, 1.0f);
    // The replaced value is the first point of the bend lane.
    load (juce::String (riffText).replace ("value=\"50\"", "value=\"100\"")); // far enough for the wheel to be heard

    juce::AudioBuffer<float> audio (2, 512);
    juce::MidiBuffer nothing;
    for (const double rate : { 44100.0, 96000.0 })
    {
        // Exports the riff, calls the given function from within the export, and returns the bytes
        // of the file. Answering false lets the export go on.
        const auto disturb = [&] (const std::function<void()>& switchOffAndOn) {
            host.processor->setNonRealtime (false);
            host.prepare (rate, 512);
            juce::MemoryBlock sound;
            const juce::TemporaryFile file (".wav");
            EXPECT_TRUE (riffer.exportSound (file.getFile(), [&] {
                switchOffAndOn();
                return false;
            }));
            file.getFile().loadFileAsData (sound);
            return sound;
        };

        const auto untouched = disturb ([] {});
        // What a host does to switch off and on: it resets, releases, and prepares again, perhaps
        // offline or with another block size.
        const auto again = [&] (bool isOffline, int blockSize) {
            host.processor->reset();
            host.processor->releaseResources();
            host.processor->setNonRealtime (isOffline);
            host.prepare (rate, blockSize);
        };
        // Two undisturbed exports must be equal to the last byte, or the comparisons that follow
        // would say nothing.
        EXPECT_TRUE (disturb ([] {}) == untouched) << rate;
        EXPECT_TRUE (disturb ([&] { again (false, 512); }) == untouched) << rate;
        EXPECT_TRUE (disturb ([&] { again (false, 4096); }) == untouched) << rate << ", longer blocks";
        EXPECT_TRUE (disturb ([&] { again (true, 512); }) == untouched) << rate << ", a bounce";
        host.processor->processBlockBypassed (audio, nothing);
        EXPECT_TRUE (disturb ([] {}) == untouched) << rate << ", bypassed";
    }
}

TEST_F (RifferTest, AnExportFailsWhenTheHostChangesItsRate)
{
    const juce::TemporaryFile file (".wav");
    EXPECT_FALSE (riffer.exportSound (file.getFile(), [this] {
        // The answer is false here as well, so it is the new rate that makes the export fail. No
        // half-written file may remain.
        host.processor->prepareToPlay (96000.0, 512);
        return false;
    }));
    EXPECT_FALSE (file.getFile().exists());
}

TEST_F (RifferTest, PreviewsSoundAndEnd)
{
    auto& previews = riffer.getPreviews();
    for (const bool strumMode : { false, true }) // whose keys would choose chords
    {
        set (Param::strumToggle, strumMode ? 1.0f : 0.0f);
        previews.auditionChord (ChordShape (4, 0));
        EXPECT_TRUE (previews.isChordAuditionPlaying());
        // Two bars are long enough for the chord to end without being stopped.
        EXPECT_EQ (play (2 * samplesPerBar).size(), 6u);
        EXPECT_FALSE (previews.isChordAuditionPlaying());

        // Three clicks in a row give one strum of four strings, not three of them.
        for (int click = 0; click < 3; ++click)
            previews.auditionStrumBlock (*riffer.getRiff().getStrumBlocks().at (0), true);
        EXPECT_EQ (play (samplesPerBar / 2).size(), 4u);
        EXPECT_TRUE (sounding.empty());
        // The preview of a chord is not a choice of a chord.
        EXPECT_EQ (host.parameters().parameterInt (Param::chordIndex), 0);
    }
}

TEST_F (RifferTest, WhatAPreviewBorrowsGoesBackToWhoHadIt)
{
    load (R"(<Riff Ver="2.1" Measures="4" Time-Signature="4/4">
        <String ID="6"><Note Velocity="90" Begin="0" End="7000" Fret="3" Articulation="PM"/></String>
        <cc-64.Hold><p tick="0" value="0"/><p tick="7000" value="127"/></cc-64.Hold></Riff>)");
    riffer.finishLoading();
    // The user's articulation is set before anything plays, and differs from the riff's palm mute
    // and the preview's sustain.
    host.render (512, host.noteOn (KeySwitch::naturalHarmonic));
    set (Param::playMode, PlayMode::solo);

    // The three things that all want to set, read in one go: articulation, hold pedal and play
    // mode.
    const auto state = [this] {
        const auto& parameters = host.parameters();
        return std::tuple (parameters.performance.articulationMode.load(), parameters.parameterOn (Param::holdPedal),
                           parameters.parameterInt (Param::playMode));
    };
    // Each of the three owners has a combination that no other has, so the state tells whose
    // settings are in force.
    const std::tuple usersOwn (ArticulationMode::NaturalHarmonic, false, 2),
        riffs (ArticulationMode::PalmMute, false, 0), preview (ArticulationMode::Sustain, true, 0);

    // Whoever began first may also be the first to leave.
    set (Param::riffPlay, 1.0f);
    play (5000);
    EXPECT_EQ (state(), riffs);
    riffer.getPreviews().auditionChord (ChordShape (4, 0));
    play (5000);
    EXPECT_EQ (state(), preview);
    // The preview came last and leaves first: the riff's settings return, not the user's.
    riffer.getPreviews().stopChordAudition();
    play (5000);
    EXPECT_EQ (state(), riffs);

    riffer.getPreviews().auditionChord (ChordShape (4, 0));
    play (5000);
    // Now the riff leaves first. The preview must keep what it has, and when it ends the user's
    // settings must return, not those of the riff that is gone.
    set (Param::riffPlay, 0.0f);
    play (5000);
    EXPECT_EQ (state(), preview);
    riffer.getPreviews().stopChordAudition();
    play (5000);
    EXPECT_EQ (state(), usersOwn);
}

TEST_F (RifferTest, TheMetronomeSlapsTheBackbeat)
{
    set ("R-Metronome"_param, 1.0f);
    for (const auto& [numerator, expected] : { std::pair { 4, ".x.x.x" }, { 3, "x..x.." }, { 5, ".x.x.." } })
    {
        riffer.setTimeSignature (numerator, 4);
        std::string beats;
        // Six beats reach into the second bar or beyond it. In 5/4 the beats 1 and 3, counted from
        // 0, are struck, and the sixth is the silent first beat of the next bar.
        for (int beat = 0; beat < 6; ++beat)
            beats += riffer.isMetronomeTick (beat * 480) ? 'x' : '.';
        EXPECT_EQ (beats, expected);
    }
}

}
