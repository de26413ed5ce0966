/*
 * Turns a song into an XML score and wraps it either in a zip or in an image made of sectors,
 * which can be packed by replacing repeated text with references. The score is built from the top
 * down: tracks first, then for each bar one entry per track and a master bar that refers to them.
 * Beats and notes are gathered as strings of marks and properties, which ScoreDocument puts into
 * the whole. The song isn't checked on the way: each track needs a measure for each header, and
 * curves need three points.
 */
#pragma once

#include "support/ScoreWriter.h"
#include "tab/song/QvTabSong.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <string_view>

namespace norx
{

/** Writes a song as ".gp" and ".gpx" files: the same document in two kinds of archives. */
struct NewTabWriter
{
    static juce::MemoryBlock writeGp (const QvTabSong& song) { return ScoreWriter::zip (toXml (song)); }

    /** A small file system: a list of files in the first sector, then their contents. */
    static juce::MemoryBlock writeGpx (const QvTabSong& song, bool isPacked)
    {
        constexpr size_t sectorSize = 4096;
        const auto xml = toXml (song);
        const auto size = xml.getNumBytesAsUTF8();
        // Rounds up, so that a last, partly filled sector counts: 4096 bytes take one sector, 5000
        // take two.
        const auto numSectors = (int) ((size + sectorSize - 1) / sectorSize);

        // Sector 0 stays empty, sector 1 holds the file's entry, and the contents start in sector
        // 2. The block is cleared at first, so whatever isn't written below is zero.
        juce::MemoryBlock image ((2 + (size_t) numSectors) * sectorSize, true);
        auto* entry = static_cast<char*> (image.getData()) + sectorSize;
        const auto writeInt = [entry] (size_t offset, int value) {
            const auto bytes = juce::ByteOrder::swapIfBigEndian (value);
            std::memcpy (entry + offset, &bytes, sizeof bytes);
        };
        writeInt (0, 2);
        std::strcpy (entry + 4, "score.gpif");
        writeInt (140, (int) size);
        // Lists the sectors that hold the file, here simply 2, 3, 4 and so on. Between byte 148
        // and the end of the entry's sector there is room for 987 of them, which limits the XML to
        // 4,042,752 bytes.
        for (int sector = 0; sector < numSectors; ++sector)
            writeInt (148 + 4 * (size_t) sector, 2 + sector);
        std::memcpy (entry + sectorSize, xml.toRawUTF8(), size);

        // This has to come last: it moves the sectors back by four bytes and may move the memory,
        // after which entry no longer points to the right place. Sector numbers count without
        // these four bytes.
        image.insert ("BCFS", 4, 0);
        return isPacked ? pack (image) : image;
    }

private:
    using Score = ScoreWriter;

    //==== the document
    static juce::String toXml (const QvTabSong& song)
    {
        ScoreDocument document;
        for (const auto& track : song.tracks)
        {
            juce::String tuning;
            // Each string is put in front, which turns the order round: 64, 59, 55 become "55 59
            // 64 ". toNote() counts strings from the same end.
            for (const auto& string : track.strings)
                tuning = juce::String (string.value) + " " + tuning;
            document.addTrack (
                tuning, track.capo,
                ! track.percussion
                    ? juce::String()
                    : "<GeneralMidi table='Percussion'/><InstrumentSet><Type>drumKit</Type></InstrumentSet>");
        }

        for (size_t bar = 0; bar < song.measureHeaders.size(); ++bar)
        {
            juce::String barIds;
            // The ids stand in the order of the tracks, which is how a master bar tells whose bar
            // is whose.
            for (const auto& track : song.tracks)
                barIds << document.addBar (toVoices (track, track.measures[bar]));

            const auto& header = song.measureHeaders[bar];
            document.addMasterBar (barIds,
                                   juce::String (header.timeSignature.numerator) + "/"
                                       + juce::String (header.timeSignature.denominator.value),
                                   toMarks (header, song.tripletFeel));
        }
        return document.toXml (song.tempo, withoutMarker (song.title));
    }

