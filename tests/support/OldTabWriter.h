/*
 * Writes a song field by field in the binary layouts of four older versions. The stream holds no
 * table of positions, so a reader finds a field only after reading all before it: a byte too many
 * or too few shifts everything that follows. Optional parts are announced by flag bytes, and the
 * condition of a flag must match the condition under which its part is written. The info and
 * channels come first, then all bar headers, all tracks and finally the measures, with the version
 * deciding at each step which fields exist and how large they are.
 */
#pragma once

#include "tab/song/QvTabSong.h"

#include <bit>

namespace norx
{

/** Writes a song as Guitar Pro 3, 4 and 5 did. What a version doesn't know is left out. */
class OldTabWriter
{
public:
    // The order matters: comparisons such as version >= v500 rely on it, and writeSong() uses the
    // value as an index into its names.
    enum Version { v3, v4, v500, v510 };

    static juce::MemoryBlock write (const QvTabSong& song, Version version)
    {
        OldTabWriter writer (song, version);
        writer.writeSong();
        return writer.out.getMemoryBlock();
    }

private:
    OldTabWriter (const QvTabSong& s, Version v) : song (s), version (v) {}

    /** Note values are stored as powers of two. */
    static int toPower (int value) { return std::countr_zero ((unsigned) value); }

    // Each value takes four bytes, lowest byte first.
    void ints (std::initializer_list<int> values)
    {
        for (auto v : values)
            out.writeInt (v);
    }
    // Keeps the lowest eight bits of each value, so 255 and -1 give the same byte.
    void bytes (std::initializer_list<int> values)
    {
        for (auto v : values)
            out.writeByte ((char) v);
    }
    void zeros (size_t count) { out.writeRepeatedByte (0, count); }

    // The length stands there twice: "abc" is written as the int 4, which includes the length
    // byte, then the byte 3 and the three letters. One byte holds the length, so 255 bytes are the
    // most.
    void text (const juce::String& t)
    {
        const auto length = (int) t.getNumBytesAsUTF8();
        ints ({ length + 1 });
        bytes ({ length });
        out << t;
    }

    // A field of fixed size, in which the length byte counts, too: the 24 letters of the version's
    // name in a field of 31 are followed by 6 zeros. The text may have at most size - 1 bytes, or
    // the number of zeros turns negative.
    void text (const juce::String& t, int size)
    {
        const auto length = (int) t.getNumBytesAsUTF8();
        bytes ({ length });
        out << t;
        zeros ((size_t) (size - 1 - length));
    }

    //==== the song
    void writeSong()
    {
        static constexpr const char* names[] { "v3.00", "v4.00", "v5.00", "v5.10" };
        text ("FICHIER GUITAR PRO " + juce::String (names[version]), 31);
        writeInfo();
        writeChannels();
        if (version >= v500)
            zeros (42);

        // The two counts tell a reader how many headers, tracks and measures to expect.
        ints ({ (int) song.measureHeaders.size(), (int) song.tracks.size() });
        for (size_t bar = 0; bar < song.measureHeaders.size(); ++bar)
            writeHeader (bar);
        for (const auto& track : song.tracks)
            writeTrack (track);
        if (version >= v500)
            zeros (version == v510 ? 1 : 2);

        // Measures are interleaved: bar 1 of all tracks, then bar 2 of all tracks.
        for (size_t bar = 0; bar < song.measureHeaders.size(); ++bar)
            for (const auto& track : song.tracks)
                writeMeasure (track, track.measures[bar]);
    }

    void writeInfo()
    {
        text (withoutMarker (song.title));
        for (int field = version >= v500 ? 8 : 7; field > 0; --field)
            text ({});
        ints ({ 1 });
        text ("A notice");

        // From v500 on, the triplet feel is written with each bar instead, in writeHeader().
        if (version < v500)
            bytes ({ song.tripletFeel });
        if (version >= v4)
            ints ({ 1, 1, 0, 1, 0, 1, 0, 1, 0, 1, 0 });  // the lyrics' track, then five lines: first bar and length
        if (version >= v500)
        {
            // A count of 0 writes nothing; here and below, zeros() often stands for a condition in
            // this way.
            zeros (version == v510 ? 19 : 0);
            ints ({ 210, 297, 10, 10, 15, 10, 100 });
            zeros (2);
            for (int line = 0; line < 10; ++line)
                text ("%TITLE%");
            text ("Moderate");
        }

        ints ({ song.tempo });
        zeros (version == v510 ? 1 : 0);
        zeros (version == v3 ? 4 : 5);                   // key and octave
    }

