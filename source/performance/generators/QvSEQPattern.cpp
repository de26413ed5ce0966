#include "performance/generators/QvSEQPattern.h"

#include "base/SharedTables.h"
#include "base/files/PresetDocument.h"

namespace norx
{

std::unique_ptr<juce::XmlElement> QvSEQPattern::createXml() const
{
    auto document = std::make_unique<juce::XmlElement> ("Pattern");
    document->setAttribute ("Author", author);
    document->setAttribute ("Category", nameAt (genres, category));
    document->setAttribute ("Time-Signature", nameAt (timeSignatures, timeSignature));
    document->setAttribute ("Quantize", nameAt (noteValues, quantize));
    document->setAttribute ("BPM", tempo);

    for (const auto& step : steps)
    {
        auto* note = document->createNewChildElement ("Note");
        note->setAttribute ("Note", step.note);
        note->setAttribute ("Velocity", step.velocity);
        note->setAttribute ("Begin", step.begin + 1);
        note->setAttribute ("End", step.end + 1);
    }
    return document;
}

void readStrumPatternHeader (const juce::XmlElement& document, QvSEQPattern& pattern)
{
    constexpr std::size_t numGridSignatures = 6;     // the grid has no longer bars
    pattern.author = document.getStringAttribute ("Author");
    pattern.category = indexOf (genres, document.getStringAttribute ("Category"), 12);
    pattern.timeSignature =
        indexOf (timeSignatures, document.getStringAttribute ("Time-Signature"), 5, numGridSignatures);
    pattern.quantize = indexOf (noteValues, document.getStringAttribute ("Quantize"), 6);
    pattern.tempo = document.getIntAttribute ("BPM", 120);
}

void QvSEQPattern::applyXml (const juce::XmlElement& document)
{
    readStrumPatternHeader (document, *this);
    steps.clear();
    for (const auto* note : document.getChildIterator())
        steps.push_back ({ juce::jlimit (0, 127, note->getIntAttribute ("Note")),
                           juce::jlimit (0, 127, note->getIntAttribute ("Velocity")),
                           note->getIntAttribute ("Begin") - 1, note->getIntAttribute ("End") - 1 });
    clean = true;
}

bool QvSEQPattern::loadFile (const juce::String& wantedFolder, const juce::String& wantedName,
                             const juce::String& extension)
{
    const auto document = readPresetDocument (getPresetFile (wantedFolder, wantedName, extension), "Pattern");
    if (document == nullptr)
        return false;

    applyXml (*document);
    folder = wantedFolder;
    name = wantedName;
    return true;
}

}
