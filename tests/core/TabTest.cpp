/*
 * Plays written scores through the whole instrument and checks which notes start and when, what
 * happens to the user's settings, and what a saved song brings back. Scores go to a temporary file
 * and are loaded from there; switches and messages are then set between blocks, and the notes are
 * read from the MIDI that the processor puts out. Most effects of a switch show only after a block
 * has been processed, which is why so many tests play a single one after setting it. The last test
 * changes songs and tracks from a second thread while the audio goes on.
 */
#include "performance/control/GuitarTables.h"
#include "support/AudioThreadGuard.h"
#include "support/InstalledInstrument.h"
#include "support/ScoreWriter.h"

#include <thread>

namespace norx
{

/** Tabs, played by the whole instrument. The host's tempo is 120: a quarter note lasts 22050 samples. */
class TabInInstrument : public testing::Test, protected InstalledInstrument
{
protected:
    using Score = ScoreWriter;
    using Notes = std::vector<std::pair<int, int>>;      // hundredths of a second, key
    // A hundredth of a second at 44100 Hz, so one block is one unit of time in the expected notes,
    // and a quarter note at 120 takes 50 blocks.
    static constexpr int blockSize = 441;

    TabInInstrument() : InstalledInstrument (endlessGuitar())
    {
        // The tests see notes only through the outgoing MIDI, so without this play() would return
        // nothing.
        instrument.sendsMidi = true;
        set ("AMP-Enabled"_param, 0.0f);
        set ("FX-Bypassed"_param, 0.0f);
        playHead.position.setBpm (120.0);
        // Room is reserved up front, and clearing a MidiBuffer keeps it, so notes written during a
        // block needn't allocate under the guard.
        midi.ensureSize (8192);
    }

    void set (int index, float value) { parameters().setParameterValue (index, value, true); }
    // A failed assertion returns from this function only; the test that called it goes on.
    void load (const Score& score) { ASSERT_TRUE (instrument.tabPlayer.loadTabFile (score.write (file))); }

    void post (ControlMessage::Type type)
    {
        ControlMessage message;
        message.type = type;
        instrument.controller.postControlMessage (message);
    }

    /** Returns the notes that were started; the host's position moves on if it plays. */
    Notes play (int hundredths)
    {
        Notes notes;
        for (int block = 0; block < hundredths; ++block)
        {
            midi.clear();
            {
                AudioThreadGuard guard;
                processor->processBlock (audio, midi);
                // What the guard counts is a failure only in real time. Offline rendering may do
                // such things, so a test that wants the check has to switch the processor over
                // first.
                if (const auto count = guard.getCount(); count != 0 && ! processor->isNonRealtime())
                    ADD_FAILURE() << guard.describe();
            }
            // Keys below 38 are left out; no test expects a note that deep. Adding 5 samples
            // forgives a note that comes slightly early: at sample 436 or later it counts for the
            // next hundredth, so a start one sample before block 25 is still reported as 25.
            for (const auto event : midi)
                if (const auto m = event.getMessage(); m.isNoteOn() && m.getNoteNumber() >= 38)
                    notes.emplace_back (block + (event.samplePosition + 5) / blockSize, m.getNoteNumber());

            if (auto& position = playHead.position; position.getIsPlaying())
                position.setPpqPosition (*position.getPpqPosition() + 0.02);
        }
        return notes;
    }