    void writeChannels()
    {
        // All 64 channels are written, whether a track uses them or not, with 12 bytes each. The
        // index counts from 0, unlike the channel numbers in writeTrack().
        for (int channel = 0; channel < 64; ++channel)
        {
            ints ({ channel == drumChannel ? 0 : 25 });
            bytes ({ 13, 8, 0, 0, 0, 0, 0, 0 });
        }
    }

    void writeHeader (size_t bar)
    {
        const auto& header = song.measureHeaders[bar];
        const auto& signature = header.timeSignature;
        // The time signature is written where it differs from the bar before, and in the first
        // bar, which has none before it.
        const auto* previous = bar > 0 ? &song.measureHeaders[bar - 1].timeSignature : nullptr;
        const bool isNewTime = previous == nullptr || previous->numerator != signature.numerator
                            || previous->denominator.value != signature.denominator.value;

        zeros (version >= v500 && bar > 0 ? 1 : 0);
        // These flags announce the parts below, which have to follow in just this order.
        bytes ({ (isNewTime ? 0x03 : 0) | (header.repeatOpen ? 0x04 : 0) | (header.repeatClose > 0 ? 0x08 : 0)
                 | (header.repeatAlternative != 0 ? 0x10 : 0) | (header.markerTitle.isNotEmpty() ? 0x20 : 0)
                 | (header.keySignature != 0 ? 0x40 : 0) });
        if (isNewTime)
            bytes ({ signature.numerator, signature.denominator.value });
        // From v500 on, the number is one higher: a repeatClose of 1 is written as 2, before that
        // as 1.
        if (header.repeatClose > 0)
            bytes ({ header.repeatClose + (version >= v500 ? 1 : 0) });
        // Older versions hold one number instead of a mask: endings 2 and 3 have the mask 6, which
        // is three bits wide, and so give 3.
        if (header.repeatAlternative != 0 && version < v500)
            bytes ({ (int) std::bit_width ((unsigned) header.repeatAlternative) });      // its last pass
        if (header.markerTitle.isNotEmpty())
        {
            text (withoutMarker (header.markerTitle));
            bytes ({ 255, 0, 0, 0 });
        }
        if (header.keySignature != 0)
            bytes ({ header.keySignature, 0 });
        if (version >= v500)
        {
            zeros (isNewTime ? 4 : 0);
            // The whole mask is written here for every bar, even if it is 0 and no flag announces
            // it.
            bytes ({ header.repeatAlternative, song.tripletFeel });
        }
    }

    void writeTrack (const QvTabTrack& track)
    {
        // The first track is known by its address, so the track must be a reference into
        // song.tracks and not a copy. In v510 it alone has this byte, in v500 all tracks have it.
        zeros (version == v500 || (version == v510 && &track == song.tracks.data()) ? 1 : 0);
        bytes ({ track.percussion });
        // The name has to fit in 40 bytes.
        text (withoutMarker (track.name), 41);

        ints ({ (int) track.strings.size() });
        // There are seven places whatever the track has; the spare ones hold 0.
        for (size_t string = 0; string < 7; ++string)
            ints ({ string < track.strings.size() ? track.strings[string].value : 0 });

        // Channels count from 1 here, two for each track: the first track has 1 and 2, the third 5
        // and 6. Percussion starts at 10, the place that writeChannels() fills differently.
        const auto channel = track.percussion ? drumChannel + 1 : 2 * (int) (&track - song.tracks.data()) + 1;
        ints ({ 1, channel, channel + 1, 24, track.capo });
        bytes ({ 255, 0, 0, 0 });

        if (version >= v500)
            zeros (version == v510 ? 49 : 44);
        for (int effect = 0; effect < 2 && version == v510; ++effect)
            text ("Clean");
    }

    //==== bars and beats
    void writeMeasure (const QvTabTrack& track, const QvTabMeasure& measure)
    {
        // This number has to match the beats that playedBeats() gives, or the reader takes the
        // next bytes for something else.
        ints ({ measure.numPlayedBeats });
        for (const auto& beat : measure.playedBeats())
            writeBeat (track, beat, beat.voices[0]);

        if (version >= v500)
        {
            const auto& beat = measure.beats.front();    // a second voice is one long beat
            ints ({ 1 });
            // An empty beat goes along, so that text, chord and effects of the first voice aren't
            // repeated.
            writeBeat (track, {}, beat.voices[1]);
            zeros (1);
        }
    }

