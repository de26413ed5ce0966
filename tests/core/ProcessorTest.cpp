#include "support/AudioThreadGuard.h"
#include "support/InstalledInstrument.h"

namespace norx
{

static float peak (std::span<const float> audio)
{
    float result = 0.0f;
    for (const auto x : audio)
        result = std::max (result, std::abs (x));
    return result;
}

TEST (Processor, OffersItsParametersFirstAndInOrder)
{
    getAppInfo().getMakerFolder().deleteRecursively();      // as before the first start
    Norx3AudioProcessor processor;
    const auto& parameters = processor.getParameters();
    ASSERT_EQ (parameters.size(), 222);

    int index = -1;
    for (auto* parameter : parameters)
    {
        const auto id = dynamic_cast<juce::AudioProcessorParameterWithID*> (parameter)->paramID;
        const auto row =
            id.containsOnly ("0123456789") ? id.getIntValue() : processor.getInstrument().parameters.findParameter (id);
        EXPECT_GT (row, index);
        index = row;
    }

    juce::AudioBuffer<float> audio (2, 512);
    audio.clear();
    auto midi = InstalledInstrument::noteOn (60);
    processor.setNonRealtime (true);
    processor.prepareToPlay (44100.0, 512);
    processor.processBlock (audio, midi);
    EXPECT_EQ (audio.getMagnitude (0, 512), 0.0f);
    EXPECT_TRUE (processor.getStatusText().isNotEmpty());
}

TEST (Processor, KeysOnTheScreenAreDoubledLikeTheHosts)
{
    InstalledInstrument instrument (InstalledInstrument::endlessGuitar());
    auto& inner = instrument.processor->getInstrument();
    inner.sendsMidi = true;

    const auto heard = [&] (bool on) {
        std::set<int> notes;
        instrument.render (512);
        for (const auto event : instrument.midiOut)
            if (const auto message = event.getMessage(); on ? message.isNoteOn() : message.isNoteOff())
                notes.insert (message.getNoteNumber());
        return notes;
    };

    for (const auto& [playMode, notes] :
         { std::pair (0.0f, std::set { 45 }), { 3.0f, { 45, 52 } }, { 4.0f, { 45, 57 } } })
    {
        instrument.parameters().setParameterValue (Param::playMode, playMode, false);
        instrument.render (512);
        inner.keyboard.noteOn (1, 45, 0.8f);
        EXPECT_EQ (heard (true), notes);
        inner.keyboard.noteOff (1, 45, 0.0f);
        EXPECT_EQ (heard (false), notes);
    }
}

TEST (Processor, AKeyOnTheScreenOutlivesWhatWasSetBeforeIt)
{
    InstalledInstrument instrument (InstalledInstrument::endlessGuitar());
    auto& inner = instrument.processor->getInstrument();
    const auto set = [&] (int index, float value) { inner.parameters.setParameterValue (index, value, false); };
    inner.sendsMidi = true;

    // In the very first block, which ends all voices for the start-up sound's polyphony and riff.
    inner.keyboard.noteOn (1, 45, 0.8f);
    instrument.render (8192);
    EXPECT_EQ (inner.engine.getActiveVoiceCount(), 1);

    // Switching strum mode stops all, and the string belongs to the chord that was chosen last: D major.
    set (Param::strumToggle, 1.0f);
    // clang-format off
    for (const auto& [index, value] : { std::pair (ChordBank::rootParameter (5), 2.0f),
                                        { ChordBank::typeParameter (5), 0.0f },
                                        { ChordBank::positionParameter (5), 0.0f }, { Param::chordIndex, 5.0f } })
    // clang-format on
        set (index, value);
    inner.keyboard.noteOn (1, 71, 0.8f);
    instrument.render (512);

    std::vector<int> heard;
    for (const auto event : instrument.midiOut)
        heard.push_back (event.getMessage().getNoteNumber() * (event.getMessage().isNoteOn() ? 1 : -1));
    EXPECT_EQ (heard, (std::vector { -45, 66 }));
}

TEST (Processor, PlaysTheChosenLibrary)
{
    InstalledInstrument instrument;
    EXPECT_EQ (instrument.processor->getStatusText(), "Success");
    auto& list = instrument.parameters();
    list.setParameterValue ("AMP-Enabled"_param, 0.0f, false);
    list.setParameterValue ("FX-Bypassed"_param, 0.0f, false);      // 1 is on
    instrument.prepare (44100.0, 512);

    instrument.render (512, InstalledInstrument::noteOn (52));
    const auto code = readSampleCode (instrument.render (1024));
    ASSERT_TRUE (code.has_value());
    EXPECT_EQ (code->group, 89);
    EXPECT_EQ (code->note, 52);

    instrument.processor->getInstrument().sendsMidi = true;
    instrument.render (512, InstalledInstrument::noteOn (57, 90, 300));
    ASSERT_EQ (instrument.midiOut.getNumEvents(), 1);
    EXPECT_EQ ((*instrument.midiOut.begin()).samplePosition, 300);
}

TEST (Processor, AHostFindsTheSameBeforeAndAfterItIsPrepared)
{
    InstalledInstrument installed;
    const auto describe = [] (Norx3AudioProcessor& processor) {
        juce::MemoryBlock song;
        processor.getStateInformation (song);
        auto text = juce::AudioProcessor::getXmlFromBinary (song.getData(), (int) song.getSize())->toString();
        for (auto* parameter : processor.getParameters())
            text << parameter->getName (128) << parameter->getValue() << parameter->getText (parameter->getValue(), 64);
        return text;
    };

    Norx3AudioProcessor processor;
    const auto before = describe (processor);
    EXPECT_TRUE (before.isNotEmpty());
    processor.prepareToPlay (44100.0, 512);
    processor.getInstrument().libraries.waitUntilLoaded();
    EXPECT_EQ (describe (processor), before);

    // A song's library is the first that is read.
    installed.processor->getInstrument().selectLibrary ("NORXNk");
    juce::MemoryBlock song;
    installed.processor->getStateInformation (song);
    Norx3AudioProcessor restored;
    restored.setStateInformation (song.getData(), (int) song.getSize());
    EXPECT_EQ (restored.getStatusText(), "");
    restored.prepareToPlay (44100.0, 512);
    restored.getInstrument().libraries.waitUntilLoaded();
    EXPECT_NE (restored.getStatusText(), "");
    EXPECT_EQ (restored.getInstrument().libraries.getLibraryName(), "NORXNk");
}

TEST (Processor, StartsWithItsPresetAndTheUsersOwnChords)
{
    {
        const InstalledInstrument first;
    }
    const auto bank = getAppInfo().getChordBankFolder().getChildFile ("Default.chords");
    ASSERT_TRUE (bank.replaceWithText (bank.loadFileAsString().replace ("Root=\"D\"", "Root=\"G#\"")));

    Norx3AudioProcessor processor;
    juce::MemoryBlock song;
    processor.getStateInformation (song);
    const auto document = juce::AudioProcessor::getXmlFromBinary (song.getData(), (int) song.getSize());
    EXPECT_EQ (document->getStringAttribute ("Name"), "Default");
    EXPECT_EQ (document->getChildByName ("DBName")->getStringAttribute ("Value"), "NORXBt");
    EXPECT_EQ (document->getChildByName ("Chords")->getStringAttribute ("Path"),
               bank.getParentDirectory().getFullPathName());
    EXPECT_EQ (processor.getInstrument().parameters.parameterInt ("AMP-Type-Index"_param), 3);
    EXPECT_EQ (processor.getInstrument().parameters.ccMap[3], Param::pitchBend);
    EXPECT_EQ (processor.getInstrument().strumming.chords.getChord (2).root, 8);
    EXPECT_FALSE (processor.getInstrument().parameters.isModified());
    bank.deleteFile();
}

TEST (Processor, ExportsWithWhatWasJustSet)
{
    {
        const InstalledInstrument first;
    }
    Norx3AudioProcessor processor;                  // unprepared, its library still being loaded
    auto& list = processor.getInstrument().parameters;
    for (const auto index : { "AMP-Enabled"_param, "FX-Bypassed"_param })
        list.setParameterValue (index, 0.0f, false);

    juce::AudioBuffer<float> audio (2, 4096);
    processor.renderOffline (audio, InstalledInstrument::noteOn (52));
    EXPECT_FALSE (processor.isSuspended());
    const auto code = readSampleCode ({ audio.getReadPointer (0, 512), 1024 });
    ASSERT_TRUE (code.has_value());
    EXPECT_EQ (code->note, 52);
}

TEST (Processor, ASongThatWasJustOpenedIsExportedWithItsLibrary)
{
    {
        const InstalledInstrument first;
    }
    Norx3AudioProcessor processor;
    juce::AudioBuffer<float> audio (2, 512);
    juce::MidiBuffer midi;
    processor.prepareToPlay (44100.0, 512);
    processor.setNonRealtime (true);                // some hosts say so only with the first block
    processor.processBlock (audio, midi);
    EXPECT_FALSE (processor.getInstrument().libraries.isLoading());
}

TEST (Processor, KeepsItsStateInTheSong)
{
    InstalledInstrument first;
    first.parameters().setParameterValue ("AMP-Type-Index"_param, 6.0f, true);
    first.parameters().setParameterValue ("S-Chord Root 3"_param, 9.0f, true);
    first.parameters().setParameterValue ("M-Master Vol"_param, 0.25f, true);
    first.parameters().ccMap[11] = "M-Master Vol"_param;
    juce::MemoryBlock saved;
    first.processor->getStateInformation (saved);

    InstalledInstrument second;
    auto& equaliser = second.processor->getInstrument().effectsRack.equaliser;
    equaliser.soloBand (0);
    second.processor->setStateInformation (saved.getData(), (int) saved.getSize());
    EXPECT_EQ (equaliser.getSoloBand(), -1) << "the song's sound is heard as a whole";
    EXPECT_EQ (second.parameters().parameterInt ("AMP-Type-Index"_param), 6);
    EXPECT_EQ (second.processor->getInstrument().strumming.chords.getChord (2).root, 9);
    EXPECT_EQ (second.parameters().parameterValue ("M-Master Vol"_param), 0.25f);
    EXPECT_EQ (second.parameters().ccMap[11], "M-Master Vol"_param);
    EXPECT_FALSE (second.parameters().isModified());

    juce::MemoryBlock again;
    second.processor->getStateInformation (again);
    EXPECT_TRUE (saved == again);

    // What isn't a document leaves everything as it is.
    const char rubbish[] = "VC2!\xff\xff\xff\xff<PYR";
    second.processor->setStateInformation (rubbish, sizeof (rubbish));
    second.processor->setStateInformation (rubbish, 5);
    EXPECT_EQ (second.parameters().parameterInt ("AMP-Type-Index"_param), 6);
}

TEST (Processor, EveryParameterComesBackWithTheSong)
{
    InstalledInstrument first, second;
    auto& list = first.parameters();

    // From the last to the first, so that what a later one sets for an earlier one is overridden.
    for (int index = list.getNumParameters(); --index >= 0;)
        if (index != Param::riffPlay)
            list.setParameterValue (index, list.fromNormalised (index, list[index].isOn() ? 0.2f : 0.8f), true);

    juce::MemoryBlock song;
    first.processor->getStateInformation (song);
    second.processor->setStateInformation (song.getData(), (int) song.getSize());

    // The chords are stored as they sound, no player starts, and the riff takes the host's tempo if it follows it.
    const std::set startAnew { "S-Transpose"_param, Param::sequencerPlay, Param::tabPlay, "R-Sync Toggle"_param };

    for (int index = 0; index < list.getNumParameters(); ++index)
        if (list[index].savedInState && ! startAnew.contains (index))
        {
            EXPECT_NEAR (second.parameters().parameterValue (index), list.parameterValue (index), 0.001f)
                << list[index].name;
        }
}

TEST (Processor, TheHostFindsEveryParameterRestored)
{
    InstalledInstrument guitar;
    const auto& offered = guitar.processor->getParameters();
    juce::MemoryBlock song;

    for (const float saved : { 0.9f, 0.1f })
    {
        for (auto* parameter : offered)
            parameter->setValueNotifyingHost (saved);
        guitar.processor->getStateInformation (song);
        std::vector<float> positions;
        for (auto* parameter : offered)
            positions.push_back (parameter->getValue());

        for (const float other : { 0.7f, 0.3f })
        {
            for (auto* parameter : offered)
                parameter->setValueNotifyingHost (other);
            guitar.processor->setStateInformation (song.getData(), (int) song.getSize());

            for (int i = 0; i < offered.size(); ++i)
                if (const auto name = offered[i]->getName (100); name != "M-Pitch Bend" && name != "S-Transpose")
                {
                    EXPECT_NEAR (offered[i]->getValue(), positions[(size_t) i], 0.0001f)
                        << name << ", " << saved << ", " << other;
                }
        }
    }
}

TEST (Processor, TellsTheHostOfAStateAtOnceAndOfOtherChangesSoon)
{
    struct Host : juce::AudioProcessorListener
    {
        void audioProcessorParameterChanged (juce::AudioProcessor*, int, float position) override
        {
            heard.push_back (position);
        }

        void audioProcessorChanged (juce::AudioProcessor*, const ChangeDetails&) override {}
        std::vector<float> heard;
    } host;

    InstalledInstrument guitar;
    guitar.processor->addListener (&host);
    guitar.parameters().setParameterValue ("M-Master Vol"_param, 0.5f, true);
    juce::MemoryBlock song;
    guitar.processor->getStateInformation (song);
    for (int i = 0; i < 1000 && host.heard.empty(); ++i)
        juce::MessageManager::getInstance()->runDispatchLoopUntil (10);
    EXPECT_EQ (host.heard, std::vector { 0.25f }) << "and nothing of the start-up preset";

    host.heard.clear();
    guitar.parameters().setParameterValue ("M-Master Vol"_param, 2.0f, true);
    guitar.processor->setStateInformation (song.getData(), (int) song.getSize());
    EXPECT_EQ (host.heard, std::vector { 0.25f });

    host.heard.clear();
    guitar.parameters().deliverPendingChanges();
    EXPECT_TRUE (host.heard.empty()) << "it would look like an edit of the song";
}

TEST (Processor, ReadsDocumentsFromAnywhere)
{
    struct Case
    {
        const char* name;
        const char* document;
        std::function<bool (InstalledInstrument&)> holds;
    };
    // clang-format off
    const Case cases[]
    {
        { "empty document keeps the library", "<PYR_STATE/>",
          [] (auto& i) { return i.processor->getInstrument().libraries.getLibraryName() == "NORXBt"; } },
        { "names of values", "<PYR_STATE><Parameter Name='amp-type-index' Value='Mesa Double'/></PYR_STATE>",
          [] (auto& i) { return i.parameters().parameterInt (203) == 6; } },
        { "a transposition is in the chords already",
          "<PYR_STATE><Parameter Name='S-Transpose' Value='5'/></PYR_STATE>",
          [] (auto& i) { return i.parameters().parameterInt (29) == 0; } },
        { "out of range",
          "<PYR_STATE><Parameter Name='S-Pattern Index' Value='4000'/><Parameter Name='S-Chord Index' Value='-7'/>"
          "<Control ID='999' Parameter='M-Pan'/><Layer ID='-3' Value='5'/><Pattern ID='77'/></PYR_STATE>",
          [] (auto& i) { return i.parameters().parameterInt (416) == 7 && i.parameters().parameterInt (414) == 0; } },
        { "not a number", "<PYR_STATE><Parameter Name='M-Pan' Value='nan'/></PYR_STATE>",
          [] (auto& i) { return i.parameters().parameterValue (3) == 0.0f; } },
        { "no player starts", "<PYR_STATE><Parameter Name='S-SEQ Play Tog' Value='1'/></PYR_STATE>",
          [] (auto& i) { return ! i.parameters().parameterOn (Param::sequencerPlay); } },
        { "the user's own reverb", "<PYR_STATE><Parameter Name='FX-Reverb-IRType' Value='4'/></PYR_STATE>",
          [] (auto& i) { return i.parameters().parameterInt ("FX-Reverb-IRType"_param) == 4; } },
        { "a name leads nowhere else", "<PYR_STATE><Chords Name='..\\..\\evil'/></PYR_STATE>",
          [] (auto& i) { return i.processor->getInstrument().strumming.chordBankRef.name == "evil"; } }
    };
    // clang-format on
    InstalledInstrument instrument;
    for (const auto& c : cases)
    {
        juce::MemoryBlock block;
        juce::AudioProcessor::copyXmlToBinary (*juce::parseXML (c.document), block);
        instrument.processor->setStateInformation (block.getData(), (int) block.getSize());
        EXPECT_TRUE (c.holds (instrument)) << c.name;
    }
}

TEST (Processor, FollowsTheHost)
{
    InstalledInstrument instrument;
    auto& list = instrument.parameters();
    auto& position = instrument.playHead.position;

    position.setBpm (90.0);
    position.setTimeSignature (juce::AudioPlayHead::TimeSignature { 3, 4 });
    position.setIsPlaying (true);
    instrument.render (64);
    EXPECT_EQ (list.tempo.tempo, 90.0);
    EXPECT_EQ (list.tempo.timeSignatureNumerator, 3);

    list.setParameterValue (Param::sequencerPlay, 1.0f, true);
    instrument.render (512);
    EXPECT_TRUE (list.parameterOn (Param::strumToggle));
    position.setIsPlaying (false);
    instrument.render (512);
    EXPECT_FALSE (list.parameterOn (Param::sequencerPlay));

    position.setIsPlaying (true);
    instrument.render (512);
    list.setParameterValue (Param::sequencerPlay, 1.0f, true);
    instrument.processor->setPlayHead (nullptr);    // as good as a stop
    instrument.render (512);
    EXPECT_FALSE (list.parameterOn (Param::sequencerPlay));
    instrument.processor->setPlayHead (&instrument.playHead);

    position.setBpm (0.0);                          // makes no sense: ignored
    position.setTimeSignature (juce::AudioPlayHead::TimeSignature { 4, 0 });
    instrument.render (64);
    EXPECT_EQ (list.tempo.tempo, 90.0);
}

TEST (Processor, NoNoteOutlivesABypass)
{
    InstalledInstrument instrument (InstalledInstrument::endlessGuitar());
    instrument.render (512, InstalledInstrument::noteOn (52));
    EXPECT_GT (instrument.processor->getInstrument().engine.getActiveVoiceCount(), 0);

    juce::AudioBuffer<float> audio (2, 512);
    juce::MidiBuffer noteOff;
    noteOff.addEvent (juce::MidiMessage::noteOff (1, 52), 0);
    const auto before = peak (instrument.render (2048));
    instrument.processor->processBlockBypassed (audio, noteOff);
    EXPECT_GT (audio.getMagnitude (0, 256), 0.3f * before) << "it fades, or there would be a tick";
    EXPECT_LT (audio.getMagnitude (500, 12), 0.03f * before);
    audio.setSample (1, 7, 1.0e38f);                // whatever the host's buffer held
    instrument.processor->processBlockBypassed (audio, noteOff);
    EXPECT_EQ (audio.getMagnitude (0, 512), 0.0f);
    for (int i = 0; i < 100; ++i)
        instrument.render (512);
    EXPECT_EQ (instrument.processor->getInstrument().engine.getActiveVoiceCount(), 0);
}

TEST (Processor, AStrokeAndASequenceEndWithABypass)
{
    InstalledInstrument instrument (InstalledInstrument::endlessGuitar());
    auto& engine = instrument.processor->getInstrument().engine;
    for (const auto& [index, value] :
         { std::pair (Param::strumToggle, 1.0f), { Param::strumTime, 1000.0f }, { "S-Body Response"_param, 0.1f } })
        instrument.parameters().setParameterValue (index, value, false);
    instrument.render (512);

    for (const auto key : { 72, 60 })
    {
        instrument.render (512, InstalledInstrument::noteOn (key));
        instrument.render (512);
        EXPECT_GT (engine.getActiveVoiceCount(), 0) << key;

        juce::AudioBuffer<float> audio (2, 512);
        juce::MidiBuffer noteOff;
        noteOff.addEvent (juce::MidiMessage::noteOff (1, key), 0);
        instrument.processor->processBlockBypassed (audio, noteOff);
        for (int i = 0; i < 200; ++i)
            instrument.render (512);
        EXPECT_EQ (engine.getActiveVoiceCount(), 0) << key;
        EXPECT_FALSE (instrument.parameters().parameterOn (Param::sequencerPlay));
    }
}

TEST (Processor, WhatTheHostSwitchesOffStaysSilentWhenItIsOnAgain)
{
    InstalledInstrument instrument (InstalledInstrument::endlessGuitar());
    auto& processor = *instrument.processor;
    const auto set = [&] (int index, float value) { instrument.parameters().setParameterValue (index, value, false); };
    for (const auto index : { "FX-Delay-Toggle"_param, "FX-Delay-Enabled1"_param, "FX-Delay-Activated1"_param,
                              "FX-Reverb-Toggle"_param, "FX-Comp-Toggle"_param, "FX-EQ-Toggle"_param })
        set (index, 1.0f);
    set ("AMP-Cabinet Room Mute"_param, 0.0f);

    double rate = 0.0;
    juce::AudioBuffer<float> audio (2, 512);
    juce::MidiBuffer nothing;
    // clang-format off
    const struct { const char* name; bool isOnAudioThread; std::function<void()> switchOff; } ways[]
    {
        { "a bypass", true,  [&] { processor.processBlockBypassed (audio, nothing); } },
        { "a pause",  true,  [&] { processor.reset(); } },
        { "a pause, then a bypass", true,
          [&]
          {
              processor.reset();
              processor.processBlockBypassed (audio, nothing);
              EXPECT_LT (audio.getMagnitude (0, 512), 1.0e-5f);
          } },
        { "off",      false, [&] { processor.releaseResources(); instrument.prepare (rate, 512); } },
        { "new rate", false, [&] { instrument.prepare (50000.0, 512); } },
        { "a bounce", false, [&] { processor.setNonRealtime (true); instrument.prepare (rate, 512); } }
    };
    // clang-format on
    for (const auto strums : { false, true })
        for (const auto hostRate : { 44100.0, 96000.0, 32000.0 })
            for (const auto& [name, isOnAudioThread, switchOff] : ways)
            {
                SCOPED_TRACE (juce::String (name) + (strums ? ", strumming, " : ", ") + juce::String (hostRate));
                rate = hostRate;
                set (Param::strumToggle, strums ? 1.0f : 0.0f);
                set (Param::strumTime, 1000.0f);
                instrument.prepare (rate, 512);

                // A chord that is held, and a string that was let go a moment ago.
                const auto keys = strums ? std::vector { 72 } : std::vector { 45, 52, 57 };
                for (const auto key : keys)
                    instrument.render (512, InstalledInstrument::noteOn (key));
                EXPECT_GT (peak (instrument.render ((int) rate / 4)), 0.01f);
                instrument.render (301, InstalledInstrument::noteOn (keys.back(), 0));
                processor.setNonRealtime (false);        // the next block is the first that may not wait

                {
                    const AudioThreadGuard guard;
                    switchOff();
                    if (isOnAudioThread)
                        processor.processBlock (audio, nothing);
                    EXPECT_TRUE (! isOnAudioThread || guard.getCount() == 0) << guard.describe();
                }
                EXPECT_LT (peak (instrument.render (2 * (int) rate)), 1.0e-5f);

                processor.setNonRealtime (true);
                instrument.render (512, InstalledInstrument::noteOn (keys[0], 0));
                EXPECT_LT (peak (instrument.render ((int) rate / 4)), 1.0e-5f) << "a key that comes up late";
                instrument.render (512, InstalledInstrument::noteOn (keys[0]));
                EXPECT_GT (peak (instrument.render ((int) rate / 4)), 0.01f);
            }
}

TEST (Processor, WheelsAndPedalAreWhereTheyWereLeftDuringABypass)
{
    InstalledInstrument instrument (InstalledInstrument::endlessGuitar());
    auto& processor = *instrument.processor;
    auto& parameters = instrument.parameters();
    constexpr int vibrato = "M-Vibrato"_param, sustainPedal = 64, pedalToHold = 66, pedalToPlay = 67;
    parameters.ccMap[4 + pedalToHold] = Param::holdPedal;
    parameters.ccMap[4 + pedalToPlay] = Param::sequencerPlay;

    const auto wheel = [] (int position) { return juce::MidiMessage::pitchWheel (1, position); };
    const auto controller = [] (int number, int value) {
        return juce::MidiMessage::controllerEvent (1, number, value);
    };
    // clang-format off
    const struct { const char* name; int parameter; juce::MidiMessage before, during; float after; } cases[]
    {
        { "wheel back",       Param::pitchBend, wheel (16383), wheel (8192), 0.0f },
        { "wheel up",         Param::pitchBend, wheel (8192), wheel (16383), 1.0f },
        { "modulation back",  vibrato, controller (1, 127), controller (1, 0), 0.0f },
        { "pedal up",         Param::holdPedal, controller (sustainPedal, 127), controller (sustainPedal, 0), 0.0f },
        { "pedal down",       Param::holdPedal, controller (sustainPedal, 0), controller (sustainPedal, 127), 1.0f },
        { "another pedal",    Param::holdPedal, controller (pedalToHold, 127), controller (pedalToHold, 0), 0.0f },
        { "one that plays",   Param::sequencerPlay, controller (pedalToPlay, 0), controller (pedalToPlay, 127), 0.0f }
    };
    // clang-format on
    juce::AudioBuffer<float> audio (2, 512);
    for (const auto& [name, parameter, before, during, after] : cases)
        for (const int block : { 0, 1 })
            for (const bool isAutomation : { false, true })
            {
                if (isAutomation && parameter == Param::sequencerPlay)
                    continue;                    // the host itself has asked for it

                SCOPED_TRACE (testing::Message() << name << ", block " << block << ", " << isAutomation);
                juce::MidiBuffer first;
                first.addEvent (before, 0);
                instrument.render (512, first);
                processor.setNonRealtime (false);
                for (int i = 0; i < 3; ++i)
                {
                    juce::MidiBuffer midi;
                    if (i == block && ! isAutomation)
                        midi.addEvent (during, 100);
                    if (i == block && isAutomation)
                        parameters.setParameterValue (parameter, after, true);
                    const AudioThreadGuard guard;
                    processor.processBlockBypassed (audio, midi);
                    EXPECT_EQ (guard.getCount(), 0) << guard.describe();
                }
                processor.setNonRealtime (true);
                EXPECT_LT (peak (instrument.render (44100)), 1.0e-5f);
                EXPECT_NEAR (parameters.parameterValue (parameter), after, 0.001f);
            }
}

TEST (Processor, TakesWhateverAHostSends)
{
    InstalledInstrument instrument;
    for (const auto rate : { 8000.0, 44100.0, 50000.0, 96000.0, 384000.0 })
    {
        instrument.prepare (rate, 64);
        for (const auto size : { 0, 1, 64, 5000 })
            for (int i = 0; i < 4; ++i)
            {
                const auto midi = size > 0 ? InstalledInstrument::noteOn (45 + i * 5) : juce::MidiBuffer();
                const auto audio = instrument.render (size, midi);
                for (const auto sample : audio)
                    ASSERT_TRUE (std::isfinite (sample)) << rate << " " << size;
            }
    }
    for (int index = -1; index <= numParameters; ++index)
        for (const auto value : { std::nanf (""), std::numeric_limits<float>::infinity(), -1e30f, 1e30f })
            instrument.parameters().setParameterValue (index, value, true);

    instrument.prepare (44100.0, 512);
    for (int i = 0; i < 20; ++i)
        for (const auto sample : instrument.render (512, InstalledInstrument::noteOn (40 + i)))
            ASSERT_TRUE (std::isfinite (sample));
}

TEST (Processor, NeitherAllocatesNorLocksWhilePlaying)
{
    InstalledInstrument instrument;
    instrument.processor->setNonRealtime (false);
    std::uint32_t random = 1;
    const auto next = [&random] (int count) {
        random = random * 1664525u + 1013904223u;
        return (int) ((random >> 8) % (std::uint32_t) count);
    };
    juce::AudioBuffer<float> audio (2, 256);
    juce::MidiBuffer midi;
    midi.ensureSize (4096);

    for (int block = 0; block < 3000; ++block)
    {
        midi.clear();
        for (int i = next (4); --i >= 0;)
        {
            const auto key = 23 + next (85), velocity = 1 + next (127);
            midi.addEvent (next (3) == 0 ? juce::MidiMessage::noteOff (1, key)
                                         : juce::MidiMessage::noteOn (1, key, (juce::uint8) velocity),
                           next (256));
        }
        if (next (8) == 0)
            midi.addEvent (juce::MidiMessage::controllerEvent (1, next (128), next (128)), 0);

        AudioThreadGuard guard;
        instrument.processor->processBlock (audio, midi);
        ASSERT_EQ (guard.getCount(), 0) << "block " << block << ": " << guard.describe();
    }
    EXPECT_LT (peak ({ audio.getReadPointer (0), 256 }), 100.0f);
}

}
