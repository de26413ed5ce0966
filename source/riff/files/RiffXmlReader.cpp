/*
 * Fills a riff from its XML, in the current form and in two older ones. The header comes first,
 * because its version decides whether the helpers for old steps and old controllers exist, and
 * each later method asks for them. Child elements are then read into lists of notes, strums and
 * chords, which reach the riff together at the end, while controller lanes are written directly.
 * The old helpers do their last work around that: controllers need only the collected data, but
 * steps need the notes in place. The file's extension and instrument tell how its strings are
 * counted and whether its chord voicings can be kept.
 */
#include "riff/files/RiffXmlReader.h"

#include "base/ArticulationTables.h"
#include "base/NoteNames.h"
#include "base/SharedTables.h"
#include "base/files/UntrustedXml.h"
#include "performance/chords/ChordTables.h"
#include "performance/generators/StrumGrid.h"
#include "riff/files/OldRiffControllers.h"
#include "riff/files/OldRiffSteps.h"
#include "riff/files/RiffXmlValues.h"
#include "riff/model/Fingering.h"

namespace norx
{

using namespace riffxml;

namespace
{
using Xml = juce::XmlElement;

// clang-format off
enum class Flavour
{
    own,
    tunedDown,           // its chords are named a whole tone lower
    sibling,             // another guitar: the strings are these, the voicings aren't
    otherStrings         // its strings are counted from another one
};
// clang-format on

Flavour flavourOf (const juce::String& extension, const juce::String& instrument)
{
    // The instrument decides before the extension does.
    if (instrument == "KOV")
        return Flavour::tunedDown;
    if (extension.equalsIgnoreCase (riffFileExtension))
        return Flavour::own;

    const juce::StringArray siblings { ".kesa", ".wiro", ".pemu", ".rilo", ".zuna" };
    return siblings.contains (extension, true) ? Flavour::sibling : Flavour::otherStrings;
}

// Looks only at direct children and returns the first match, or null.
const Xml* findChild (const Xml& parent, const char* tagInAnyCase)
{
    for (const auto* child : parent.getChildIterator())
        if (child->getTagName().equalsIgnoreCase (tagInAnyCase))
            return child;
    return nullptr;
}

// -1 is an unplayed string. Up to an octave beyond the neck is let through, because fitOntoNeck
// can bring it back.
int readFret (const Xml& xml, int absent) { return integer (xml, "Fret", -1, highestFret + 12, absent); }

/** A chord from a longer neck is played an octave lower. */
void fitOntoNeck (ChordShape& chord)
{
    chord.rebuildNotes();
    if (chord.fitsFretboard())
        return;

    // Fret 15 becomes 3 and 12 becomes the open string, while 11 and lower, with the -1 of
    // unplayed strings, stay. The name has to be found again, as the shape may have changed.
    for (auto& fret : chord.frets)
        fret -= fret > 11 ? 12 : 0;
    chord.recogniseFromFrets();
}

// Reads one riff once and keeps only references to the riff and the XML, which must both outlive
// it.
class Reader
{
public:
    Reader (QvRiff& riffToFill, const Xml& rootToRead, const juce::String& extension)
        : riff (riffToFill), root (rootToRead), flavour (flavourOf (extension, instrument))
    {
    }

