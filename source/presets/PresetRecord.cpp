#include "presets/PresetRecord.h"

namespace norx
{

PresetRecord PresetRecord::fromFile (const juce::File& file)
{
    PresetRecord record;
    record.name = file.getFileNameWithoutExtension();
    record.file = file;
    record.readHeader();
    return record;
}

void PresetRecord::readHeader()
{
    modifiedTime = file.getLastModificationTime().toMilliseconds();
    const auto header = juce::XmlDocument (file).getDocumentElement (true);

    if (header == nullptr)
        return;

    const auto text = [&] (const char* attribute) { return header->getStringAttribute (attribute); };

    author = text ("Author");
    category = text ("Category");
    rating = (float) juce::jmax (0, header->getIntAttribute ("Rating"));

    // Riffs and chord banks of the other instruments can be read too.
    if (file.hasFileExtension ("lumo;tavu;kesa;wiro;pemu;rilo;zuna"))
    {
        key = text ("Key");
        type = text ("Type");
        tempo = header->getIntAttribute ("Tempo", 60);
        quantize = text ("Quantize");
        timeSignature = text ("Time-Signature");
        chord = text ("Chord");
        measures = header->getIntAttribute ("Measures", 1);
        instrument = text ("Inst");
    }
    else if (file.hasFileExtension ("chords;kesachords;wirochords;sadochords;rilochords"))
    {
        key = text ("Key");
    }
    else if (file.hasFileExtension ("strumseq"))
    {
        tempo = header->getIntAttribute ("BPM", 60);
        quantize = text ("Quantize");
        timeSignature = text ("Time-Signature");
    }
    else if (file.hasFileExtension ("norxstate"))
    {
        library = text ("Lib");
        distortion = text ("Dist");
        type = text ("Type");
    }
}

}
