#pragma once

#include "riff/files/StepGridConversion.h"
#include "riff/model/QvRiff.h"

#include <unordered_map>

namespace norx
{

/** Riff files before version 2 count in steps, name a slide-out as a kind of legato, and write a strum as a mark over
    single notes. Helps while such a file is read, and then makes strum blocks and chords of the marks. */
class OldRiffSteps
{
public:
    OldRiffSteps (QvRiff& riffToFill, const StepGridConversion& gridToUse) : riff (riffToFill), grid (gridToUse) {}

    TickRange readSpan (const juce::XmlElement& note) const;
    TickRange readToneSpan (const juce::XmlElement& note) const;

    /** For every tone note that is kept, with the place that the file gave it. */
    void addToneNote (const juce::XmlElement& element, const ToneNotePtr& note, StringAndFret place);
    void readOldStrumNoteXml (const juce::XmlElement& element);
    bool hasStrums() const noexcept { return ! strums.empty(); }

    /** Once, when the notes are in the riff. */
    void finish();

private:
    struct Source
    {
        TickRange steps;
        StringAndFret place;
    };

    void overlapLegatoNotes();
    ChordBlockPtr fitChord (QvRiffStrumBlock& block, const NoteList& notes) const;
    void convertStrums();

    QvRiff& riff;
    const StepGridConversion grid;
    std::unordered_map<const QvRiffNote*, Source> sources;
    NoteList slideOuts;
    StrumBlockList strums;
};

}