    void read()
    {
        const QvRiff::ScopedEdit edit (riff);
        // The header sets up the old helpers and the quantize value that the elements are read
        // with, so nothing can be read before it.
        readRiffHeader();
        riff.clear();

        riff.resetControllerSlots();
        // Older files keep the default slots, since their controllers are made from the notes.
        if (! oldControllers)
            readControllerSlots();

        const auto* measure = findChild (root, "Measure");
        // The elements stand in the first Measure, or directly in the root when there is none.
        for (const auto* child : (measure != nullptr ? measure : &root)->getChildIterator())
            readChild (*child);

        // Can come before the notes are added, since it works only with points and spans it has
        // collected.
        if (oldControllers)
            oldControllers->addToRiff();

        riff.addNotes (notes);
        riff.addStrumBlocks (strumBlocks);
        if (! oldSteps || ! oldSteps->hasStrums())
            riff.addChordBlocks (chordBlocks);       // old strums bring their own
        // Must be last: it looks for the tone notes in the string lanes, alters or removes them,
        // and adds its own strums and chords.
        if (oldSteps)
            oldSteps->finish();
    }

private:
    void readRiffHeader()
    {
        riff.author = root.getStringAttribute ("Author");
        riff.category = row (root, "Category", genres, (int) std::size (genres) - 1);
        riff.type = row (root, "Type", riffTypeNames, 0);
        riff.rating = root.getIntAttribute ("Rating");
        riff.loopMode = root.getBoolAttribute ("loopMode");
        riff.loopStart = tick (root, "loopStart");
        // A loop that would end before its start becomes empty instead of negative.
        riff.loopEnd = std::max (riff.loopStart, tick (root, "loopEnd"));

        const auto tempo = (float) number (root, "Tempo", 0.0, 300.0);
        // No tempo, or 0, means 120, while a tempo of 0.5 is raised to 1.
        riff.tempo = tempo > 0.0f ? std::max (1.0f, tempo) : 120.0f;

        const auto version = root.getStringAttribute ("Ver", "1.0");
        // Version 1.0, also assumed when none is given, needs both old helpers; 2.0 needs only the
        // one for controllers, and 2.1 needs neither.
        const bool countsTicks = version.substring (0, 1).getIntValue() > 1;
        if (! countsTicks || version.fromFirstOccurrenceOf (".", false, false).getIntValue() < 1)
            oldControllers.emplace (riff);

        const auto& signatureText = root.getStringAttribute ("Time-Signature");
        int measures = integer (root, "Measures", 1, maxRiffMeasures, 1);
        if (countsTicks)
        {
            const auto read = parseTimeSignatureText (signatureText);
            // A signature that can't be used gives way to the default one, so that the bar length
            // below is sound.
            riff.timeSignature = isValidTimeSignature (read.numerator, read.denominator) ? read : TimeSignature();
            riff.quantize = row (root, "Quantize", gridValues, 4);
        }
        else
        {
            const StepGridConversion grid (signatureText, root.getStringAttribute ("Quantize"), measures);
            riff.timeSignature = grid.timeSignature;
            riff.quantize = grid.quantize;
            // The conversion may spread one old measure over several: 2 measures with a ratio of 2
            // become 4.
            measures *= std::max (1, grid.ratio);
            // The helper keeps its own copy of the grid, so the local one may go.
            oldSteps.emplace (riff, grid);
        }
        riff.setMeasures (measures);
        // The loop can be cut only now that both the number of measures and the length of a bar
        // are set.
        riff.cutLoop (riff.getMeasures() * riff.timeSignature.getTicksPerBar());
        riff.setSavedState (true, true);
        riff.setKey (row (root, "Key", chordRoots, 0));
    }

    void readControllerSlots()
    {
        // A lane is named in the file and numbered in the riff; an unknown or missing name gives
        // -1.
        const auto laneNamed = [this] (const juce::String& attribute) {
            return midiControllerNamesCompact().indexOf (root.getStringAttribute (attribute), true);
        };

        auto& slots = riff.controllerSlots;
        for (size_t slot = 0; slot < slots.size(); ++slot)
            slots[slot] = { laneNamed ("ccName-" + juce::String (slot)),
                            root.getBoolAttribute ("ccVisibility-" + juce::String (slot), true) };

        // The file names the controller and not its slot. If no slot has it, the top slot stays as
        // the reset left it.
        if (const auto top = std::ranges::find (slots, laneNamed ("ccAtTop"), &ControllerSlot::controller);
            top != slots.end())
            riff.topSlot = (int) (top - slots.begin());
    }

    void readChild (const Xml& xml)
    {
        // Elements with other tags are skipped. Controller lanes are skipped as well while the old
        // helper is in use, which would otherwise write to the same lanes.
        const auto& tag = xml.getTagName();

        // clang-format off
        if (tag.equalsIgnoreCase ("String"))         readString (xml);
        else if (tag.equalsIgnoreCase ("Chord"))     readChordBlockXml (xml);
        else if (tag.equalsIgnoreCase ("Note"))      readLooseNote (xml);
        else if (tag.equalsIgnoreCase ("Strum"))     readStrumBlockXml (xml);
        // clang-format on
        else if (tag.startsWith ("cc-") && ! oldControllers)
            readControllerLaneXml (xml, midiControllerNamesCompact().indexOf (tag.substring (3), true));
    }

    //==== notes
    int stringIndexOf (const Xml& xml) const
    {
        const int id = integer (xml, "ID", 0, 100), openNote = xml.getIntAttribute ("note", -1);
        // Without an ID there is no string, and readString drops the element.
        if (id < 1)
            return -1;
        // With an instrument given, the pitch of the open string identifies it more surely than
        // its number, except for KOV, which goes by ID.
        if (openNote > 0 && instrument.isNotEmpty() && ! instrument.equalsIgnoreCase ("kov"))
            return (int) (std::ranges::find (openStringNotes, openNote) - openStringNotes);

        // IDs count from the highest string, which is 5 here: ID 1 gives 5 normally. With other
        // strings it gives 4 if the file has six of them, and 3 if not. The result may be
        // negative, so callers must check it.
        return (flavour != Flavour::otherStrings ? 6 : root.getIntAttribute ("numStr") == 6 ? 5 : 4) - id;
    }

