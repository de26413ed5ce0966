#include "base/ConfigStore.h"
#include "base/QvAppInfo.h"
#include "presets/QvPresetManager.h"

#include <gtest/gtest.h>

using namespace norx;

namespace
{
    /** The installed folders of a fresh user, with the presets that a test writes. */
    class PresetLibrary : public testing::Test, protected juce::ActionListener
    {
    protected:
        PresetLibrary()
        {
            const auto config = getConfigFile ("info", "NORX");
            config.create();
            config.replaceWithText ("<PROPERTIES/>");
        }

        ~PresetLibrary() override       { getAppInfo().getMakerFolder().deleteRecursively(); }

        static juce::File write (const juce::File& folder, const juce::String& path,
                                 const juce::String& attributes = {})
        {
            const auto file = folder.getChildFile (path);
            file.create();
            file.replaceWithText ("<?xml version=\"1.0\"?>\n<Preset " + attributes + "><Body/></Preset>");
            return file;
        }

        static juce::String namesOf (const std::vector<PresetRecord>& records)
        {
            juce::StringArray names;
            for (auto& record : records)
                names.add (record.name);
            return names.joinIntoString (" ");
        }

        juce::String takeMessages()
        {
            juce::MessageManager::getInstance()->runDispatchLoopUntil (20);
            return std::exchange (messages, {});
        }

        void actionListenerCallback (const juce::String& message) override      { messages += message + " "; }

        const juce::File presets = getAppInfo().getPresetFolder();
        juce::String messages;
    };
}

TEST_F (PresetLibrary, ListsEachFoldersFilesBeforeItsSubfolders)
{
    for (auto* path : { "b.norxstate", "A.NORXSTATE", "notes.txt", "Rocky/3.norxstate", "Rock/1.norxstate",
                        "Rock/Live/2.norxstate" })
        write (presets, path);

    QvPresetManager library (PresetKind::Global, "User");
    EXPECT_EQ (namesOf (library.getRecords()), "A b 1 2 3");
    EXPECT_EQ (namesOf (library.getPresetsInFolder (presets)), "A b");
    EXPECT_EQ (namesOf (library.getPresetsInFolder (presets.getChildFile ("Rock/Live"))), "2");

    const auto [place, rocky] = library.findFolderNode (presets.getChildFile ("Rocky"));
    EXPECT_EQ (place, 1);
    ASSERT_NE (rocky, nullptr);
    EXPECT_EQ (rocky->name, "Rocky");

    for (auto* path : { "Roc", "Rock/Dead", "..", "../Presets" })
        EXPECT_EQ (library.findFolderNode (presets.getChildFile (path)).first, -1) << path;
}

TEST_F (PresetLibrary, ALinkBackIntoTheTreeEndsTheScan)
{
    write (presets, "Rock/1.norxstate");
    presets.createSymbolicLink (presets.getChildFile ("Rock/again"), true);      // not every system allows it
    EXPECT_EQ (namesOf (QvPresetManager (PresetKind::Global, "User").getRecords()), "1");
}

TEST_F (PresetLibrary, ReadsTheHeaderFieldsOfEachKind)
{
    const juce::String header = "Author='Ann' Category='Jazz' Rating='4.0' Key='C' Type='Lead' Tempo='90' BPM='80' "
                                "Quantize='1/8' Time-Signature='3/4' Chord='Am' Measures='8' Inst='Guitar' Lib='Neck' "
                                "Dist='Metal'";

    const auto describe = [] (const PresetRecord& record)
    {
        juce::String text;
        text << record.author << "," << record.category << "," << record.rating << "," << record.key << ","
             << record.type << "," << record.tempo << "," << record.quantize << "," << record.timeSignature << ","
             << record.chord << "," << record.measures << "," << record.instrument << "," << record.library << ","
             << record.distortion;
        return text;
    };

    const struct { PresetKind kind; const char* fileName; const char* expected; } cases[]
    {
        { PresetKind::Riff,         "x.tavu",      "Ann,Jazz,4,C,Lead,90,1/8,3/4,Am,8,Guitar,," },
        { PresetKind::ChordBank,    "x.chords",    "Ann,Jazz,4,C,,0,,,,0,,," },
        { PresetKind::StrumPattern, "x.strumseq",  "Ann,Jazz,4,,,80,1/8,3/4,,0,,," },
        { PresetKind::Global,       "x.norxstate", "Ann,Jazz,4,,Lead,0,,,,0,,Neck,Metal" },
        { PresetKind::AmpPreset,    "x.gamp",      "Ann,Jazz,4,,,0,,,,0,,," },
        { PresetKind::SampleTuning, "x.NORXNk",    "Ann,Jazz,4,,,0,,,,0,,," }
    };

    for (auto& [kind, fileName, expected] : cases)
    {
        write (getPresetLibraryFolder (kind), fileName, header);
        const QvPresetManager library (kind, "User", {}, "NORXNk");
        ASSERT_EQ (library.getRecords().size(), 1u) << fileName;
        EXPECT_EQ (describe (library.getRecords()[0]), expected) << fileName;
        EXPECT_GT (library.getRecords()[0].modifiedTime, 0);
    }

    write (presets, "x.norxstate", "Rating='-2'");
    presets.getChildFile ("y.norxstate").replaceWithText ("no preset");
    QvPresetManager library (PresetKind::Global, "User");
    ASSERT_EQ (namesOf (library.getRecords()), "x y");
    EXPECT_EQ (library.getRecords()[0].rating, 0.0f);
    EXPECT_EQ (library.getRecords()[1].author, "");
}

