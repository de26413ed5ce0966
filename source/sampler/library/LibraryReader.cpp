#include "sampler/library/LibraryReader.h"

#include "base/files/UntrustedXml.h"

#include <algorithm>

namespace norx
{

namespace
{
constexpr juce::int64 longestText = 16 << 20;     // ten times that of a large library
constexpr int mostCachedChunks = 1 << 16;         // a gigabyte of sample starts

/** The framework's text form of a memory block, which begins with the number of bytes. That is only a claim: what it
    asks for must be there. */
juce::String decodeText (const juce::MemoryBlock& text)
{
    const auto encoded = juce::String::createStringFromData (text.getData(), (int) text.getSize());
    const auto numBytes = encoded.getLargeIntValue();
    juce::MemoryBlock bytes;
    if (numBytes <= 0 || numBytes > (juce::int64) text.getSize() * 6 / 8 || ! bytes.fromBase64Encoding (encoded))
        return {};

    const auto* xml = static_cast<const char*> (bytes.getData());
    return juce::CharPointer_UTF8::isValidString (xml, (int) bytes.getSize()) ? bytes.toString() : juce::String();
}

juce::int64 getPosition (const juce::XmlElement& element, juce::StringRef attribute)
{
    constexpr juce::int64 furthest = 1LL << 40;
    return juce::jlimit (-furthest, furthest, element.getStringAttribute (attribute).getLargeIntValue());
}

/** Library files exchange the two entry points of legato slides. */
bool isLegatoSlide (const juce::String& group)
{
    return group.length() == 3 && (group.startsWith ("SU") || group.startsWith ("SD")) && group[2] >= '1'
        && group[2] <= '6';
}

SampleConfig readConfig (const juce::XmlElement& element, const SampleGroup& group)
{
    SampleConfig config;
    config.sampleId = element.getIntAttribute ("SampleID");
    config.groupId = group.groupId;
    config.rootNote = element.getIntAttribute ("RootNote");
    config.velocityLayer = element.getIntAttribute ("VelLayer");
    config.cycleIndex = element.getIntAttribute ("Cycle") - 1;
    config.cueStart = getPosition (element, "CueStartPos");
    config.relPos = getPosition (element, "relPos");
    if (isLegatoSlide (group.name))
        std::swap (config.cueStart, config.relPos);
    return config;
}

SampleLoop readLoop (const juce::XmlElement& element, juce::int64 numFrames)
{
    const auto useLoop = element.getIntAttribute ("UseLoop");
    const auto fade = useLoop == 1 ? SampleLoop::longestFade : 0;    // then the file's start is that of the fade
    const auto end = getPosition (element, "LoopEndPos");
    return useLoop != 0 ? SampleLoop { getPosition (element, "LoopStartPos") + fade,
                                       end != 0 ? end : numFrames - 1 }
                        : SampleLoop {};
}
}

std::unique_ptr<juce::XmlElement> readLibraryDocument (const juce::File& file)
{
    // A pipe or a device has no size and might never end.
    const auto size = file.existsAsFile() ? file.getSize() : 0;
    juce::MemoryBlock text;
    if (size <= 0 || size > longestText || ! file.loadFileAsData (text))
        return nullptr;
    return parseUntrustedXml (decodeText (text));
}

LibraryReader::LibraryReader (const juce::File& libraryFile, int framesPerChunk, SampleCache& sampleCache,
                              OpenContainer opener, ShouldStop stop)
    : file (libraryFile), chunkFrames (framesPerChunk), cache (sampleCache), openContainer (std::move (opener)),
      shouldStop (std::move (stop))
{
}

SampleSetLoadResult LibraryReader::read (SampleSet& set)
{
    const auto document = readLibraryDocument (file);
    if (document == nullptr)
        return SampleSetLoadResult::Unreadable;
    if (! document->hasTagName ("DBConfigs"))
        return SampleSetLoadResult::NotALibrary;

    set.chunkFrames = chunkFrames;
    set.dbName = document->getStringAttribute ("DBName");
    if (set.dbName.isEmpty())
        return SampleSetLoadResult::NameMissing;

    const auto* files = document->getChildByName ("CompactConfigs");
    const auto* groups = document->getChildByName ("GroupConfigs");
    const auto* cycles = document->getChildByName ("CycleConfigs");
    const auto* samples = document->getChildByName ("SampleConfigs");
    if (files == nullptr || groups == nullptr || cycles == nullptr || samples == nullptr)
        return SampleSetLoadResult::SectionMissing;

    for (int i = 1; i <= files->getNumAttributes(); ++i)
        containers[files->getStringAttribute ("CompactFileName" + juce::String (i))] = nullptr;

    readGroups (*groups, set);
    const auto complete = readCycleGroups (*cycles, set) && readSamples (*samples, set) && readAttackTable (set);
    if (shouldStop())
        return SampleSetLoadResult::Cancelled;
    return complete ? SampleSetLoadResult::Loaded : SampleSetLoadResult::BadSamples;
}

void LibraryReader::readGroups (const juce::XmlElement& groupConfigs, SampleSet& set)
{
    for (const auto* element : groupConfigs.getChildIterator())
    {
        auto group = std::make_unique<SampleGroup>();
        group->groupId = element->getIntAttribute ("GroupID");
        group->name = element->getStringAttribute ("Name");
        group->dbName = set.dbName;

        // Of two groups with one id the later counts; the samples of the other are left out.
        auto& place = set.groups[group->groupId];
        if (place != nullptr && groupsByName[place->name] == place.get())
            groupsByName[place->name] = nullptr;
        place = std::move (group);
        if (auto& named = groupsByName[place->name]; named == nullptr)
            named = place.get();
    }
}

bool LibraryReader::readCycleGroups (const juce::XmlElement& cycleConfigs, SampleSet& set)
{
    for (const auto* element : cycleConfigs.getChildIterator())
    {
        const auto group = set.groups.find (element->getIntAttribute ("OwnerGroupID"));
        if (group == set.groups.end())
            return false;

        auto cycleGroup = std::make_unique<CycleGroup>();
        cycleGroup->velocityLayer = element->getIntAttribute ("VelLayer");
        cycleGroup->number = (int) set.cycleGroups.size();
        group->second->layers[element->getIntAttribute ("RootNote")].push_back (cycleGroup.get());
        cycleGroupsById.try_emplace ({ group->first, element->getIntAttribute ("CycleGroupID") }, cycleGroup.get());
        set.cycleGroups.push_back (std::move (cycleGroup));
    }
    return true;
}

std::shared_ptr<const SampleFileHandle> LibraryReader::getContainer (const juce::String& name)
{
    const auto container = containers.find (name);
    if (container == containers.end() || name.isEmpty() || name.containsAnyOf ("/\\:") || name.startsWithChar ('~')
        || name == "." || name == "..") // "~" is somebody's home
        return nullptr;
    if (container->second == nullptr)
        container->second = openContainer (file.getSiblingFile (name));
    return container->second;
}

bool LibraryReader::readSamples (const juce::XmlElement& sampleConfigs, SampleSet& set)
{
    int numCachedChunks = 0;
    for (const auto* element : sampleConfigs.getChildIterator())
    {
        const auto group = groupsByName.find (element->getStringAttribute ("GroupName"));
        if (group == groupsByName.end() || shouldStop())
            return false;
        if (group->second == nullptr)
            continue;

        const auto& owner = *group->second;
        const auto cycleGroup = cycleGroupsById.find ({ owner.groupId, element->getIntAttribute ("CycleGroupID") });
        const auto container = getContainer (element->getStringAttribute ("CompactFileName"));
        SampleStream stream;
        if (cycleGroup == cycleGroupsById.end() || ! stream.openHeader (container, getPosition (*element, "Offset")))
            return false;

        stream.setLoop (readLoop (*element, stream.getNumFrames()));
        auto zone =
            std::make_unique<SampleZone> (owner, readConfig (*element, owner), std::move (stream), chunkFrames, cache);
        numCachedChunks += zone->getNumCachedChunks();
        if (numCachedChunks > mostCachedChunks)
            return false;
        cycleGroup->second->zones.push_back (std::move (zone));
    }
    return true;
}

/** The attack table is optional: a line holds "group-note-layer-take|frames", layer and take counted from 1. */
bool LibraryReader::readAttackTable (const SampleSet& set) const
{
    const auto table = file.getSiblingFile ("attack-" + set.dbName + ".dat");
    if (set.dbName.containsAnyOf ("/\\:") || ! table.existsAsFile() || table.getSize() > longestText)
        return true;

    juce::StringArray lines;
    lines.addLines (table.loadFileAsString());
    lines.removeEmptyStrings();
    for (const auto& line : lines)
    {
        const auto parts = juce::StringArray::fromTokens (line, "|", "");
        const auto place = juce::StringArray::fromTokens (parts[0], "-", "");
        if (parts.size() != 2 || place.size() != 4)
            return false;

        const auto note = place[1].getIntValue(), layer = place[2].getIntValue() - 1, take = place[3].getIntValue() - 1;
        if (const auto group = groupsByName.find (place[0]); group != groupsByName.end() && group->second != nullptr)
            if (auto* zone = group->second->findZone (note, layer, take))
                zone->config.attackLength = juce::jmax (0, parts[1].getIntValue());
    }
    return true;
}

}
