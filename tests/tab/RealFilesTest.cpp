/*
 * Checks the tab readers and the player against a folder of tab files and a table of expected
 * values. The tests cover what a track contains, the order of its bars, whether formats of one
 * song play alike, whether exported notes end, and whether truncated data is refused. Without the
 * folder, SetUp() skips each test before its body runs.
 */
#include "TabRig.h"
#include "tab/readers/TabFile.h"

namespace norx
{

/** Files that others wrote, with what independent readers find in them. They lie beside the project. */
class RealTabs : public testing::Test
{
protected:
    void SetUp() override
    {
        if (! folder.isDirectory())
            GTEST_SKIP() << "There are no tabs in " << NORX_TABS;
    }

    juce::Array<juce::File> getFiles() const
    {
        // Searches subfolders too; the pattern takes in gp3, gp4, gp5, gpx and plain gp.
        return folder.findChildFiles (juce::File::findFiles, true, "*.gp*");
    }

    const juce::File folder { juce::File::getCurrentWorkingDirectory().getChildFile (juce::CharPointer_UTF8 (NORX_TABS)) };
};

TEST_F (RealTabs, HoldWhatOtherReadersFind)
{
    // The columns of the table in their order, used as indices into a row.
    enum { path, title, tempo, bars, number, name, strings, playable, notes, frets, stringSum, quarters, firstNote };
    juce::StringArray lines;
    folder.getChildFile ("expected.tsv").readLines (lines);
    lines.removeEmptyStrings();
    // A missing or shortened table would otherwise pass with few rows or none. The first line is
    // skipped below, so at least 61 rows get checked.
    ASSERT_GT (lines.size(), 61);

    for (int line = 1; line < lines.size(); ++line)
    {
        SCOPED_TRACE (lines[line]);
        const auto row = juce::StringArray::fromTokens (lines[line], "\t", "");
        const auto expect = [&] (int column, double value)
        {
            // A question mark leaves a value unchecked, and a dash stands for -1, which is what
            // first keeps when no note counts.
            if (row[column] != "?")
            {
                EXPECT_NEAR (value, row[column] == "-" ? -1.0 : row[column].getDoubleValue(), 0.001)
                    << "column " << column;
            }
        };

        const auto file = folder.getChildFile (row[path]);
        const auto song = readTabFile (file);
        ASSERT_NE (song, nullptr);
        // The table counts tracks from 1. A 0 would wrap round to a huge index, for which at()
        // throws.
        const auto& track = song->tracks.at ((size_t) row[number].getIntValue() - 1);
        // An empty title in the table means that the song should be called after its file.
        EXPECT_EQ (withoutMarker (song->title), row[title].isEmpty() ? file.getFileNameWithoutExtension() : row[title]);
        EXPECT_TRUE (row[name] == "?" || withoutMarker (track.name).startsWith (row[name])) << track.name;
        EXPECT_EQ (QvTabPlayer::isTrackPlayable (track), row[playable] == "yes");

        double count = 0, fretTotal = 0, stringTotal = 0, length = 0, first = -1;
        for (const auto& measure : track.measures)
            for (const auto& beat : measure.playedBeats())
            {
                for (const auto& note : beat.notes())
                    if (! note.tied && ! note.effect.deadNote && note.fret >= 0)
                    {
                        // Only the first counted note sets this, to the quarters that passed
                        // before its beat. After two beats of 960 ticks without such a note,
                        // length is 2, and so first becomes 2.
                        first = count++ == 0 ? length : first;
                        fretTotal += note.fret;
                        stringTotal += note.string;
                    }
                // Outside the loop over notes, so beats whose notes are all tied or dead still
                // take up time.
                length += tabBeatTicks (beat) / 960.0;
            }

        expect (tempo, song->tempo);
        expect (bars, (double) track.measures.size());
        expect (strings, (double) track.strings.size());
        expect (notes, count);
        expect (frets, fretTotal);
        expect (stringSum, stringTotal);
        expect (quarters, length);
        expect (firstNote, first);
    }
}

TEST_F (RealTabs, RepeatAsWritten)
{
    const auto orderOf = [this] (const char* path)
    {
        return getBarOrder (readTabFile (folder.getChildFile (path))->tracks[0]);
    };
    EXPECT_EQ (orderOf ("gp5/repeat-close.gp5"), (std::vector { 1, 2, 1, 2, 3 }));
    EXPECT_EQ (orderOf ("gp5/repeat-close-multi.gp5"), (std::vector { 1, 2, 1, 2, 1, 2, 1, 2, 3 }));
    // Bars 1 and 2 play twice; the third pass goes from bar 1 straight to bar 3.
    EXPECT_EQ (orderOf ("gp/volta.gp"), (std::vector { 1, 2, 1, 2, 1, 3, 4 }));
    EXPECT_EQ (orderOf ("gp5/demo-v5.gp5").size(), 52u);
}

TEST_F (RealTabs, OneSongPlaysAlikeInEveryFormat)
{
    const auto play = [this] (const juce::String& name, const juce::String& format)
    {
        TabRig rig;
        EXPECT_TRUE (rig.player.loadTabFile (folder.getChildFile (format + "/" + name + "." + format)));
        rig.playToEnd();
        // Sorted, so the order in which notes of one moment were heard doesn't matter, while a
        // note that sounds twice still counts twice.
        std::multiset<std::tuple<long, int, int>> notes;
        for (const auto& start : rig.heard())
            notes.insert ({ start.time, start.string, start.fret });
        return notes;
    };

    for (const auto& [name, formats] : { std::pair { "notes", "gp3 gp4 gpx gp" }, { "serenade", "gpx gp" } })
    {
        const auto reference = play (name, "gp5");
        // Keeps two silent runs from passing as alike.
        EXPECT_GT (reference.size(), 20u);
        for (const auto& format : juce::StringArray::fromTokens (formats, false))
        {
            const auto notes = play (name, format);
            std::vector<std::tuple<long, int, int>> differences;
            // Needs sorted input, which multisets give. What remains are the notes that only one
            // of the two formats has, and the failure prints them.
            std::ranges::set_symmetric_difference (notes, reference, std::back_inserter (differences));
            EXPECT_TRUE (differences.empty()) << name << "." << format << testing::PrintToString (differences);
        }
    }
}

TEST_F (RealTabs, PlayToTheirEndAndExportEveryNoteWithItsEnd)
{
    for (const auto& file : getFiles())
    {
        SCOPED_TRACE (file.getFileName());
        TabRig rig;
        // A file that doesn't load is passed over here, not counted as a failure.
        if (! rig.player.loadTabFile (file))
            continue;

        rig.playToEnd();
        if (const auto midi = rig.player.createMidiFile())
        {
            // One counter for each key: a note on adds 1, a note off takes 1 away. A key struck
            // twice and let go once would end at 1, so all must be back at 0.
            std::array<int, 128> keysDown {};
            for (const auto* event : *midi->getTrack (0))
                if (const auto& m = event->message; m.isNoteOnOrOff())
                    keysDown[(size_t) m.getNoteNumber()] += m.isNoteOn() ? 1 : -1;
            EXPECT_EQ (keysDown, (std::array<int, 128> {}));
        }
    }
}

TEST_F (RealTabs, AreRefusedWhenCutShort)
{
    for (const auto* path : { "gp3/effects.gp3", "gp4/effects.gp4", "gp5/effects.gp5", "gp/notes.gp" })
    {
        juce::MemoryBlock bytes;
        ASSERT_TRUE (folder.getChildFile (path).loadFileAsData (bytes));
        // Tries lengths from 0 in steps of 37, below nine tenths of the file: for 1000 bytes the
        // last is 888.
        for (size_t size = 0; size < bytes.getSize() * 9 / 10; size += 37)
            EXPECT_EQ (readTabSong ({ static_cast<const std::uint8_t*> (bytes.getData()), size }), nullptr)
                << path << size;
    }
}

}
