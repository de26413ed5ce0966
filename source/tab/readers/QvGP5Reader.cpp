/*
 * Reads Guitar Pro 5 by overriding steps of the two older readers. Most differences are blocks
 * that are skipped by a fixed length, and isLater chooses between the lengths of 5.00 and those of
 * the versions after it. Every measure has two voices, read one after the other, and the second
 * joins beats of the first that start at the same tick. Artificial harmonics take two steps: their
 * pitch is read as a number, then turned into an interval once the note's string and fret are
 * known.
 */
#include "tab/readers/QvGP5Reader.h"

namespace norx
{

void QvGP5Reader::readPreamble()
{
    readInfo (true);
    readLyrics();
    readPageSetup();
    song.tempoName = in.readIntSizedText();
    song.tempo = in.readInt();
    if (isLater)
        song.hideTempo = in.readSignedByte() > 0;
    // Compared with version 4, key and octave have swapped sizes: the key is one byte and the
    // octave a whole integer.
    song.keySignature = in.readSignedByte();
    song.octave = in.readInt();
    readMidiChannels();
    in.skipBytes (42);      // coda and segno signs, reverb
}

void QvGP5Reader::readPageSetup()
{
    auto& page = song.pageSetup;
    if (isLater)
        in.skipBytes (19);

    for (auto* size : { &page.pageWidth, &page.pageHeight, &page.marginLeft, &page.marginRight, &page.marginTop,
                        &page.marginBottom })
        *size = in.readInt();
    page.scoreSizeProportion = (float) in.readInt() / 100.0f;
    page.headerFooterFlags = in.readUnsignedByte();
    // The lowest bit of the second byte becomes bit 8, so bytes 0xff and 0x01 give 0x1ff.
    page.headerFooterFlags |= (in.readUnsignedByte() & 0x01) << 8;

    for (auto* text :
         { &page.titleTemplate, &page.subtitleTemplate, &page.artistTemplate, &page.albumTemplate, &page.wordsTemplate,
           &page.musicTemplate, &page.wordsAndMusicTemplate, &page.copyrightTemplate })
        *text = in.readIntSizedText();
    page.copyrightTemplate += "\n" + in.readIntSizedText();
    page.pageNumberTemplate = in.readIntSizedText();
}

void QvGP5Reader::readMeasureHeader (QvTabMeasureHeader& header)
{
    // One byte separates the headers. A header is appended once it has been read, so the list is
    // empty only before the first.
    if (! song.measureHeaders.empty())
        in.skipBytes (1);

    const auto flags = in.readUnsignedByte();
    readTimeSignature (flags, header);
    // clang-format off
    if (flags & 0x08)  header.repeatClose = in.readSignedByte() - 1;
    if (flags & 0x20)  readMarker (header);
    if (flags & 0x40)  readKey (header);
    if (flags & 0x03)  in.skipBytes (4);       // how eighths are beamed
    // clang-format on

    const auto endings = in.readUnsignedByte(), feel = in.readUnsignedByte();
    // Both bytes are present in every header, so they are read before the flag is looked at. The
    // endings are already a mask with one bit for each pass and need no alternateEndingMask.
    header.repeatAlternative = flags & 0x10 ? endings : 0;
    header.tripletFeel = feel <= 2 ? feel : 0;
}

void QvGP5Reader::readTracks (int count)
{
    for (int index = 0; index < count; ++index)
    {
        // Later versions put this byte before the first track only, 5.00 before every track.
        if (index == 0 || ! isLater)
            in.skipBytes (1);
        readTrack();
        in.skipBytes (isLater ? 49 : 44);
        skipEffectNames();
    }
    in.skipBytes (isLater ? 1 : 2);
}

void QvGP5Reader::skipEffectNames()
{
    for (int count = isLater ? 2 : 0; count > 0; --count)
        in.readIntSizedText();
}

//==============================================================================
void QvGP5Reader::readMeasure (QvTabTrack& track)
{
    // The first voice must be read first: it reserves and creates the beats among which the second
    // looks for its ticks.
    readVoice (track, 0);
    readVoice (track, 1);
    if (! in.isExhausted())     // most files end without the last bar's line break
        in.skipBytes (1);
}

void QvGP5Reader::readEndOfBeat()
{
    in.skipBytes (1);
    // Bit 0x08 announces one more byte.
    if (in.readUnsignedByte() & 0x08)
        in.skipBytes (1);
}

void QvGP5Reader::readChord (size_t stringCount, QvTabBeat& beat)
{
    in.skipBytes (1);
    const auto name = readNewChord (stringCount, beat);
    // A diagram without usable frets stored no chord, and then the name is dropped too.
    if (! beat.chord.frets.empty())
        beat.chord.name = name;
}

void QvGP5Reader::readStroke (QvTabBeat& beat)
{
    // The upward speed comes first here, the other way round than in version 4.
    const auto up = in.readSignedByte(), down = in.readSignedByte();
    setStroke (up, down, beat);
}

void QvGP5Reader::readMixTableChange (QvTabMeasure& measure, QvTabMixTableChange& change)
{
    change.instrument.value = in.readSignedByte();
    in.skipBytes (16);
    readMixValues (change);
    change.tempoName = in.readIntSizedText();
    readMixTempoAndDurations (measure, change);
    // The byte exists only together with a tempo. It must be read after readMixTempoAndDurations,
    // which sets hideTempo to false.
    if (change.tempo >= 0 && isLater)
        change.hideTempo = in.readSignedByte() > 0;
    readAllTracksFlags (change);
    in.skipBytes (1);       // wah
    skipEffectNames();
}

//==============================================================================
/** The file names the pitch of an artificial harmonic, the song the fret above the note at which it is touched. */
static int toHarmonicInterval (int pitch, const QvTabNote& note)
{
    static constexpr int fifths[] { 0, 7, 3, 10, 5, 0 };
    if (pitch >= 200)
        return 5;
    // Tells a touch 7 frets above the note from one 12 above, by comparing the pitch with the
    // string's entry. On string 2 at fret 1, a pitch of 107 leaves 107 - 1 + 1 = 107, whose
    // remainder 7 matches and gives 7; a pitch of 100 leaves 0 and gives 12. The test of the
    // string keeps the index within the table.
    return note.string <= 6 && (pitch - note.fret + 1) % 100 == fifths[note.string - 1] ? 7 : 12;
}

void QvGP5Reader::readNote (QvTabNote& note, QvTabTrack& track)
{
    auto& effect = note.effect;
    const auto flags = in.readUnsignedByte();
    readNoteType (flags, note);
    effect.heavyAccentuated = (flags & 0x02) != 0;
    readDynamicFretAndFingers (flags, note, track);
    in.skipBytes (flags & 0x01 ? 9 : 1);       // its length in per cent; how it is spelt

    if (flags & 0x08)
        readNoteEffects (effect);
    // Has to wait until here, because the conversion needs the note's string and fret, which
    // readHarmonic doesn't see. Intervals below 100 stay as they are.
    if (effect.harmonic.data >= 100)
        effect.harmonic.data = toHarmonicInterval (effect.harmonic.data, note);
}

void QvGP5Reader::readGrace (QvTabGrace& grace)
{
    grace.fret = in.readUnsignedByte();
    grace.dynamic = toVelocity (in.readUnsignedByte());
    const auto transition = in.readUnsignedByte();
    // A stored 0 becomes 3, 1 to 3 stay, and anything else becomes 0.
    grace.transition = transition == 0 ? 3 : transition <= 3 ? transition : 0;
    grace.duration = in.readUnsignedByte();
    // Dead notes have a flag byte of their own here, so a fret of 255 has no special meaning.
    grace.dead = (in.readUnsignedByte() & 0x01) != 0;
}

TabSlide QvGP5Reader::toSlide (int code) const
{
    // Only code 4 changes its meaning; 8 still slides out upwards through the version 4 table.
    return code == 4 ? TabSlide::outDownwards : QvGP4Reader::toSlide (code);
}

QvTabHarmonic QvGP5Reader::readHarmonic()
{
    switch (in.readSignedByte())
    {
        case 2: {
            const auto note = in.readSignedByte(), accidental = in.readSignedByte(), octave = in.readSignedByte();
            // The octave goes into the hundreds: note 7 without accidental in octave 1 gives 107.
            // readNote later replaces that by an interval.
            return { TabHarmonic::artificial, octave * 100 + accidental + note };
        }
        // One byte follows a tapped harmonic and has to be passed over.
        case 3: in.skipBytes (1); return { TabHarmonic::tapped };

        case 4: return { TabHarmonic::pinch };
        case 5: return { TabHarmonic::semi };
        default: return { TabHarmonic::natural };
    }
}

}