    Instrument& instrument = processor->getInstrument();
    juce::TemporaryFile file { ".gp" };
    juce::AudioBuffer<float> audio { 2, blockSize };
    juce::MidiBuffer midi;
};

// At 240 a quarter note lasts 25 hundredths, although the host's tempo is 120, because sync is
// off. The bar ends at 100, so the first 90 blocks hold all four notes and the next 100 run past
// the end, where the switch, the tuner and the voices must have been cleared up.
TEST_F (TabInInstrument, PlaysAtItsOwnTempoAndStopsAtItsEnd)
{
    load ({ .bars = { Score::quarters (0) }, .tempo = 240, .tuning = "38 45 50 55 59 64" });
    set ("T-Sync Toggle"_param, 0.0f);
    post (ControlMessage::Type::TabPlayOn);
    EXPECT_EQ (play (90), (Notes { { 0, 38 }, { 25, 39 }, { 50, 40 }, { 75, 41 } }));
    EXPECT_GT (audio.getMagnitude (0, blockSize), 0.0f);

    EXPECT_EQ (play (100), Notes());
    EXPECT_FALSE (parameters().parameterOn (Param::tabPlay));
    EXPECT_EQ (parameters().parameterInt (Param::tuner), 0);
    EXPECT_EQ (instrument.engine.getActiveVoiceCount(), 0);

    set (Param::tabPlay, 1.0f);
    // The stop is posted before any block has seen the start, and it must win: not even the first
    // note may sound.
    post (ControlMessage::Type::TabPlayOff);
    EXPECT_EQ (play (30), Notes());
}

// The deepest string that is heard is 38. Dropped C begins at 36, so all its strings go up by 2:
// 36 43 48 becomes 38 45 50, and the intervals stay. Open A has a capo at 1 and sounds a semitone
// above its written strings.
TEST_F (TabInInstrument, SoundsInItsOwnTuningAndSoDoesTheRiffThatItBecomes)
{
    // The open strings as they are written, and as they sound: what is too deep keeps its intervals.
    // clang-format off
    const struct { const char* tuning; std::vector<int> heard; int capo = 0; } cases[]
    {
        { "38 45 50 55 59 64", { 38, 45, 50, 55, 59, 64 } },        // dropped D
        { "38 43 48 53 57 62", { 38, 43, 48, 53, 57, 62 } },
        { "40 47 52 56 59 64", { 40, 47, 52, 56, 59, 64 } },        // open E
        { "40 45 52 57 61 64", { 41, 46, 53, 58, 62, 65 }, 1 },     // open A
        { "36 43 48 53 57 62", { 38, 45, 50, 55, 59, 64 } },        // dropped C
        { "36 43 48 55 60 64", { 38, 45, 50, 57, 62, 66 } }         // open C
    };
    // clang-format on

    auto& riffer = instrument.riffer;
    const auto playThrough = [&] (int player) {
        std::vector<int> keys;
        set (player, 1.0f);
        // Six eighths at 120 take 25 hundredths each and end at 150, so 160 blocks hold the whole
        // bar.
        for (const auto& [time, key] : play (160))
            keys.push_back (key);
        set (player, 0.0f);
        // One block with the switch off lets the player stop before the next one starts.
        play (1);
        return keys;
    };

    for (const auto& [tuning, heard, capo] : cases)
    {
        SCOPED_TRACE (tuning);
        Score::Bar bar;
        for (int string = 0; string < numStrings; ++string)
            bar.beats.push_back ({ { { string, 0 } }, "Eighth" });
        load ({ .bars = { bar }, .capo = capo, .tuning = tuning });
        EXPECT_EQ (playThrough (Param::tabPlay), heard);

        // The riff is made from the tab's notes, and the tuning is handed over separately, by
        // setting the user's own tuner to the pegs of the track.
        const auto pegs = TabTuning (instrument.tabPlayer.getPlace().getTrack()).pegs;
        for (int string = 0; string < numStrings; ++string)
            set (Param::tuner + string, (float) pegs[(size_t) string]);
        ASSERT_TRUE (
            riffer.getEditCommands().loadRiffFromMidiFile ("Tab", instrument.tabPlayer.createMidiFile().value()));
        // The riff has to be rendered before it is played, or the comparison might run ahead of
        // it.
        riffer.finishRendering();
        EXPECT_EQ (playThrough (Param::riffPlay), heard);
    }
}

// The riff is loaded while the tab still holds the guitar in its deeper tuning, and that order is
// the point of the test. Fret 3 on the lowest string gives 43 in standard tuning, 40 + 3; with the
// tab's 38 it would come out as 41.
TEST_F (TabInInstrument, ItsTuningDoesNotGetIntoTheRiff)
{
    load ({ .bars = { Score::quarters (0) }, .tuning = "38 43 48 53 57 62" });
    set (Param::tabPlay, 1.0f);
    ASSERT_EQ (play (10), (Notes { { 0, 38 } }));

    const auto riff = juce::parseXML (R"(<Riff Ver="2.1" Time-Signature="4/4">
        <String ID="6"><Note Velocity="90" Begin="0" End="400" Fret="3"/></String></Riff>)");
    instrument.riffer.loadRiff (riff.get(), ".lumo");
    instrument.riffer.finishRendering();
    set (Param::tabPlay, 0.0f);
    play (1);

    set (Param::riffPlay, 1.0f);
    EXPECT_EQ (play (10), (Notes { { 0, 43 } }));
}

// While a tab plays, it uses its own values for bend, vibrato, tuner, play mode and articulation.
// Each row stops it in a different way, and afterwards the user's values must be back. The row
// with the end relies on the length of the bar: 60 blocks have gone by, 200 more pass the end at
// 200.
TEST_F (TabInInstrument, WhateverStopsItTheUsersSettingsAreBack)
{
    constexpr int vibrato = "M-Vibrato"_param, bendRange = "Bend Range"_param;
    const std::pair<int, float> usersOwn[] { { Param::pitchBend, 0.3f },
                                             { vibrato, 0.2f },
                                             { bendRange, 5.0f },
                                             { Param::tuner, -1.0f },
                                             { Param::playMode, 2.0f } };
    load ({ .bars = { Score::quarters (0) }, .tuning = "38 45 50 55 59 64" });
    render (512, noteOn (KeySwitch::palmMute));
    // A reference, so the checks below read the articulation as it is at that moment.
    const auto& articulation = parameters().performance.articulationMode;

    // clang-format off
    const std::pair<const char*, std::function<void()>> cases[]
    {
        { "the switch", [&] { set (Param::tabPlay, 0.0f); play (1); } },
        { "the end", [&] { play (200); } },
        { "the host", [&] { playHead.position.setIsPlaying (true); playHead.position.setPpqPosition (0.0); play (1);
                            playHead.position.setIsPlaying (false); play (1); } },
        { "a riff", [&] { set (Param::riffPlay, 1.0f); play (2); set (Param::riffPlay, 0.0f); play (1); } },
        { "the switch during a bypass", [&]
          {
              processor->processBlockBypassed (audio, midi);
              set (Param::tabPlay, 0.0f);
              processor->processBlockBypassed (audio, midi);
          } }
    };
    // clang-format on
    for (const auto& [name, stop] : cases)
    {
        SCOPED_TRACE (name);
        // The settings are written anew for each row, since the one before has left the bend range
        // at 7.
        for (const auto& [index, value] : usersOwn)
            set (index, value);
        set (Param::tabPlay, 1.0f);
        play (60);
        for (const auto& [index, value] : usersOwn)
            EXPECT_NE (parameters().parameterValue (index), value) << index;
        EXPECT_EQ (articulation, ArticulationMode::Sustain);

        // A change that the user makes during the tab is kept: the bend range must end at 7, not
        // at the 5 from before the start.
        set (bendRange, 7.0f);
        stop();
        for (const auto& [index, value] : usersOwn)
            EXPECT_EQ (parameters().parameterValue (index), index == bendRange ? 7.0f : value) << index;
        EXPECT_EQ (articulation, ArticulationMode::PalmMute);
    }
}

TEST_F (TabInInstrument, AHeldWheelBendsAsFarAfterATabAsBefore)
{
    load ({ .bars = { Score::quarters (0) } });
    set (Param::pitchBend, 0.5f);
    const auto speedOfANote = [this] {
        instrument.engine.resetVoices();
        // Ten renders make 40960 samples, nearly a second. The speed is taken from the first
        // active voice, so nothing older may still be in the list.
        for (int i = 0; i < 10; ++i)             // what sounded has faded
            render (4096);
        render (512, noteOn (47));
        return instrument.engine.getActiveVoices()[0]->getLastSpeed();
    };
    const auto before = speedOfANote();
    set (Param::tabPlay, 1.0f);
    play (60);
    set (Param::tabPlay, 0.0f);
    play (1);
    // The wheel is held at 0.5 all the time, so an equal speed means that both the wheel and its
    // range are as they were.
    EXPECT_DOUBLE_EQ (speedOfANote(), before);
}

TEST_F (TabInInstrument, FollowsTheHostAlsoWhenItLoops)
{
    load ({ { Score::quarters (0), Score::quarters (4) } });
    set ("T-Playback Toggle"_param, 1.0f);
    playHead.position.setIsPlaying (true);

    for (int pass = 0; pass < 2; ++pass)
    {
        // Position 5 is the second quarter of the second bar, fret 5 on the lowest string: 40 + 5
        // = 45. In 70 blocks the host gets to 6.4, past the 46 at position 6 but not to the next
        // note at 7. The second pass then jumps back, as a loop in the host does.
        playHead.position.setPpqPosition (5.0);
        EXPECT_EQ (play (70), (Notes { { 0, 45 }, { 50, 46 } })) << pass;
    }
    // The host's stop also has to end the voices; the recordings would ring on by themselves.
    playHead.position.setIsPlaying (false);
    EXPECT_EQ (play (100), Notes());
    EXPECT_EQ (instrument.engine.getActiveVoiceCount(), 0);
}

TEST_F (TabInInstrument, IsKeptWithTheUsersSettingsInTheHostsSong)
{
    const auto path = Score { .bars = { Score::quarters (0) }, .numTracks = 20 }.write (file).getFullPathName();
    juce::XmlElement document ("PYR_STATE");
    document.createNewChildElement ("Tab-Path")->setAttribute ("Value", path);
    juce::MemoryBlock state;
    juce::AudioProcessor::copyXmlToBinary (document, state);
    processor->setStateInformation (state.getData(), (int) state.getSize());

    set ("T-Track Index"_param, 18.0f);
    set ("Bend Range"_param, 3.0f);
    set (Param::tabPlay, 1.0f);
    // Key 58 is the open lowest string, 40, raised by the track index, 18, so the key tells which
    // track is playing.
    EXPECT_EQ (play (10), (Notes { { 0, 58 } }));
    // The state is taken while the tab plays and uses its own bend range. What is saved must still
    // be the user's 3.
    processor->getStateInformation (state);

    InstalledInstrument other;
    other.processor->setStateInformation (state.getData(), (int) state.getSize());
    EXPECT_EQ (other.processor->getInstrument().tabPlayer.getPlace().trackIndex, 18);
    EXPECT_EQ (other.parameters().parameterInt ("Bend Range"_param), 3);
}

TEST_F (TabInInstrument, ASongWhoseTabIsAwayIsSilentUntilItIsBack)
{
    // The folder with the tab is moved to another name and back later, like a drive that is
    // unplugged for a while.
    const auto folder = juce::File::createTempFile (""), tab = folder.getChildFile ("Tabs/Mine.gp"),
               stick = folder.getChildFile ("Stick");
    tab.getParentDirectory().createDirectory();
    const Score score { .bars = { Score::quarters (0) }, .numTracks = 20 };
    ASSERT_TRUE (score.write (file).copyFileTo (tab));
    ASSERT_TRUE (instrument.tabPlayer.loadTabFile (tab));
    processor->getDocumentValues().setTabFile (tab);
    set ("T-Track Index"_param, 18.0f);
    juce::MemoryBlock song, saved;
    processor->getStateInformation (song);
    const auto restore = [] (InstalledInstrument& guitar, const juce::MemoryBlock& state) {
        guitar.processor->setStateInformation (state.getData(), (int) state.getSize());
    };

    // In a new guitar, and in one that has another tab.
    tab.getParentDirectory().moveFileTo (stick);
    load ({ .bars = { Score::quarters (0) } });
    for (const bool isNew : { false, true })
    {
        std::optional<InstalledInstrument> newGuitar;
        // The new guitar lives for one pass only. The fixture's own comes second, so it is the one
        // left with the absent tab for the silent playback below.
        auto& guitar = isNew ? newGuitar.emplace() : *this;
        restore (guitar, song);
        auto& player = guitar.processor->getInstrument().tabPlayer;
        EXPECT_FALSE (player.hasSong());
        EXPECT_EQ (player.exportToFile (0), "");
        guitar.processor->getStateInformation (saved);
        // Saving again must give the same bytes, so the path and track 18 survive a session in
        // which the tab couldn't be read.
        EXPECT_EQ (saved, song);
    }
    set (Param::tabPlay, 1.0f);
    EXPECT_EQ (play (30), Notes());
    set (Param::tabPlay, 0.0f);

    stick.moveFileTo (tab.getParentDirectory());
    // The document still knows the path, and the reload keeps the track that was chosen before the
    // file went away.
    EXPECT_TRUE (instrument.tabPlayer.reloadKeepingPosition (processor->getDocumentValues().getTabFile()));
    EXPECT_EQ (instrument.tabPlayer.getPlace().trackIndex, 18);
    restore (*this, saved);
    set (Param::tabPlay, 1.0f);
    EXPECT_EQ (play (10), (Notes { { 0, 58 } }));
    folder.deleteRecursively();
}

TEST_F (TabInInstrument, StartsWithTheWelcomeTab)
{
    const auto welcome = getAppInfo().getTabFolder().getChildFile ("Welcome to Guitar Tab Player.gp");
    ASSERT_TRUE (Score { { Score::quarters (0) } }.write (file).copyFileTo (welcome));
    {
        Norx3AudioProcessor looked, played;
        played.prepareToPlay (44100.0, 512);
        // Only preparing to play reads the file. Both instances know its path from the start, but
        // the one that was never prepared has no song.
        EXPECT_FALSE (looked.getInstrument().tabPlayer.hasSong()) << "a host's scan reads no tab";
        EXPECT_TRUE (played.getInstrument().tabPlayer.hasSong());
        for (auto* instance : { &looked, &played })
            EXPECT_EQ (instance->getDocumentValues().getTabFile(), welcome);

        // Every computer has its own.
        juce::XmlElement document ("PYR_STATE");
        document.createNewChildElement ("Tab-Path")
            ->setAttribute ("Value", "C:\\Users\\Ann\\Documents\\Vantrel\\Tabs\\Guitar\\" + welcome.getFileName());
        juce::MemoryBlock state;
        juce::AudioProcessor::copyXmlToBinary (document, state);
        looked.setStateInformation (state.getData(), (int) state.getSize());
        // The folder in the state belongs to another computer, yet the tab is found. This instance
        // had no song before, so the state alone has brought it in.
        EXPECT_TRUE (looked.getInstrument().tabPlayer.hasSong());

        // A sound brings the tab that it was saved with.
        looked.getDocumentValues().setTabFile (file.getFile());
        const auto sound = getAppInfo().getPresetFolder().getChildFile ("Mine.norxstate");
        auto& sounds = played.getPresetLibraries().get (PresetKind::Global);
        PresetRecord record;
        record.file = sound;
        EXPECT_TRUE (sounds.save (record));
        EXPECT_TRUE (looked.getPresetLibraries().get (PresetKind::Global).loadPresetFile (sound));
        EXPECT_EQ (looked.getDocumentValues().getTabFile(), welcome);
        sound.deleteFile();
    }
    // The processors are gone by now, as their scope has ended, so neither still uses the file.
    welcome.deleteFile();
}

TEST_F (TabInInstrument, SongsTracksAndPositionsChangeWhileItPlays)
{
    const Score::Beat stroke { { { 0, 3 }, { 1, 2 }, { 2, 0, {}, "<LetRing/>" } }, "32nd", "<Arpeggio>Up</Arpeggio>" };
    const Score::Beat bend {
        { { 3, 7, Score::property ("Bended", "Enable") + Score::property ("BendDestinationValue", "Float", 100) },
          { 4, 5, Score::property ("HopoOrigin", "Enable") } },
        "32nd",
        "<Tremolo>1/8</Tremolo>"
    };
    const Score score { .bars = { { { stroke, bend, bend } }, { { bend, stroke } } }, .numTracks = 3 };
    load (score);
    set ("T-Loop Toggle"_param, 1.0f);
    set (Param::tabPlay, 1.0f);
    play (1);
    // From here on the guard's count matters: the audio thread must do nothing forbidden while the
    // other thread loads and switches.
    processor->setNonRealtime (false);

    std::atomic<int> blocks { 0 };
    std::thread user ([&] {
        for (int turn = 0; turn < 40; ++turn)
        {
            // A turn comes every 12 blocks. The last one, 39, waits for block 468, so all 40 are
            // reached within the 500 and the thread can't wait forever.
            while (blocks < turn * 12)
                std::this_thread::yield();
            if (turn % 3 == 0)
                instrument.tabPlayer.loadTabFile (file.getFile());
            else if (turn % 3 == 1)
                set ("T-Track Index"_param, (float) (turn % 2 + 1));
            else
                post (ControlMessage::Type::TabToEnd);
            EXPECT_FALSE (instrument.tabPlayer.getPlace().getBeat().notes().empty());
        }
    });

    size_t numNotes = 0;
    for (; blocks < 500; ++blocks)
        numNotes += play (1).size();
    // The thread uses locals of this test, so it must be joined before they go. An assertion that
    // returned earlier would destroy a running thread and end the program.
    user.join();
    EXPECT_GT (numNotes, 50u);

    set (Param::tabPlay, 0.0f);
    processor->setNonRealtime (true);
    play (200);

    // A stop in mid-stroke may leave release noises, which end with their recordings: here that is never.
    for (const auto* voice : instrument.engine.getActiveVoices())
        EXPECT_TRUE (Group::isIn (voice->getZone()->config.groupId, Group::releaseNoise));
    EXPECT_EQ (parameters().parameterValue (Param::pitchBend), 0.0f);
}

}
