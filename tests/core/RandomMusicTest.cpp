/*
 * Feeds random tabs, riffs and key presses to an installed instrument and checks what is left when
 * the playing has ended. A shared fixture seeds the dice with the number of the piece, renders in
 * short blocks, and keeps a tally of the notes begun in MIDI out. Its subclasses write a random
 * score as a tab file or as riff XML, load it, and interfere while it plays. Control then passes
 * either to the instrument's own play switches or to a pretended host that starts, jumps and
 * stops. After some blocks of rest the tally and the engine's voices must be empty, and
 * articulation, mutes and borrowed parameters must be back.
 */
#include "performance/control/GuitarTables.h"
#include "support/InstalledInstrument.h"
#include "support/RandomKeys.h"
#include "support/ScoreWriter.h"

namespace norx
{

/** Tabs and riffs that nobody would write, with stops, jumps, loops and other tracks, and hands that press anything.
    All of them end in silence.

    NORX_PIECES gives the number of pieces, and NORX_FIRST_PIECE the one to begin with, to hear again what failed. */
class RandomMusic : public testing::Test, protected InstalledInstrument
{
protected:
    // A hundredth of a second at 44100, so ten blocks of rest give a tenth of a second to die
    // away.
    static constexpr int blockSize = 441;

    // The key switch comes last and is rendered at once, so that palm mute is the user's own
    // articulation before any piece begins. A player that merely fell back to Sustain, instead of
    // giving back what it found, would be noticed.
    RandomMusic() : InstalledInstrument (endlessGuitar())
    {
        instrument.sendsMidi = true;
        set ("AMP-Enabled"_param, 0.0f);
        set ("FX-Bypassed"_param, 0.0f);
        render (512, noteOn (KeySwitch::palmMute));
    }

    void set (int index, float value) { parameters().setParameterValue (index, value, true); }

    //==== chance
    int roll (int count) { return dice.nextInt (count); }
    // The count must be at least 1. With 3 the dice give 0, 1 or 2, and one of these is a yes.
    bool oneIn (int count) { return roll (count) == 0; }
    template <typename Type>
    Type pick (std::initializer_list<Type> list)
    {
        // An entry written twice is twice as likely: among the twelve frets in makeNote, 0 and 5
        // come up with a chance of 2 in 12, the others with 1 in 12. The list must not be empty.
        return list.begin()[roll ((int) list.size())];
    }

    /** Each piece has chances of its own, the same in every run. */
    void forEachPiece (const std::function<void()>& play, int usualCount = 100)
    {
        // A variable that is not set gives the number passed as otherwise. Text that doesn't begin
        // with a number counts as 0.
        const auto setting = [] (const char* name, int otherwise) {
            return juce::SystemStats::getEnvironmentVariable (name, juce::String (otherwise)).getIntValue();
        };
        const auto first = setting ("NORX_FIRST_PIECE", 1), count = setting ("NORX_PIECES", usualCount);
        // With 37 to begin with and a count of 1, piece 37 is played and no other. A failed ASSERT
        // leaves only the piece's own lambda, so the loop has to ask for it before going on.
        for (int piece = first; piece < first + count && ! HasFatalFailure(); ++piece)
        {
            SCOPED_TRACE (piece);
            // The dice depend on the number of the piece alone, but the instrument is the same one
            // for the whole test and carries its state from piece to piece.
            dice.setSeed (piece);
            play();
        }
    }

    //==== time
    void playBlock (int length = blockSize, const juce::MidiBuffer& keys = {})
    {
        // Notes have to be rendered through here, and not with render alone, to be entered in the
        // tally that ringing() reads.
        render (length, keys);
        // A note-on adds one entry and a note-off takes one away, so a pitch begun on two strings
        // rings until both have ended: on 52, on 52, off 52 leaves one 52. Erasing by number
        // instead of by iterator would remove both. A note-off that matches no entry is passed
        // over.
        for (const auto event : midiOut)
            if (const auto message = event.getMessage(); message.isNoteOn())
                begun.insert (message.getNoteNumber());
            else if (const auto note = begun.find (message.getNoteNumber()); message.isNoteOff() && note != begun.end())
                begun.erase (note);
    }

