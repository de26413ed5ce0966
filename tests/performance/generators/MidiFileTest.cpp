#include "performance/generators/QvMidiMessageSequence.h"

#include <gtest/gtest.h>

namespace norx
{

struct TestSequence : QvMidiMessageSequence
{
    int getLengthInTicks() const override { return length; }
    int length = 960;
};

static std::string hexOf (const juce::File& file)
{
    juce::MemoryBlock data;
    file.loadFileAsData (data);
    return juce::String::toHexString (data.getData(), (int) data.getSize()).toStdString();
}

TEST (MidiFile, WritesOneTrackWithRunningStatus)
{
    TestSequence sequence;
    const juce::TemporaryFile temporary (".mid");
    const auto& file = temporary.getFile();
    const auto channelForString = [] (int string) { return string + 4; };
    const std::string header = "4d 54 68 64 00 00 00 06 00 01 00 01 01 e0 4d 54 72 6b 00 00 00 ";
    const std::string start = "00 ff 51 03 07 a1 20 00 ff 58 04 04 02 01 60 ";
    sequence.setTempoEvent (juce::MidiMessage::tempoMetaEvent (500000));
    sequence.setTimeSignatureEvent (juce::MidiMessage::timeSignatureMetaEvent (4, 4));

    ASSERT_TRUE (sequence.writeMidiFile (file, true, false, {}));
    EXPECT_EQ (hexOf (file), header + "1f " + start + "00 e0 00 40 00 b0 01 00 87 3f 40 00 00 ff 2f 00");

    // String 3: its key, the note on 479.5, which rounds to 480 like 480.5; a chord's name; another string's note.
    QvMidiEventList notes;
    notes.addNotePair (juce::MidiMessage (0x90, 33, 30, 479.5), juce::MidiMessage (0x90, 33, 0, 479.5), 3);
    notes.addNotePair (juce::MidiMessage (0x90, 60, 100, 479.5), juce::MidiMessage (0x90, 60, 0, 959.0), 3);
    notes.events.push_back ({ juce::MidiMessage (0x90, 64, 100, 480.5), -1 });
    notes.sort();
    sequence.setPendingList (QvMidiMessageSequence::notes, notes);
    QvMidiTrack names;
    auto name = juce::MidiMessage::textMetaEvent (6, "C");
    name.setTimeStamp (480.2);
    names.addEvent (name);
    sequence.setExportOnlyTrack (names);

    ASSERT_TRUE (sequence.writeMidiFile (file, true, false, {}));
    EXPECT_EQ (hexOf (file), header + "2f " + start
                                 + "83 60 90 21 1e 00 21 00 00 3c 64 00 ff 06 01 43 00 90 40 64 "
                                   "83 5f 3c 00 00 b0 40 00 00 ff 2f 00");
    ASSERT_TRUE (sequence.writeMidiFile (file, false, true, channelForString));
    EXPECT_EQ (hexOf (file), header + "2a " + start
                                 + "83 60 96 3c 64 00 ff 06 01 43 00 90 40 64 "
                                   "83 5f 96 3c 00 00 b0 40 00 00 ff 2f 00");

    // A shorter sequence cuts the notes at its end, and drops what begins there.
    sequence.length = 480;
    notes.addNotePair (juce::MidiMessage (0x90, 62, 100, 480.0), juce::MidiMessage (0x90, 62, 0, 490.0), 3);
    notes.sort();
    sequence.setPendingList (QvMidiMessageSequence::notes, notes);
    ASSERT_TRUE (sequence.writeMidiFile (file, false, false, {}));
    EXPECT_EQ (hexOf (file), header + "1b " + start + "83 60 90 3c 64 00 3c 00 00 ff 2f 00");

    EXPECT_FALSE (sequence.writeMidiFile (file.getChildFile ("no folder/riff.mid"), false, false, {}));
}

}
