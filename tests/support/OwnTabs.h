/*
 * Builds one short song in memory and encodes it as the bytes of several tab files, old formats
 * and new. Six bar headers come first; then lists of beats, put together from small note and
 * effect helpers, are attached to them track by track. Headers have to exist before a track is
 * added, because each bar looks up its header by index. The finished song goes unchanged to every
 * writer, and each result pairs a file name with its data, which a caller can put on disk.
 */
#pragma once

#include "support/NewTabWriter.h"
#include "support/OldTabWriter.h"

#include <functional>

namespace norx
{

/** "Porch Shuffle": a lead guitar that uses what every format knows, a rhythm guitar in another tuning that uses what
    came later, and drums. Its bars are played in the order 1 2 3 1 2 4 5 5 5 6. */
class OwnSong
{
public:
    static QvTabSong make()
    {
        QvTabSong song;
        song.title = "tPorch Shuffle";
        song.tempo = 108;
        song.tripletFeel = true;

        // Each track brings six bars and addTrack uses their positions as header indexes, so there
        // must be at least as many headers as bars. The pointer taken below is valid only until
        // the next resize.
        song.measureHeaders.resize (6);
        for (auto& header : song.measureHeaders)
            header.timeSignature.denominator.value = 4;
        auto* bars = song.measureHeaders.data();
        bars[0].markerTitle = "tVerse";
        bars[0].keySignature = 3;
        bars[0].repeatOpen = true;
        // repeatClose counts the extra passes. With 1, bar 3 leads back to bar 1 once, and on the
        // second pass bar 4 takes its place as the other ending. Bar 5 opens and closes its own
        // repeat with 2, so it sounds three times.
        bars[2].repeatAlternative = 1;
        bars[2].repeatClose = 1;
        bars[3].repeatAlternative = 2;
        bars[4].markerTitle = "tSolo";
        bars[4].timeSignature.numerator = 3;
        bars[4].repeatOpen = true;
        bars[4].repeatClose = 2;

        addTrack (song, "Lead", { 64, 59, 55, 50, 45, 40 }, makeLead());
        // The returned reference is used within the statement, before adding another track can
        // move the stored ones. The sixth string is 38 instead of 40, a whole tone below the
        // lead's.
        addTrack (song, "Rhythm", { 64, 59, 55, 50, 45, 38 }, makeRhythm()).capo = 2;
        addTrack (song, "Drums", { 0, 0, 0, 0, 0, 0 }, makeDrums()).percussion = true;

        // A second voice is written but neither played nor drawn.
        auto& bass = song.tracks[0].measures[5].beats[0].voices[1];
        // Written straight into the second voice, since beat() fills only the first;
        // addNoteSummary does not see this note. The lead's bar 6 must keep at least one beat.
        bass.notes = { note (6, 3) };
        return song;
    }

private:
    using Bars = std::vector<std::vector<QvTabBeat>>;
    using Effect = QvTabNoteEffect;

    static QvTabNote note (int string, int fret, const Effect& effect = {})
    {
        QvTabNote result;
        result.string = string;
        result.fret = fret;
        result.effect = effect;
        return result;
    }

    static QvTabNote note (int string, int fret, bool Effect::*flag) { return note (string, fret, with (flag)); }

    static Effect with (bool Effect::*flag)
    {
        Effect effect;
        effect.*flag = true;
        return effect;
    }

    static Effect slide (TabSlide type)
    {
        auto effect = with (&Effect::hasSlide);
        effect.slideType = type;
        return effect;
    }

    static Effect harmonic (TabHarmonic type, int interval = 0)
    {
        auto effect = with (&Effect::hasHarmonic);
        effect.harmonic = { type, interval };
        return effect;
    }

    /** By a whole tone, and held there or released. */
    static Effect bend (bool isReleased)
    {
        // Each point is a position and a height, where 4 stands for the whole tone. A released
        // bend runs 0, 4, 0 and a held one 0, 4, 4, both reaching the top at half of
        // tabBendLength.
        auto effect = with (&Effect::hasBend);
        effect.bend = { isReleased ? 2 : 1,
                        100,
                        { { 0, 0 }, { tabBendLength / 2, 4 }, { tabBendLength, isReleased ? 0 : 4 } } };
        return effect;
    }

