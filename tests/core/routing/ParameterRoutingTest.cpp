/*
 * Drives a loaded instrument through its parameter list and through rendered MIDI blocks, then
 * reads the outcome from the instrument's own objects: chords, hand position, sequencer step,
 * sounding voices. A test changes parameters with set or sends keys with host.render, and since
 * keys take effect in a rendered block, it renders before it looks. Several tests bring the
 * instrument to one state by two routes, or there and back, and compare. The fixture is built anew
 * for each test, so nothing carries over from one to the next, but within a test the steps build
 * on each other.
 */
#include "base/engine/KeySwitches.h"
#include "support/InstalledInstrument.h"

namespace norx
{

struct ParameterRoutingTest : testing::Test
{
    void set (int index, float value) { list.setParameterValue (index, value, true); }
    int get (int index) const { return list.parameterInt (index); }

    // Has to stay above the two references: members are initialised in the order of their
    // declaration, and both are taken from this one.
    InstalledInstrument host { InstalledInstrument::endlessGuitar() };
    MoxParameterList& list = host.parameters();
    Instrument& instrument = host.processor->getInstrument();
};

TEST_F (ParameterRoutingTest, CapoMovesTheHandWithIt)
{
    // The hand keeps its distance to the capo. It is put at 3 with the capo at 2, so moving the
    // capo to 5 adds 5 - 2 = 3 and it ends at 6.
    set (Param::capo, 2.0f);
    instrument.controlModule.setCapoPosition (3);
    set (Param::capo, 5.0f);
    EXPECT_EQ (list.performance.capoPosition, 6);
}

TEST_F (ParameterRoutingTest, TransposesTheChords)
{
    constexpr int transpose = "S-Transpose"_param, userType = ChordShape::userType;
    // Roots wrap within the octave: 10 + 3 = 13 becomes 1, and taking the 3 off again leads back
    // to 10.
    set (ChordBank::rootParameter (0), 10.0f);
    set (ChordBank::typeParameter (1), (float) userType);
    // Own frets have an upper end instead. 22 + 3 = 25 and 24 + 3 = 27 lie beyond it and come down
    // by 12, to 13 and 15, while -1 stays -1 and isn't transposed.
    instrument.strumming.chords.setFrets (1, { 22, 1, -1, 0, 24, 5 });

    set (transpose, 3.0f);
    EXPECT_EQ (get (ChordBank::rootParameter (0)), 1);
    EXPECT_EQ (instrument.strumming.chords.getChord (1).frets, (std::array { 13, 4, -1, 3, 15, 8 }));
    set (transpose, 0.0f);
    EXPECT_EQ (get (ChordBank::rootParameter (0)), 10);
    // The way back takes 3 off the frets as they are now, 13 to 10 and 15 to 12, so the octave
    // that was lost on the way up doesn't return.
    EXPECT_EQ (instrument.strumming.chords.getChord (1).frets, (std::array { 10, 1, -1, 0, 12, 5 }));
    EXPECT_FALSE (instrument.strumming.chords.chordBankUnchanged);

    set (Param::chordIndex, 13.0f);
    EXPECT_EQ (get (Param::chordPage), 1);
}

TEST_F (ParameterRoutingTest, ARecognisedChordIsNoEdit)
{
    host.render (512);                           // a bank is watched once the instrument plays
    list.setEditorOpen (true);
    // These values follow what is played, so writing them mustn't mark the bank or the sound as
    // edited.
    for (const int index : { Param::detectedRoot, Param::detectedType, Param::detectedPosition, Param::detectedBass,
                             Param::detectedTreble })
        set (index, 3.0f);
    instrument.strumming.setChord (ChordBank::detectedSlot, ChordShape (9, 1));        // or refined on the neck

    EXPECT_TRUE (instrument.strumming.chords.chordBankUnchanged);
    EXPECT_FALSE (list.isModified());
}

TEST_F (ParameterRoutingTest, ChordKeysThatOverlapLeaveTheFretsOfKeysThatDoNot)
{
    // Every key gets a block of its own, so the keys arrive one after another as from a real hand.
    // Velocity 0 makes the note-on a release, as MIDI defines it.
    const auto press = [this] (std::initializer_list<int> keys, int velocity) {
        for (const int key : keys)
            host.render (64, host.noteOn (key, velocity));
    };
    const auto getFrets = [this] { return instrument.strumming.getChord (ChordBank::detectedSlot).frets; };
    set (Param::strumToggle, 1.0f);
    set (Param::chordMode, 1.0f);

    for (const auto next : { std::initializer_list<int> { 38, 42, 45 }, { 41 }, { 52, 55 } }) // a chord, bass, top
    {
        std::array<std::array<int, 6>, 2> frets;
        // The same two groups of keys are played twice, first with a gap between them, then with
        // the first group let go only after the second is down. The frets found at the end must
        // not depend on that.
        for (const bool overlaps : { false, true })
        {
            press ({ 36, 40, 43 }, 100);
            host.render (22050);
            if (! overlaps)
                press ({ 36, 40, 43 }, 0);
            press (next, 100);
            if (overlaps)
                press ({ 36, 40, 43 }, 0);
            host.render (22050);
            frets[overlaps] = getFrets();
            // The strummer reaches its chord through an atomic pointer of its own, which has to
            // show the same frets as the slot.
            EXPECT_EQ (instrument.strumming.strummer.chord.load()->frets, getFrets());
            press (next, 0);
            host.render (22050);
        }
        EXPECT_EQ (frets[0], frets[1]) << *next.begin();
    }
}

TEST_F (ParameterRoutingTest, WhatTheUserChoosesStaysEvenIfAPlayerHoldsTheSame)
{
    for (const int index : { Param::pitchBend, "M-Vibrato"_param, Param::holdPedal, "M-Master Vol"_param, "M-Pan"_param,
                             Param::playMode, Param::strumToggle, Param::capo, Param::tuner, Param::autoLegato,
                             "M-Doubling Tog"_param, "S-Transpose"_param })
    {
        set (index, 1.0f);
        // A tab takes the parameter over and sets it to 0 while the user's value is 1. The user's
        // own 0 then equals what is already there, but it must still be noted, or giveBack would
        // bring the 1 back.
        list.borrow (index, 0.0f, Borrower::tab);
        set (index, 0.0f); // the wheel is let go while a tab keeps it at rest
        list.giveBack (Borrower::tab);
        EXPECT_EQ (list.parameterValue (index), 0.0f) << list[index].name;
    }
}

TEST_F (ParameterRoutingTest, OnlyOnePlayerPlays)
{
    // The three modes are switched on first so that the riff has something to put aside: it turns
    // them off, and starting the sequencer later brings them back.
    set (Param::playMode, 1.0f);
    set (Param::autoLegato, 1.0f);
    set (Param::strumToggle, 1.0f);
    set (Param::riffPlay, 1.0f);
    const auto state = [this] {
        return std::array { get (Param::strumToggle), get (Param::sequencerPlay), get (Param::riffPlay),
                            get (Param::playMode), get (Param::autoLegato) };
    };
    EXPECT_EQ (state(), (std::array { 0, 0, 1, 0, 0 }));
    set (Param::sequencerPlay, 1.0f);
    EXPECT_EQ (state(), (std::array { 1, 1, 0, 1, 1 }));

    // The first pattern plays from the next block on, at once.
    auto loudest = 0.0f;
    // 40 blocks of 512 are 20480 samples, a little under half a second at 44.1 kHz.
    for (int i = 0; i < 40; ++i)
        for (const auto sample : host.render (512))
            loudest = std::max (loudest, std::abs (sample));
    EXPECT_GT (loudest, 0.001f);
    EXPECT_GE (instrument.strumming.sequencer.getStep(), 0);

    set (Param::riffPlay, 1.0f);
    host.render (512);
    EXPECT_EQ (state(), (std::array { 0, 0, 1, 0, 0 }));
    // -1 stands for a sequencer that isn't running; a running one counts its steps from 0.
    EXPECT_EQ (instrument.strumming.sequencer.getStep(), -1);
}

TEST_F (ParameterRoutingTest, LeavingStrumModeEndsTheSequencer)
{
    const auto press = [this] (int key, int velocity) { host.render (512, host.noteOn (key, velocity)); };
    // This key tells on from off by its velocity: 100 enters strum mode, 10 leaves it.
    press (KeySwitch::strumMode, 100);
    press (StrumKey::patterns[0], 100);
    ASSERT_EQ (instrument.strumming.sequencer.getStep(), 0);

    press (KeySwitch::strumMode, 10);
    EXPECT_EQ (get (Param::sequencerPlay), 0);
    // Choosing another pattern outside strum mode mustn't set the sequencer going again.
    set (Param::patternIndex, 1.0f);
    host.render (512);
    EXPECT_EQ (instrument.strumming.sequencer.getStep(), -1) << "its keys would sound as notes";

    press (KeySwitch::strumMode, 100);
    press (StrumKey::patterns[1], 100);
    EXPECT_EQ (instrument.strumming.sequencer.getStep(), 0);
}

TEST_F (ParameterRoutingTest, APatternIsExportedWithTheChordDetectedLast)
{
    set (Param::chordMode, 1.0f);
    set (Param::strumToggle, 1.0f);
    for (const int key : { 38, 41, 45 })
        host.render (512, host.noteOn (key));

    juce::FileInputStream stream ((juce::File (instrument.strumming.sequencer.exportToFile (0))));
    juce::MidiFile file;
    ASSERT_TRUE (stream.openedOk() && file.readFrom (stream));

    // A set, because a pattern may strike the chord more than once. Notes from 60 up are left out
    // of the comparison.
    std::set<int> chordKeys;
    for (const auto* event : *file.getTrack (0))
        if (event->message.isNoteOn() && event->message.getNoteNumber() < 60)
            chordKeys.insert (event->message.getNoteNumber());
    EXPECT_EQ (chordKeys, (std::set { 38, 41, 45 }));
}

TEST_F (ParameterRoutingTest, HoldPedalActsAtItsOwnTime)
{
    set ("AMP-Enabled"_param, 0.0f);
    set ("FX-Bypassed"_param, 0.0f);
    host.prepare (44100.0, 512);

    // All in one long block: the pedal is up again before the note ends.
    juce::MidiBuffer midi;
    // Controller 64 is the hold pedal. It goes down at 0 and up at 500, and the key is let go at
    // 1000. Were the pedal read once at the start of the block, the note would be held beyond its
    // end.
    midi.addEvent (juce::MidiMessage::controllerEvent (1, 64, 127), 0);
    midi.addEvent (juce::MidiMessage::noteOn (1, 52, 0.8f), 0);
    midi.addEvent (juce::MidiMessage::controllerEvent (1, 64, 0), 500);
    midi.addEvent (juce::MidiMessage::noteOff (1, 52, 0.0f), 1000);
    host.render (4096, midi);
    for (int i = 0; i < 40; ++i)
        host.render (512);
    for (const auto* voice : instrument.engine.getActiveVoices()) // its release noise goes on in this library
        EXPECT_FALSE (Group::isIn (voice->getZone()->config.groupId, Group::sustain));
}

TEST_F (ParameterRoutingTest, TheShortReachBringsTheHandBackToFretTen)
{
    set (Param::capoLogic, 1.0f);
    for (const auto& [before, after] : { std::pair { 15, 10 }, { 7, 7 } })
    {
        instrument.controlModule.setCapoPosition (before);
        ASSERT_EQ (list.performance.capoPosition, before);
        // The parameter is 1 already, so setting it has to act even without a change of value. 15
        // comes back to 10, while 7 is within reach and stays.
        set (Param::capoLogic, 1.0f);
        EXPECT_EQ (list.performance.capoPosition, after);
    }
}

TEST_F (ParameterRoutingTest, AKeyInTheBlockThatBeginsStrumModeEndsWhatItBegan)
{
    // A voice in release still counts as active, so it has to be ruled out here.
    const auto isHeld = [] (const QvVoice* voice) {
        return Group::isIn (voice->getZone()->config.groupId, Group::sustain) && ! voice->isReleasing();
    };
    const auto isPlaying = [&] {
        return instrument.strumming.sequencer.getStep() >= 0
            || std::ranges::any_of (instrument.engine.getActiveVoices(), isHeld);
    };
    const auto wait = [this] {
        for (int i = 0; i < 40; ++i)
            host.render (512);
    };

    for (const auto key : { 72, 60 }) // a stroke, a sequence
    {
        set (Param::strumToggle, 0.0f);
        wait();
        // Both keys sit at sample 0. A MIDI buffer keeps events of equal time in the order they
        // were added, so the mode begins before the key is heard.
        auto midi = host.noteOn (KeySwitch::strumMode);
        midi.addEvents (host.noteOn (key), 0, -1, 0);
        host.render (512, midi);
        wait();
        ASSERT_TRUE (isPlaying()) << key;

        midi.clear();
        midi.addEvent (juce::MidiMessage::noteOff (1, key), 0);
        host.render (512, midi);
        wait();
        EXPECT_FALSE (isPlaying()) << key;
    }
}

TEST_F (ParameterRoutingTest, ANewTempoStrikesNothingUntilAStepHasPassed)
{
    set (Param::sequencerSync, 1.0f);
    set (Param::sequencerPlay, 1.0f);
    // A beat at 120 lasts half a second, which is 22050 samples.
    const auto stepLength = (int) (instrument.strumming.sequencer.getStepMultiplier() * 22050.0); // at 120, 44.1 kHz
    const auto stepAfter = [this] (int numSamples) {
        for (; numSamples > 0; numSamples -= 512)
            host.render (std::min (numSamples, 512));
        return instrument.strumming.sequencer.getStep();
    };
    // Three and a half steps from the start, step 3 is half over, counted from 0.
    ASSERT_EQ (stepAfter (stepLength * 7 / 2), 3);

    // From here a step takes stepLength / 2 samples. 100 samples short of that, step 3 still
    // stands; 200 more lead past it to step 1, and another such length to step 2.
    set (Param::sequencerTempoMode, 1.0f); // twice as fast
    EXPECT_EQ (stepAfter (stepLength / 2 - 100), 3);
    EXPECT_EQ (stepAfter (200), 1);
    EXPECT_EQ (stepAfter (stepLength / 2), 2);
}

TEST_F (ParameterRoutingTest, AnEmptyPatternSlotKeepsItsGridThroughASong)
{
    const auto grid = [this] {
        return std::array { get ("S-SEQ Time Sig"_param), get ("S-SEQ Quantize"_param),
                            instrument.strumming.getPattern (7).tempo };
    };
    instrument.strumming.patterns[7] = {};
    instrument.strumming.patternChanged (7);
    // The two parameters in grid() belong to the chosen pattern, so slot 7 must be chosen before
    // they are read.
    set (Param::patternIndex, 7.0f);
    EXPECT_EQ (grid(), (std::array { 2, 2, 120 }));

    juce::MemoryBlock song;
    host.processor->getStateInformation (song);
    host.processor->setStateInformation (song.getData(), (int) song.getSize());
    EXPECT_EQ (grid(), (std::array { 2, 2, 120 }));
}

}
