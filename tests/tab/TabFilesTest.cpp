#include "TabRig.h"
#include "support/GivenTabs.h"
#include "support/OwnTabs.h"
#include "tab/readers/TabFile.h"

namespace norx
{

static std::unique_ptr<QvTabSong> read (const juce::MemoryBlock& bytes, size_t size)
{
    return readTabSong ({ static_cast<const std::uint8_t*> (bytes.getData()), size });
}

/** What a player and a reader of the sheet find in a track, a bar a line. */
static std::string describe (const QvTabTrack& track)
{
    juce::String text;
    const auto points = [&text] (const char* name, const QvTabBend& bend) {
        text << name;
        for (const auto& p : bend.points)
            text << p.position << "=" << p.value << " ";
    };
    const auto flags = [&text] (std::initializer_list<std::pair<bool, const char*>> words) {
        for (const auto& [isSet, word] : words)
            text << (isSet ? word : "");
    };

    text << "capo " << track.capo << (track.percussion ? " drums" : "");
    for (const auto& string : track.strings)
        text << " " << string.value;

    for (const auto& measure : track.measures)
    {
        const auto& header = measure.header;
        text << "\n"
             << withoutMarker (header.markerTitle) << " " << header.timeSignature.numerator << "/"
             << header.timeSignature.denominator.value << " repeat " << (int) header.repeatOpen << header.repeatClose
             << header.repeatAlternative;

        for (const auto& beat : measure.playedBeats())
        {
            text << " | " << tabBeatTicks (beat) << " " << withoutMarker (beat.text);
            flags ({ { beat.vibrato, " shaken" },
                     { beat.fadeIn, " fade" },
                     { beat.tapping, " tapped" },
                     { beat.slapping, " slapped" },
                     { beat.popping, " popped" } });
            if (beat.hasStroke())
                text << " stroke " << beat.stroke.direction << " " << beat.stroke.value;
            if (beat.hasTremoloBar)
                points (" bar ", beat.tremoloBar);

            for (const auto& note : beat.notes())
            {
                const auto& e = note.effect;
                text << " " << note.string << ":" << note.fret;
                // clang-format off
                flags ({ { note.tied, " tied" }, { note.tieContinues, " held" }, { e.hammer, " hammer" },
                         { e.letRing, " ring" }, { e.deadNote, " dead" }, { e.ghostNote, " ghost" },
                         { e.accentuated, " accent" }, { e.staccato, " staccato" }, { e.palmMute, " mute" },
                         { e.vibrato, " vibrato" } });
                if (e.hasBend)             points (" bend ", e.bend);
                if (e.hasSlide)            text << " slide " << (int) e.slideType;
                if (e.hasHarmonic)         text << " harmonic " << (int) e.harmonic.type;
                if (e.hasGrace)            text << " grace " << e.grace.fret << " " << e.grace.transition;
                if (e.hasTrill)            text << " trill " << e.trill.fret << " " << e.trill.duration.value;
                if (e.hasTremoloPicking)   text << " picked " << e.tremoloPicking.duration.value;
                // clang-format on
            }
        }
    }
    return text.toStdString();
}

TEST (OwnTabs, HoldTheSameSongInEveryFormat)
{
    const auto written = OwnSong::make();
    for (const auto& [name, bytes] : makeOwnTabs())
    {
        SCOPED_TRACE (name);
        const auto song = read (bytes, bytes.getSize());
        ASSERT_NE (song, nullptr);
        EXPECT_EQ (withoutMarker (song->title), "Porch Shuffle");
        EXPECT_EQ (song->tempo, 108);
        ASSERT_EQ (song->tracks.size(), 3u);

        for (size_t track = 0; track < 3; ++track)
            if (track != 1 || ! name.endsWith ("gp3"))       // which lacks what the second guitar does
            {
                EXPECT_EQ (describe (song->tracks[track]), describe (written.tracks[track]));
            }
        EXPECT_EQ (getBarOrder (song->tracks[0]), (std::vector { 1, 2, 3, 1, 2, 4, 5, 5, 5, 6 }));
    }
}

/** All that reaches the voices, but for the strength: each format has its own scale. */
static std::string play (const OwnTab& tab, int track)
{
    TabRig rig;
    EXPECT_TRUE (rig.player.loadTabFile (tab.writeTo (rig.file.getFile())));
    EXPECT_EQ (rig.player.selectTrack (track), track);
    rig.playToEnd();

    std::ostringstream text;
    for (const auto& [time, c] : rig.engine.heard)
        text << time << ": " << (int) c.type << " of " << c.articulationId << " " << c.string << "/" << c.fret << "\n";
    return text.str();
}

TEST (OwnTabs, PlayAlikeInEveryFormat)
{
    const auto tabs = makeOwnTabs();
    for (const int track : { 0, 1 })
    {
        const auto reference = play (tabs.back(), track);
        EXPECT_GT (std::ranges::count (reference, '\n'), 60);
        for (const auto& tab : tabs)
            if (track == 0 || ! tab.name.endsWith ("gp3"))
            {
                EXPECT_EQ (play (tab, track), reference) << tab.name << track;
            }
    }
}

static void expectEveryExportedNoteToEnd (TabRig& rig)
{
    rig.playToEnd();
    if (const auto midi = rig.player.createMidiFile())
    {
        std::array<int, 128> keysDown {};
        for (const auto* event : *midi->getTrack (0))
            if (const auto& m = event->message; m.isNoteOnOrOff())
                keysDown[(size_t) m.getNoteNumber()] += m.isNoteOn() ? 1 : -1;
        EXPECT_EQ (keysDown, (std::array<int, 128> {}));
    }
}

static void expectToBeRefusedWhenCutShort (const juce::String& name, const juce::MemoryBlock& bytes)
{
    for (size_t size = 0; size < bytes.getSize() * 9 / 10; size += 37)
        EXPECT_EQ (read (bytes, size), nullptr) << name << size;
}

TEST (OwnTabs, ExportEveryNoteWithItsEnd)
{
    for (const auto& tab : makeOwnTabs())
    {
        SCOPED_TRACE (tab.name);
        TabRig rig;
        ASSERT_TRUE (rig.player.loadTabFile (tab.writeTo (rig.file.getFile())));
        expectEveryExportedNoteToEnd (rig);
    }
}

TEST (OwnTabs, AreRefusedWhenCutShort)
{
    for (const auto& [name, bytes] : makeOwnTabs())
        expectToBeRefusedWhenCutShort (name, bytes);
}

/** Files that others wrote, with what independent readers find in them. */
class RealTabs : public testing::Test
{
protected:
    void SetUp() override
    {
        if (! folder.isDirectory())
            GTEST_SKIP() << "No tabs were given";
    }