    static juce::String toMarks (const QvTabMeasureHeader& header, bool swings)
    {
        juce::String marks, endings;
        // The count includes the first pass: a repeatClose of 1 is written as 2.
        if (header.repeatOpen || header.repeatClose > 0)
            marks << "<Repeat start='" << (header.repeatOpen ? "true" : "false") << "' end='"
                  << (header.repeatClose > 0 ? "true" : "false") << "' count='" << header.repeatClose + 1 << "'/>";
        // Each bit stands for one ending, the lowest for the first: a mask of 5 becomes "1 3 ".
        for (int ending = 0; ending < 8; ++ending)
            if ((header.repeatAlternative >> ending & 1) != 0)
                endings << ending + 1 << " ";
        if (endings.isNotEmpty())
            marks << ScoreDocument::element ("AlternateEndings", endings);
        if (header.markerTitle.isNotEmpty())
            marks << "<Section><Text><![CDATA[" << withoutMarker (header.markerTitle) << "]]></Text></Section>";
        return marks + (swings ? "<TripletFeel>Triplet8th</TripletFeel>" : "");
    }

    static std::vector<std::vector<Score::Beat>> toVoices (const QvTabTrack& track, const QvTabMeasure& measure)
    {
        // There are two voices even if the second has nothing to play; a bar with wholeBarTicks
        // leaves both without beats.
        std::vector<std::vector<Score::Beat>> voices (2);
        if (measure.beats.front().wholeBarTicks > 0)
            return voices;

        for (const auto& beat : measure.playedBeats())
        {
            const auto& voice = beat.voices[0];
            // A grace note becomes a beat of its own, written ahead of the one it belongs to. Only
            // the first note of a beat is asked for one, and its length is a 32nd whatever the
            // song says. The string must be set, because toNote() looks up the open string by it.
            if (! voice.notes.empty() && voice.notes.front().effect.hasGrace)
            {
                const auto& note = voice.notes.front();
                QvTabNote before;
                before.string = note.string;
                before.fret = note.effect.grace.fret;
                voices[0].push_back ({ { toNote (track, before) }, "32nd", "<GraceNotes>BeforeBeat</GraceNotes>" });
            }
            voices[0].push_back (toBeat (track, beat, voice));
        }
        // The second voice is one beat, found in the measure's first. An empty QvTabBeat goes
        // along, so that text, strokes and other effects of that beat aren't written a second
        // time.
        if (const auto& second = measure.beats.front().voices[1]; ! second.notes.empty())
            voices[1].push_back (toBeat (track, {}, second));
        return voices;
    }

