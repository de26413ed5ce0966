#include "Bundle.h"
#include "Installer.h"
#include "NoisePlayer.h"
#include "SampleLibraryWriter.h"
#include "base/files/ConfigStore.h"

#include <juce_audio_formats/juce_audio_formats.h>

#include <algorithm>
#include <complex>

using namespace norx;

namespace
{

/** One of tests/pieces, and what is heard when it is played well. */
struct Piece
{
    struct Moment
    {
        double seconds, pitch;
    };

    const char* name;
    Pickup pickup;

    // Only these are recorded: a note that is played in another way, picked instead of hammered, stays silent.
    std::map<Articulation, std::vector<int>> recordings;

    int numNotes;                   // that the guitarist plays
    double begins, ends;            // seconds: the first note, and the hand that stops the last
    double average;                 // dB between the two
    double afterwards;              // dB that echo and reverb may still have a second later
    std::vector<Moment> moments;
};

void PrintTo (const Piece& piece, std::ostream* stream) { *stream << piece.name; }

using enum Articulation;

// clang-format off
const Piece pieces[] =
{
    { "melody", neckPickup,
      { { sustain, { 45, 52, 57, 60, 62, 64, 67, 69 } }, { hammerOn, { 60, 65 } }, { pullOff, { 59, 60, 64 } },
        { slideUp, { 64, 65, 66, 67, 68, 69, 72 } }, { slideDown, { 71 } }, { slideOut, { 64 } } },
      32, 0.714, 17.07, -22.5, -44.0,
      { { 0.9, 57 }, { 1.25, 60 }, { 1.6, 64 }, { 1.9, 69 },
        { 2.44, 69.55 }, { 2.52, 69 },                                // vibrato
        { 4.3, 62 }, { 4.78, 64 },                                    // a slide
        { 6.39, 65 }, { 6.88, 60 }, { 7.06, 59 },                     // a hammer-on, two pull-offs
        { 9.7, 69 }, { 10.48, 72 }, { 11.6, 71 },                     // slides: five frets, three, one back
        { 12.25, 69 }, { 12.72, 67 } } },                             // a bend and its release

    { "strummed", bothPickups,
      { { sustain, { 41, 43, 45, 47, 48, 50, 52, 53, 55, 57, 59, 60, 62, 64, 65, 67 } } },
      432, 0.161, 39.375, -20.0, -60.0,
      { { 0.45, 52 }, { 2.75, 47 }, { 5.05, 45 }, { 7.35, 41 },       // C, G, Am, F, Dm, Cadd9: each by a new note
        { 28.1, 65 }, { 35.0, 62 } } },                               // that no other string's partial can cancel

    { "riff", bridgePickup,
      { { palmMute, { 40, 41 } }, { sustain, { 40, 43, 45, 47, 50, 52, 54, 55, 57, 59 } }, { pinchHarmonic, { 57 } } },
      76, 0.116, 17.39, -21.0, -90.0,
      { { 0.42, 59 }, { 6.78, 60 },                                   // palm mutes, by their third partials
        { 1.7, 62 }, { 3.5, 64 }, { 7.15, 66 },                       // the fifths of G, A and B
        { 16.7, 81 }, { 17.33, 79 } } }                               // a pinch harmonic that dives
};
// clang-format on

/** Records the piece's notes and the hand's noises on the modelled guitar, once each and with a medium stroke. */
juce::Result record (const Piece& piece, const juce::String& libraryName)
{
    const auto folder = getAppInfo().getProductFolder().getChildFile ("Library");
    const GuitarPlayer player (piece.pickup, GuitarPlayer::Hand::pick, 1);
    const NoisePlayer noises (1);
    SampleContainerWriter container (folder.getChildFile (libraryName + ".dat"));
    SampleLibraryWriter library (folder, libraryName);
    std::map<std::pair<Articulation, int>, juce::int64> offsets;

    auto groups = guitar::libraryGroups();
    std::ranges::stable_sort (groups, std::greater(), &LibraryGroup::string); // the highest string serves the others
    for (const auto& group : groups)
    {
        const auto kind = group.articulation;
        const auto wanted = piece.recordings.find (kind == releaseNoise ? sustain : kind);
        library.addGroup (group.id, group.name);

        for (const auto note : group.rootNotes)
        {
            if (kind != noise && (wanted == piece.recordings.end() || std::ranges::count (wanted->second, note) == 0))
                continue;

            auto& offset = offsets.try_emplace ({ kind, note }, -1).first->second;
            if (kind == noise)
                offset = container.add (noises.play (group.id, note, 0).audio);
            else if (offset < 0)
                offset = container.add (player.play (kind, group.string, note, 1, 0).audio);
            library.addSample ({ group.id, note, 0, 0, container.getFileName(), offset });
        }
    }
    const auto written = container.finish();
    return written.failed() ? written : library.finish();
}

constexpr double rate = 48000.0;

int framesOf (double seconds) { return juce::roundToInt (seconds * rate); }

/** dB of the louder side. */
double levelOf (const juce::AudioBuffer<float>& sound, double from, double to)
{
    const auto side = [&] (int channel) { return sound.getRMSLevel (channel, framesOf (from), framesOf (to - from)); };
    return juce::Decibels::gainToDecibels (std::max (side (0), side (1)), -200.0f);
}

/** The strongest pitch within a semitone of the expected one, both sides heard as one; 0 when none is strong. */
double pitchAt (const juce::AudioBuffer<float>& sound, const Piece::Moment& moment)
{
    constexpr auto fullTurn = 2.0 * std::numbers::pi;
    const auto length = framesOf (24.0 / frequencyOf (moment.pitch)), first = framesOf (moment.seconds) - length / 2;
    double pitch = 0.0, strongest = juce::Decibels::decibelsToGain (-48.0);

    for (int cents = -100; cents <= 100; cents += 5)
    {
        const auto tried = moment.pitch + cents / 100.0, step = fullTurn * frequencyOf (tried) / rate;
        std::complex<double> sum;
        for (int i = 0; i < length; ++i)
            sum += std::polar (1.0 - std::cos (fullTurn * i / length), step * i)
                 * (double) (sound.getSample (0, first + i) + sound.getSample (1, first + i));

        if (const auto amplitude = std::abs (sum) / length; amplitude > strongest)
        {
            strongest = amplitude;
            pitch = tried;
        }
    }
    return pitch;
}

class Pieces : public Bundle, public testing::WithParamInterface<Piece>
{
protected:
    void expectValuesTakenUp (const juce::XmlElement& document) const
    {
        const auto stored = juce::parseXML (getFile ("stored.xml"));
        ASSERT_NE (stored, nullptr);
        for (const auto* given : document.getChildWithTagNameIterator ("Parameter"))
        {
            const auto name = given->getStringAttribute ("Name");
            const auto* taken = stored->getChildByAttribute ("Name", name);
            ASSERT_NE (taken, nullptr) << name;
            EXPECT_EQ (taken->getStringAttribute ("Value"), given->getStringAttribute ("Value")) << name;
        }
    }

