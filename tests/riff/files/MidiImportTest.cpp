#include "riff/edit/EditedRiff.h"

#include <gtest/gtest.h>

namespace norx
{
namespace
{

using Bytes = std::vector<juce::uint8>;

/** Rows of key, begin, end and, if it isn't 100, velocity. */
juce::MidiFile performanceOf (const Rows& keys)
{
    juce::MidiMessageSequence track;
    for (const auto& key : keys)
    {
        track.addEvent (juce::MidiMessage::noteOn (1, key[0], (juce::uint8) (key.size() > 3 ? key[3] : 100)), key[1]);
        track.addEvent (juce::MidiMessage::noteOff (1, key[0]), key[2]);
    }

    juce::MidiFile midi;
    midi.setTicksPerQuarterNote (480);
    midi.addTrack (track);
    return midi;
}

/** At 96 ticks to the quarter note. */
Bytes fileOf (const std::vector<Bytes>& tracks)
{
    Bytes file { 'M', 'T', 'h', 'd', 0, 0, 0, 6, 0, tracks.size() > 1, 0, (juce::uint8) tracks.size(), 0, 96 };
    for (const auto& track : tracks)
    {
        file.insert (file.end(), { 'M', 'T', 'r', 'k' });
        for (const int shift : { 24, 16, 8, 0 })
            file.push_back ((juce::uint8) (track.size() >> shift));
        file.insert (file.end(), track.begin(), track.end());
    }
    return file;
}

const Bytes song =
    fileOf ({ { 0, 0xff, 0x51, 3, 0x09, 0x27, 0xc0, 0, 0xff, 0x58, 4, 6, 3, 24, 8 },
              { 0, 0x90, 50, 90, 9, 50, 0 },
              { 0, 0xb0, 1,  33, 0,  118, 60, 0,  0xe0, 127, 127, 96, 0x90, 60, 90, 48, 60, 0, // in running status
                0, 62,   90, 0,  62, 0, // no length
                0, 64,   90, 0,  10, 90,  48, 10, 0, // no end; no guitar's key
                0, 62,   90, 96, 62, 0 } });

struct RiffMidiImport : testing::Test, EditedRiff
{
    bool load (const Bytes& bytes)
    {
        return file.getFile().replaceWithData (bytes.data(), bytes.size())
            && commands.loadRiffFromMidiFile (file.getFile());
    }