    void playBlocks (int count)
    {
        while (--count >= 0)
            playBlock();
    }

    //==== with the host, at a rate that isn't the engine's
    static constexpr double hostRate = 96000.0, hostTempo = 480.0, quarterNotesPerSample = hostTempo / 60.0 / hostRate;

    // Called again at each turn, because the turn before may have switched the following off.
    void followHost (int followingSwitch)
    {
        // Prepares once, at the first call. The 4096 samples are room enough for the longest
        // blocks played here, 1299 samples.
        if (processor->getSampleRate() != hostRate)
            prepare (hostRate, 4096);
        playHead.position.setBpm (hostTempo);
        set (followingSwitch, 1.0f);
    }

    // The place is told before rendering and moves on only while the host is playing, so a stopped
    // host repeats the same place. At 480 beats a minute and 96000 samples a second a quarter note
    // has 12000 samples, and a block of 1200 moves the host by 0.1.
    void playHostBlock (int length)
    {
        auto& host = playHead.position;
        host.setTimeInSamples (hostTime);
        host.setPpqPosition ((double) hostTime * quarterNotesPerSample);
        playBlock (length);
        hostTime += host.getIsPlaying() ? length : 0;
    }

    /** The host starts, jumps and stops anywhere, in blocks of any length. */
    void playWithHost (int followingSwitch)
    {
        auto& host = playHead.position;
        const auto play = [this] (int numBlocks) {
            while (--numBlocks >= 0)
                playHostBlock (1 + roll (1200));
        };

        // One to four turns, since the counter is lowered before it is compared.
        for (int turn = 1 + roll (4); --turn >= 0;)
        {
            followHost (followingSwitch);
            // Half of the turns begin at the very start, the others anywhere in the first four
            // quarter notes, about 48000 samples.
            hostTime = oneIn (2) ? 0 : roll ((int) (4.0 / quarterNotesPerSample));
            host.setIsPlaying (true);
            // Up to 59 blocks. With none at all the host's start goes by without the instrument
            // being told.
            play (roll (60));
            // Kept over all pieces, and asked for at the end of the test: silence proves nothing
            // if no piece has ever sounded.
            isHeard = isHeard || ! ringing().empty();
            // Sometimes the following ends while the host is still running, so the player can't
            // rely on the host's stop to end its notes.
            if (oneIn (3))
                set (followingSwitch, 0.0f);
            // One time in four the host simply runs on, and the next turn's new place is then a
            // jump without a stop.
            host.setIsPlaying (oneIn (4));
            play (roll (3));
        }
        // Whatever the last turn left running ends here, and the 20 blocks that follow are the
        // time for the notes to fade.
        host.setIsPlaying (false);
        play (20);
        EXPECT_EQ (ringing(), "");
        // What is in force must be the user's value again, for every parameter and not just for
        // those a score is known to move.
        for (int index = 0; index < parameters().getNumParameters(); ++index)
            EXPECT_EQ (parameters().parameterValue (index), parameters().usersValue (index)) << index;
        EXPECT_EQ (parameters().performance.articulationMode, ArticulationMode::PalmMute) << "the user's own";
        // A note that hangs is reported for its own piece and not again for the next one.
        begun.clear();
    }

    /** In MIDI out, or as a string that nobody has let go. */
    std::string ringing() const
    {
        // Gives text and not a yes or no, so that a failure names the culprits, as in "52 string 3
        // ". Silence is the empty text.
        juce::String text;
        for (const int note : begun)
            text << note << " ";
        // The voices are asked as well, since a string may go on in the engine after its MIDI note
        // has ended. Those in their release are on their way out and don't count, nor do voices
        // whose playedString is negative.
        for (const auto* voice : instrument.engine.getActiveVoices())
            if (! voice->isReleasing() && voice->parameters.playedString >= 0)
                text << "string " << voice->parameters.playedString << " ";
        return text.toStdString();
    }