    void writeBeat (const QvTabTrack& track, const QvTabBeat& beat, const QvTabVoice& voice)
    {
        // Takes the duration's members by their order, not by their names: whoever reorders them
        // there has to do so here.
        const auto& [value, dotted, doubleDotted, tuplet, enters, times] = voice.duration;
        // In v3 a harmonic belongs to the beat, and the first note decides its kind. Later
        // versions have it in the note, see writeNote().
        const auto* harmonic = version == v3 && beat.anyHarmonic ? &voice.notes.front().effect.harmonic : nullptr;
        const auto isNatural = harmonic != nullptr && harmonic->type == TabHarmonic::natural;
        // There is room for one of the three: tapping wins over slapping, and slapping over
        // popping.
        const auto touch = beat.tapping ? 1 : beat.slapping ? 2 : beat.popping ? 3 : 0;
        // In v3 the bit 0x20 covers the tremolo bar, too. From v4 on the bar has a bit in a second
        // byte, written by writeBeatEffects().
        const auto effects = (beat.vibrato ? 0x02 : 0)
                           | (isNatural             ? 0x04
                              : harmonic != nullptr ? 0x08
                                                    : 0)
                           | (beat.fadeIn ? 0x10 : 0) | (touch != 0 || (beat.hasTremoloBar && version == v3) ? 0x20 : 0)
                           | (beat.hasStroke() ? 0x40 : 0);
        // From v4 on, a tremolo bar alone leaves effects at 0, yet its part has to be written.
        const bool hasEffects = effects != 0 || beat.hasTremoloBar;

        bytes ({ (dotted ? 0x01 : 0) | (beat.chord.frets.empty() ? 0 : 0x02) | (beat.text.isEmpty() ? 0 : 0x04)
                 | (hasEffects ? 0x08 : 0) | (beat.mixTableChange.tempo > 0 ? 0x10 : 0) | (enters > 1 ? 0x20 : 0)
                 | (voice.notes.empty() ? 0x40 : 0) });
        if (voice.notes.empty())
            bytes ({ voice.empty ? 0 : 2 });
        // A quarter is 0: the value 4 is 2^2, minus 2. An eighth gives 1, a whole note -2.
        bytes ({ toPower (value) - 2 });
        // clang-format off
        if (enters > 1)                       ints ({ enters });
        if (! beat.chord.frets.empty())       writeChord (beat.chord);
        if (beat.text.isNotEmpty())           text (withoutMarker (beat.text));
        if (hasEffects)                       writeBeatEffects (beat, effects, touch);
        if (beat.mixTableChange.tempo > 0)    writeTempo (beat.mixTableChange.tempo);
        // clang-format on

        int strings = 0;
        // String 1 sets 0x40, string 6 sets 0x02.
        for (const auto& note : voice.notes)
            strings |= 0x80 >> note.string;
        bytes ({ strings });
        // The notes follow in the order of the track's strings, however the voice orders them, so
        // that they match the bits from the top down. A note on a string that the track lacks
        // would set a bit without being written.
        for (const auto& string : track.strings)
            for (const auto& note : voice.notes)
                if (note.string == string.number)
                    writeNote (note);
        zeros (version >= v500 ? 2 : 0);
    }

    void writeChord (const QvTabChord& chord)
    {
        bytes ({ version == v3 ? 0 : 1 });
        if (version == v3)
            text (chord.name);
        else
        {
            zeros (16);
            text (chord.name, 22);
            zeros (4);
        }
        ints ({ chord.firstFret });
        // Strings that the chord doesn't cover get -1, up to six in v3 and seven later.
        for (size_t string = 0; string < (version == v3 ? 6u : 7u); ++string)
            ints ({ string < chord.frets.size() ? chord.frets[string] : -1 });
        zeros (version == v3 ? 0 : 32);
    }

    void writeBeatEffects (const QvTabBeat& beat, int effects, int touch)
    {
        bytes ({ effects });
        if (version >= v4)
            bytes ({ beat.hasTremoloBar ? 0x04 : 0 });
        if ((effects & 0x20) != 0)
            bytes ({ touch });
        // In v3 the value follows the touch even when the beat is only tapped, slapped or popped,
        // as one flag stands for both.
        if ((effects & 0x20) != 0 && version == v3)
            ints ({ beat.tremoloBar.value });
        if (beat.hasTremoloBar && version >= v4)
            writeBend (beat.tremoloBar);

        if (beat.hasStroke())
        {
            // A faster stroke has a smaller number: a value of 8 gives 5, 16 gives 4.
            const auto speed = 8 - toPower (beat.stroke.value);
            // Two bytes hold the speeds of the two directions, and v500 swapped them: before it
            // the down stroke comes first, from then on the up stroke. The other byte is 0.
            const bool isFirst = (beat.stroke.direction == QvTabStroke::up) == (version >= v500);
            bytes ({ isFirst ? speed : 0, isFirst ? 0 : speed });
        }
    }

