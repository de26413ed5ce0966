/*
 * Reads the parts in which Guitar Pro 4 differs and leaves the course of reading to the version 3
 * reader, which calls these overrides. Beat and note effects have two flag bytes, both read before
 * any of the data they announce. That data must then be taken in the order of the statements,
 * which isn't the order of the bits. Strokes, slide codes and harmonics are virtual steps of their
 * own, so that version 5 can replace them without repeating the rest.
 */
#include "tab/readers/QvGP4Reader.h"

namespace norx
{

void QvGP4Reader::readPreamble()
{
    readInfo (false);
    song.tripletFeel = in.readSignedByte() > 0;
    readLyrics();
    song.tempo = in.readInt();
    song.keySignature = in.readInt();
    song.octave = in.readSignedByte();
    readMidiChannels();
}

void QvGP4Reader::readLyrics()
{
    song.lyrics.track = in.readInt();
    song.lyrics.lines.resize (5);
    // Five lines are stored even if some are empty.
    for (auto& line : song.lyrics.lines)
    {
        line.startMeasure = in.readInt();
        line.text = in.readPlainText();
    }
}

//==============================================================================
void QvGP4Reader::readChord (size_t stringCount, QvTabBeat& beat)
{
    if (in.readUnsignedByte() & 0x01)
        readNewChord (stringCount, beat);
    else
        readOldChord (stringCount, beat);
}

// The name is returned rather than stored: readChord above drops it, while version 5 puts it into
// the chord. Seven frets are stored here, against six in the old layout.
juce::String QvGP4Reader::readNewChord (size_t stringCount, QvTabBeat& beat)
{
    in.skipBytes (16);
    auto name = in.readFixedText (22);
    in.skipBytes (4);
    readChordFrets (in.readInt(), 7, stringCount, beat);
    in.skipBytes (32);
    return name;
}

// The second parameter stays unused, since harmonics are stored with the single notes in this
// version.
void QvGP4Reader::readBeatEffects (QvTabBeat& beat, QvTabNoteEffect&)
{
    const auto flags = in.readUnsignedByte(), more = in.readUnsignedByte();
    beat.fadeIn = (flags & 0x10) != 0;
    beat.vibrato |= (flags & 0x02) != 0;
    beat.rasgueado = (more & 0x01) != 0;

    if (flags & 0x20)
        setTouch (in.readUnsignedByte(), beat);
    if (more & 0x04)
        if (auto curve = readBend(); ! curve.points.empty())
        {
            beat.hasTremoloBar = true;
            beat.tremoloBar = std::move (curve);
        }
    if (flags & 0x40)
        readStroke (beat);
    if (more & 0x02)
    {
        beat.hasPickStroke = true;
        beat.pickStroke = in.readSignedByte();
    }
}

void QvGP4Reader::readStroke (QvTabBeat& beat)
{
    const auto down = in.readSignedByte(), up = in.readSignedByte();
    setStroke (up, down, beat);
}

void QvGP4Reader::readMixTableChange (QvTabMeasure& measure, QvTabMixTableChange& change)
{
    QvGP3Reader::readMixTableChange (measure, change);
    readAllTracksFlags (change);
}

void QvGP4Reader::readAllTracksFlags (QvTabMixTableChange& change)
{
    auto flags = in.readUnsignedByte();
    change.hasAllTracksFlags = true;
    // Each step tests the lowest bit and shifts the next one down, so the bits follow the order of
    // getMixItems. Flags of 0x05 mark volume and chorus.
    for (auto* item : getMixItems (change))
        item->allTracks = (std::exchange (flags, flags >> 1) & 0x01) != 0;
}

//==============================================================================
void QvGP4Reader::readNoteEffects (QvTabNoteEffect& effect)
{
    const auto flags = in.readUnsignedByte(), more = in.readUnsignedByte();
    effect.hasBend = (flags & 0x01) != 0;
    effect.hammer = (flags & 0x02) != 0;
    effect.letRing = (flags & 0x08) != 0;
    effect.hasGrace = (flags & 0x10) != 0;
    effect.staccato = (more & 0x01) != 0;
    effect.palmMute = (more & 0x02) != 0;
    effect.hasTremoloPicking = (more & 0x04) != 0;
    // Added with OR because a tied note may already have taken a slide from its origin, which must
    // not be cleared.
    effect.hasSlide |= (more & 0x08) != 0;
    effect.hasHarmonic = (more & 0x10) != 0;
    effect.hasTrill = (more & 0x20) != 0;
    effect.vibrato = (more & 0x40) != 0;

    const auto readSpeed = [this] (int slowest) {
        const auto code = in.readSignedByte();
        // Each step up doubles the note value: from 8, codes 1, 2 and 3 give 8, 16 and 32. Trills
        // start from 16 and reach 64. Unknown codes count as the slowest.
        return code == 3 ? 4 * slowest : code == 2 ? 2 * slowest : slowest;
    };

    // clang-format off
    if (effect.hasBend)            effect.bend = readBend();
    if (effect.hasGrace)           readGrace (effect.grace);
    if (effect.hasTremoloPicking)  effect.tremoloPicking.duration.value = readSpeed (8);
    // Tests the bit and not hasSlide, which may come from a tie; in that case the file holds no
    // slide byte.
    if (more & 0x08)               effect.slideType = toSlide (in.readSignedByte());
    if (effect.hasHarmonic)        effect.harmonic = readHarmonic();
    // clang-format on
    if (effect.hasTrill)
    {
        effect.trill.fret = in.readSignedByte();
        effect.trill.duration.value = readSpeed (16);
    }
}

TabSlide QvGP4Reader::toSlide (int code) const
{
    switch (code)
    {
        case 1: return TabSlide::shift;
        case 2: return TabSlide::legato;
        case 3: return TabSlide::outDownwards;
        case 4:
        case 8: return TabSlide::outUpwards;
        case -1:
        case 16: return TabSlide::inFromBelow;
        case -2:
        case 32: return TabSlide::inFromAbove;
        default: return TabSlide::none;
    }
}

QvTabHarmonic QvGP4Reader::readHarmonic()
{
    switch (const auto code = in.readSignedByte())
    {
        case 3: return { TabHarmonic::tapped };
        case 4: return { TabHarmonic::pinch };
        case 5: return { TabHarmonic::semi };
        case 15:
        case 17:
        // Taking 10 from the code gives the interval in frets: 5, 7 or 12.
        case 22: return { TabHarmonic::artificial, code - 10 };
        default: return { TabHarmonic::natural };
    }
}

}
