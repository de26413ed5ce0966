/*
 * Runs the built plug-in in the host tool, once per format, and judges it by the files that the
 * tool leaves: a stored state, a sound file or a picture. Tests that play first install the
 * product and a guitar library, and write the song as a MIDI file. The base class checks that the
 * tool itself ended well.
 */
#include "Bundle.h"
#include "Installer.h"
#include "support/CodedLibrary.h"

#include <juce_audio_formats/juce_audio_formats.h>
#include <juce_graphics/juce_graphics.h>

#include <set>

namespace
{

class EachFormat : public Bundle, public testing::WithParamInterface<Format>
{
protected:
    // Hides the function of the base class and fills in the format that the test is running for.
    void run (const juce::StringArray& options) { Bundle::run (GetParam(), options); }

    // The installer runs before the library is written into the product's folder. The times in the
    // track are ticks, 480 to a quarter note.
    void installGuitarAndSong (const juce::MidiMessageSequence& track)
    {
        ASSERT_TRUE (norx::Installer().run().wasOk());
        const auto library = juce::File (norx::getAppInfo().getProductFolder()).getChildFile ("Library");
        ASSERT_TRUE (norx::CodedLibrary::completeGuitar().write (library).wasOk());

        juce::MidiFile song;
        song.setTicksPerQuarterNote (480);
        song.addTrack (track);
        juce::FileOutputStream stream (getFile ("song.mid"));
        ASSERT_TRUE (song.writeTo (stream));
    }
};

TEST_P (EachFormat, GivesBackTheDocumentOfASong)
{
    getFile ("song.xml")
        .replaceWithText (
            R"(<PYR_STATE Ver="4.1.0"><Parameter Name="M-Rel Gain" Value="0.75" Index="10"/></PYR_STATE>)");

    run ({ "--state", getFile ("song.xml").getFullPathName(), "--store", getFile ("stored.xml").getFullPathName() });

    const auto stored = juce::parseXML (getFile ("stored.xml"));
    ASSERT_NE (stored, nullptr);
    EXPECT_EQ (stored->getTagName(), "PYR_STATE");
    EXPECT_EQ (stored->getStringAttribute ("Ver"), "4.1.0");

    const auto* parameter = stored->getChildByAttribute ("Name", "M-Rel Gain");
    ASSERT_NE (parameter, nullptr);
    EXPECT_EQ (parameter->getStringAttribute ("Value"), "0.75");
}

TEST_P (EachFormat, PlaysASong)
{
    juce::MidiMessageSequence track;
    // A quarter lasts a million microseconds, so 480 ticks are one second. The note sounds from
    // second 1 to 2, and with the tail of 0.5 the file has 2.5 * 44100 = 110250 samples.
    track.addEvent (juce::MidiMessage::tempoMetaEvent (1000000));
    track.addEvent (juce::MidiMessage::noteOn (1, 52, 0.7f), 480.0);        // after a second
    track.addEvent (juce::MidiMessage::noteOff (1, 52), 960.0);
    installGuitarAndSong (track);

    // A block of 333 does not divide the 44100 samples before the note, so the note starts inside
    // a block: 132 blocks end at 43956, 144 samples earlier.
    run ({ "--song", getFile ("song.mid").getFullPathName(), "--sound", getFile ("song.wav").getFullPathName(),
           "--rate", "44100", "--block", "333", "--tail", "0.5" });

    const std::unique_ptr<juce::AudioFormatReader> reader (
        juce::WavAudioFormat().createReaderFor (getFile ("song.wav").createInputStream().release(), true));
    ASSERT_NE (reader, nullptr);
    EXPECT_EQ (reader->sampleRate, 44100.0);
    EXPECT_EQ (reader->bitsPerSample, 24u);
    ASSERT_EQ (reader->numChannels, 2u);
    ASSERT_EQ (reader->lengthInSamples, 110250);

    juce::AudioBuffer<float> sound (2, 110250);
    reader->read (&sound, 0, 110250, 0, true, true);
    // Silence up to the note, then sound on both sides within 2205 samples, which is 50 ms.
    EXPECT_LT (sound.getMagnitude (0, 44100), 0.0001f);
    EXPECT_GT (sound.getMagnitude (0, 44100, 2205), 0.001f);
    EXPECT_GT (sound.getMagnitude (1, 44100, 2205), 0.001f);
}

TEST_P (EachFormat, PlaysNotesThatOverlapOnOneKeyAsTheyAreWritten)
{
    getFile ("song.xml")
        .replaceWithText (R"(<PYR_STATE Ver="4.1.0"><Parameter Name="S-Strum Toggle" Value="1" Index="18"/>)"
                          R"(<Parameter Name="S-Chord Mode" Value="1" Index="28"/></PYR_STATE>)");

    // A bass that is played legato, and on the off-beat the rest of its chord, which is strummed: F major.
    juce::MidiMessageSequence track;
    for (const auto& [key, begin, end] :
         { std::tuple (41, 0, 970), { 41, 960, 1920 }, { 45, 1440, 1900 }, { 48, 1440, 1900 }, { 72, 1500, 1800 } })
    {
        // The sequence sorts by time, so the end at 970 lands after the second start of key 41 at
        // 960. If that end silenced the second note too, the bass would be missing when 45 and 48
        // begin at 1440.
        track.addEvent (juce::MidiMessage::noteOn (1, key, 0.7f), begin);
        track.addEvent (juce::MidiMessage::noteOff (1, key), end);
    }
    installGuitarAndSong (track);

    run ({ "--state", getFile ("song.xml").getFullPathName(), "--song", getFile ("song.mid").getFullPathName(),
           "--sound", getFile ("song.wav").getFullPathName(), "--store", getFile ("stored.xml").getFullPathName() });

    const auto stored = juce::parseXML (getFile ("stored.xml"));
    ASSERT_NE (stored, nullptr);
    // The root is counted in semitones from C, so key 41 gives 41 - 36 = 5, an F. The 0 stands for
    // major.
    for (const auto& [name, value] : { std::pair ("S-Dt Chord R", 5), { "S-Dt Chord T", 0 } })
    {
        const auto* parameter = stored->getChildByAttribute ("Name", name);
        ASSERT_NE (parameter, nullptr);
        EXPECT_EQ (parameter->getIntAttribute ("Value"), value) << name;
    }
}

TEST_P (EachFormat, OpensItsEditor)
{
    run ({ "--picture", getFile ("editor.png").getFullPathName() });

    const auto picture = juce::ImageFileFormat::loadFrom (getFile ("editor.png"));
    ASSERT_EQ (picture.getBounds(), juce::Rectangle<int> (1280, 640));

    std::set<juce::uint32> colours;
    for (int y = 0; y < picture.getHeight(); y += 2)
        for (int x = 0; x < picture.getWidth(); x += 2)
            colours.insert (picture.getPixelAt (x, y).getARGB());
    // A window that was opened but not painted would show hardly more than one colour. Every
    // second pixel in both directions is enough to tell.
    EXPECT_GT (colours.size(), 10u);
}

INSTANTIATE_TEST_SUITE_P (, EachFormat, testing::ValuesIn (formats));

}
