#pragma once

#include <juce_core/juce_core.h>

#include <memory>
#include <vector>

namespace norx
{

/** One note on the strum grid. Steps count from 0; the note lasts to the end of its last step. */
struct StrumStep
{
    int note = 0;                        // strum-mode key of its lane
    int velocity = 0;
    int begin = 0;
    int end = 0;                         // may lie beyond the pattern: then it ends with it

    bool operator== (const StrumStep&) const = default;
};

/** A strum pattern: what the grid shows, the sequencer plays and a ".strumseq" file holds. Message thread. */
struct QvSEQPattern
{
    juce::String folder;
    juce::String name;                   // of the file, without its extension
    bool clean = false;                  // as it was read
    juce::String author;
    int category = 0;                    // indices into genres,
    int timeSignature = 2;               // timeSignatures
    int quantize = 2;                    // and noteValues
    int tempo = 120;                     // beats a minute
    std::vector<StrumStep> steps;

    /** Something would be lost with it. */
    bool hasUnsavedSteps() const { return ! clean && ! steps.empty(); }

    std::unique_ptr<juce::XmlElement> createXml() const;

    /** Takes over a "Pattern" element; folder and name stay. */
    void applyXml (const juce::XmlElement& document);

    /** Becomes what the wanted file holds. False when it can't be read: then nothing has changed. */
    bool loadFile (const juce::String& wantedFolder, const juce::String& wantedName,
                   const juce::String& extension = ".strumseq");
};

/** Author, category, time signature, quantize and tempo of a "Pattern" element. */
void readStrumPatternHeader (const juce::XmlElement& document, QvSEQPattern& pattern);

}