    void writeTempo (int tempo)
    {
        bytes ({ -1 });
        zeros (version >= v500 ? 16 : 0);
        bytes ({ 13, -1, -1, -1, -1, -1 });              // the volume changes, too
        if (version >= v500)
            text ("Faster");
        ints ({ tempo });
        // Two things change, the volume and the tempo, so there are two such bytes.
        bytes ({ 1, 1 });                                // so many beats take the changes
        zeros (version == v3 ? 0 : version == v4 ? 1 : version == v500 ? 2 : 3);
        for (int effect = 0; effect < 2 && version == v510; ++effect)
            text ({});
    }

    //==== notes
    void writeNote (const QvTabNote& note)
    {
        const auto& effect = note.effect;
        // Effects are split over two bytes, the second known from v4 on. In v3 it stays 0, so a
        // note whose effects v3 lacks counts as one without any. The slide moves from the first
        // byte to the second.
        const auto old = (effect.hasBend ? 0x01 : 0) | (effect.hammer ? 0x02 : 0)
                       | (effect.hasSlide && version == v3 ? 0x04 : 0) | (effect.letRing ? 0x08 : 0)
                       | (effect.hasGrace ? 0x10 : 0);
        const auto newer = version == v3 ? 0
                                         : (effect.staccato ? 0x01 : 0) | (effect.palmMute ? 0x02 : 0)
                                               | (effect.hasTremoloPicking ? 0x04 : 0) | (effect.hasSlide ? 0x08 : 0)
                                               | (effect.hasHarmonic ? 0x10 : 0) | (effect.hasTrill ? 0x20 : 0)
                                               | (effect.vibrato ? 0x40 : 0);

        // A tie wins over a dead note, and a tied note is written with fret 0 whatever the song
        // says. The bit 0x08 has the same condition as the early return below; the two must stay
        // alike.
        bytes ({ 0x30 | (effect.ghostNote ? 0x04 : 0) | (old + newer > 0 ? 0x08 : 0) | (effect.accentuated ? 0x40 : 0)
                     | (effect.hasFingering ? 0x80 : 0),
                 note.tied         ? 2
                 : effect.deadNote ? 3
                                   : 1,
                 6, note.tied ? 0 : note.fret });
        if (effect.hasFingering)
            bytes ({ effect.leftFinger, effect.rightFinger });
        zeros (version >= v500 ? 1 : 0);
        if (old + newer == 0)
            return;

        bytes ({ old });
        if (version >= v4)
            bytes ({ newer });
        if (effect.hasBend)
            writeBend (effect.bend);
        if (effect.hasGrace)
        {
            bytes ({ effect.grace.fret, 6, effect.grace.transition, effect.grace.duration });
            zeros (version >= v500 ? 1 : 0);
        }
        if (version >= v4)
            writeNewerEffects (effect);
    }

    void writeNewerEffects (const QvTabNoteEffect& effect)
    {
        if (effect.hasTremoloPicking)
            bytes ({ toPower (effect.tremoloPicking.duration.value) - 2 });
        if (effect.hasSlide)
        {
            // Before v500 a slide is a code from this table, later a bit: type 2 is written as 3
            // or as 4.
            static constexpr int codes[] { 1, 2, 3, 4, -1, -2 };
            const auto kind = (int) effect.slideType;
            bytes ({ version >= v500 ? 1 << kind : codes[kind] });
        }
        // Natural harmonics are the same in all versions from v4 on; any other type is written as
        // one and the same artificial kind, with one byte in v4 and four later.
        if (effect.hasHarmonic && effect.harmonic.type == TabHarmonic::natural)
            bytes ({ 1 });
        else if (effect.hasHarmonic && version == v4)
            bytes ({ 22 });                              // an octave above
        else if (effect.hasHarmonic)
            bytes ({ 2, 0, 0, 1 });
        // The trill's duration is counted from the eighth: 16 gives 1, 32 gives 2.
        if (effect.hasTrill)
            bytes ({ effect.trill.fret, toPower (effect.trill.duration.value) - 3 });
    }

    // Serves for bends of notes and, from v4 on, for the tremolo bar.
    void writeBend (const QvTabBend& bend)
    {
        bytes ({ bend.type });
        ints ({ bend.value, (int) bend.points.size() });
        for (const auto& point : bend.points)
        {
            // Positions are stretched to a scale that ends at 60, and a value of 4 becomes 100.
            // Multiplying comes first, because dividing whole numbers first would turn every
            // position before the end into 0.
            ints ({ point.position * 60 / tabBendLength, point.value * 25 });
            bytes ({ point.vibrato });
        }
    }

    static constexpr int drumChannel = 9;

    // Only a reference: the song has to outlive the writer, and writeTrack() compares addresses
    // within it.
    const QvTabSong& song;
    const Version version;
    juce::MemoryOutputStream out;
};

}
