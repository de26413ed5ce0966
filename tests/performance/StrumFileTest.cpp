/*
 * Writes chord banks and strum patterns to a temporary folder, reads them back and compares, and
 * also feeds the readers foreign or broken input to fix what they make of it. The last test goes
 * further: it installs the delivered content and plays each pattern through a guitarist and a
 * sequencer, checking the notes bar by bar. The tests share a fixture with a folder, 24 chord
 * slots and a bank reference, built anew for each test.
 */
#include "Installer.h"
#include "base/files/PresetDocument.h"
#include "base/files/QvAppInfo.h"
#include "performance/Guitar.h"
#include "performance/chords/ChordBankFile.h"
#include "performance/generators/QvSequencer.h"

#include <gtest/gtest.h>

namespace norx
{

struct StrumFileTest : testing::Test
{
    // The temporary file is only a name until the directory is made here.
    StrumFileTest() { folder.createDirectory(); }
    ~StrumFileTest() override { folder.deleteRecursively(); }

    juce::File folder = juce::File::createTempFile ("content");
    std::array<ChordShape, 24> slots;
    ChordBankRef reference;
};

TEST_F (StrumFileTest, KeepsAChordBank)
{
    reference.folder = folder.getFullPathName();
    reference.name = "Mine";
    reference.author = "Ann";
    reference.category = 4;
    reference.key = 9;
    // Type comes first and root second: type 35 on root 9 is the Am6 expected below.
    slots[1].set (35, 9);
    slots[2].frets = { 0, 3, 2, 0, 1, 0 };
    slots[2].recogniseFromFrets();                               // a fingering of one's own
    slots[3].setType (ChordShape::userType);
    slots[3].frets = { 1, 2, 3, 4, 5, 6 };
    // The loader is given just folder and name, so the file must be called after the bank.
    const auto file = folder.getChildFile ("Mine.chords");
    ASSERT_TRUE (writePresetDocument (*createChordBankXml (reference, slots), file));

    // A rating stays with the file that is written anew.
    auto document = juce::parseXML (file);
    // The bank reference knows no rating, so the second write has to take the 4 from the file it
    // replaces.
    document->setAttribute ("Rating", 4);
    ASSERT_TRUE (document->writeTo (file));
    ASSERT_TRUE (writePresetDocument (*createChordBankXml (reference, slots), file));
    EXPECT_EQ (juce::parseXML (file)->getIntAttribute ("Rating"), 4);

    // The author is left out here; "Ann" can only come from the file.
    ChordBankRef wanted { reference.folder, reference.name, {} }, current;
    std::array<ChordShape, 24> loaded;
    ASSERT_TRUE (loadChordBankFile (wanted, current, loaded));
    EXPECT_EQ (current.author, "Ann");
    EXPECT_EQ (current.category, 4);
    EXPECT_EQ (current.key, 9);
    // Slot 0 was never set, so an untouched default chord has to survive the trip as well.
    for (size_t i = 0; i < slots.size(); ++i)
        EXPECT_TRUE (loaded[i].sameFrets (slots[i])) << i;
    EXPECT_EQ (loaded[1].getName(), "Am6");
    EXPECT_EQ (loaded[3].type, ChordShape::userType);

    // What can't be read changes nothing.
    file.replaceWithText ("<Chords Author=\"Eve\"><Chord ID=\"1\"");
    wanted.author = "other";
    EXPECT_FALSE (loadChordBankFile (wanted, current, loaded));
    EXPECT_EQ (current.author, "Ann");
    // A folder that is not an absolute path is refused.
    EXPECT_FALSE (loadChordBankFile ({ "relative", "Mine", {} }, current, loaded));
}

TEST_F (StrumFileTest, ReadsChordBanksOfOthers)
{
    // Chord IDs count from 1, so ID 1 fills slot 0. String 6 is the lowest: the first chord reads
    // 3 2 0 0 0 3, which is G in spite of its root C and position 4. String 9 doesn't exist and is
    // passed over.
    const auto document = juce::parseXML (R"(<Chords Category="Polka">
        <Chord ID="1" Root="C" Type="User" Pos="4"><String ID="6" Fret="3"/>
            <String ID="5" Fret="2"/><String ID="4" Fret="0"/><String ID="3" Fret="0"/>
            <String ID="2" Fret="0"/><String ID="1" Fret="3"/><String ID="9" Fret="7"/></Chord>
        <Chord ID="2" Root="D" Type="m7"/>
        <Chord ID="25" Root="E" Type="min"/>  <Chord Root="E" Type="min"/>
        <Chord ID="4" Root="H" Type="?" Pos="-700"><String ID="1" Fret="1000000"/></Chord></Chords>)");
    applyChordBankXml (*document, reference, slots);
    // Polka reads as 12, and the key that is absent as 11.
    EXPECT_EQ (reference.category, 12);
    EXPECT_EQ (reference.key, 11);
    EXPECT_EQ (slots[0].getName(), "G") << "what the hand plays counts, not the word User";
    EXPECT_EQ (slots[0].position, 0);
    EXPECT_EQ (slots[1].getName(), "Dm7");
    // A root and a type that are unknown, with absurd numbers, end as the plain C.
    EXPECT_EQ (slots[3].getName(), "C");
    // Neither ID 25 nor the chord without an ID may land in the last slot.
    EXPECT_EQ (slots[23].getName(), "C");
}

TEST_F (StrumFileTest, KeepsAStrumPattern)
{
    QvSEQPattern pattern;
    pattern.folder = folder.getFullPathName();
    pattern.name = "Rock #1";
    pattern.author = "Ann";
    pattern.category = 5;
    pattern.timeSignature = 4;
    pattern.quantize = 3;
    pattern.tempo = 96;
    pattern.steps = { { 72, 100, 0, 3 }, { 62, 80, 4, 17 } };
    ASSERT_TRUE (writePresetDocument (*pattern.createXml(), folder.getChildFile ("Rock #1.strumseq")));

    QvSEQPattern loaded;
    ASSERT_TRUE (loaded.loadFile (pattern.folder, pattern.name));
    EXPECT_TRUE (loaded.clean);
    // Comparing the XML text covers all that is written in one step; a field that createXml()
    // leaves out would go unnoticed.
    EXPECT_EQ (loaded.createXml()->toString(), pattern.createXml()->toString());
    EXPECT_EQ (loaded.steps[1].end, 17);

    EXPECT_FALSE (loaded.loadFile (pattern.folder, "none"));
    EXPECT_EQ (loaded.name, "Rock #1") << "a pattern that can't be read leaves the old one";

    // The pattern still holds 4, 3 and 96 from the file, so this also shows that a header without
    // a tempo resets it to 120.
    readStrumPatternHeader (*juce::parseXML (R"(<Pattern Time-Signature="5/4" Quantize="1/5"/>)"), loaded);
    EXPECT_EQ (loaded.timeSignature, 5);
    EXPECT_EQ (loaded.quantize, 6);
    EXPECT_EQ (loaded.tempo, 120);
}

/** The guitarist plays every rhythm that we deliver over four chords. */
TEST_F (StrumFileTest, DeliversRhythmsThatPlayEveryChordAndEnd)
{
    // Has to come first, as the bank and the patterns are read from the application's folders
    // below.
    ASSERT_TRUE (Installer().run().wasOk());
    const auto banks = getAppInfo().getChordBankFolder().getFullPathName();
    const auto patterns = getAppInfo().getStrumPatternFolder().findChildFiles (juce::File::findFiles, true);
    EXPECT_GE (patterns.size(), 8);
    ASSERT_TRUE (loadChordBankFile ({ banks, "Default", {} }, reference, slots));
    for (const auto& chord : slots)
        EXPECT_TRUE (chord.type != ChordShape::userType && chord.position == 0);

    for (const auto& file : patterns)
    {
        const auto name = file.getFileNameWithoutExtension();
        QvSEQPattern pattern;
        ASSERT_TRUE (pattern.loadFile (file.getParentDirectory().getFullPathName(), name));

        // A new guitarist for each pattern, so nothing that rings or is held passes from one to
        // the next.
        Guitar guitar;
        guitar.slots = slots;
        guitar.set (Param::strumToggle, 1).set (Param::strumTime, 30);
        // The fixed tempo must match the 500 ms per quarter in the length of a bar below.
        QvSequencer sequencer (guitar.engine, guitar.updates, [] { return 120.0; });
        sequencer.setPatternSource (&pattern);
        sequencer.setTimeSignature (pattern.timeSignature);
        sequencer.setStepLength (pattern.quantize);
        // Comes after the source, time signature and step length, and before the bar is measured.
        // With 480 ticks to a quarter, 16 steps of 120 ticks would make 1920 / 480 * 500 = 2000
        // ms.
        sequencer.commitPattern();

        // Every chord comes shortly before its bar.
        const double barMs = sequencer.getStepsPerPattern() * sequencer.getStepTicks() / 480.0 * 500.0;
        // Pressing and releasing a key takes 2 ms. The first wait is 7 ms short of a bar after the
        // clock is started; the later ones make each round exactly a bar long, so the lead of 7 ms
        // stays.
        for (const int key : { 36, 43, 45, 41 })                 // C, G, Am, F, changed softly
        {
            guitar.on (key, 40).off (key);
            // Only a sequencer that stands still is started; in later rounds it runs on through
            // the chord change.
            if (! sequencer.active)
                guitar.engine.queueStartClock (sequencer, 1.0, sequencer.getStepMultiplier(),
                                               &guitar.tempo.sequencerStep, 0.0);
            guitar.wait (barMs - (key == 36 ? 7.0 : 2.0));
            int notes = 0;
            // Emptying the log each round makes the count below one of a single bar.
            for (const auto& [time, command] : std::exchange (guitar.engine.heard, {}))
                if (command.type == VoiceCommandType::StartNote && (command.echoNoteOn || command.mutedNote))
                {
                    ++notes;
                    // Note 64 with an offset of 3 is 67, pitch class 7. The sum must not be
                    // negative, since it becomes an index.
                    const auto pitch = (size_t) ((command.note + command.pitchOffset) % 12);
                    EXPECT_TRUE (guitar.chord.pitchClasses[pitch]) << name << " " << guitar.chord.getName();
                }
            EXPECT_GE (notes, 8) << name;
        }

        guitar.engine.queueStopClock (sequencer);                // in the middle of it
        // Half a second for the clock to go and the last notes to end.
        guitar.wait (500);
        EXPECT_TRUE (guitar.engine.clocks.empty());
        EXPECT_TRUE (guitar.engine.hangingNotes().empty()) << name;
    }
}

}
