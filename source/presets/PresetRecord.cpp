#include "presets/PresetRecord.h"

#include <map>
#include <mutex>

namespace norx
{

/** The root element without its children, or null. */
static std::unique_ptr<juce::XmlElement> parseHeader (const juce::File& file)
{
    if (file.getSize() <= 0)            // a pipe or a device might never answer
        return nullptr;

    char start[8192];
    juce::FileInputStream stream (file);
    auto size = stream.openedOk() ? stream.read (start, (int) sizeof (start)) : 0;

    while (size > 0 && (start[size - 1] & 0x80) != 0)       // half a character would spoil the whole text
        --size;

    // Entities may name other files, or grow without end.
    const auto text = juce::String::createStringFromData (start, size);
    const auto declares = std::string_view (text.toRawUTF8()).find ("<!DOCTYPE") != std::string_view::npos;
    return declares ? nullptr : juce::XmlDocument (text).getDocumentElement (true);
}

static void readHeader (PresetRecord& record)
{
    const auto header = parseHeader (record.file);

    if (header == nullptr)
        return;

    const auto text = [&] (const char* attribute) { return header->getStringAttribute (attribute); };

    record.author = text ("Author");
    record.category = text ("Category");
    record.rating = (float) juce::jmax (0, header->getIntAttribute ("Rating"));

    // Riffs and chord banks of the other instruments can be read too.
    if (record.file.hasFileExtension ("lumo;tavu;kesa;wiro;pemu;rilo;zuna"))
    {
        record.key = text ("Key");
        record.type = text ("Type");
        record.tempo = header->getIntAttribute ("Tempo", 60);
        record.quantize = text ("Quantize");
        record.timeSignature = text ("Time-Signature");
        record.chord = text ("Chord");
        record.measures = header->getIntAttribute ("Measures", 1);
        record.instrument = text ("Inst");
    }
    else if (record.file.hasFileExtension ("chords;kesachords;wirochords;sadochords;rilochords"))
    {
        record.key = text ("Key");
    }
    else if (record.file.hasFileExtension ("strumseq"))
    {
        record.tempo = header->getIntAttribute ("BPM", 60);
        record.quantize = text ("Quantize");
        record.timeSignature = text ("Time-Signature");
    }
    else if (record.file.hasFileExtension ("norxstate"))
    {
        record.library = text ("Lib");
        record.distortion = text ("Dist");
        record.type = text ("Type");
    }
}

PresetRecord PresetRecord::fromFile (const juce::File& file)
{
    PresetRecord record;
    record.name = file.getFileNameWithoutExtension();
    record.file = file;
    record.modifiedTime = file.getLastModificationTime().toMilliseconds();
    readHeader (record);
    return record;
}

PresetRecord PresetRecord::fromEntry (const juce::DirectoryEntry& entry)
{
    struct Known
    {
        PresetRecord record;
        juce::int64 size = 0;
    };
    static std::map<juce::String, Known> known;
    static std::mutex lock;

    const auto path = entry.getFile().getFullPathName();
    const auto time = entry.getModificationTime().toMilliseconds();
    const std::scoped_lock guard (lock);

    if (const auto found = known.find (path); found != known.end())
    {
        if (found->second.record.modifiedTime == time && found->second.size == entry.getFileSize())
            return found->second.record;

        known.erase (found);
    }

    // File times are coarse: one that is still young may be written again without changing.
    constexpr juce::int64 coarsestTimeMs = 3000;
    const auto isSettled = std::abs (juce::Time::currentTimeMillis() - time) > coarsestTimeMs;
    auto record = fromFile (entry.getFile());

    if (isSettled)
        known[path] = { record, entry.getFileSize() };

    return record;
}

}