    static Score::Beat toBeat (const QvTabTrack& track, const QvTabBeat& beat, const QvTabVoice& voice)
    {
        static constexpr const char* values[] { "Whole", "Half", "Quarter", "Eighth", "16th", "32nd" };
        const auto& duration = voice.duration;
        // The note value picks its name by its power of two: 8 is 2^3 and gives "Eighth". It has
        // to be a power of two from 1 to 32, or the index leaves the table.
        Score::Beat result { {}, values[std::countr_zero ((unsigned) duration.value)] };
        for (const auto& note : voice.notes)
            result.notes.push_back (toNote (track, note));
        // Tapping is written on a note, not on the beat, so a tapped beat must have at least one.
        if (beat.tapping)
            result.notes.front().properties << Score::property ("Tapped", "Enable");

        if (duration.dotted)
            result.rhythm << "<AugmentationDot count='1'/>";
        // A tupletEnters of 1 means no tuplet; a triplet has 3 in the time of 2.
        if (duration.tupletEnters > 1)
            result.rhythm << "<PrimaryTuplet num='" << duration.tupletEnters << "' den='" << duration.tupletTimes
                          << "'/>";

        auto& marks = result.marks;
        // Collected apart from the marks, since they go into one common element at the end.
        juce::String properties;
        if (beat.text.isNotEmpty())
            marks << ScoreDocument::element ("FreeText", withoutMarker (beat.text));
        if (beat.fadeIn)
            marks << "<Fadding>FadeIn</Fadding>";
        if (beat.anyTremoloPicking)
            marks << ScoreDocument::element ("Tremolo", beat.tremoloPickingDuration.value == 8 ? "1/2" : "1/4");
        if (beat.vibrato)
            properties << Score::property ("VibratoWTremBar", "Strength", "Slight");
        if (beat.slapping)
            properties << Score::property ("Slapped", "Enable");
        if (beat.popping)
            properties << Score::property ("Popped", "Enable");
        if (beat.hasStroke())
        {
            const bool goesUp = beat.stroke.direction == QvTabStroke::up;
            properties << Score::property ("Brush", "Direction", goesUp ? "Up" : "Down");
            // A stroke value of 8 gives 240, one of 16 gives 120.
            marks << "<XProperties><XProperty><Int>" << 1920 / beat.stroke.value << "</Int></XProperty></XProperties>";
        }
        if (beat.hasTremoloBar)
        {
            // One kind of file has an element, the other properties.
            const auto& points = beat.tremoloBar.points;
            // A value of 4 is written as 100. The points' own positions aren't read: the middle is
            // put at 50 and the end at 100, as in toCurve().
            marks << "<Whammy originValue='" << 25 * points[0].value << "' middleValue='" << 25 * points[1].value
                  << "' destinationValue='" << 25 * points[2].value
                  << "' originOffset='0' middleOffset1='50' middleOffset2='50' destinationOffset='100'/>";
            properties << Score::property ("WhammyBar", "Enable") << toCurve ("WhammyBar", points);
        }
        marks << ScoreDocument::element ("Properties", properties);
        return result;
    }

    static Score::Note toNote (const QvTabTrack& track, const QvTabNote& note)
    {
        const auto& effect = note.effect;
        // Strings are numbered from 1 in the song but from 0 in the vector.
        const auto openString = track.strings[(size_t) note.string - 1].value;
        // On six strings, string 6 becomes 0 and string 1 becomes 5, matching the reversed tuning
        // in toXml().
        Score::Note result { (int) track.strings.size() - note.string, note.fret };

        auto& properties = result.properties;
        if (effect.hasBend)
            properties << Score::property ("Bended", "Enable") << toCurve ("Bend", effect.bend.points);
        // clang-format off
        if (effect.hammer)       properties << Score::property ("HopoOrigin", "Enable");
        if (effect.palmMute)     properties << Score::property ("PalmMuted", "Enable");
        if (effect.deadNote)     properties << Score::property ("Muted", "Enable");
        // The slide's type becomes the place of a bit: type 3 is written as 8.
        if (effect.hasSlide)     properties << Score::property ("Slide", "Flags", 1 << (int) effect.slideType);
        // clang-format on
        if (effect.hasHarmonic)
            properties << Score::property ("HarmonicType", "HType",
                                           effect.harmonic.type == TabHarmonic::natural ? "Natural" : "Artificial")
                       << Score::property ("HarmonicFret", "HFret", 12);

        auto& marks = result.marks;
        // clang-format off
        if (effect.ghostNote)    marks << "<AntiAccent>Normal</AntiAccent>";
        if (effect.letRing)      marks << "<LetRing/>";
        if (effect.vibrato)      marks << "<Vibrato>Slight</Vibrato>";
        // clang-format on
        if (effect.staccato || effect.accentuated)
            marks << ScoreDocument::element ("Accent", juce::String (effect.staccato + 8 * effect.accentuated));
        // A note in the middle of a chain of ties is both origin and destination.
        if (note.tied || note.tieContinues)
            marks << "<Tie origin='" << (note.tieContinues ? "true" : "false") << "' destination='"
                  << (note.tied ? "true" : "false") << "'/>";
        if (effect.hasTrill)
        {
            // The trill's other note is given as a pitch instead of a fret: fret 7 on an open
            // string of 64 gives 71. The note's own pitch goes along as a property.
            marks << ScoreDocument::element ("Trill", juce::String (openString + effect.trill.fret));
            properties << Score::property ("Midi", "Number", openString + note.fret);
        }
        return result;
    }