TEST_F (PresetLibrary, TheCurrentFileStaysCurrentWhenTheListChanges)
{
    const auto b = write (presets, "b.norxstate", "Author='Ann' Dist='Metal'");
    QvPresetManager library (PresetKind::Global, "User");
    library.addActionListener (this);

    EXPECT_EQ (library.getCurrent().name, "Preset");
    EXPECT_EQ (library.getCurrent().file, presets.getChildFile ("Preset.norxstate"));
    EXPECT_EQ (library.getCurrent().author, "User");

    library.selectPresetFile (presets.getChildFile ("none.norxstate"), true);
    library.selectPresetIndex (1);
    EXPECT_EQ (library.getCurrentIndex(), -1);
    EXPECT_EQ (takeMessages(), "");

    library.selectPresetIndex (0);
    library.selectPresetIndex (0);
    EXPECT_EQ (takeMessages(), "0 ");
    EXPECT_EQ (library.getCurrent().author, "Ann");
    EXPECT_EQ (library.getCurrent().distortion, "Metal");

    write (presets, "a.norxstate");
    library.rescan (presets);
    EXPECT_EQ (library.getCurrentIndex(), 1);
    EXPECT_EQ (library.getCurrentPresetRecord().file, b);

    b.deleteFile();
    library.rescan (presets);
    EXPECT_EQ (library.getCurrentIndex(), -1);
    EXPECT_EQ (library.getCurrentPresetRecord().name, "");
}

TEST_F (PresetLibrary, StepsRoundTheEndsAndSelectsOnlyWhatWasLoaded)
{
    for (auto* name : { "a.gamp", "b.gamp", "c.gamp" })
        write (getPresetLibraryFolder (PresetKind::AmpPreset), name);

    juce::String loaded;
    bool succeeds = true;
    QvPresetManager library (PresetKind::AmpPreset, "User", [&] (const juce::File& file)
    {
        loaded += file.getFileNameWithoutExtension();
        return succeeds;
    });
    library.addActionListener (this);

    EXPECT_TRUE (library.loadPreviousPreset());
    EXPECT_TRUE (library.loadNextPreset());
    EXPECT_TRUE (library.loadNextPreset());
    EXPECT_TRUE (library.loadPreviousPreset());
    EXPECT_EQ (loaded, "caba");
    EXPECT_EQ (takeMessages(), "0 0 0 0 ");

    succeeds = false;
    EXPECT_TRUE (library.loadNextPreset());
    EXPECT_EQ (library.getCurrentIndex(), 0);
    EXPECT_FALSE (library.loadPresetFile (library.getRecords()[2].file));
    EXPECT_EQ (takeMessages(), "");

    QvPresetManager empty (PresetKind::FxEcho, "User", [] (auto&) { return true; });
    EXPECT_FALSE (empty.loadNextPreset());
    EXPECT_FALSE (empty.loadPreviousPreset());
}

TEST_F (PresetLibrary, RemembersTheFolderThatTheUserChose)
{
    const auto own = getAppInfo().getMakerFolder().getChildFile ("My Riffs");
    write (own, "x.lumo");

    QvPresetManager library (PresetKind::Riff, "User");
    EXPECT_EQ (library.getLibraryFolder(), getAppInfo().getRiffFolder());
    EXPECT_TRUE (library.getRecords().empty());

    library.setLibraryFolder (own);
    EXPECT_EQ (namesOf (library.getRecords()), "x");
    EXPECT_EQ (namesOf (QvPresetManager (PresetKind::Riff, "User").getRecords()), "x");
}
