/*
 * Feeds whole tab files, built in memory, to readTabSong() and checks the songs that come back.
 * The old binary files are written piece by piece by OldFile and writeFileWithTwoVoices(); the XML
 * ones come from ScoreWriter or are put together by hand, and are then zipped. Input that makes no
 * sense, or that would unfold into far more than its own size, has to give a null song. The other
 * tests look at merged voices, at the time a long text takes, and at beams, swing and layout.
 */
#include "support/HarmfulXml.h"
#include "tab/TabRig.h"
#include "tab/readers/TabFile.h"

namespace norx
{

using Score = ScoreWriter;

static std::unique_ptr<QvTabSong> read (const juce::MemoryBlock& bytes)
{
    return readTabSong ({ static_cast<const std::uint8_t*> (bytes.getData()), bytes.getSize() });
}

/** A Guitar Pro 3 file of one bar, which holds one beat with one note. */
struct OldFile
{
    // The refused files differ from these defaults in one field each, so the refusal can be put
    // down to that field.
    int numMeasures = 1, denominator = 4, numBeats = 1, durationCode = 0, fret = 5;

    juce::MemoryBlock write() const
    {
        juce::MemoryOutputStream out;
        const auto ints = [&] (std::initializer_list<int> values) {
            for (auto v : values)
                out.writeInt (v);
        };
        const auto bytes = [&] (std::initializer_list<int> values) {
            for (auto v : values)
                out.writeByte ((char) v);
        };

        // The byte 0x18 is 24, the length of the text after it. The literal is split because the F
        // of FICHIER is a hex digit and would otherwise become part of the escape.
        out << "\x18"
               "FICHIER GUITAR PRO v3.00";
        out.writeRepeatedByte (0, 6 + 9 * 4 + 1);
        ints ({ 90, 0 });
        out.writeRepeatedByte (0, 64 * 12);
        ints ({ numMeasures, 1 });
        bytes ({ 0x03, 3, denominator, 0, 4, 'L', 'e', 'a', 'd' });
        // The name's length was given as 4, so the reader must drop these 36 letters that fill the
        // field up to 40.
        out.writeRepeatedByte ('x', 36);
        // numBeats is what the file claims. One beat follows in any case, so with 2 the reader
        // runs out of data.
        ints ({ 6, 64, 59, 55, 50, 45, 40, 0, 1, 1, 2, 24, 0, 0, numBeats });
        bytes ({ 0, durationCode, 0x20, 0x30, 1, 6, fret });
        return out.getMemoryBlock();
    }
};

TEST (TabReader, ReadsAnOldFileAndRefusesWhatMakesNoSense)
{
    const auto song = read (OldFile { .fret = 27 }.write());
    ASSERT_NE (song, nullptr);
    EXPECT_EQ (withoutMarker (song->tracks[0].name), "Lead");
    const auto& note = song->tracks[0].measures[0].beats[0].notes().at (0);
    EXPECT_EQ (std::tuple (song->tempo, note.string, note.fret, note.velocity), std::tuple (90, 2, 27, 95));

    for (const auto& file : { OldFile { .numMeasures = 2'000'000'000 },
                              { .denominator = 0 },
                              { .numBeats = 501 },
                              { .numBeats = 2 },
                              { .durationCode = -3 },
                              { .durationCode = 7 },
                              { .fret = 101 } })
        EXPECT_EQ (read (file.write()), nullptr);
}

/** A Guitar Pro 5 file of one beat: its first voice has a note, its second a rest that is marked as popped. */
static juce::MemoryBlock writeFileWithTwoVoices()
{
    juce::MemoryOutputStream out;
    const auto ints = [&] (std::initializer_list<int> values) {
        for (auto v : values)
            out.writeInt (v);
    };
    const auto bytes = [&] (std::initializer_list<int> values) {
        for (auto v : values)
            out.writeByte ((char) v);
    };

    out << "\x18"
           "FICHIER GUITAR PRO v5.00";
    out.writeRepeatedByte (0, 6 + 10 * 4 + 11 * 4 + 7 * 4 + 2 + 10 * 4 + 4);
    ints ({ 90 });
    out.writeRepeatedByte (0, 5 + 64 * 12 + 42);
    ints ({ 1, 1 });
    bytes ({ 0x03, 4, 4, 0, 0, 0, 0, 0, 0 });
    out.writeRepeatedByte (0, 2 + 41);
    ints ({ 6, 64, 59, 55, 50, 45, 40, 0, 1, 1, 2, 24, 0, 0 });
    out.writeRepeatedByte (0, 44 + 2);
    ints ({ 1 });
    bytes ({ 0, 0, 0x20, 0x20, 1, 5, 0, 0, 0 });
    ints ({ 1 });
    bytes ({ 0x08, 0, 0x20, 0, 3, 0, 0, 0 });
    return out.getMemoryBlock();
}

TEST (TabReader, TakesTheTouchOfTheFirstVoice)
{
    const auto song = read (writeFileWithTwoVoices());
    ASSERT_NE (song, nullptr);
    const auto& beat = song->tracks[0].measures[0].beats.at (0);
    EXPECT_EQ (beat.notes().at (0).fret, 5);
    // The popped rest of the second voice begins together with the note and must not pass its mark
    // on to the beat they share.
    EXPECT_FALSE (beat.popping);
}

TEST (TabReader, RefusesWhatWouldFillTheMemoryOrTheStack)
{
    const auto repeated = [] (const char* text, int count) { return juce::String::repeatedString (text, count); };
    // All 2000 bars point at the same one, whose single beat lists 500 notes, so a short text
    // would unfold into 2000 * 500 = 1,000,000 notes.
    const auto sameBarForEver = "<G><Tracks><Track/></Tracks><MasterBars>" + repeated ("<M><Bars>0</Bars></M>", 2000)
                              + "</MasterBars><Bars><Bar><Voices>0</Voices></Bar></Bars><Voices><Voice><Beats>0"
                                "</Beats></Voice></Voices><Beats><Beat><Notes>"
                              + repeated ("0 ", 500) + "</Notes></Beat></Beats></G>";

    for (const auto& xml : { sameBarForEver, repeated ("<a>", 100000), juce::String ("<!DOCTYPE a SYSTEM 'b'><a/>"),
                             Score { { { {}, {}, "4/0" } } }.toXml() })
        EXPECT_EQ (read (Score::zip (xml)), nullptr) << xml.substring (0, 40);

    for (const auto* start : { "BCFZ\xff\xff\xff\xff", "BCFZ\x01\x01\x01\x01\xff\xff\xff" })
    {
        juce::MemoryBlock container (100, true);
        // strlen() stops at a zero byte, so the starts contain none; the rest of the 100 bytes
        // stays zero.
        container.copyFrom (start, 0, std::strlen (start));
        EXPECT_EQ (read (container), nullptr);
    }
}

TEST (TabReader, TakesATextInAsManyPiecesAsItComes)
{
    const auto score = fillXml (
        "<G><Score><Title>", [] (int) { return "<![CDATA[a]]>"; }, "</Title></Score></G>", 8 << 20);
    std::unique_ptr<QvTabSong> song;
    // A reader that copied the whole text for each new piece would take quadratic time and miss
    // this limit.
    EXPECT_LT (secondsOf ([&] { song = read (Score::zip (score)); }), bearableSeconds);
    ASSERT_NE (song, nullptr);
    // A piece has 13 characters and adds one letter, so 8 << 20 characters have room for about
    // 645,000 of them.
    EXPECT_GT (song->title.length(), 600000);
}

TEST (TabReader, BeamsSwingsAndPlacesBeats)
{
    const Score::Beat eighth { { { 0, 1 } }, "Eighth" }, sixteenth { { { 0, 1 } }, "16th" };
    // clang-format off
    const auto song = read (Score::zip (Score { { { std::vector (8, sixteenth) },
                                                  { std::vector (3, eighth), "<TripletFeel>Triplet8th</TripletFeel>" },
                                                  { {}, {}, "5/4" } } }.toXml()));
    // clang-format on
    ASSERT_NE (song, nullptr);
    const auto& bars = song->tracks[0].measures;

    using Pairs = std::vector<std::pair<int, int>>;
    // The pairs come first, then 1-2 and 5-6 join two pairs within a quarter. 3 and 4 stay apart,
    // as a new quarter begins at 4.
    EXPECT_EQ (bars[0].beamGroups, (Pairs { { 0, 1 }, { 2, 3 }, { 4, 5 }, { 6, 7 }, { 1, 2 }, { 5, 6 } }));
    EXPECT_EQ (bars[0].beats[0].layoutX, 51);
    // The first bar takes 17 for each of its eight beats and 20 more: 51 + 136 + 20 = 207.
    EXPECT_EQ (bars[1].beats[0].layoutX, 51 + 8 * 17 + 20);

    // A swung pair still fills its quarter, 0.75 + 0.25 = 1. The third eighth has no partner and
    // stays at 0.5.
    for (size_t beat = 0; const auto quarters : { 0.75, 0.25, 0.5 })
        EXPECT_EQ (tabBeatLengthInQuarters (bars[1].beats[beat++]), quarters);
    // A bar without beats gets one that fills it, here with 5 quarters.
    EXPECT_EQ (tabBeatLengthInQuarters (bars[2].beats.at (0)), 5.0);
}

}