    static QvTabBeat beat (int value, std::vector<QvTabNote> notes, const std::function<void (QvTabBeat&)>& edit = {})
    {
        QvTabBeat result;
        auto& voice = result.voices[0];
        voice.duration.value = value;
        voice.empty = ! notes.empty();
        voice.notes = std::move (notes);
        for (const auto& n : voice.notes)
            result.addNoteSummary (n);
        // Runs last, so an edit finds the beat filled and can override it, but notes changed here
        // would miss the summary above. The check matters because calling an empty std::function
        // throws.
        if (edit != nullptr)
            edit (result);
        return result;
    }

    static void dotted (QvTabBeat& b) { b.voices[0].duration.dotted = true; }
    static void strummedDown (QvTabBeat& b) { b.stroke = { QvTabStroke::down, 32 }; }
    static void strummedUp (QvTabBeat& b) { b.stroke = { QvTabStroke::up, 16 }; }

    static void tapped (QvTabBeat& b) { b.tapping = true; }
    static void slapped (QvTabBeat& b) { b.slapping = true; }
    static void popped (QvTabBeat& b) { b.popping = true; }

    static void triplet (QvTabBeat& b)
    {
        // Three notes take the time of two, so three eighths fill one quarter and the lead's bar 2
        // still adds up to four quarters.
        b.voices[0].duration.tupletEnters = 3;
        b.voices[0].duration.tupletTimes = 2;
    }

    static Bars makeLead()
    {
        auto grace = with (&Effect::hasGrace);
        grace.grace = { .fret = 5, .transition = 1 };
        auto fingered = with (&Effect::hasFingering);
        fingered.leftFinger = 1;
        // The copy is made before either flag is set, so one note carries only tieContinues and
        // the other only tied. They meet across the line between bars 1 and 2 and need the same
        // string and fret.
        auto held = note (2, 10), tied = held;
        held.tieContinues = tied.tied = true;

        const auto dip = [] (QvTabBeat& b) {
            b.hasTremoloBar = true;
            b.tremoloBar = { 6, -100, { { 0, 0 }, { tabBendLength / 2, -4 }, { tabBendLength, 0 } } };
        };
        const auto faster = [] (QvTabBeat& b) { b.mixTableChange.tempo = 120; };
        const auto ending = [] (QvTabBeat& b) {
            b.text = "tlet it ring";
            // The frets run from string 1 to string 6 and match the notes of the last bar, so the
            // two must be changed together.
            b.chord = { 5, { 5, 5, 6, 7, 7, 5 }, "A" };
            b.vibrato = b.fadeIn = true;
        };

        // clang-format off
        return
        {
            { beat (8, { note (3, 7, bend (false)) }), beat (8, { note (2, 5, &Effect::hammer) }),
              beat (8, { note (2, 8) }), beat (8, { note (1, 5, fingered) }),
              beat (4, { note (2, 8, slide (TabSlide::shift)) }), beat (4, { held }) },

            { beat (4, { tied }), beat (8, { note (3, 7) }, triplet), beat (8, { note (3, 5) }, triplet),
              beat (8, { note (4, 7) }, triplet),
              beat (2, { note (1, 5, &Effect::letRing), note (2, 5) }, strummedDown) },

            { beat (4, { note (3, 7, grace) }, dotted), beat (8, {}),
              beat (2, { note (3, 12, harmonic (TabHarmonic::natural)) }, dip) },

            { beat (4, { note (5, 5, &Effect::deadNote) }, faster), beat (4, { note (5, 7, &Effect::ghostNote) }),
              beat (2, { note (3, 5, harmonic (TabHarmonic::artificial, 12)) }) },

            { beat (4, { note (1, 12, bend (true)) }), beat (4, { note (1, 10, &Effect::accentuated) }),
              beat (4, { note (1, 17) }, tapped) },

            { beat (1, { note (1, 5), note (2, 5), note (3, 6), note (4, 7), note (5, 7), note (6, 5) }, ending) }
        };
        // clang-format on
    }