    void readString (const Xml& xml)
    {
        if (const int string = stringIndexOf (xml); juce::isPositiveAndBelow (string, numRiffStrings))
            for (const auto* note : xml.getChildIterator())
                if (! note->isTextElement())
                    readToneNoteXml (*note, string);
    }

    void readToneNoteXml (const Xml& xml, int string)
    {
        const int strength = velocity (xml);
        // SIA is a name for the slide in that is handled apart from the table.
        const int named = xml.compareAttribute ("Articulation", "SIA")
                            ? RiffArticulation::slideIn
                            : row (xml, "Articulation", articulationNames, 0, &ArticulationName::shortName);
        int articulation = articulationFor (strength, named);
        // Files that count in steps mark a pinch harmonic as a natural one at full velocity.
        if (oldSteps && articulation == RiffArticulation::naturalHarmonic && strength == 127)
            articulation = RiffArticulation::pinchHarmonic;

        int fret = integer (xml, "Fret", -1000, 1000);
        // Goes down by as many whole octaves as it takes, keeping the note's name: with 22 frets,
        // 25 becomes 13 and 35 becomes 11.
        if (const int tooHigh = fret - context.getMaxFret (string); tooHigh > 0)
            fret -= (tooHigh + 11) / 12 * 12;

        // In steps, the tone may be shorter or longer than its steps, by its duration percentage.
        const auto time = oldSteps ? oldSteps->readToneSpan (xml) : span (xml);
        const auto note =
            context.makeToneNote (strength, integer (xml, "Off-Velocity", 0, 127), articulation, time.first, time.last);
        note->muted = xml.getBoolAttribute ("Muted");

        if (note->isNaturalHarmonic())
        {
            // A harmonic is kept by its sounding pitch; if the file doesn't state it, it is
            // derived from string and fret.
            const int pitch = integer (xml, "NoteID", 0, 127, context.getIntervalPitch (string, fret));
            const auto place = placeHarmonic (pitch - lowestRiffNote);
            // The file's string is kept if the harmonic can be played there, otherwise the note
            // moves to the string that was found for it.
            note->setMidiNote (pitch, getHarmonicStrings (place.pitchLane).includes (string) ? string : place.string);
            note->fret = place.fret;
        }
        else
        {
            note->setMidiNote (context.openStringPitch (string) + fret, string);
            note->fret = fret;
            note->legato = row (xml, "Legato", legatoNames, RiffLegato::none, &LegatoName::name);
        }

        // Checked before the helpers hear of the note, so that they never remember one that the
        // riff won't have.
        if (! QvRiff::canHold (note.get()))
            return;

        notes.push_back (note);
        // Passes the fret as read, not the place found for a harmonic, because strum chords are
        // built from it.
        if (oldSteps)
            oldSteps->addToneNote (xml, note, { string, fret });
        if (oldControllers)
            oldControllers->readOldBendAndVibrato (xml, time);
    }

    void readLooseNote (const Xml& xml)
    {
        // These elements have no string; flags tell what they are, and the first that fits below
        // decides. One without a fitting flag is skipped.
        const bool muted = xml.getBoolAttribute ("Muted");
        const int fx = xml.getIntAttribute ("FX");
        const auto time = oldSteps ? oldSteps->readSpan (xml) : span (xml);
        const auto add = [&] (NotePtr note) {
            note->muted = muted;
            notes.push_back (std::move (note));
        };

        if (oldControllers && xml.getIntAttribute ("Sus") == 1 && ! muted)
        {
            oldControllers->addSustain (span (xml));
        }
        else if (fx == 1)
        {
            const int noise = row (xml, "Articulation", fxNoiseNames, 0, &ArticulationName::name);
            add (context.makeFXNote (velocity (xml), noise, time.first, time.last));
        }
        else if (fx == 2 || xml.getIntAttribute ("Str") == 1)
        {
            // The mark makes sense only over notes that are counted in steps. In later files,
            // where strums have an element of their own, it is ignored.
            if (oldSteps)
                oldSteps->readOldStrumNoteXml (xml);
        }
        else if (xml.getIntAttribute ("Leg") == 1 && xml.compareAttribute ("LegType", slideOutName.name, true))
        {
            add (context.makeLegatoNote (0, velocity (xml), time.first, time.last));
        }
    }