    Instrument& instrument = processor->getInstrument();
    juce::Random dice;
    // Note numbers begun in MIDI out and not yet ended, with one entry for each time they were
    // begun.
    std::multiset<int> begun;
    bool isHeard = false;
    // In samples at hostRate.
    juce::int64 hostTime = 0;
};

using RandomPlaying = RandomMusic;

TEST_F (RandomPlaying, EndsWithItsKeys)
{
    set (Param::strokeNoise, 0.0f);
    forEachPiece (
        [this] {
            // The keys get a seed drawn from the piece's own dice, so they too are the same in
            // every run.
            RandomKeys keys ((std::uint32_t) dice.nextInt());
            // The keys reach the instrument through three functions. A key is followed by 32
            // samples, and a wait of 10 milliseconds becomes 441 samples; the added 1 keeps a wait
            // of 0 from asking for an empty block.
            keys.play ([this] (int index, float value) { set (index, value); },
                       [this] (int key, int velocity) { render (32, noteOn (key, velocity)); },
                       [this] (int milliseconds) { render (1 + milliseconds * 44); });
            render (44100);
            EXPECT_EQ (ringing(), "");
        },
        20);
}

// Writes tabs of one to three random bars and one bar of rest, and disturbs them while they play.
// That last bar is the place where silence can be asked for while the tab is still playing.
class RandomTab : public RandomMusic
{
protected:
    using Score = ScoreWriter;

    // Strings count from 0. A note gets up to three random properties or marks, which may repeat
    // or contradict each other.
    Score::Note makeNote (int string)
    {
        const auto enabled = [] (const char* name) { return Score::property (name, "Enable"); };
        Score::Note note { string, pick ({ 0, 0, 1, 3, 5, 5, 7, 9, 12, 20, 22, 23 }) };
        for (int i = roll (4); --i >= 0;)
            switch (roll (10))
            {
                case 0:
                // One flag at a time: 1, 2, 4, 8, 16 or 32. With two of the ten cases, slides are
                // the likeliest property.
                case 1: note.properties << Score::property ("Slide", "Flags", 1 << roll (6)); break;
                case 2: note.properties << enabled ("HopoOrigin"); break;
                case 3: note.properties << enabled (pick ({ "Muted", "PalmMuted", "Tapped" })); break;
                case 4:
                    note.properties << Score::property ("HarmonicType", "HType", pick ({ "Natural", "Pinch" }));
                    break;
                case 5:
                    note.properties << enabled ("Bended") << Score::property ("BendDestinationValue", "Float", 100);
                    break;
                case 6:
                    // The trill is written as a pitch and not as a fret: on a string whose open
                    // note is 40, fret 5 trills with 47, two semitones above its own 45.
                    note.marks << "<Trill>" << openStringNotes[(size_t) string] + note.fret + 2 << "</Trill>";
                    break;
                case 7: note.marks << pick ({ "<Vibrato/>", "<Accent>1</Accent>", "<Accent>8</Accent>" }); break;
                case 8: note.marks << "<LetRing/>"; break;
                // Either end of a tie may come without the other. Ties that fit together are made
                // by tie().
                case 9: note.marks << pick ({ "<Tie origin='true'/>", "<Tie destination='true'/>" }); break;
            }
        return note;
    }

    Score::Beat makeBeat()
    {
        const auto slowly = "<Arpeggio>Down</Arpeggio><XProperties><XProperty><Int>480</Int></XProperty></XProperties>";
        Score::Beat beat;
        beat.value = pick ({ "Half", "Quarter", "Quarter", "Eighth", "Eighth", "16th", "32nd", "64th" });
        // With six strings about 18 beats in a hundred stay without a note, which makes them
        // rests.
        for (int string = 0; string < numStrings; ++string)
            if (oneIn (4))
                beat.notes.push_back (makeNote (string));
        if (oneIn (4))
            beat.marks =
                pick ({ "<Arpeggio>Up</Arpeggio>", "<Arpeggio>Down</Arpeggio>", "<GraceNotes/>",
                        "<Tremolo>1/4</Tremolo>", "<Whammy originValue='0' destinationValue='-100'/>", slowly });
        return beat;
    }

