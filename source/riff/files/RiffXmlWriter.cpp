/*
 * Builds the XML tree of a riff: writeRiffXml puts the header on the root as attributes, then adds
 * the children from the last to the first, each in front of those already there. The finished
 * order is chords, strings with their notes, FX notes, legato notes, strums and controller lanes.
 * Lists go through prependAll, which makes the elements and lets a small writer fill each one.
 * Most table indices are written as the text of their row, so a file depends on those texts and
 * not on the order of the rows.
 */
#include "riff/files/RiffXmlWriter.h"

#include "base/ArticulationTables.h"
#include "base/SharedTables.h"
#include "base/files/QvAppInfo.h"
#include "performance/chords/ChordTables.h"
#include "performance/generators/StrumGrid.h"

namespace norx
{

namespace
{
using Xml = juce::XmlElement;

/** An index without a row is written as an empty text. */
template <typename Table, typename Column = std::identity>
juce::String textAt (const Table& table, int index, Column column = {})
{
    return juce::isPositiveAndBelow (index, (int) std::size (table)) ? std::invoke (column, table[index]) : "";
}

const char* truth (bool value) { return value ? "True" : "False"; }

/** The framework finds an element's last child by walking all of them, so long lists are built from their end. */
template <typename Elements, typename Write>
void prependAll (Xml& parent, const char* tag, const Elements& elements, Write write)
{
    // Made once for the whole list, so the name is looked up once and not for each element.
    const juce::Identifier name (tag);
    // Walking backwards while prepending restores the order: A, B, C go in as C, B, A and stand as
    // A, B, C.
    for (auto element = elements.rbegin(); element != elements.rend(); ++element)
    {
        auto xml = std::make_unique<Xml> (name);
        // The lists hold pointers, hence the second dereference; none of them may be null.
        write (*xml, **element);
        // The parent takes ownership, so the pointer must be released here or the element would be
        // deleted twice.
        parent.prependChildElement (xml.release());
    }
}

void writeSpan (Xml& xml, int begin, int end)
{
    static const juce::Identifier beginName ("Begin"), endName ("End");
    xml.setAttribute (beginName, begin);
    xml.setAttribute (endName, end);
}

// Strings are counted the other way round in the file: index 0 gets the ID numRiffStrings, the
// last index gets 1. The element is returned so that a caller can add attributes of its own, as
// the strum writer does with "Ignored".
Xml& addFret (Xml& parent, const ChordShape& chord, int string)
{
    auto& xml = *parent.createNewChildElement ("String");
    xml.setAttribute ("ID", numRiffStrings - string);
    xml.setAttribute ("Fret", chord.frets[(size_t) string]);
    return xml;
}

void writeHeader (Xml& xml, const QvRiff& riff)
{
    xml.setAttribute ("Author", riff.author);
    xml.setAttribute ("Category", textAt (genres, riff.category));
    xml.setAttribute ("Measures", riff.getMeasures());
    xml.setAttribute ("Time-Signature", riff.getTimeSignatureText());
    xml.setAttribute ("Quantize", textAt (gridValues, riff.quantize));
    xml.setAttribute ("Tempo", juce::String ((double) riff.tempo));
    xml.setAttribute ("Type", textAt (riffTypeNames, riff.type));
    xml.setAttribute ("Rating", riff.rating);
    xml.setAttribute ("numStr", numRiffStrings);
    xml.setAttribute ("Inst", getAppInfo().getProductCode());
    xml.setAttribute ("Ver", "2.1");
    xml.setAttribute ("PPQBase", ticksPerQuarterNote);
    // Lower case here, unlike the "True" and "False" that truth gives for notes and strums.
    xml.setAttribute ("loopMode", riff.loopMode ? "true" : "false");
    xml.setAttribute ("loopStart", riff.loopStart);
    xml.setAttribute ("loopEnd", riff.loopEnd);
    xml.setAttribute ("Key", textAt (chordRoots, riff.getKey()));

    const auto& names = midiControllerNamesCompact();
    // The suffix is the slot's index and not a running count, so a slot whose controller has no
    // name leaves a gap: if slot 1 has none, ccName-0 is followed by ccName-2.
    for (int index = 0; index < (int) riff.controllerSlots.size(); ++index)
        if (const auto slot = riff.controllerSlots[(size_t) index]; names[slot.controller].isNotEmpty())
        {
            xml.setAttribute ("ccName-" + juce::String (index), names[slot.controller]);
            xml.setAttribute ("ccVisibility-" + juce::String (index), slot.visible ? 1 : 0);
        }

    // With topSlot outside the slots there is no controller to name, and the attribute is left
    // out.
    if (juce::isPositiveAndBelow (riff.topSlot, (int) riff.controllerSlots.size()))
        xml.setAttribute ("ccAtTop", names[riff.getSelectedSlotController()]);
}

void writeChordBlockXml (Xml& xml, const ChordBlock& block)
{
    const auto& chord = block.chord;
    xml.setAttribute ("ChordType", textAt (chordQualityNames, chord.quality));
    xml.setAttribute ("RootNote", textAt (noteNameTable, chord.root));
    xml.setAttribute ("Extension", textAt (chordExtensionNames, chord.extension));
    xml.setAttribute ("Alteration", textAt (chordAlterationNames, chord.alteration));
    xml.setAttribute ("Position", chord.position);
    writeSpan (xml, block.begin, block.end);
    // A negative bass means that the chord has none of its own, and the root is written in its
    // place. In the file such a chord looks the same as one whose bass was set to its root.
    xml.setAttribute ("BassNote", textAt (noteNameTable, chord.bass >= 0 ? chord.bass : chord.root));

    // The frets are direct children of the chord, whereas a strum wraps them in a "Fingering"
    // element. All strings are written, whatever their fret.
    for (int string = 0; string < numRiffStrings; ++string)
        addFret (xml, chord, string);
}

void writeToneNoteXml (Xml& xml, const QvRiffNote& note)
{
    // Looking a name up takes a lock and a search, and a riff may have tens of thousands of notes.
    static const juce::Identifier velocity ("Velocity"), offVelocity ("Off-Velocity"), fret ("Fret"),
        articulation ("Articulation"), id ("NoteID"), legato ("Legato"), muted ("Muted");
    // The result is used unchecked, so only notes that really are tone notes may be passed in;
    // writeRiffXml calls this for the string lanes alone.
    const auto& tone = *note.asToneNote();
    xml.setAttribute (velocity, tone.velocity);
    xml.setAttribute (offVelocity, tone.offVelocity);
    writeSpan (xml, tone.begin, tone.end);
    // Notes use the short name of an articulation, strums and FX notes the full one, so a reader
    // has to search the matching column.
    xml.setAttribute (articulation, textAt (articulationNames, tone.articulation, &ArticulationName::shortName));
    xml.setAttribute (fret, tone.fret);
    xml.setAttribute (id, tone.getMidiNote());
    xml.setAttribute (legato, textAt (legatoNames, tone.legato, &LegatoName::name));
    xml.setAttribute (muted, truth (tone.muted));
}

// FX and legato notes share the tag "Note" directly under the root. Only the mark, "FX" or "Leg"
// with the value 1, tells them apart, and the kind attribute then says which noise or legato it
// is.
void writeMarkedNote (Xml& xml, const QvRiffNote& note, const char* mark, const char* kind,
                      const juce::String& kindName)
{
    xml.setAttribute (mark, 1);
    xml.setAttribute ("Velocity", note.velocity);
    writeSpan (xml, note.begin, note.end);
    xml.setAttribute (kind, kindName);
    xml.setAttribute ("Muted", truth (note.muted));
}

void writeFxNoteXml (Xml& xml, const QvRiffNote& note)
{
    const int noise = note.propertyValue (RiffPropertyId::fxArticulation);
    writeMarkedNote (xml, note, "FX", "Articulation", textAt (fxNoiseNames, noise, &ArticulationName::name));
}

void writeLegatoNoteXml (Xml& xml, const QvRiffNote& note)
{
    // Type 0 is the slide out. Any other type still gets its element, but with an empty "LegType".
    const bool slidesOut = note.propertyValue (RiffPropertyId::legatoType) == 0;
    writeMarkedNote (xml, note, "Leg", "LegType", slidesOut ? slideOutName.name : "");
}

void writeStrumBlockXml (Xml& xml, const QvRiffStrumBlock& block)
{
    const auto& strum = block.getSettings();
    xml.setAttribute ("Muted", truth (block.muted));
    xml.setAttribute ("StrumType", textAt (strumDirectionNames, strum.strumType));
    xml.setAttribute ("StrumTime", strum.strumTime);
    xml.setAttribute ("Velocity", block.velocity);
    xml.setAttribute ("VelVariance", strum.velocityVariance);
    writeSpan (xml, block.begin, block.end);
    xml.setAttribute ("Articulation", textAt (articulationNames, strum.articulation, &ArticulationName::name));
    xml.setAttribute ("Legato", textAt (legatoNames, strum.legato, &LegatoName::name));
    xml.setAttribute ("RelType", textAt (strumReleaseNames, strum.releaseType));
    // A stroke ends here: it has no chord attributes and no "Fingering" child.
    if (block.isStroke())
        return;

    const auto& chord = strum.chord;
    xml.setAttribute ("ChordType", textAt (chordTypes, chord.type, &ChordType::name));
    xml.setAttribute ("ChordRoot", textAt (noteNameTable, chord.root));
    xml.setAttribute ("ChordPos", chord.position);
    // The bass is written only when it is a note from 0 to 11 other than the root. With root 0, a
    // bass of 7 is written, while 0 and -1 leave the attribute out.
    if (juce::isPositiveAndBelow (chord.bass, 12) && chord.bass != chord.root)
        xml.setAttribute ("Bass", noteNameTable[chord.bass]);

    auto& fingering = *xml.createNewChildElement ("Fingering");
    for (int string = 0; string < numRiffStrings; ++string)
    {
        // Ignored means fretted by the chord but left out by the strum. A string with fret 3 that
        // is not in the strum's set gives "True"; one with fret -1 gives "False" whether it is in
        // the set or not.
        const bool ignored = chord.frets[(size_t) string] >= 0 && ! strum.strings.contains (string);
        addFret (fingering, chord, string).setAttribute ("Ignored", truth (ignored));
    }
}

void writeControllerLaneXml (Xml& lane, const MidiController& controller)
{
    prependAll (lane, "p", controller.getPoints(), [&] (Xml& xml, const ControlPoint& point) {
        xml.setAttribute ("tick", point.tick);
        // Only the bend lane keeps fractions. In the other lanes the cast cuts them off, so 63.9
        // is written as 63.
        if (controller.laneId == ControllerLane::bend)
            xml.setAttribute ("value", (double) point.value);
        else
            xml.setAttribute ("value", (int) point.value);

        xml.setAttribute ("curveType", point.curveType == ControlPoint::step ? "stair" : "curve");
        // The two proportions shape a curve, so a step is written without them.
        if (point.curveType == ControlPoint::curve)
        {
            xml.setAttribute ("curvePointTickProp", (double) point.curveTickProportion);
            xml.setAttribute ("curvePointValueProp", (double) point.curveValueProportion);
        }
    });
}

// The parent owns the new element, and the reference lasts as long as the parent keeps it. As the
// newest child is the first one, fetching it needs no walk through the others.
Xml& prependChild (Xml& parent, const juce::String& tag)
{
    parent.prependChildElement (new Xml (tag));
    return *parent.getFirstChildElement();
}
}

std::unique_ptr<juce::XmlElement> writeRiffXml (const QvRiff& riff)
{
    auto root = std::make_unique<Xml> ("Riff");
    writeHeader (*root, riff);

    // From the end of the file to its beginning.
    for (int id = ControllerLane::count; --id >= 0;)
        if (const auto& lane = *riff.getController (id); ! lane.getPoints().empty())
            writeControllerLaneXml (prependChild (*root, "cc-" + midiControllerNamesCompact()[id]), lane);

    // Strums go in after the controller lanes and so stand before them; each call below lands in
    // front of the one above it.
    prependAll (*root, "Strum", riff.getStrumBlocks(), writeStrumBlockXml);
    prependAll (*root, "Note", riff.getLane (RiffLane::legato).getNotes(), writeLegatoNoteXml);
    prependAll (*root, "Note", riff.getLane (RiffLane::fx).getNotes(), writeFxNoteXml);

    // Counting down leaves string 0, with the highest ID, first in the file. Strings without notes
    // get no element.
    for (int string = numRiffStrings; --string >= 0;)
        if (const auto& lane = riff.getStringLane (string); ! lane.isEmpty())
        {
            auto& xml = prependChild (*root, "String");
            xml.setAttribute ("ID", numRiffStrings - string);
            prependAll (xml, "Note", lane.getNotes(), writeToneNoteXml);
        }

    // Added last so that the chords come first in the file.
    prependAll (*root, "Chord", riff.getChordBlocks(), writeChordBlockXml);
    return root;
}

}
