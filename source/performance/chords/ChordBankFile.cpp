/*
 * Turns chord slots into a "Chords" element and back. Writing stores names rather than indices for
 * category, key, root and type; reading looks the names up again and lets ChordShape rebuild the
 * rest. loadChordBankFile() reads the document before it touches the caller's data and then goes
 * the same way as a bank inside a state document.
 */
#include "performance/chords/ChordBankFile.h"

#include "base/SharedTables.h"
#include "base/files/PresetDocument.h"
#include "performance/chords/ChordTables.h"

#include <vector>

namespace norx
{

std::unique_ptr<juce::XmlElement> createChordBankXml (const ChordBankRef& reference, std::span<const ChordShape> slots)
{
    auto document = std::make_unique<juce::XmlElement> ("Chords");
    document->setAttribute ("Author", reference.author);
    document->setAttribute ("Category", nameAt (genres, reference.category));
    document->setAttribute ("Key", nameAt (noteNameTable, reference.key));

    int id = 0;
    for (const auto& slot : slots)
    {
        auto* chord = document->createNewChildElement ("Chord");
        // IDs count from 1, as do the positions below; the reader subtracts 1 from both.
        chord->setAttribute ("ID", ++id);
        chord->setAttribute ("Root", nameAt (noteNameTable, slot.root));
        chord->setAttribute ("Type", chordTypes[slot.type].name);
        chord->setAttribute ("Pos", slot.position + 1);
        for (int string = 6; string > 0; --string)
        {
            auto* element = chord->createNewChildElement ("String");
            element->setAttribute ("ID", string);
            // String 6 is the first entry of the frets and string 1 the last. A muted string is
            // written as -1.
            element->setAttribute ("Fret", slot.frets[6 - string]);
        }
    }
    return document;
}

void readChordBankHeader (const juce::XmlElement& document, ChordBankRef& reference)
{
    reference.author = document.getStringAttribute ("Author");
    reference.category = indexOf (genres, document.getStringAttribute ("Category"), 12);
    reference.key = indexOf (noteNameTable, document.getStringAttribute ("Key"), 11);
}

static int typeNamed (const juce::String& name)
{
    for (size_t type = 0; type < chordTypes.size(); ++type)
        if (name == chordTypes[type].name)
            return (int) type;
    // An unknown or missing name gives the first type, not the user type.
    return 0;
}

static ChordShape readChord (const juce::XmlElement& element, const ChordShape& previous)
{
    ChordShape chord;
    // Strings that the element doesn't name keep the fret that the slot had before.
    chord.frets = previous.frets;
    for (const auto* string : element.getChildIterator())
        if (const int id = string->getIntAttribute ("ID"); id >= 1 && id <= 6)
            chord.frets[6 - id] = juce::jlimit (-1, 24, string->getIntAttribute ("Fret"));

    const int root = indexOf (noteNameTable, element.getStringAttribute ("Root"), 0);
    const int type = typeNamed (element.getStringAttribute ("Type"));
    const int position = element.getIntAttribute ("Pos", 1) - 1;
    if (type != ChordShape::userType)
    {
        // The frets read above last only in the custom position. In any other, setAll() replaces
        // them with the stored voicing.
        chord.setAll (root, type, position, -1);
        return chord;
    }

    // What the hand plays tells more than the word "User".
    chord.setAll (root, type, ChordShape::customPosition, -1);
    // The custom position set just before keeps the frets from being replaced, and it is what
    // remains if no string sounds. Recognition makes the lowest note the bass; the call after it,
    // with -1, makes the root the bass again.
    chord.recogniseFromFrets();
    chord.setAll (chord.root, chord.type, chord.position, -1);
    return chord;
}

void applyChordBankXml (const juce::XmlElement& document, ChordBankRef& reference, std::span<ChordShape> slots)
{
    readChordBankHeader (document, reference);

    // Of several for one slot the last counts: telling a chord from its frets takes a while.
    std::vector<const juce::XmlElement*> chords (slots.size());
    // IDs outside 1 to the number of slots are skipped. A slot without an element keeps its chord.
    for (const auto* element : document.getChildIterator())
        if (const int id = element->getIntAttribute ("ID"); id >= 1 && id <= (int) slots.size())
            chords[id - 1] = element;
    for (size_t slot = 0; slot < slots.size(); ++slot)
        if (chords[slot] != nullptr)
            slots[slot] = readChord (*chords[slot], slots[slot]);
}

bool loadChordBankFile (const ChordBankRef& wanted, ChordBankRef& reference, std::span<ChordShape> slots,
                        const juce::String& extension)
{
    const auto document = readPresetDocument (getPresetFile (wanted.folder, wanted.name, extension), "Chords");
    if (document == nullptr)
        return false;

    // This must come first: it brings in folder and name, which the document doesn't hold, and the
    // header then overwrites author, category and key.
    reference = wanted;
    applyChordBankXml (*document, reference, slots);
    return true;
}

}