    //==== chords and strums
    ChordShape makeChord (int chordRoot, int type, int position, int bass) const
    {
        // The names are brought up by the whole tone that the instrument is tuned down: root 3 is
        // set as 5. Files that count in steps are left as they are.
        const int shift = flavour == Flavour::tunedDown && ! oldSteps ? 2 : 0;
        ChordShape chord;
        chord.setAll (chordRoot + shift, type, position, bass + shift);
        return chord;
    }

    bool needsOwnVoicing (const ChordShape& chord) const
    {
        // A user chord is nothing but its frets, so it keeps them whatever the instrument.
        return flavour != Flavour::own && chord.type != ChordShape::userType;
    }

    // Sets the chord anew from its own name, so that the frets of the other instrument give way to
    // ours.
    static void revoice (ChordShape& chord) { chord.setAll (chord.root, chord.type, chord.position, chord.bass); }

    void readChordBlockXml (const Xml& xml)
    {
        const TickRange time { integer (xml, "Begin", -1, lastRiffTick, -1), tick (xml, "End") };
        // A chord without a begin gets -1 and is dropped, like one that is empty or runs
        // backwards.
        if (time.first < 0 || time.getLength() <= 0)
            return;

        constexpr ChordComponents plain;
        const int kind = row (xml, "ChordType", chordQualityNames, 0, {}, Case::any);
        // Only the first 4 extensions and the first 8 alterations are valid in a file, though the
        // tables may go on; other names count as plain.
        const int extension = row (xml, "Extension", std::span (chordExtensionNames).first (4), plain.extension);
        const int alteration = row (xml, "Alteration", std::span (chordAlterationNames).first (8), plain.alteration);
        const int chordRoot = row (xml, "RootNote", noteNameTable, 0);
        const int bass = xml.hasAttribute ("BassNote") ? row (xml, "BassNote", noteNameTable, chordRoot) : 0;

        auto chord = makeChord (chordRoot, chordTypeFromComponents (kind, extension, alteration),
                                integer (xml, "Position", 0, ChordShape::customPosition), bass);
        chord.quality = kind;
        chord.extension = extension;
        chord.alteration = alteration;

        // ID 1 is the highest string, index 5. Strings that aren't listed keep the fret that the
        // named chord gave them.
        for (const auto* string : xml.getChildIterator())
            if (const int id = string->getIntAttribute ("ID");
                string->getTagName() == "String" && id >= 1 && id <= numRiffStrings)
                chord.frets[(size_t) (numRiffStrings - id)] = readFret (*string, -1);

        // Comes before the new voicing, since fitting may recognise another chord, and the voicing
        // must follow that name.
        fitOntoNeck (chord);
        if (needsOwnVoicing (chord))
            revoice (chord);

        chordBlocks.push_back (context.makeChordBlock (kind, chordRoot, time));
        chordBlocks.back()->chord = chord;
    }

    /** The frets go into the chord; the strings that are left out at either side give the range. */
    static StringRange readFingering (const Xml& xml, ChordShape& chord)
    {
        std::array<bool, numRiffStrings> ignored {};
        for (const auto* string : xml.getChildIterator())
            if (const int id = string->getIntAttribute ("ID"); id >= 1 && id <= numRiffStrings)
            {
                // A string listed without a fret is open here, whereas in a chord block it is
                // unplayed.
                chord.frets[(size_t) (numRiffStrings - id)] = readFret (*string, 0);
                ignored[(size_t) (numRiffStrings - id)] = string->getBoolAttribute ("Ignored");
            }

        StringRange range;
        const auto sounding = chord.soundingStrings();
        for (size_t i = 0; i < sounding.size() && ignored[(size_t) sounding[i]]; ++i)
            range.first = sounding[i];
        for (size_t i = sounding.size(); i > 0 && ignored[(size_t) sounding[i - 1]]; --i)
            range.end = sounding[i - 1];
        return range;
    }

    void readStrummedChord (const Xml& xml, QvRiffStrumBlock& block) const
    {
        // Without a root of its own, the strum plays on the key of the riff, which the header has
        // set.
        const int chordRoot = row (xml, "ChordRoot", noteNameTable, riff.getKeyRoot());
        const int position = xml.getIntAttribute ("ChordPos");
        // A negative position stands for a shape given by its frets.
        auto chord = makeChord (chordRoot, row (xml, "ChordType", chordTypes, 0, &ChordType::name),
                                position < 0 ? ChordShape::customPosition : position,
                                row (xml, "Bass", noteNameTable, chordRoot));

        const auto* fingering = findChild (xml, "Fingering");
        auto strings = fingering != nullptr ? readFingering (*fingering, chord) : StringRange();
        fitOntoNeck (chord);

        if (needsOwnVoicing (chord))
        {
            // The new voicing may lie on other strings, so the range can't be copied. It is turned
            // into a strum code on the old shape and back into strings on the new one, with regard
            // to the direction.
            const int code = chord.strumCodeForRange (strings.first, strings.end);
            revoice (chord);
            strings = chord.strumRangeForCode (code, block.getStrumType() == StrumType::down);
        }
        block.setChord (chord);
        block.setStringRange (strings.first, strings.end);
    }

