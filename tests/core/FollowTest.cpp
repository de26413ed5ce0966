/*
 * Checks that a tab sounds where the host's song is, whatever the block size, tempo, jumps or
 * loops. A test loads a score, then roll() or playBlock() places the play head for each block, has
 * the processor render it and collects the notes that begin. The state of play head and processor
 * carries over between calls, so two rolls without stop() between them look like one running song,
 * with a jump if the places don't join.
 */
#include "support/AudioThreadGuard.h"
#include "support/InstalledInstrument.h"
#include "support/ScoreWriter.h"

namespace norx
{

namespace
{
using Score = ScoreWriter;

/** Tabs beside a host's song: where they sound is the song's business, not that of its blocks, bars or history. */
struct FollowTest : testing::Test, protected InstalledInstrument
{
    using Notes = std::vector<std::pair<long, int>>;     // sample, key

    // At 120 beats a minute and 44100 Hz a quarter note lasts 22050 samples, which most expected
    // times rest on. The MIDI buffer gets its room here so that adding events needn't enlarge it
    // while the guard is watching.
    FollowTest() : InstalledInstrument (endlessGuitar())
    {
        instrument.sendsMidi = true;
        set ("AMP-Enabled"_param, 0.0f);
        set ("FX-Bypassed"_param, 0.0f);
        set ("T-Playback Toggle"_param, 1.0f);
        playHead.position.setBpm (120.0);
        processor->setNonRealtime (false);
        prepare (44100.0, audio.getNumSamples());
        sent.ensureSize (1 << 16);
    }

    void set (int index, float value) { parameters().setParameterValue (index, value, true); }
    void load (const Score& score) { ASSERT_TRUE (instrument.tabPlayer.loadTabFile (score.write (file))); }

    /** The song's next block begins at a place, in quarter notes. Adds the notes that begin in it, by samples. */
    void playBlock (double place, long sample, int length, Notes& notes, long done)
    {
        auto& position = playHead.position;
        position.setPpqPosition (place);
        position.setTimeInSamples (sample);
        sent.clear();
        {
            // Refers to the memory of audio without copying it, so length must not exceed its
            // 16384 samples.
            juce::AudioBuffer<float> block (audio.getArrayOfWritePointers(), audio.getNumChannels(), length);
            const AudioThreadGuard guard;
            processor->processBlock (block, sent);
            EXPECT_EQ (guard.getCount(), 0) << guard.describe();
        }
        // Fret 0 is expected as key 40, so lower notes are passed over. Adding done turns a place
        // in the block into one in the whole roll.
        for (const auto event : sent)
            if (const auto m = event.getMessage(); m.isNoteOn() && m.getNoteNumber() >= 40)
                notes.emplace_back (done + event.samplePosition, m.getNoteNumber());
    }

    /** The song rolls from a place. Returns the notes that begin, by samples from there. */
    Notes roll (double from, double quarters, int blockSize)
    {
        Notes notes;
        playHead.position.setIsPlaying (true);
        const auto length = std::lround (quarters * quarter);
        // The last block is shortened to end exactly at length: 1.6 quarters are 35280 samples, or
        // two blocks of 16384 and one of 2512.
        for (long done = 0; done < length; done += blockSize)
            playBlock (from + (double) done / quarter, std::lround (from * quarter) + done,
                       (int) std::min<long> (blockSize, length - done), notes, done);
        return notes;
    }

    void stop()
    {
        playHead.position.setIsPlaying (false);
        // The processor learns of the stop through a block, so one has to be rendered.
        render (512);
    }