    /** Some notes go on up to the last beat. */
    void tie (std::vector<Score::Beat>& beats, int length)
    {
        // There must be more beats than length, or this lies before the first one. With three
        // beats and a length of 2 it is the first. The length must also be at least 1: the last
        // beat then is another one, and adding to its notes doesn't disturb the loop over these.
        const auto from = beats.end() - 1 - length;
        for (auto& note : from->notes)
            if (oneIn (2))
            {
                // A string holds one note at a time, so whatever else it had up to the last beat
                // makes way. With a length of 2 the beat between has nothing on that string, and
                // the tie has to reach across it.
                for (auto beat = from + 1; beat != beats.end(); ++beat)
                    std::erase_if (beat->notes, [&] (auto& other) { return other.string == note.string; });
                beats.back().notes.push_back ({ note.string, note.fret, {}, "<Tie destination='true'/>" });
                note.marks << "<Tie origin='true'/>";
            }
    }

    Score makeTab()
    {
        Score score { {}, 480, oneIn (3) ? roll (6) : 0, 2 };
        // The pitches of the open strings, lowest first. The second tuning has its lowest string
        // two semitones down, the third has them all two down.
        score.tuning = pick ({ "40 45 50 55 59 64", "38 45 50 55 59 64", "38 43 48 53 57 62" });
        for (int bar = 1 + roll (3); --bar >= 0;)
        {
            score.bars.emplace_back();
            auto& beats = score.bars.back().beats;
            for (int beat = 1 + roll (6); --beat >= 0;)
            {
                beats.push_back (makeBeat());
                // The comparison keeps the promise that tie() needs. The beat just added is the
                // one that the tie ends in.
                if (const int length = 1 + roll (2); (int) beats.size() > length && oneIn (4))
                    tie (beats, length);
            }
            // Repeats are drawn for each bar by itself, so one may end that was not begun, or
            // begin and not end.
            score.bars.back().marks = pick ({ "", "", "<Repeat start='true'/>", "<Repeat end='true' count='2'/>" });
        }
        // A whole note's length without notes. IsSilentInItsRests waits for this bar by its index.
        score.bars.push_back ({ { { {}, "Whole" } } });
        return score;
    }

    void interfere()
    {
        // Two of the four cases leave the message as it was made, and the comparison below takes
        // that type to mean that there is nothing to post.
        ControlMessage message;
        switch (roll (4))
        {
            case 0:
                set (Param::tabPlay, 0.0f);
                // With 0 blocks the switch goes off and on again before the instrument has
                // rendered anything in between.
                playBlocks (roll (3));
                set (Param::tabPlay, 1.0f);
                break;
            case 1: set ("T-Track Index"_param, (float) roll (2)); break;
            case 2: message.type = ControlMessage::Type::TabPreviousMeasure; break;
            case 3:
                message.type = ControlMessage::Type::TabSeek;
                // A tab may have as few as two bars, its rest included, so measure 2 can lie
                // behind its end, and beat 2 behind the end of its bar.
                message.seekMeasure = roll (3);
                message.seekBeat = roll (3);
                break;
        }
        if (message.type != ControlMessage::Type::VoiceCommand)
            instrument.controller.postControlMessage (message);
    }