    void expectAllNotesPlayedAndEnded (const Piece& piece) const
    {
        juce::FileInputStream stream (getFile ("sent.mid"));
        juce::MidiFile sent;
        ASSERT_TRUE (stream.openedOk() && sent.readFrom (stream, false));
        sent.convertTimestampTicksToSeconds();

        std::vector<double> starts, ends;
        for (const auto* event : *sent.getTrack (0))
            if (const auto& message = event->message; message.isNoteOnOrOff())
                (message.isNoteOn() ? starts : ends).push_back (message.getTimeStamp());

        ASSERT_EQ ((int) starts.size(), piece.numNotes);
        ASSERT_EQ ((int) ends.size(), piece.numNotes);
        EXPECT_NEAR (starts.front(), piece.begins, 0.002);
        EXPECT_LT (ends.back(), piece.ends + 0.01);
    }

    void expectGoodSound (const Piece& piece) const
    {
        const std::unique_ptr<juce::AudioFormatReader> reader (
            juce::WavAudioFormat().createReaderFor (getFile ("sound.wav").createInputStream().release(), true));
        ASSERT_NE (reader, nullptr);
        ASSERT_EQ (reader->sampleRate, rate);
        juce::AudioBuffer<float> sound (2, (int) reader->lengthInSamples);
        reader->read (&sound, 0, sound.getNumSamples(), 0, true, true);

        EXPECT_LT (sound.getMagnitude (0, sound.getNumSamples()), 0.9f) << "it comes close to clipping";
        EXPECT_NEAR (levelOf (sound, piece.begins, piece.ends), piece.average, 2.5);
        EXPECT_LT (levelOf (sound, 0.0, piece.begins - 0.002), -90.0) << "it hums or thumps before the first note";
        EXPECT_LT (levelOf (sound, piece.ends + 1.0, piece.ends + 1.5), piece.afterwards) << "a note hangs";

        for (auto seconds = piece.begins; seconds + 0.2 < piece.ends; seconds += 0.1)
            EXPECT_GT (levelOf (sound, seconds, seconds + 0.2), -50.0) << "silence at " << seconds << " s";

        for (const auto& moment : piece.moments)
            EXPECT_NEAR (pitchAt (sound, moment), moment.pitch, 0.17) << "at " << moment.seconds << " s";
    }
};

TEST_P (Pieces, SoundAsWritten)
{
    const auto& piece = GetParam();
    const auto song =
        juce::File (juce::CharPointer_UTF8 (NORX_PIECES)).getChildFile (piece.name).withFileExtension ("mid");
    const auto state = song.withFileExtension ("xml");
    const auto document = juce::parseXML (state);
    ASSERT_NE (document, nullptr);

    ASSERT_TRUE (Installer().run().wasOk());
    ASSERT_TRUE (setConfigValue ("info", getAppInfo().getProductCode(), "midiOut", "true"));
    ASSERT_TRUE (record (piece, document->getChildByName ("DBName")->getStringAttribute ("Value")).wasOk());

    for (const auto& format : formats) // in one test: recording takes longer than playing
    {
        SCOPED_TRACE (format.name);
        run (format, { "--state", state.getFullPathName(), "--song", song.getFullPathName(), "--sound",
                       getFile ("sound.wav").getFullPathName(), "--sent", getFile ("sent.mid").getFullPathName(),
                       "--store", getFile ("stored.xml").getFullPathName() });

        expectValuesTakenUp (*document);
        expectAllNotesPlayedAndEnded (piece);
        expectGoodSound (piece);
    }
}

INSTANTIATE_TEST_SUITE_P (, Pieces, testing::ValuesIn (pieces));

}
