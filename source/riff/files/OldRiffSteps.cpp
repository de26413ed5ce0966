/*
 * Reads notes that are counted in steps, and rebuilds as strum blocks, chords and overlapping
 * notes what such files only imply. While the file is read, each kept note is remembered with its
 * steps and place, and slide-outs and strum marks are put aside. finish needs the tone notes in
 * the riff's string lanes: it adds the slide-outs, lets legato notes overlap, and then swaps the
 * notes under each strum mark for a strum block and a chord. The remembered notes are looked up by
 * address, so they must be the same objects that the riff holds.
 */
#include "riff/files/OldRiffSteps.h"

#include "base/ArticulationTables.h"
#include "base/SharedTables.h"
#include "performance/chords/ChordTables.h"
#include "riff/files/RiffXmlValues.h"

namespace norx
{

using namespace riffxml;

/** The first step is 1, and the last one belongs to the note. */
static TickRange readSteps (const juce::XmlElement& note)
{
    // Begin 5 and End 8 become 4 and 8: four steps, with the end exclusive.
    return { std::max (0, tick (note, "Begin") - 1), tick (note, "End") };
}

TickRange OldRiffSteps::readSpan (const juce::XmlElement& note) const
{
    const auto steps = readSteps (note);
    return grid.stepsToTicks (steps.first, steps.last);
}

TickRange OldRiffSteps::readToneSpan (const juce::XmlElement& note) const
{
    const auto whole = readSpan (note);
    // The percentage may be as high as 10000, so the product is taken in 64 bits: 480 ticks at 50
    // percent give 240, and long ones would overflow an int.
    const auto length = (juce::int64) whole.getLength() * integer (note, "Duration-Percentage", 0, 10000, 100) / 100;
    return { whole.first, (int) std::min<juce::int64> (whole.first + length, lastRiffTick) };
}

/** How far into the note it begins to slide out, in percent; 0 when it doesn't. */
static int readSlideOut (const juce::XmlElement& note)
{
    const auto& legato = note.getStringAttribute ("Legato");
    if (legato.equalsIgnoreCase ("Slide Out"))
    {
        // A missing or zero position means halfway.
        const int stated = integer (note, "ExpPos", 0, 99);
        return stated > 0 ? stated : 50;
    }
    // The fractions tell how much of the note is left for the slide: the last quarter begins at
    // 75, the last eighth at 87.
    return legato.equalsIgnoreCase ("1/4 Slide Out") ? 75 : legato.equalsIgnoreCase ("1/8 Slide Out") ? 87 : 0;
}

void OldRiffSteps::addToneNote (const juce::XmlElement& element, const ToneNotePtr& note, StringAndFret place)
{
    // The steps are kept as written, since the duration percentage changes the ticks and would
    // hide which notes are neighbours.
    sources[note.get()] = { readSteps (element), place };

    if (const int percent = readSlideOut (element); percent > 0)
    {
        // A note from 0 to 960 with 75 percent slides out from 720, for one grid step.
        const int begin = note->begin + (int) ((juce::int64) (note->end - note->begin) * percent / 100);
        slideOuts.push_back (riff.getContext().makeLegatoNote (0, note->velocity, begin, begin + grid.gridTicks));
    }
    else if (note->legato == RiffLegato::none && ! note->isNaturalHarmonic()
             && ! element.compareAttribute ("Legato", legatoNames[RiffLegato::none].name, true))
    {
        // Legato that was read as none, although the file doesn't name it so, is taken for a
        // slide.
        note->legato = RiffLegato::slide;
    }
}

void OldRiffSteps::readOldStrumNoteXml (const juce::XmlElement& element)
{
    if (strums.size() >= mostStrums)
        return;

    const auto time = readSpan (element);
    const int named = row (element, "Articulation", articulationNames, 0, &ArticulationName::shortName);
    // Any direction but Down is an up strum, and a natural harmonic falls back to the first
    // articulation.
    const auto block =
        riff.makeStrumBlock (element.compareAttribute ("Direction", "Down") ? StrumType::down : StrumType::up,
                             integer (element, "Strum-Time", 0, 1000), velocity (element), 0,
                             named == RiffArticulation::naturalHarmonic ? 0 : named,
                             row (element, "Legato", legatoNames, 0, &LegatoName::name), time.first);
    ChordShape chord;
    // Positions count from 1 in the file and from 0 in the chord.
    chord.setAll (row (element, "Chord-Root", noteNameTable, 0),
                  row (element, "Chord-Type", chordTypes, 0, &ChordType::name),
                  integer (element, "Chord-Pos", 1, 4, 1) - 1, -1);
    block->setChord (chord);
    block->setEnd (time.last);
    strums.push_back (block);
}

void OldRiffSteps::finish()
{
    const QvRiff::ScopedEdit edit (riff);
    // The overlaps come before the strums, because fitChord takes a strum's end from the notes,
    // and convertStrums removes them from the riff.
    riff.addNotes (slideOuts);
    overlapLegatoNotes();
    if (! strums.empty())
        convertStrums();
}

/** Legato was played between neighbouring steps; now the notes must overlap. */
void OldRiffSteps::overlapLegatoNotes()
{
    for (int string = 0; string < numRiffStrings; ++string)
    {
        const auto& notes = riff.getStringLane (string).getNotes();
        // Steps 0 to 4 and 4 to 8 on one string touch, so the first note is made to end 20 ticks
        // into the second, even if its duration percentage had shortened it.
        for (size_t i = 1; i < notes.size(); ++i)
            if (auto &first = *notes[i - 1]->asToneNote(), &next = *notes[i]->asToneNote();
                first.legato != RiffLegato::none && sources[&first].steps.last == sources[&next].steps.first)
                first.end = next.begin + 20;
    }
}

/** Gives the strum the chord that its notes play, and returns the chord lane's block for it. */
ChordBlockPtr OldRiffSteps::fitChord (QvRiffStrumBlock& block, const NoteList& notes) const
{
    auto chord = block.getChord(), played = chord;
    // Strings without a note stay at -1, unplayed.
    played.frets.fill (-1);
    int end = lastRiffTick;
    for (const auto& note : notes)
    {
        const auto place = sources.at (note.get()).place;
        played.frets[(size_t) place.string] = std::clamp (place.fret, -1, 22);
        // The strum lasts as long as its shortest note.
        end = std::min (end, note->end);
    }
    played.position = ChordShape::customPosition;
    played.rebuildNotes();
    block.setEnd (end);

    if (chord.type == ChordShape::userType)
    {
        block.setChord (chord = played);
    }
    else if (const auto comparison = compareChordShapes (chord, played); ! comparison.contained)
    {
        // The notes contradict the named chord, so they win and the name is sought anew from their
        // frets.
        played.recogniseFromFrets();
        block.setChord (chord = played);
    }
    else if (! comparison.identical)
    {
        // The notes are only some of the named chord's strings: the chord stays whole and the
        // strum is limited to those.
        block.setStringRange (comparison.first, comparison.end);
    }

    const auto chordBlock = riff.getContext().makeChordBlock (0, 0, block.getSpan());
    chordBlock->chord = chord;
    return chordBlock;
}

/** A chord without a name reaches on over a following one that is a part of it, or of which it is a part. */
static void appendOrMerge (ChordBlockList& blocks, const ChordBlockPtr& next)
{
    if (! blocks.empty() && blocks.back()->chord.type == ChordShape::userType && next->begin >= blocks.back()->end)
        if (const auto comparison = compareChordShapes (blocks.back()->chord, next->chord); comparison.contained)
        {
            blocks.back()->end = next->end;
            // The fuller of the two chords is the one to keep.
            if (! comparison.identical && ! comparison.firstIsOuter)
                blocks.back()->chord = next->chord;
            return;
        }

    blocks.push_back (next);
}

void OldRiffSteps::convertStrums()
{
    // Both the check for a repeated tick and the merging of chords rely on the order of time.
    std::ranges::stable_sort (strums, {}, [] (const auto& block) { return block->begin; });

    NoteList strummed;
    StrumBlockList blocks;
    ChordBlockList chords;
    int takenTick = -1;
    for (const auto& block : strums)
    {
        // The first strum at a tick takes the notes; another one at the same tick finds none and
        // becomes a stroke noise.
        const auto notes =
            block->begin != takenTick ? riff.stringNotesInRange ({ block->begin, block->begin + 1 }) : NoteList();
        if (notes.size() == 1)
            continue;                            // no strum: the note is played as it stands

        takenTick = block->begin;
        if (notes.empty())
            block->setStrumType (StrumType::strokeNoise);
        else
            appendOrMerge (chords, fitChord (*block, notes));

        strummed.insert (strummed.end(), notes.begin(), notes.end());
        blocks.push_back (block);
    }

    // Not earlier, since later marks still look for their notes in the riff.
    riff.removeNotes (strummed);
    riff.addChordBlocks (chords);

    // Chords may have been merged since the blocks got theirs, so each block takes its chord and
    // strings again from the lane.
    for (const auto& block : blocks)
        if (ChordComparison match; riff.matchChordBlock (*block, match))
        {
            block->setChord (match.chord);
            block->setStringRange (match.first, match.end);
        }
    riff.addStrumBlocks (blocks);
}

}