    // Reused for the tabs of all pieces, and deleted together with the fixture.
    juce::TemporaryFile file { ".gp" };
};

TEST_F (RandomTab, IsSilentInItsRests)
{
    set ("T-Sync Toggle"_param, 0.0f);
    forEachPiece ([this] {
        const auto score = makeTab();
        ASSERT_TRUE (instrument.tabPlayer.loadTabFile (score.write (file)));
        const auto isAtRest = [&, last = (int) score.bars.size() - 1] {
            return instrument.tabPlayer.getPlace().position.measure == last;
        };

        // The loop keeps a short tab going for as long as the interference lasts. It must go off
        // again before the wait for the last bar.
        set ("T-Loop Toggle"_param, 1.0f);
        set (Param::tabPlay, 1.0f);
        for (int turn = roll (4); --turn >= 0;)
        {
            playBlocks (roll (40));
            interfere();
        }
        // What was posted last gets two blocks to arrive while the loop is still on.
        playBlocks (2);
        set ("T-Loop Toggle"_param, 0.0f);
        // The tab may also end before a block is seen in the rest, hence the second condition.
        // 2000 blocks are 20 seconds at 44100, after which the tab counts as stuck.
        for (int block = 0; ! isAtRest() && instrument.tabPlayer.isPlaying(); ++block)
        {
            ASSERT_LT (block, 2000);
            playBlock();
        }
        playBlocks (10);
        EXPECT_EQ (ringing(), "") << (isAtRest() ? "in the rest" : "after it");

        set (Param::tabPlay, 0.0f);
        playBlocks (10);
        EXPECT_EQ (ringing(), "") << "after the end";
        EXPECT_EQ (parameters().performance.articulationMode, ArticulationMode::PalmMute) << "the user's own";
        begun.clear();
    });
}

TEST_F (RandomTab, EndsWithItsHost)
{
    forEachPiece ([this] {
        ASSERT_TRUE (instrument.tabPlayer.loadTabFile (makeTab().write (file)));
        playWithHost ("T-Playback Toggle"_param);
    });
    EXPECT_TRUE (isHeard);
}

class RandomRiff : public RandomMusic
{
protected:
    // Four quarter notes of 480 ticks.
    static constexpr int ticksPerBar = 1920;

    juce::String makeSpan()
    {
        // Two thirds begin on a sixteenth, from 0 to 1800, so that several strings often start
        // together; the rest begin on any tick.
        const int begin = oneIn (3) ? roll (ticksPerBar) : roll (16) * 120;
        // The end may lie behind the bar, as 1800 + 1000 = 2800 does, and notes of one string may
        // overlap.
        const int end = begin + pick ({ 1, 30, 120, 240, 480, 1000 });
        return juce::String (" Velocity='") + juce::String (1 + roll (127)) + "' Begin='" + juce::String (begin)
             + "' End='" + juce::String (end) + "'";
    }

    juce::String makeRiff()
    {
        juce::String riff;
        riff << "<Riff Ver='2.1' Measures='1' Time-Signature='4/4' Tempo='480'>";
        for (int string = 1; string <= numStrings; ++string)
        {
            riff << "<String ID='" << string << "'>";
            for (int i = roll (5); --i >= 0;)
                riff << "<Note" << makeSpan() << " Fret='" << roll (highestFret + 1) << "' Articulation='"
                     << pick ({ "Sus", "Sus", "PM", "NH", "PH", "SI", "SG", "Pop" }) << "' Legato='"
                     << pick ({ "No Legato", "Legato Slide", "Hammer-On/Pull-Off" }) << "'/>";
            riff << "</String>";
        }
        for (int i = roll (3); --i >= 0;)
            riff << "<Strum" << makeSpan() << " StrumTime='" << roll (400) << "' RelType='"
                 << pick ({ "Open", "Muted" }) << "' ChordRoot='" << pick ({ "D", "G" }) << "'/>";
        if (oneIn (3))
            riff << "<Note Leg='1'" << makeSpan() << " LegType='SO'/>";
        if (oneIn (3))
            riff << "<Note FX='1'" << makeSpan() << " Articulation='Silent Press'/>";
        // The pedal goes down and the riff never lifts it, so the end of playing has to.
        // LeavesNothingBehind asks for that.
        if (oneIn (4))
            riff << "<cc-64.Hold><p tick='" << roll (ticksPerBar) << "' value='127'/></cc-64.Hold>";
        return riff << "</Riff>";
    }