    static Bars makeRhythm()
    {
        auto trill = with (&Effect::hasTrill), picked = with (&Effect::hasTremoloPicking);
        trill.trill.fret = 4;
        trill.trill.duration.value = 32;
        picked.tremoloPicking.duration.value = 16;
        // One fret on both low strings gives a fifth in this tuning: 45 and 38 lie seven semitones
        // apart, so fret 3 yields 48 and 41, capo aside.
        const auto chug = [] (int fret) {
            return beat (8, { note (5, fret, &Effect::palmMute), note (6, fret, &Effect::palmMute) });
        };

        // clang-format off
        return
        {
            { chug (0), chug (0), chug (3), chug (0), chug (5), chug (0), chug (3), chug (2) },
            { beat (4, { note (5, 2, &Effect::staccato) }), beat (4, {}), beat (2, { note (4, 2, picked) }) },
            { beat (2, { note (3, 2, trill) }), beat (4, { note (3, 2, slide (TabSlide::legato)) }),
              beat (4, { note (3, 4, &Effect::vibrato) }) },
            { beat (4, { note (5, 7, slide (TabSlide::outDownwards)) }),
              beat (4, { note (4, 5, slide (TabSlide::inFromBelow)) }),
              beat (4, { note (6, 3, &Effect::deadNote) }, slapped), beat (4, { note (4, 5) }, popped) },
            { beat (4, { note (4, 0), note (5, 0), note (6, 0) }, strummedDown), beat (4, {}),
              beat (4, { note (1, 2), note (2, 3), note (3, 2) }, strummedUp) },
            {}
        };
        // clang-format on
    }

    static Bars makeDrums()
    {
        // The drum track's strings are all tuned to 0, so the fret alone carries the note number.
        // Empty bars in the list below hold their place, because position decides which header a
        // bar gets.
        const auto kick = beat (4, { note (5, 36) }), snare = beat (4, { note (4, 38) });
        return { { kick, snare, kick, snare }, { kick, snare, kick, snare }, {}, {}, { kick, snare, snare }, {} };
    }

    static QvTabTrack& addTrack (QvTabSong& song, const char* name, std::initializer_list<int> tuning, Bars bars)
    {
        auto& track = song.tracks.emplace_back();
        track.name = "t" + juce::String (name);
        // The size is read before the push, so strings are numbered from 1.
        for (const auto value : tuning)
            track.strings.push_back ({ (int) track.strings.size() + 1, value });

        for (size_t bar = 0; bar < bars.size(); ++bar)
        {
            auto& measure = track.measures.emplace_back();
            measure.header = song.measureHeaders[bar];
            measure.beats = std::move (bars[bar]);
            measure.endFirstVoice (false);
        }
        return track;
    }
};

struct OwnTab
{
    // Hands back the reference it was given, so the call can stand as an argument. The name plays
    // no part here; the caller picks the path.
    const juce::File& writeTo (const juce::File& file) const
    {
        file.replaceWithData (bytes.getData(), bytes.getSize());
        return file;
    }

    juce::String name;
    juce::MemoryBlock bytes;
};

/** The song in every format that the instrument reads. */
inline std::vector<OwnTab> makeOwnTabs()
{
    const auto song = OwnSong::make();
    return { { "shuffle.gp3", OldTabWriter::write (song, OldTabWriter::v3) },
             { "shuffle.gp4", OldTabWriter::write (song, OldTabWriter::v4) },
             { "shuffle-500.gp5", OldTabWriter::write (song, OldTabWriter::v500) },
             { "shuffle-510.gp5", OldTabWriter::write (song, OldTabWriter::v510) },
             { "shuffle.gpx", NewTabWriter::writeGpx (song, true) },
             { "shuffle-plain.gpx", NewTabWriter::writeGpx (song, false) },
             { "shuffle.gp", NewTabWriter::writeGp (song) } };
}

}