    static constexpr double quarter = 22050.0;           // samples
    Instrument& instrument = processor->getInstrument();
    juce::TemporaryFile file { ".gp" };
    juce::AudioBuffer<float> audio { 2, 16384 };
    juce::MidiBuffer sent;
};
}

TEST_F (FollowTest, ATabSoundsAtTheSongsPlaceHoweverThatWasReached)
{
    // Cuts the four rising quarters of a bar to the beats asked for: bar (4, 3) has frets 4, 5 and
    // 6.
    const auto bar = [] (int fret, int beats, const juce::String& marks = {}, const juce::String& time = "4/4") {
        auto result = Score::quarters (fret, marks);
        result.beats.resize ((size_t) beats);
        result.time = time;
        return result;
    };
    const juce::String twice = "<Repeat start='true' end='true' count='2'/>";

    struct Tab
    {
        const char* name;
        std::vector<Score::Bar> bars;
        std::vector<int> frets;                          // one for each quarter note of the song
    };
    // clang-format off
    const Tab tabs[]
    {
        { "like the song",     { bar (0, 4), bar (4, 4), bar (8, 4) }, { 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11 } },
        { "with a bar of 3/4", { bar (0, 4), bar (4, 3, {}, "3/4"), bar (8, 4) }, { 0, 1, 2, 3, 4, 5, 6, 8, 9, 10, 11 } },
        { "with a pickup",     { bar (0, 1), bar (4, 4), bar (8, 4), bar (12, 2) }, { 0, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13 } },
        { "with a repeat",     { bar (0, 4, twice), bar (8, 4) }, { 0, 1, 2, 3, 0, 1, 2, 3, 8, 9, 10, 11 } }
    };
    const std::pair<int, int> blocksAndBeatsInBar[] { { 32, 4 }, { 441, 2 }, { 1024, 7 }, { 2048, 3 }, { 16384, 4 } };
    // clang-format on

    for (const auto& [name, bars, frets] : tabs)
    {
        load ({ bars });
        for (const auto& [blockSize, beatsInBar] : blocksAndBeatsInBar)
        {
            // What the host calls a bar is none of the tab's business.
            playHead.position.setTimeSignature (juce::AudioPlayHead::TimeSignature { beatsInBar, 4 });

            // The song starts at the first of these places, and jumps to each of the others.
            for (const auto& places : { std::vector { 0.0, 6.5, 1.25, 9.0 }, { 2.3, 3.999, 5.0, 5.0 }, { -0.5, 8.7 } })
            {
                // The first roll is a start, the later ones are jumps, once to the very same
                // place. From -0.5 the song begins half a quarter before the tab.
                for (const double from : places)
                {
                    SCOPED_TRACE (testing::Message() << name << ", blocks of " << blockSize << ", from " << from);
                    constexpr double length = 1.6;
                    Notes expected;
                    // From 6.5 the roll covers beats 7 and 8, due at samples 11025 and 33075. The
                    // 0.001 keeps a product that falls a hair short of a whole number from being
                    // cut to the one below.
                    for (int beat = 0; beat < (int) frets.size(); ++beat)
                        if (beat >= from && beat < from + length)
                            expected.emplace_back ((long) ((beat - from) * quarter + 0.001), 40 + frets[(size_t) beat]);
                    EXPECT_EQ (roll (from, length, blockSize), expected);
                }
                stop();
            }
        }
    }
}

TEST_F (FollowTest, ATabKeepsUpWithASongWhoseTempoChanges)
{
    load ({ { Score::quarters (0), Score::quarters (4), Score::quarters (8) } });
    for (const int blockSize : { 64, 1000, 16384 })
    {
        playHead.position.setIsPlaying (true);
        double place = 0.0;
        Notes notes, expected;
        for (int block = 0, done = 0; place < 11.5; ++block, done += blockSize)
        {
            // Tempos run from 90 to 185.9, and length is what the block covers in quarters. With
            // blocks of 16384 the first covers 0.557, and the second, at 103.7, reaches beat 1 at
            // its sample 11296, or 27680 in all.
            const double tempo = 90.0 + 13.7 * (block % 8), length = blockSize * tempo / 60.0 / 44100.0;
            // The number of notes expected so far is also the number of the next beat.
            while ((double) expected.size() < place + length && expected.size() < 12)
                expected.emplace_back (done + (long) (((double) expected.size() - place) / length * blockSize + 0.001),
                                       40 + (int) expected.size());
            playHead.position.setBpm (tempo);
            playBlock (place, done, blockSize, notes, done);
            place += length;
        }
        EXPECT_EQ (notes, expected) << blockSize;
        stop();
    }
}

TEST_F (FollowTest, ATabThatWasTurnedOffStaysOffUntilTheSongStartsAnew)
{
    load ({ { Score::quarters (0), Score::quarters (4) } });
    roll (0.0, 1.5, 512);
    set (Param::tabPlay, 0.0f);
    // Turned off by hand, the tab must not come back with a jump. A tab that merely reached its
    // end does, as the roll from 6.5 shows.
    EXPECT_EQ (roll (1.5, 2.0, 512), Notes());
    EXPECT_EQ (roll (1.5, 2.0, 512), Notes()) << "the song jumped back";

    set (Param::tabPlay, 1.0f);
    EXPECT_EQ (roll (3.5, 1.0, 512), (Notes { { 11025, 44 } })) << "by hand it joins, too";
    EXPECT_EQ (roll (4.5, 6.0, 512).size(), 3u);
    EXPECT_FALSE (parameters().parameterOn (Param::tabPlay)) << "it is over";
    EXPECT_EQ (roll (6.5, 1.0, 512), (Notes { { 11025, 47 } })) << "and joins when the song jumps back";

    instrument.riffer.loadRiff (nullptr, ".lumo");
    instrument.riffer.finishRendering();
    set (Param::riffPlay, 1.0f);
    EXPECT_EQ (roll (0.0, 2.0, 512), Notes());
    EXPECT_TRUE (parameters().parameterOn (Param::riffPlay)) << "it's the riff's turn";
    stop();
    EXPECT_EQ (roll (2.5, 1.0, 512), (Notes { { 11025, 43 } }));
}

TEST_F (FollowTest, AnotherTabTrackOrSoundGoesOnAtTheSongsPlace)
{
    load ({ .bars = { Score::quarters (0), Score::quarters (4) }, .numTracks = 3 });
    roll (0.0, 1.5, 512);
    set ("T-Track Index"_param, 2.0f);
    // Beat 2 is key 42 in the first track, so 44 shows that another one sounds.
    EXPECT_EQ (roll (1.5, 1.0, 512), (Notes { { 11025, 44 } }));

    load ({ .bars = { Score::quarters (8), Score::quarters (12) } });
    EXPECT_EQ (roll (2.5, 1.0, 512), (Notes { { 11025, 51 } }));

    juce::MemoryBlock song;
    processor->getStateInformation (song);
    processor->setStateInformation (song.getData(), (int) song.getSize());
    // A tenth of a quarter, 2205 samples, is all the tab gets to come back on after the state is
    // restored.
    roll (3.5, 0.1, 512);
    EXPECT_TRUE (parameters().parameterOn (Param::tabPlay)) << "a sound that is chosen stops it for a moment";
}

TEST_F (FollowTest, EveryPassOfTheHostsLoopHasAllTheTabsNotes)
{
    load ({ { Score::quarters (0), Score::quarters (4) } });
    auto& position = playHead.position;
    position.setIsLooping (true);
    position.setIsPlaying (true);
    position.setLoopPoints (juce::AudioPlayHead::LoopPoints { 2.0, 5.0 });
    constexpr int length = 3 * 22050;

    for (const int blockSize : { 64, 2048, 16384 })
    {
        Notes notes, expected;
        // Blocks aren't cut at the loop's end, and the play head gives just the place where they
        // begin. With 16384 the fifth begins 614 samples before that end, so the tab has to go
        // back to quarter 2 inside it.
        for (int done = 0; done < 3 * length; done += blockSize)
            playBlock (2.0 + done % length / quarter, 2 * 22050 + done % length, blockSize, notes, done);
        for (int beat = 0; beat < 9; ++beat)
            expected.emplace_back (beat * 22050, 42 + beat % 3);
        // The last block can run into a fourth pass, whose notes are dropped. Taking the smaller
        // size avoids padding when a note is missing.
        notes.resize (std::min (notes.size(), expected.size()));
        EXPECT_EQ (notes, expected) << blockSize;
        stop();
        position.setIsPlaying (true);
    }
}

}