    void interfere()
    {
        auto& riffer = instrument.riffer;
        switch (roll (4))
        {
            case 0:
                set (Param::riffPlay, 0.0f);
                playBlocks (roll (3));
                set (Param::riffPlay, 1.0f);
                break;
            case 1: riffer.locate (roll (ticksPerBar)); break;
            // The range can't be empty or reversed: it begins at 840 at the latest and ends at
            // 1080 at the earliest.
            case 2: riffer.setLoopRange ({ roll (8) * 120, ticksPerBar - roll (8) * 120 }); break;
            case 3: riffer.setLoopEnabled (oneIn (2)); break;
        }
    }
};

TEST_F (RandomRiff, LeavesNothingBehind)
{
    forEachPiece ([this] {
        // The parsed XML lives until the end of this statement and no longer.
        instrument.riffer.loadRiff (juce::parseXML (makeRiff()).get(), ".lumo");
        instrument.riffer.finishRendering();
        set (Param::riffPlay, 1.0f);
        for (int turn = roll (4); --turn >= 0;)
        {
            playBlocks (roll (50));
            interfere();
        }

        // It may come to its end, or be stopped anywhere.
        instrument.riffer.setLoopEnabled (false);
        // At this tempo a bar lasts 22050 samples, which is 50 blocks, so up to 69 blocks reach
        // past the end in some pieces and not in others.
        playBlocks (roll (70));
        // A block of odd length lets the stop fall on any sample and not just on multiples of 441.
        playBlock (1 + roll (blockSize));
        set (Param::riffPlay, 0.0f);
        playBlocks (10);
        EXPECT_EQ (ringing(), "");
        const auto& hand = parameters().performance;
        EXPECT_EQ (hand.forcedString, -1) << "the next note from the keyboard finds its own string";
        EXPECT_EQ (hand.ccMuteMode, MuteMode::off);
        EXPECT_EQ (hand.articulationMode, ArticulationMode::PalmMute) << "the user's own";
        EXPECT_FALSE (parameters().parameterOn (Param::holdPedal));
        begun.clear();
    });
}

TEST_F (RandomRiff, EndsWithItsHost)
{
    forEachPiece ([this] {
        instrument.riffer.loadRiff (juce::parseXML (makeRiff()).get(), ".lumo");
        instrument.riffer.finishRendering();
        playWithHost ("R-Sync Host Playback Toggle"_param);
        EXPECT_EQ (parameters().performance.forcedString, -1);
        EXPECT_EQ (parameters().performance.ccMuteMode, MuteMode::off);
    });
    EXPECT_TRUE (isHeard);
}

TEST_F (RandomRiff, SharesTheGuitarWithTabAndPreviews)
{
    const auto muted = ScoreWriter::property ("PalmMuted", "Enable");
    juce::TemporaryFile file (".gp");
    ScoreWriter score;
    score.bars = { { { { { { 0, 5, muted } } }, { { { 1, 7 } } }, { { { 2, 7 } }, {}, "<Arpeggio>Up</Arpeggio>" } } } };
    ASSERT_TRUE (instrument.tabPlayer.loadTabFile (score.write (file)));
    set ("T-Sync Toggle"_param, 0.0f);
    // A looping tab goes on until a turn or the stops below switch it off, so it is there to
    // compete with the riff.
    set ("T-Loop Toggle"_param, 1.0f);

    auto& previews = instrument.riffer.getPreviews();
    const auto click = [this] (int status, int key) {
        auto event = QvMidiEvent::generate (status, key, 100);
        // Marks the event as a preview's, not as a key of the user's.
        event.player = Borrower::audition;
        instrument.controller.postMidiEvent (event);
    };
    forEachPiece (
        [&] {
            instrument.riffer.loadRiff (juce::parseXML (makeRiff()).get(), ".lumo");
            instrument.riffer.finishRendering();
            for (int turn = 3 + roll (12); --turn >= 0;)
            {
                switch (roll (8))
                {
                    case 0:
                    case 1: set (Param::riffPlay, (float) roll (2)); break;
                    case 2:
                    case 3: set (Param::tabPlay, (float) roll (2)); break;
                    case 4:
                        oneIn (3) ? previews.stopChordAudition()
                                  : previews.auditionChord (ChordShape (roll (12), roll (5)));
                        break;
                    case 5:
                        // The test for an empty list comes first, because front() below needs a
                        // block to be there.
                        if (const auto& strums = instrument.riffer.getRiff().getStrumBlocks();
                            strums.empty() || oneIn (3))
                            previews.stopStrumAudition();
                        else
                            previews.auditionStrumBlock (*strums.front(), oneIn (2));
                        break;
                    case 6:
                        // The key switch goes down before the note it is meant for and comes up
                        // after it, as a hand would do it.
                        for (const int key : { (int) KeySwitch::naturalHarmonic, 52 })
                            click (0x90, key);
                        playBlocks (roll (3));
                        for (const int key : { 52, (int) KeySwitch::naturalHarmonic })
                            click (0x80, key);
                        break;
                    case 7: {
                        const int latch = pick ({ KeySwitch::legatoSlide, KeySwitch::hammerPull });
                        // The key is let go after 32 samples, but the latch may outlast it and
                        // wait for a note.
                        playBlock (32, noteOn (latch));
                        playBlock (32, noteOn (latch, 0));
                        break;
                    }
                }
                playBlocks (roll (30));
            }

            const std::function<void()> stops[] { [&] { set (Param::riffPlay, 0.0f); },
                                                  [&] { set (Param::tabPlay, 0.0f); },
                                                  [&] { previews.stopChordAudition(); },
                                                  [&] { previews.stopStrumAudition(); } };
            // All four are stopped once, in an order that begins anywhere: from 2 it is 2, 3, 0,
            // 1.
            for (int i = 0, first = roll (4); i < 4; ++i)
            {
                stops[(first + i) % 4]();
                playBlocks (roll (3));
            }
            playBlock (4410, noteOn (52)); // a latch may still wait for it
            playBlock (blockSize, noteOn (52, 0));
            playBlocks (20);
            EXPECT_EQ (ringing(), "");
            EXPECT_EQ (parameters().performance.articulationMode, ArticulationMode::PalmMute) << "the user's own";
            EXPECT_EQ (parameters().performance.ccMuteMode, MuteMode::off);
            for (int index = 0; index < parameters().getNumParameters(); ++index)
                EXPECT_EQ (parameters().parameterValue (index), parameters().usersValue (index)) << index;
            begun.clear();
        },
        30);
}

TEST_F (RandomRiff, ItsLastEventsComeBeforeTheHostsStop)
{
    // At 480 beats a minute and 96000 samples a second a tick has 25 samples, so the stroke at
    // tick 49 falls on sample 1225, the shortest block length tried below.
    const auto riff = "<Riff Ver='2.1' Measures='1'><Strum Begin='49' End='900'/></Riff>";
    instrument.riffer.loadRiff (juce::parseXML (riff).get(), ".lumo");
    instrument.riffer.finishRendering();

    // The block ends with any sample around the stroke: the engine has no frame of its own for every second one.
    for (int length = 1225; length < 1300; ++length)
        for (const int pause : { 440, 441 })
        {
            followHost ("R-Sync Host Playback Toggle"_param);
            hostTime = 0;
            playHead.position.setIsPlaying (true);
            playHostBlock (length);
            playHead.position.setIsPlaying (false);
            // An even and an odd pause, so that the blocks meet the engine's frames in both ways.
            playHostBlock (pause);
            ASSERT_EQ (parameters().performance.ccMuteMode, MuteMode::off)
                << "the next notes are muted, after " << length;
        }
}

}
