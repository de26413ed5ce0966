#pragma once

#include "performance/chords/ChordShape.h"

#include <memory>
#include <span>

namespace norx
{

/** Which chord bank is current, and what its file says of it. */
struct ChordBankRef
{
    juce::String folder;
    juce::String name;                   // of the file, without its extension
    juce::String author;
    int category = 0;                    // index into genres
    int key = 0;                         // index into the root names
};

/** Chord banks as documents: "Chords" elements, alone in ".chords" files or inside a state document. Message thread.
    The slots are the strummer's 24 chords. */
std::unique_ptr<juce::XmlElement> createChordBankXml (const ChordBankRef& reference, std::span<const ChordShape> slots);

void readChordBankHeader (const juce::XmlElement& document, ChordBankRef& reference);

/** Reads author, category and key, and every slot that the document names. */
void applyChordBankXml (const juce::XmlElement& document, ChordBankRef& reference, std::span<ChordShape> slots);

/** Makes a bank current. False when its file can't be read: then nothing has changed. */
bool loadChordBankFile (const ChordBankRef& wanted, ChordBankRef& reference, std::span<ChordShape> slots,
                        const juce::String& extension = ".chords");

}
