#include "sampler/SamplerRig.h"

#include "base/files/QvAppInfo.h"

#include <functional>

namespace norx
{

namespace
{
juce::String encode (const juce::String& text)
{
    return juce::MemoryBlock (text.toRawUTF8(), text.getNumBytesAsUTF8()).toBase64Encoding();
}

class SampleDatabase : public testing::Test
{
protected:
    SampleDatabase() { folder.createDirectory(); }
    ~SampleDatabase() override { folder.deleteRecursively(); }

    juce::File libraryFile (const juce::String& name = "NORXBt") const
    {
        return SampleLibraryWriter::getLibraryFile (folder, name);
    }

    auto load (const juce::String& name = "NORXBt") { return database->loadSampleSet (libraryFile (name), 4096); }

    void write (const juce::XmlElement& document) { libraryFile().replaceWithText (encode (document.toString())); }

    std::unique_ptr<juce::XmlElement> readDocument() { return readLibraryDocument (libraryFile()); }

    const juce::File folder { juce::File::createTempFile ("libraries") };
    const std::shared_ptr<QvSampleDatabase> database = QvSampleDatabase::getInstance();
};

}

TEST_F (SampleDatabase, SharesWhatInstancesHaveInCommon)
{
    const auto before = QvSampleDatabase::getSampleCacheMegabytes();
    {
        // Two samples of one recording, as when a pitch is played on several strings, in two libraries.
        SampleContainerWriter container (folder.getChildFile ("shared.dat"));
        const auto offset = container.add (std::vector<float> (20000, 0.5f), 2);
        ASSERT_TRUE (container.finish().wasOk());
        for (const auto* name : { "NORXNk", "NORXBt" })
        {
            SampleLibraryWriter library (folder, name);
            library.addGroup (86, "Sus1");
            library.addGroup (87, "Sus2");
            LibrarySample sample;
            sample.container = "shared.dat";
            sample.offset = offset;
            sample.rootNote = 64;
            for (const auto group : { 86, 87 })
            {
                sample.groupId = group;
                sample.cueStart = group == 87 ? 5000 : 0;      // needs a second chunk
                library.addSample (sample);
            }
            ASSERT_TRUE (library.finish().wasOk());
        }

        const auto neck = load ("NORXNk"), again = load ("NORXNk"), both = load ("NORXBt");
        EXPECT_EQ (neck.result, SampleSetLoadResult::Loaded);
        EXPECT_EQ (neck.set, again.set);
        EXPECT_NE (neck.set, both.set);
        EXPECT_NEAR (QvSampleDatabase::getSampleCacheMegabytes() - before, 2 * 4096 * 2 / 1048576.0f, 1e-4f);
    }
    EXPECT_EQ (QvSampleDatabase::getSampleCacheMegabytes(), before);
}

TEST_F (SampleDatabase, DamagedLibrariesSayWhatIsWrong)
{
    CodedLibrary library;
    library.groups = { { 86, "Sus1", { 64, 65 } } };
    ASSERT_TRUE (library.write (folder).wasOk());
    ASSERT_EQ (load().result, SampleSetLoadResult::Loaded);

    using Result = SampleSetLoadResult;
    const auto loadDamaged = [&] (const std::function<void (juce::XmlElement&)>& damage) {
        EXPECT_TRUE (library.write (folder).wasOk());
        auto document = readDocument();
        damage (*document);
        write (*document);
        return load().result;
    };

    EXPECT_EQ (loadDamaged ([] (auto& document) { document.setTagName ("Infos"); }), Result::NotALibrary);
    EXPECT_EQ (loadDamaged ([] (auto& document) { document.setAttribute ("DBName", ""); }), Result::NameMissing);
    for (const auto* section : { "CompactConfigs", "GroupConfigs", "CycleConfigs", "SampleConfigs" })
        EXPECT_EQ (loadDamaged (
                       [&] (auto& document) { document.removeChildElement (document.getChildByName (section), true); }),
                   Result::SectionMissing)
            << section;

    // One wrong value in the first entry of a section.
    struct Case
    {
        const char* section;
        const char* attribute;
        const char* value;
        Result expected;
    };
    // clang-format off
    constexpr Case cases[] =
    {
        { "CycleConfigs",  "OwnerGroupID",    "5",                    Result::BadSamples },
        { "SampleConfigs", "CycleGroupID",    "99",                   Result::BadSamples },
        { "SampleConfigs", "GroupName",       "Sus9",                 Result::BadSamples },
        { "SampleConfigs", "CompactFileName", "other.dat",            Result::BadSamples },
        { "SampleConfigs", "Offset",          "999999999999",         Result::BadSamples },
        { "SampleConfigs", "Offset",          "-32",                  Result::BadSamples },
        { "SampleConfigs", "Offset",          "7",                    Result::BadSamples },
        { "SampleConfigs", "CueStartPos",     "9223372036854775807",  Result::Loaded },
        { "SampleConfigs", "relPos",          "-9223372036854775808", Result::Loaded }
    };
    // clang-format on
    for (const auto& c : cases)
        EXPECT_EQ (loadDamaged ([&] (auto& document) {
                       document.getChildByName (c.section)->getFirstChildElement()->setAttribute (c.attribute, c.value);
                   }),
                   c.expected)
            << c.attribute << " " << c.value;

    EXPECT_EQ (loadDamaged ([&] (auto& document) {
                   const auto outside = "../" + folder.getFileName() + "/NORXBt.dat"; // exists, and holds these samples
                   document.getChildByName ("CompactConfigs")->setAttribute ("CompactFileName1", outside);
                   for (auto* sample : document.getChildByName ("SampleConfigs")->getChildIterator())
                       sample->setAttribute ("CompactFileName", outside);
               }),
               Result::BadSamples);

    // Little text that asks for much memory.
    library.frames = 70000;
    EXPECT_EQ (loadDamaged ([] (auto& document) {
                   auto* samples = document.getChildByName ("SampleConfigs");
                   auto* greedy = samples->getFirstChildElement();
                   greedy->setAttribute ("CueStartPos", 69999);
                   for (int i = 0; i < 4200; ++i)
                       samples->addChildElement (new juce::XmlElement (*greedy));
               }),
               Result::BadSamples);
    library.frames = 4410;

    // Files that aren't library files, or only pretend to be.
    // clang-format off
    const juce::String texts[] =
    {
        "", "no dot", "2000000000.ABC", "-1.ABC", "99999999999999999999.ABC", ".", "12.",
        encode (juce::String::repeatedString ("<a>", 200000)),
        encode ("<!DOCTYPE a [<!ENTITY b \"&b;&b;\">]><DBConfigs DBName=\"&b;\"/>")
    };
    // clang-format on
    for (const auto& text : texts)
    {
        libraryFile().replaceWithText (text);
        EXPECT_EQ (load().result, Result::Unreadable) << text.substring (0, 30);
    }
    EXPECT_EQ (database->loadSampleSet (folder, 4096).result, Result::Unreadable);
    EXPECT_EQ (database->loadSampleSet ({}, 4096).result, Result::Unreadable);

    // Whatever byte is wrong and wherever the container ends, the load ends, too.
    juce::Random random (1);
    for (int i = 0; i < 300; ++i)
    {
        ASSERT_TRUE (library.write (folder).wasOk());
        const auto file = i % 2 == 0 ? libraryFile() : folder.getChildFile ("NORXBt.dat");
        juce::MemoryBlock data;
        file.loadFileAsData (data);
        if (i % 3 == 0)
            data.setSize ((size_t) random.nextInt ((int) data.getSize()));
        else
            data[random.nextInt ((int) data.getSize())] = (char) random.nextInt (256);
        file.replaceWithData (data.getData(), data.getSize());
        if (const auto loaded = load(); loaded.set != nullptr)
            loaded.set->forEachZone ([] (const SampleZone& zone) { EXPECT_LE (zone.stream.getNumFrames(), 4410); });
    }
}

TEST_F (SampleDatabase, LoadStopsWhenToldTo)
{
    ASSERT_TRUE (CodedLibrary::completeGuitar().write (folder).wasOk());
    int questions = 0;
    const auto stopped = database->loadSampleSet (libraryFile(), 4096, [&] { return ++questions > 500; });
    EXPECT_EQ (stopped.result, SampleSetLoadResult::Cancelled);
    EXPECT_EQ (stopped.set, nullptr);
    EXPECT_LT (questions, 510);
    EXPECT_EQ (load().result, SampleSetLoadResult::Loaded) << "somebody else may load it afterwards";
}

TEST_F (SampleDatabase, ReadsEveryPositionOfASample)
{
    CodedLibrary library;
    library.groups = { { 86, "Sus1", { 64, 65 }, 2, 2 }, { 57, "SD3", { 50 } } };
    library.cueStart = 100;
    library.relPos = 5;
    library.attackFrames = 1200;
    ASSERT_TRUE (library.write (folder).wasOk());

    const auto loaded = load();
    const auto* slide = loaded.set->findGroup ("SD3")->findZone (50, 0, 0);
    ASSERT_NE (slide, nullptr);
    EXPECT_EQ (slide->config.cueStart, 100);
    EXPECT_EQ (slide->config.relPos, 5);
    EXPECT_EQ (slide->config.attackLength, 1200);
    EXPECT_EQ (slide->config.groupId, 57);
    EXPECT_EQ (loaded.set->findGroup ("Sus1")->findZone (66, 0, 0), nullptr);

    const auto zones = database->collectSamples ({ "NORXBt" });
    ASSERT_EQ (zones.size(), 9u);
    EXPECT_EQ (zones.front()->config.groupId, 86);
    EXPECT_EQ (zones.back()->config.groupId, 57);
    EXPECT_EQ (zones[1]->config.cycleIndex, 1);
    EXPECT_EQ (zones[2]->config.velocityLayer, 1);
    EXPECT_EQ (zones[4]->config.rootNote, 65);
}

TEST_F (SampleDatabase, TuningFilesKeepWhatWasChanged)
{
    CodedLibrary library;
    library.groups = { { 86, "Sus1", { 64, 65 }, 1, 2 } };
    ASSERT_TRUE (library.write (folder).wasOk());
    const auto loaded = load();
    const auto zones = database->collectSamples ({ "NORXBt" });
    zones[1]->tune = -12;
    zones[2]->setGain (0.7f);

    const auto file = folder.getChildFile ("Tune_Mine.NORXBt");
    ASSERT_TRUE (QvSampleDatabase::writeSampleInfoFile (zones, file, "Vantrel"));
    const auto document = juce::parseXML (file);
    EXPECT_EQ (document->getChildByName ("SampleInfo")->getNumChildElements(), 2);

    zones[0]->tune = 50;
    zones[1]->tune = 0;
    zones[2]->setGain (1.0f);
    EXPECT_TRUE (database->loadSampleInfoFile (file));
    EXPECT_EQ (zones[0]->tune, 0) << "not in the file: as recorded";
    EXPECT_EQ (zones[1]->tune, -12);
    EXPECT_EQ (zones[2]->getEffectiveGain(), 0.7f);

    EXPECT_FALSE (database->loadSampleInfoFile (folder.getChildFile ("none.NORXBt")));
    file.replaceWithText ("<Infos/>");
    EXPECT_TRUE (database->loadSampleInfoFile (file));
    EXPECT_EQ (zones[1]->tune, 0);
}

}
