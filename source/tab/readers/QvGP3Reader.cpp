/*
 * Fills the song in one forward pass over the stream. Fields have no positions of their own, so
 * each must be read or skipped in file order even when its value is dropped, or all that follows
 * is misread. Optional fields are announced by the bits of a flag byte read before them. The
 * preamble comes first, then the measure headers, then the tracks, and last the beats and notes,
 * which need all three. Later formats override the virtual steps and share the rest. The MIDI
 * channel table from the preamble is looked up again for each track, and ties search the measures
 * already read.
 */
#include "tab/readers/QvGP3Reader.h"

#include <algorithm>
#include <climits>

namespace norx
{

void QvGP3Reader::read()
{
    readPreamble();
    const auto numMeasures = in.readCount (INT_MAX);
    const auto numTracks = in.readCount (QvTabSong::maxTracks);
    // Paid before anything is created: one unit for each header and one for each measure of each
    // track. 100 measures and 3 tracks cost 400.
    budget.spend ((size_t) numMeasures * (size_t) (numTracks + 1));
    readMeasureHeaders (numMeasures);
    readTracks (numTracks);

    for (const auto& header : song.measureHeaders)
        for (auto& track : song.tracks)
        {
            // The measure must be appended first, since readMeasure works on the track's last one.
            // Each track gets its own copy of the header, so a tempo change read later alters just
            // that copy. The file holds the first measure of all tracks, then the second, and so
            // on.
            track.measures.emplace_back().header = header;
            readMeasure (track);
        }
}

void QvGP3Reader::readPreamble()
{
    readInfo (false);
    song.tripletFeel = in.readSignedByte() > 0;
    song.tempo = in.readInt();
    song.hideTempo = false;
    song.keySignature = in.readInt();
    readMidiChannels();
}

void QvGP3Reader::readInfo (bool namesComposer)
{
    for (auto* text : { &song.title, &song.subtitle, &song.artist, &song.album, &song.words })
        *text = in.readIntSizedText();
    // Without a composer field of its own, the music credit repeats the one for the words.
    song.music = namesComposer ? in.readIntSizedText() : song.words;
    for (auto* text : { &song.copyright, &song.tab, &song.instructions })
        *text = in.readIntSizedText();

    // The notice is read and dropped, to bring the stream to the next field.
    for (auto noticeLines = in.readCount (INT_MAX); noticeLines > 0; --noticeLines)
        in.readIntSizedText();
}

void QvGP3Reader::readMidiChannels()
{
    int index = 0;
    for (auto& c : channels)
    {
        // Both numbers start as the entry's index, 0 to 63. readTrack later replaces the effect
        // channel for drum tracks only.
        c.channel = c.effectChannel = index++;
        c.program = std::max (0, in.readInt());
        for (auto* value : { &c.volume, &c.balance, &c.chorus, &c.reverb, &c.phaser, &c.tremolo })
            *value = in.readSignedByte();
        in.skipBytes (2);
    }
}

std::uint32_t QvGP3Reader::readColor()
{
    // The shift binds tighter than the OR. The four bytes are red, green, blue and one that the
    // shift drops; alpha is then set to opaque. Bytes 10 20 30 00 (hex) give 0xff102030.
    return 0xff000000 | juce::ByteOrder::bigEndianInt (in.readBytes (4).data()) >> 8;
}

//==============================================================================
void QvGP3Reader::readMeasureHeaders (int count)
{
    for (int index = 0; index < count; ++index)
    {
        QvTabMeasureHeader header;
        header.tempo = song.tempo;
        header.tripletFeel = song.tripletFeel ? 1 : 0;
        // The file stores a time signature or key only where it changes, so a header starts with
        // those of the one before. The reference ends with this block, before the append below can
        // move the headers.
        if (index > 0)
        {
            const auto& previous = song.measureHeaders.back();
            header.timeSignature = previous.timeSignature;
            header.keySignature = previous.keySignature;
            header.keyType = previous.keyType;
        }

        readMeasureHeader (header);
        // An opening repeat forgets the earlier endings; otherwise this header's passes join those
        // taken.
        endingsTaken = (header.repeatOpen ? 0 : endingsTaken) | header.repeatAlternative;
        appendMeasureHeader (song, std::move (header));
    }
}

void QvGP3Reader::readMeasureHeader (QvTabMeasureHeader& header)
{
    const auto flags = in.readUnsignedByte();
    readTimeSignature (flags, header);
    // clang-format off
    if (flags & 0x08)  header.repeatClose = in.readSignedByte();
    // With nothing taken, a stored 2 gives binary 011, passes one and two. A stored 3 in a later
    // header then gives 111 without 011, which is 100: the third pass alone. Counts above 8 are
    // treated as 8.
    if (flags & 0x10)  header.repeatAlternative = alternateEndingMask (in.readUnsignedByte());
    if (flags & 0x20)  readMarker (header);
    if (flags & 0x40)  readKey (header);
    // clang-format on
}

void QvGP3Reader::readTimeSignature (int flags, QvTabMeasureHeader& header)
{
    // Numerator and denominator have separate bits, so one may change while the other keeps the
    // value carried over. The two bits tested last have no bytes behind them.
    if (flags & 0x01)
        header.timeSignature.numerator = in.readSignedByte();
    if (flags & 0x02)
        header.timeSignature.denominator.value = in.readSignedByte();
    header.repeatOpen = (flags & 0x04) != 0;
    header.doubleBar = (flags & 0x80) != 0;
}

/** The file names the last pass of an ending; it serves all passes up to there that no earlier ending took. */
int QvGP3Reader::alternateEndingMask (int count) const { return ((1 << std::min (count, 8)) - 1) & ~endingsTaken; }

void QvGP3Reader::readMarker (QvTabMeasureHeader& header)
{
    header.markerTitle = in.readIntSizedText();
    header.markerColor = readColor();
}

void QvGP3Reader::readKey (QvTabMeasureHeader& header)
{
    const auto sharps = in.readSignedByte();
    // Sharps keep their count, and flats continue above 7: -1 becomes 8 and -7 becomes 14.
    header.keySignature = sharps < 0 ? 7 - sharps : sharps;
    header.keyType = in.readSignedByte();
}

//==============================================================================
void QvGP3Reader::readTracks (int count)
{
    for (int index = 0; index < count; ++index)
        readTrack();
}

void QvGP3Reader::readTrack()
{
    constexpr int drumChannel = 9;

    auto& track = song.tracks.emplace_back();
    const auto flags = in.readUnsignedByte();
    // Taken after the track was added, so numbers start at 1.
    track.number = (int) song.tracks.size();
    track.name = in.readFixedText (41);

    const auto stringCount = in.readInt();
    // Seven tunings are stored whatever the string count. The read stands in the initializer, so
    // it also happens for the surplus ones, which are then dropped. A track with 4 strings keeps
    // the first 4.
    for (int number = 1; number <= 7; ++number)
        if (const auto note = in.readInt(); number <= stringCount)
            track.strings.push_back ({ number, std::clamp (note, 0, 127) });

    track.port = in.readInt();
    // Declarators are initialized from left to right, so two reads in one declaration keep the
    // file's order. Other methods here rely on this too.
    const auto channel = in.readInt(), effectChannel = in.readInt();     // from 1
    // A number outside the table leaves the track with its default channel.
    if (channel >= 1 && channel <= (int) channels.size())
        track.channel = channels[(size_t) channel - 1];
    // Only drum tracks take the effect channel from the file, brought to a start of 0: a stored 10
    // becomes 9, and 0 or less becomes -1. Other tracks keep the one set in readMidiChannels.
    if (track.channel.channel == drumChannel)
        track.channel.effectChannel = std::max (0, effectChannel) - 1;

    track.percussion = (flags & 0x01) != 0 || track.channel.channel == drumChannel;
    track.twelveString = (flags & 0x02) != 0;
    track.banjo = (flags & 0x04) != 0;
    track.fretCount = in.readInt();
    track.capo = std::clamp (in.readInt(), 0, maxTabFret);
    track.color = readColor();
}

//==============================================================================
void QvGP3Reader::readMeasure (QvTabTrack& track) { readVoice (track, 0); }

// Lets the second voice share the beats of the first: a tick that already has a beat returns it,
// and any other tick appends one at the end, so the list isn't kept in order of ticks here. The
// reference holds only until the next beat is added.
static QvTabBeat& findOrAddBeat (QvTabMeasure& measure, int tick)
{
    const auto found = std::ranges::find (measure.beats, tick, &QvTabBeat::start);
    auto& beat = found != measure.beats.end() ? *found : measure.beats.emplace_back();
    beat.start = tick;
    return beat;
}

void QvGP3Reader::readVoice (QvTabTrack& track, size_t voice)
{
    auto& measure = track.measures.back();
    const auto count = in.readCount (maxBeatsInVoice);
    // Each beat is paid for before room is reserved.
    budget.spend ((size_t) count);
    if (voice == 0)
        measure.beats.reserve ((size_t) count);

    bool holdsNothing = false;
    for (int index = 0, tick = measure.header.start; index < count; ++index)
    {
        auto& beat = findOrAddBeat (measure, tick);
        // readBeat must stay the first operand: behind the test of count it would be skipped in
        // longer measures and its bytes left unread. The result is true only for a single beat
        // that is marked as nothing and has no notes.
        holdsNothing = ! readBeat (beat, track, voice) && count == 1 && beat.notes().empty();
        // Each voice advances by its own durations, starting from the measure's first tick.
        tick += tabDurationTicks (beat.voices[voice].duration);
    }

    if (voice == 0)
        measure.endFirstVoice (holdsNothing);
}

bool QvGP3Reader::readBeat (QvTabBeat& beat, QvTabTrack& track, size_t voiceIndex)
{
    enum Status { nothing, notes, rest };

    auto& voice = beat.voices[voiceIndex];
    const auto flags = in.readUnsignedByte();
    const auto status = flags & 0x40 ? in.readUnsignedByte() : (int) notes;
    voice.empty = (status & rest) == 0;
    readDuration (flags, voice.duration);

    // Collects what the beat's effects say about its notes. It has to be filled before the notes
    // are read, as each of them starts with a copy.
    QvTabNoteEffect forEveryNote;
    if (flags & 0x02)
        readChord (track.strings.size(), beat);
    if (flags & 0x04)
        beat.text = in.readIntSizedText();
    if (flags & 0x08)
    {
        QvTabBeat unheard;       // strokes and touches of the second voice aren't the first one's
        // The bytes are read for either voice, and what they say about the notes still reaches the
        // second voice.
        readBeatEffects (voiceIndex == 0 ? beat : unheard, forEveryNote);
    }
    if (flags & 0x10)
        readMixTableChange (track.measures.back(), beat.mixTableChange);

    const auto playedStrings = in.readUnsignedByte();
    for (const auto& string : track.strings)
    {
        // The shift comes before the AND: string 1 is bit 0x40 and string 7 is bit 0x01. A byte of
        // 0x60 therefore means strings 1 and 2, whose notes follow in that order.
        if ((playedStrings & 0x80 >> string.number) == 0)
            continue;

        budget.spend (1);
        QvTabNote note;
        note.string = string.number;
        note.effect = forEveryNote;
        readNote (note, track);
        if (voiceIndex == 0)
            beat.addNoteSummary (note);
        // Stored only after readNote is done, so a tied note can't find itself when it searches
        // the track for its origin.
        voice.notes.push_back (std::move (note));
    }

    // Does nothing here; version 5 uses it to pass over bytes that follow the notes.
    readEndOfBeat();
    return status != nothing;
}

void QvGP3Reader::readDuration (int flags, QvTabDuration& duration)
{
    const auto code = in.readSignedByte();
    // Must come before the shift, which is undefined for negative counts. Codes -2 to 6 give 1 to
    // 256: -2 is a whole note, 0 a quarter, 1 an eighth.
    requireOfTab (code >= -2 && code <= 6);
    duration.value = 1 << (code + 2);
    duration.dotted = (flags & 0x01) != 0;

    if (flags & 0x20)
    {
        const auto n = duration.tuplet = in.readInt();
        // 5 to 7 notes take the time of 4, and 9 to 12 that of 8. Every other number is treated as
        // 3 in the time of 2, which is why the next line replaces n by 3. So 6 gives 6:4, and 8
        // gives 3:2.
        duration.tupletTimes = n >= 5 && n <= 7 ? 4 : n >= 9 && n <= 12 ? 8 : 2;
        duration.tupletEnters = duration.tupletTimes == 2 ? 3 : n;
    }
}

void QvGP3Reader::readChord (size_t stringCount, QvTabBeat& beat)
{
    // The lowest bit of the first byte tells the longer layout from the old one, which is just a
    // name, a first fret and the frets.
    if ((in.readUnsignedByte() & 0x01) == 0)
        return readOldChord (stringCount, beat);

    in.skipBytes (25 + 35);
    readChordFrets (in.readInt(), 6, stringCount, beat);
    in.skipBytes (36);
}

void QvGP3Reader::readOldChord (size_t stringCount, QvTabBeat& beat)
{
    in.readIntSizedText();
    // A first fret of 0 means that no frets follow, so none may be read.
    if (const auto firstFret = in.readInt(); firstFret != 0)
        readChordFrets (firstFret, 6, stringCount, beat);
}

void QvGP3Reader::readChordFrets (int firstFret, size_t stored, size_t stringCount, QvTabBeat& beat)
{
    // Strings for which the file has no fret stay at -1. All stored frets are read, but those
    // beyond the track's strings are dropped: with 6 stored and 4 strings, the last two go.
    std::vector<int> frets (stringCount, -1);
    for (size_t string = 0; string < stored; ++string)
        if (const auto fret = in.readInt(); string < stringCount)
            frets[string] = fret;

    // A diagram without a single fret of 0 or more leaves the beat's chord as it was.
    if (std::ranges::any_of (frets, [] (int fret) { return fret >= 0; }))
        beat.chord = { firstFret, std::move (frets), {} };
}

void QvGP3Reader::readBeatEffects (QvTabBeat& beat, QvTabNoteEffect& forEveryNote)
{
    const auto flags = in.readUnsignedByte();
    beat.fadeIn = (flags & 0x10) != 0;
    beat.vibrato |= (flags & 0x02) != 0;

    if (flags & 0x20)
    {
        // The depth follows every kind, even those that make no use of it.
        const auto kind = in.readUnsignedByte(), depth = in.readInt();
        setTouch (kind, beat);
        if (kind == 0)
        {
            beat.hasTremoloBar = true;
            beat.tremoloBar.value = depth;
            // The file gives just a depth, so the curve is built: from 0 to the depth at the
            // middle and back. A depth of 100 becomes 4 there.
            beat.tremoloBar.points = { { 0, 0 }, { tabBendLength / 2, depth / 25 }, { tabBendLength, 0 } };
        }
    }
    if (flags & 0x40)
    {
        // The downward speed is stored first, whereas setStroke takes the upward one first.
        const auto down = in.readSignedByte(), up = in.readSignedByte();
        setStroke (up, down, beat);
    }

    // Either bit makes a harmonic. Only 0x08 sets its type here; 0x04 alone leaves the default
    // one.
    forEveryNote.hasHarmonic = (flags & 0x0c) != 0;
    if (flags & 0x08)
        forEveryNote.harmonic = { TabHarmonic::artificial, 12 };
}

void QvGP3Reader::setTouch (int kind, QvTabBeat& beat)
{
    // At most one of the three is set, and any other kind clears them all.
    beat.tapping = kind == 1;
    beat.slapping = kind == 2;
    beat.popping = kind == 3;
}

void QvGP3Reader::setStroke (int upSpeed, int downSpeed, QvTabBeat& beat)
{
    // The upward speed wins if both are given, and without a positive speed the beat's stroke is
    // left alone. Speeds 3 to 6 give the note values 32, 16, 8 and 4; others give 64.
    if (const auto speed = upSpeed > 0 ? upSpeed : downSpeed; speed > 0)
        beat.stroke = { upSpeed > 0 ? QvTabStroke::up : QvTabStroke::down,
                        speed >= 3 && speed <= 6 ? 256 >> speed : 64 };
}

std::array<QvTabMixTableItem*, 6> QvGP3Reader::getMixItems (QvTabMixTableChange& c)
{
    // Values, durations and the flags of version 4 are all read through this list, so its order is
    // that of the file. The pointers lead into c and last no longer than it does.
    return { &c.volume, &c.balance, &c.chorus, &c.reverb, &c.phaser, &c.tremolo };
}

void QvGP3Reader::readMixTableChange (QvTabMeasure& measure, QvTabMixTableChange& change)
{
    change.instrument.value = in.readSignedByte();
    readMixValues (change);
    readMixTempoAndDurations (measure, change);
}

void QvGP3Reader::readMixValues (QvTabMixTableChange& change)
{
    for (auto* item : getMixItems (change))
        item->value = in.readSignedByte();
}

void QvGP3Reader::readMixTempoAndDurations (QvTabMeasure& measure, QvTabMixTableChange& change)
{
    change.tempo = in.readInt();
    // A negative value means no change and has no duration byte, so all values must be read before
    // this loop.
    for (auto* item : getMixItems (change))
        if (item->value >= 0)
            item->duration = in.readSignedByte();

    if (change.tempo >= 0)
    {
        change.tempoDuration = in.readSignedByte();
        change.hideTempo = false;
        // The measure's header is the track's own copy; the song's header keeps its tempo.
        measure.header.tempo = change.tempo;
    }
}

//==============================================================================
/** The latest note on the tied note's string, or null. The tied note learns where it lies. */
static QvTabNote* findTieOrigin (QvTabNote& tied, QvTabTrack& track)
{
    // Searches backwards through measures, beats and notes, in both voices of a beat. The counters
    // are unsigned, so they are tested before they are decremented and end cleanly at 0.
    for (auto measure = track.measures.size(); measure-- > 0;)
        for (auto beat = track.measures[measure].beats.size(); beat-- > 0;)
            for (auto& voice : track.measures[measure].beats[beat].voices)
                for (auto note = voice.notes.size(); note-- > 0;)
                    if (voice.notes[note].string == tied.string)
                    {
                        tied.tieOriginMeasure = (int) measure;
                        tied.tieOriginBeat = (int) beat;
                        tied.tieOriginNote = (int) note;
                        return &voice.notes[note];
                    }
    return nullptr;
}

static void continueTie (QvTabNote& note, QvTabTrack& track)
{
    auto* origin = findTieOrigin (note, track);
    // The fret comes from the origin, not from the file. Without an origin it is 0, and the note
    // stays marked as tied.
    note.fret = origin != nullptr ? std::max (0, origin->fret) : 0;
    if (origin == nullptr)
        return;

    // What leads into the next note happens where the tie ends.
    origin->tieContinues = true;
    // If the tied note has effects of its own, readNoteEffects runs later and overwrites letRing
    // and hammer. A slide taken over below survives that.
    note.effect.letRing = origin->effect.letRing;
    note.effect.hammer = origin->effect.hammer;
    if (! origin->effect.hammer && origin->effect.slidesIntoNext())
    {
        note.effect.hasSlide = true;
        note.effect.slideType = origin->effect.slideType;
    }
}

void QvGP3Reader::readNote (QvTabNote& note, QvTabTrack& track)
{
    const auto flags = in.readUnsignedByte();
    // Goes first because it finds out whether the note is tied, on which the reading of the fret
    // depends.
    readNoteType (flags, note);
    if (flags & 0x01)
    {
        note.duration = in.readSignedByte();
        note.tuplet = in.readSignedByte();
    }
    readDynamicFretAndFingers (flags, note, track);
    if (flags & 0x08)
        readNoteEffects (note.effect);
}

void QvGP3Reader::readNoteType (int flags, QvTabNote& note)
{
    // The type byte shares its flag with the fret byte, which comes later. Without it the note is
    // neither tied nor dead.
    const auto type = flags & 0x20 ? in.readUnsignedByte() : 0;
    note.tied = type == 2;
    note.effect.deadNote = type == 3;
    note.effect.accentuated = (flags & 0x40) != 0;
    note.effect.ghostNote = (flags & 0x04) != 0;
}

void QvGP3Reader::readDynamicFretAndFingers (int flags, QvTabNote& note, QvTabTrack& track)
{
    if (flags & 0x10)
        note.velocity = toVelocity (in.readSignedByte());

    if (flags & 0x20)
    {
        const auto fret = in.readSignedByte();
        // One step beyond either end of the range is let through and becomes fret 0 below;
        // anything further is refused. For a tied note the byte is read but its value isn't used.
        requireOfTab (note.tied || (fret >= -1 && fret <= maxTabFret + 1));
        if (note.tied)
            continueTie (note, track);
        else
            note.fret = fret >= 0 && fret <= maxTabFret ? fret : 0;
    }
    if (flags & 0x80)
    {
        note.effect.hasFingering = true;
        note.effect.leftFinger = in.readSignedByte();
        note.effect.rightFinger = in.readSignedByte();
    }
}

void QvGP3Reader::readNoteEffects (QvTabNoteEffect& effect)
{
    const auto flags = in.readUnsignedByte();
    effect.hasBend = (flags & 0x01) != 0;
    effect.hammer = (flags & 0x02) != 0;
    effect.letRing = (flags & 0x08) != 0;
    effect.hasGrace = (flags & 0x10) != 0;

    if (flags & 0x04)
    {
        effect.hasSlide = true;
        effect.slideType = TabSlide::shift;
    }
    if (effect.hasBend)
        effect.bend = readBend();
    if (effect.hasGrace)
        readGrace (effect.grace);
}

QvTabBend QvGP3Reader::readBend()
{
    QvTabBend bend;
    bend.type = in.readSignedByte();
    bend.value = in.readInt();
    // The limit applies before the list is resized.
    bend.points.resize ((size_t) in.readCount (1000));

    for (auto& point : bend.points)
    {
        // Positions run from 0 to 60 in the file and are scaled to tabBendLength, so 30 lands in
        // the middle. Values are divided by 25 without a remainder: 100 becomes 4.
        point.position = std::clamp (in.readInt(), 0, 60) * tabBendLength / 60;
        point.value = in.readInt() / 25;
        point.vibrato = in.readSignedByte() > 0;
    }
    return bend;
}

void QvGP3Reader::readGrace (QvTabGrace& grace)
{
    grace.fret = in.readUnsignedByte();
    grace.dynamic = toVelocity (in.readUnsignedByte());
    const auto transition = in.readUnsignedByte();
    grace.transition = transition <= 3 ? transition : 0;
    grace.duration = in.readUnsignedByte();
    // A fret byte of 255 marks a dead grace note, which is why it is read as unsigned.
    grace.dead = grace.fret == 255;
}

}