    juce::Array<juce::File> getFiles() const { return folder.findChildFiles (juce::File::findFiles, true, "*.gp*"); }

    const juce::File folder = getGivenTabs();
};

TEST_F (RealTabs, HoldWhatOtherReadersFind)
{
    enum { path, title, tempo, bars, number, name, strings, playable, notes, frets, stringSum, quarters, firstNote };
    juce::StringArray lines;
    folder.getChildFile ("expected.tsv").readLines (lines);
    lines.removeEmptyStrings();
    ASSERT_GT (lines.size(), 61);

    for (int line = 1; line < lines.size(); ++line)
    {
        SCOPED_TRACE (lines[line]);
        const auto row = juce::StringArray::fromTokens (lines[line], "\t", "");
        const auto expect = [&] (int column, double value) {
            if (row[column] != "?")
            {
                EXPECT_NEAR (value, row[column] == "-" ? -1.0 : row[column].getDoubleValue(), 0.001)
                    << "column " << column;
            }
        };

        const auto file = folder.getChildFile (row[path]);
        const auto song = readTabFile (file);
        ASSERT_NE (song, nullptr);
        const auto& track = song->tracks.at ((size_t) row[number].getIntValue() - 1);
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
                        first = count++ == 0 ? length : first;
                        fretTotal += note.fret;
                        stringTotal += note.string;
                    }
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
    const auto orderOf = [this] (const char* path) {
        return getBarOrder (readTabFile (folder.getChildFile (path))->tracks[0]);
    };
    EXPECT_EQ (orderOf ("gp5/repeat-close.gp5"), (std::vector { 1, 2, 1, 2, 3 }));
    EXPECT_EQ (orderOf ("gp5/repeat-close-multi.gp5"), (std::vector { 1, 2, 1, 2, 1, 2, 1, 2, 3 }));
    EXPECT_EQ (orderOf ("gp/volta.gp"), (std::vector { 1, 2, 1, 2, 1, 3, 4 }));
    EXPECT_EQ (orderOf ("gp5/demo-v5.gp5").size(), 52u);
}

TEST_F (RealTabs, OneSongPlaysAlikeInEveryFormat)
{
    const auto play = [this] (const juce::String& name, const juce::String& format) {
        TabRig rig;
        EXPECT_TRUE (rig.player.loadTabFile (folder.getChildFile (format + "/" + name + "." + format)));
        rig.playToEnd();
        std::multiset<std::tuple<long, int, int>> notes;
        for (const auto& start : rig.heard())
            notes.insert ({ start.time, start.string, start.fret });
        return notes;
    };

    for (const auto& [name, formats] : { std::pair { "notes", "gp3 gp4 gpx gp" }, { "serenade", "gpx gp" } })
    {
        const auto reference = play (name, "gp5");
        EXPECT_GT (reference.size(), 20u);
        for (const auto& format : juce::StringArray::fromTokens (formats, false))
        {
            const auto notes = play (name, format);
            std::vector<std::tuple<long, int, int>> differences;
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
        if (rig.player.loadTabFile (file))
            expectEveryExportedNoteToEnd (rig);
    }
}

TEST_F (RealTabs, AreRefusedWhenCutShort)
{
    for (const auto* path : { "gp3/effects.gp3", "gp4/effects.gp4", "gp5/effects.gp5", "gp/notes.gp" })
    {
        juce::MemoryBlock bytes;
        ASSERT_TRUE (folder.getChildFile (path).loadFileAsData (bytes));
        expectToBeRefusedWhenCutShort (path, bytes);
    }
}

}
