#include "sampler/library/QvSampleDatabase.h"

#include "base/Platform.h"
#include "base/files/ConfigStore.h"
#include "base/files/QvAppInfo.h"
#include "base/files/ReplaceFile.h"
#include "base/files/UntrustedXml.h"

#include <algorithm>
#include <tuple>

namespace norx
{

std::shared_ptr<QvSampleDatabase> QvSampleDatabase::getInstance()
{
    static std::mutex creation;
    static std::weak_ptr<QvSampleDatabase> current;

    const std::lock_guard guard (creation);
    auto database = current.lock();
    if (database == nullptr)
        current = database = std::shared_ptr<QvSampleDatabase> (new QvSampleDatabase);
    return database;
}

QvSampleDatabase::QvSampleDatabase() { platform::raiseOpenFileLimit(); }
QvSampleDatabase::~QvSampleDatabase() = default;

float QvSampleDatabase::getSampleCacheMegabytes() noexcept { return (float) CachedChunk::getTotalBytes() / 1048576.0f; }

//==============================================================================
QvSampleDatabase::Loaded QvSampleDatabase::loadSampleSet (const juce::File& libraryFile, int streamBufferFrames,
                                                          LibraryReader::ShouldStop shouldStop)
{
    if (shouldStop == nullptr)
        shouldStop = [] { return false; };

    const Key key { libraryFile.getFullPathName(), streamBufferFrames };
    {
        std::unique_lock guard (lock);
        for (;;)
        {
            auto& entry = sets[key];
            if (auto set = entry.set.lock())
                return { SampleSetLoadResult::Loaded, set };
            if (shouldStop())
                return {};
            if (! entry.loading)
            {
                entry.loading = true;
                break;
            }
            loadEnded.wait_for (guard, std::chrono::milliseconds (2)); // another instance loads it: share the result
        }
    }

    // Outside the lock: a long load holds up no other library.
    cache.removeUnused();
    auto set = std::make_shared<SampleSet>();
    LibraryReader reader (
        libraryFile, streamBufferFrames, cache, [this] (const auto& file) { return openContainer (file); }, shouldStop);
    auto result = reader.read (*set);

    // A user with little memory lets the first note of every sample read its start.
    const auto purgeAtStart = getPreference ("PurgeAtStart") == "1";
    if (result == SampleSetLoadResult::Loaded && ! purgeAtStart)
        set->forEachZone ([&] (const SampleZone& zone) {
            if (! shouldStop())
                zone.fillCache();
        });
    if (result == SampleSetLoadResult::Loaded && shouldStop())
        result = SampleSetLoadResult::Cancelled;
    if (result != SampleSetLoadResult::Loaded)
        set = nullptr;

    const std::lock_guard guard (lock);
    sets[key] = { set, false };
    std::erase_if (sets, [] (const auto& entry) { return entry.second.set.expired() && ! entry.second.loading; });
    loadEnded.notify_all();
    return { result, set };
}

std::shared_ptr<const SampleFileHandle> QvSampleDatabase::openContainer (const juce::File& file)
{
    const std::lock_guard guard (lock);
    std::erase_if (containers, [] (const auto& entry) { return entry.second.expired(); });

    auto& entry = containers[file.getFullPathName()];
    auto container = entry.lock();
    if (container == nullptr)
        entry = container = std::make_shared<const SampleFileHandle> (file);
    return container->isOpen() ? container : nullptr;
}

std::vector<std::shared_ptr<SampleSet>> QvSampleDatabase::getLoadedSets() const
{
    const std::lock_guard guard (lock);
    std::vector<std::shared_ptr<SampleSet>> loaded;
    for (const auto& [key, entry] : sets)
        if (auto set = entry.set.lock())
            loaded.push_back (std::move (set));
    return loaded;
}

//==============================================================================
QvSampleDatabase::ZoneList QvSampleDatabase::collectSamples (const juce::StringArray& setNames) const
{
    ZoneList zones;
    for (const auto& set : getLoadedSets())
        if (setNames.contains (set->dbName))
            set->forEachZone ([&] (SampleZone& zone) { zones.emplace_back (set, &zone); });

    const auto rank = [] (const SampleZone& zone) {
        return std::tuple (-zone.config.groupId, zone.config.rootNote, zone.config.velocityLayer,
                           zone.config.cycleIndex);
    };
    std::stable_sort (zones.begin(), zones.end(), [&] (const auto& a, const auto& b) { return rank (*a) < rank (*b); });
    return zones;
}

void QvSampleDatabase::resetSampleInfo (const juce::StringArray& setNames) const
{
    for (const auto& zone : collectSamples (setNames))
    {
        zone->tune = 0;
        zone->setGain (1.0f);
    }
}

bool QvSampleDatabase::loadSampleInfoFile (const juce::File& file) const
{
    constexpr juce::int64 longest = 16 << 20;
    const auto isReadable = file.existsAsFile() && file.getSize() > 0 && file.getSize() <= longest;
    const auto document = isReadable ? parseUntrustedXml (file.loadFileAsString()) : nullptr;
    if (document == nullptr || ! document->hasTagName ("Infos"))
        return false;

    const auto loadedSets = getLoadedSets();
    for (const auto& set : loadedSets)
        if (file.hasFileExtension (set->dbName) || set->dbName == getAppInfo().getCustomLibraryName())
            resetSampleInfo ({ set->dbName });

    const auto* info = document->getChildByName ("SampleInfo");
    if (info == nullptr)
        return true;

    for (const auto* sample : info->getChildIterator())
    {
        const auto name = sample->getStringAttribute ("DBName");
        for (const auto& set : loadedSets)
        {
            // Companion libraries hold the same samples, recorded by other microphones.
            if (set->dbName != name && ! set->dbName.contains (name + "Com"))
                continue;
            const auto* group = set->findGroup (sample->getStringAttribute ("Articulation"));
            if (group == nullptr)
                continue;
            if (auto* zone = group->findZone (sample->getIntAttribute ("RootNote"),
                                              sample->getIntAttribute ("VelLayer"), sample->getIntAttribute ("Cycle")))
            {
                zone->sampleId = sample->getIntAttribute ("ID");
                zone->tune = juce::jlimit (-2400, 2400, sample->getIntAttribute ("Tune"));
                if (const auto gain = sample->getDoubleAttribute ("Gain"); std::isfinite (gain))
                    zone->setGain ((float) juce::jlimit (0.0, 10.0, gain));
            }
        }
    }
    return true;
}

bool QvSampleDatabase::writeSampleInfoFile (ZoneList samples, const juce::File& file, const juce::String& authorName)
{
    std::stable_sort (samples.begin(), samples.end(),
                      [] (const auto& a, const auto& b) { return a->sampleId < b->sampleId; });

    juce::XmlElement document ("Infos");
    document.createNewChildElement ("AuthorInfo")->setAttribute ("Name", authorName);
    auto* info = document.createNewChildElement ("SampleInfo");
    for (const auto& zone : samples)
    {
        const auto gain = (double) zone->getGain();
        if (zone->tune == 0 && std::abs (gain - 1.0) <= 1e-9)
            continue;

        auto* sample = info->createNewChildElement ("Sample");
        sample->setAttribute ("ID", zone->sampleId);
        sample->setAttribute ("DBName", zone->group.dbName);
        sample->setAttribute ("Articulation", zone->group.name);
        sample->setAttribute ("RootNote", zone->config.rootNote);
        sample->setAttribute ("VelLayer", zone->config.velocityLayer);
        sample->setAttribute ("Cycle", zone->config.cycleIndex);
        sample->setAttribute ("Tune", zone->tune);
        sample->setAttribute ("Gain", gain);
    }

    juce::XmlElement::TextFormat format;
    format.lineWrapLength = 999;
    return replaceFile (file, document, format);
}

}