    juce::TemporaryFile file { ".mid" };
};

TEST_F (RiffMidiImport, TakesTheLastPlayingTrackAndTheTimingInOneStep)
{
    const NoteList before { putNote (0, 0, 0, 10) };
    ASSERT_TRUE (load (song));

    EXPECT_EQ (spansOf (allNotes()), (Rows { { 480, 720 }, { 960, 1440 } }));
    EXPECT_EQ (positionsOf (pointsOf (2)), (Rows { { 0, 33 } }));
    EXPECT_EQ (positionsOf (pointsOf (0)), (Rows { { 0, 100 } }));
    EXPECT_TRUE (pointsOf (119).empty());
    EXPECT_EQ (std::tuple (riff.tempo, riff.getTimeSignatureText(), riff.getMeasures()), std::tuple (100.0f, "6/8", 1));
    EXPECT_EQ (riff.name, file.getFile().getFileNameWithoutExtension());
    EXPECT_TRUE (timesReplaced == 1 && ! riff.isSaved());

    commands.undo();
    EXPECT_TRUE (allNotes() == before && riff.tempo == 120.0f && riff.isSaved());
}

TEST_F (RiffMidiImport, AMissingNoteOffDoesNotShiftTheLaterOnes)
{
    ASSERT_TRUE (load (fileOf ({ { 0, 0x90, 60, 90, 96, 60, 90, 48, 60, 0, 48, 60, 90, 48, 60, 0 } })));
    EXPECT_EQ (spansOf (allNotes()), (Rows { { 0, 480 }, { 480, 720 }, { 960, 1200 } }));
}

TEST_F (RiffMidiImport, AClipKeepsItsNumberOfBars)
{
    // The end of its last note, the end of its track.
    for (const auto& row : Rows { { 7680, 7680, 4 },
                                  { 7680, 7681, 4 },
                                  { 5000, 7680, 4 },
                                  { 5000, 7679, 4 },
                                  { 7700, 7720, 4 },
                                  { 8160, 8160, 5 } })
    {
        auto midi = performanceOf ({ { 50, 0, 480 }, { 52, 4800, row[0] } });
        auto track = *midi.getTrack (0);
        track.addEvent (juce::MidiMessage::endOfTrack(), row[1]);
        midi.clear();
        midi.addTrack (track);
        ASSERT_TRUE (commands.loadRiffFromMidiFile ("Clip", midi));
        EXPECT_EQ (riff.getMeasures(), row[2]) << row[0] << " " << row[1];
    }
}

TEST_F (RiffMidiImport, AFileThatWouldTakeLongIsRefused)
{
    const auto wheelMoves = [] (size_t count) {
        Bytes track;
        for (size_t i = 0; i < count; ++i)
            track.insert (track.end(), { 1, 0xb0, 1, 33 });
        return fileOf ({ track });
    };
    EXPECT_TRUE (load (wheelMoves (200'000)));
    EXPECT_FALSE (load (wheelMoves (800'000)));
}

TEST_F (RiffMidiImport, ADamagedFileChangesNothingOrGivesASoundRiff)
{
    const auto with = [] (Bytes bytes, size_t place, int value) {
        bytes[place] = (juce::uint8) value;
        return bytes;
    };

    for (const auto& bytes : { Bytes (song.begin(), song.end() - 3), Bytes { 'x' }, with (song, 12, 0xe7),
                               with (song, 13, 0), with (song, song.size() - 1, 0x90), fileOf ({}) })
        EXPECT_FALSE (load (bytes) || commands.canUndo());

    for (size_t place = 0; place < song.size(); ++place)
    {
        for (const int value : { 0, 0x7f, 0x90, 0xf0, 0xff })
        {
            commands.clearUndoHistory();
            const auto bytes = with (song, place, value);
            juce::MemoryInputStream stream (bytes.data(), bytes.size(), false);
            juce::MidiFile midi;
            const bool loaded = midi.readFrom (stream, false) && commands.loadRiffFromMidiFile ("Damaged", midi);
            ASSERT_EQ (commands.canUndo(), loaded);
            ASSERT_TRUE (isConsistent() && riff.tempo >= 1.0f && riff.tempo <= 300.0f && getTicksPerBar() > 0);
        }
    }
}

TEST (RiffMidiFingering, KeysBecomeStringsFretsAndArticulations)
{
    // Notes are rows of string, fret, articulation and legato; a noise or legato mark is its lane and key.
    // clang-format off
    const struct { Rows keys, notes; MidiImportSettings settings {}; } cases[]
    {
        { { { 38, 0, 9 }, { 64, 10, 19 }, { 76, 20, 29 }, { 80, 30, 39 }, { 64, 40, 49 }, { 42, 50, 59 } },
          { { 0, -2, 0, 0 }, { 4, 5, 0, 0 }, { 5, 12, 0, 0 }, { 5, 16, 0, 0 }, { 3, 9, 0, 0 }, { 0, 2, 0, 0 } } },
        { { { 37, 0, 1 }, { 39, 2, 3 }, { 45, 4, 5 }, { 48, 10, 19 } }, { { 0, 8, 0, 0 } } },
        { { { 64, 0, 9 } }, { { 5, 0, 0, 0 } }, { .openStringsFirst = true } },
        { { { 64, 0, 9 } }, { { 3, 9, 0, 0 } }, { .capo = 7, .extendedCapoRange = true } },
        { { { 32, 0, 1, 30 }, { 60, 2, 9 }, { 36, 10, 11 }, { 50, 12, 19 } }, { { 1, 15, 0, 0 } } },
        { { { 45, 0, 9, 127 }, { 26, 10, 11 }, { 45, 12, 19 }, { 25, 20, 21 }, { 64, 22, 29 } },
          { { 1, 0, 1, 0 }, { 1, 0, 3, 0 }, { 5, 26, 2, 0 } } },
        { { { 24, 0, 5 }, { 26, 1, 5 }, { 45, 10, 19, 62 }, { 45, 20, 29, 63 } }, { { 1, 0, 3, 0 }, { 1, 0, 0, 0 } } },
        { { { 27, 0, 1 }, { 45, 2, 9 }, { 45, 10, 99 }, { 27, 50, 60 }, { 100, 70, 80 } },
          { { 1, 0, 4, 0 }, { 1, 0, 0, 0 }, { 49, 27 }, { 50, 100 } } },
        { { { 45, 0, 99 }, { 47, 50, 99 } }, { { 1, 0, 0, 2 }, { 1, 2, 0, 0 } }, { .autoLegato = 1 } },
        { { { 28, 0, 1 }, { 47, 2, 300 }, { 54, 4, 300 }, { 56, 200, 400 }, { 45, 500, 600 } },
          { { 1, 2, 0, 1 }, { 2, 4, 0, 1 }, { 1, 4, 0, 0 }, { 2, 6, 0, 0 }, { 0, 5, 0, 0 } } },
        { { { 22, 0, 9 }, { 87, 0, 9 }, { 98, 0, 9 }, { 60, 5, 5 } }, {} }
    };
    // clang-format on

    for (const auto& c : cases)
    {
        EditedRiff edited;
        edited.importSettings = c.settings;
        ASSERT_TRUE (edited.commands.loadRiffFromMidiFile ("Take", performanceOf (c.keys)));

        Rows notes;
        for (const auto& note : edited.allNotes())
            if (const auto* tone = note->asToneNote())
                notes.push_back ({ tone->string, tone->fret, tone->articulation, tone->legato });
            else
                notes.push_back ({ note->pitchLane, note->getNoteNumber() });
        EXPECT_EQ (notes, c.notes) << &c - cases;
    }
}

}
}