    /** Three points: the song's curves have their second one in the middle. */
    static juce::String toCurve (const juce::String& name, const std::vector<QvTabBendPoint>& points)
    {
        juce::String properties;
        // clang-format off
        const std::pair<const char*, int> values[]
        {
            { "OriginValue", 25 * points[0].value }, { "MiddleValue", 25 * points[1].value },
            { "DestinationValue", 25 * points[2].value },
            { "MiddleOffset1", 50 }, { "MiddleOffset2", 50 }, { "DestinationOffset", 100 }
        };
        // clang-format on
        for (const auto& [value, number] : values)
            properties << Score::property (name + value, "Float", number);
        return properties;
    }

    //==== the packed archive
    /** Bits fill each byte from its top. A text is given by its bytes, or by where it stood before. */
    struct Packer
    {
        // Highest bit first: the value 6 in three bits is written as 1, 1, 0.
        void bits (size_t value, int count)
        {
            while (count-- > 0)
                bit (value >> count & 1);
        }

        // The value 6 in three bits is written as 0, 1, 1.
        void bitsLowestFirst (size_t value, int count)
        {
            for (; count-- > 0; value >>= 1)
                bit (value & 1);
        }

        // Takes 0 or 1 only, as the value is shifted into place without a mask. The counter has
        // moved on by the time of the shift, hence used - 1: the first bit of a byte is shifted by
        // 7, the eighth by 0.
        void bit (size_t value)
        {
            if (used++ % 8 == 0)
                bytes.push_back (0);
            bytes.back() |= (std::uint8_t) (value << (7 - (used - 1) % 8));
        }

        std::vector<std::uint8_t> bytes;
        size_t used = 0;
    };

    // Goes through the text once and takes the longest match at each place, without looking ahead
    // for a better one.
    static juce::MemoryBlock pack (const juce::MemoryBlock& image)
    {
        constexpr int wordSize = 9;
        constexpr size_t farthest = (1 << wordSize) - 1;
        const std::string_view text (static_cast<const char*> (image.getData()), image.getSize());

        Packer out;
        for (size_t here = 0; here < text.size();)
        {
            size_t offset = 0, length = 0;
            for (size_t back = 1; back <= std::min (here, farthest); ++back)
            {
                // Compares no more bytes than lie between the two places. So a match never runs
                // into the text it describes, and its length never exceeds the offset, which fits
                // in nine bits. In "abcdabcd", the second half is found with offset 4 and length
                // 4.
                const auto rest = text.substr (here, back);
                const auto same = (size_t) (std::ranges::mismatch (rest, text.substr (here - back)).in1 - rest.begin());
                // Among matches of equal length the nearest stays, as only a longer one replaces
                // it.
                if (same > length)
                {
                    offset = back;
                    length = same;
                }
            }

            // A reference takes 23 bits and a single byte 11, so four equal bytes cost 23 bits
            // instead of 44.
            if (length > 3)
            {
                // The five bits are 1 1001: a one that announces a reference, then the word size,
                // 9.
                out.bits (0x10 | wordSize, 5);
                out.bitsLowestFirst (offset, wordSize);
                out.bitsLowestFirst (length, wordSize);
                here += length;
                continue;
            }
            // A zero announces plain bytes, the next two bits say how many follow: one.
            out.bits (0, 1);
            out.bitsLowestFirst (1, 2);
            out.bits ((std::uint8_t) text[here++], 8);
        }

        juce::MemoryOutputStream file;
        file << "BCFZ";
        // The size before packing tells where the text ends, since the last byte may be filled up
        // with zero bits.
        file.writeInt ((int) text.size());
        file.write (out.bytes.data(), out.bytes.size());
        return file.getMemoryBlock();
    }
};

}