    void readStrumBlockXml (const Xml& xml)
    {
        // Strums beyond the limit are skipped, as the old reader does with its marks.
        if (strumBlocks.size() >= mostStrums)
            return;

        const int strength = velocity (xml, 80), begin = tick (xml, "Begin");
        const int named = row (xml, "Articulation", articulationNames, 0, &ArticulationName::name, Case::any);
        const auto block =
            riff.makeStrumBlock (row (xml, "StrumType", strumDirectionNames, 0), integer (xml, "StrumTime", 0, 1000),
                                 strength, integer (xml, "VelVariance", -127, 127), articulationFor (strength, named),
                                 row (xml, "Legato", legatoNames, 0, &LegatoName::name, Case::any), begin);
        block->muted = xml.getBoolAttribute ("Muted");
        // Without an end the strum lasts one quantize step of the riff, and it never ends before
        // it begins.
        block->setEnd (std::max (begin, tick (xml, "End", begin + parseQuantize (riff.quantize).ticks)));

        // A stroke has no chord to read, so it goes into the list as it is.
        if (! block->isStroke())
        {
            // With a palm mute the file's release is ignored and the block keeps the one it was
            // made with.
            if (block->getArticulation() != RiffArticulation::palmMute)
                block->setReleaseType (row (xml, "RelType", strumReleaseNames, 0, {}, Case::any));
            readStrummedChord (xml, *block);
        }
        strumBlocks.push_back (block);
    }

    //==== controllers
    void readControllerLaneXml (const Xml& xml, int laneId)
    {
        constexpr int strumLane = StrumMark::controller + 1;         // which is the player's own
        // An unknown controller name arrives as -1 and must not be used to look up a lane.
        if (laneId < 0 || laneId == strumLane)
            return;

        auto& lane = *riff.getController (laneId);
        ControlPointList points;
        for (const auto* child : xml.getChildIterator())
        {
            const auto value = (float) number (*child, "value", lane.minValue, lane.maxValue);
            const bool curved = child->compareAttribute ("curveType", "curve");
            // Only the bend lane keeps fractions; in the others 63.7 becomes 63.
            const float kept = laneId == ControllerLane::bend ? value : std::trunc (value);
            const auto point = context.makeControlPoint (laneId, tick (*child, "tick"), kept,
                                                         curved ? ControlPoint::curve : ControlPoint::step);
            // Steps have no use for the curve's point, so it is read for curves alone.
            if (curved)
            {
                point->curveTickProportion = (float) number (*child, "curvePointTickProp", 0.0, 1.0);
                point->curveValueProportion = (float) number (*child, "curvePointValueProp", 0.0, 1.0);
            }
            points.push_back (point);
        }

        // The file's points replace the lane's, so if an element is repeated, the last one counts.
        lane.clearPoints();
        lane.insertPoints (points);
    }

    QvRiff& riff;
    RiffContext& context = riff.getContext();
    const Xml& root;
    // Must stay above flavour: members are initialised in the order of declaration, and flavour is
    // worked out from the instrument.
    const juce::String instrument = root.getStringAttribute ("Inst");
    const Flavour flavour;

    std::optional<OldRiffSteps> oldSteps;                    // before version 2
    std::optional<OldRiffControllers> oldControllers;        // before version 2.1

    // Collected during reading and handed to the riff by read, all at once.
    NoteList notes;
    StrumBlockList strumBlocks;
    ChordBlockList chordBlocks;
};
}

// The riff's former content is replaced, not added to. The extension matters as much as the XML,
// since it can change how strings and chords are read.
void readRiffXml (QvRiff& riff, const juce::XmlElement& element, const juce::String& extension)
{
    Reader (riff, element, extension).read();
}

// Null when the file gives no XML or its root isn't a Riff, in any case of letters. The attributes
// aren't looked at here; readRiffXml deals with those.
std::unique_ptr<juce::XmlElement> parseRiffFile (const juce::File& file)
{
    auto element = readUntrustedXml (file);
    return element != nullptr && element->getTagName().equalsIgnoreCase ("Riff") ? std::move (element) : nullptr;
}

}
