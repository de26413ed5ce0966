#include "base/files/ConfigStore.h"
#include "base/files/QvAppInfo.h"
#include "presets/QvPresetManager.h"
#include "support/ui/Messages.h"

#include <gtest/gtest.h>

using namespace norx;

namespace
{
/** An instrument that notes what it loads, and writes a header. */
struct Contents : PresetContents
{
    bool load (PresetKind, const juce::File& file) override
    {
        loaded += file.getFileNameWithoutExtension();
        if (succeeds)
            held = PresetRecord::fromFile (file);
        return succeeds;
    }

    bool save (PresetKind, const PresetRecord& record) override
    {
        return succeeds && record.file.replaceWithText ("<Preset Author='" + record.author + "'/>");
    }

    PresetRecord describe (PresetKind) const override { return held; }
    bool hasUnsavedChanges (PresetKind) const override { return false; }

    juce::String loaded;
    PresetRecord held;
    bool succeeds = true;
};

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

    ~PresetLibrary() override { getAppInfo().getMakerFolder().deleteRecursively(); }

    static juce::File write (const juce::File& folder, const juce::String& path, const juce::String& attributes = {})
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

    static juce::String namesIn (const QvPresetManager& library, const juce::File& folder)
    {
        return namesOf (library.findFolderNode (folder).second->records);
    }

    static PresetRecord recordOf (const juce::File& file, const juce::String& author)
    {
        PresetRecord record;
        record.file = file;
        record.author = author;
        return record;
    }

    juce::String takeMessages()
    {
        pumpMessages();
        return std::exchange (messages, {}).replace (presets.getFullPathName(), "").replaceCharacter ('\\', '/');
    }

    void actionListenerCallback (const juce::String& message) override { messages += message + " "; }

    /** Every file below the folder, with its author. */
    static juce::String filesIn (const juce::File& folder)
    {
        juce::StringArray files;
        for (const auto& file : folder.findChildFiles (juce::File::findFiles, true))
            files.add (file.getRelativePathFrom (folder).replaceCharacter ('\\', '/').replace (".norxstate", "") + "="
                       + PresetRecord::fromFile (file).author);
        files.sort (false);
        return files.joinIntoString (" ");
    }

    const juce::File presets = getAppInfo().getPresetFolder();
    const juce::File outside = getAppInfo().getMakerFolder().getChildFile ("Downloads");
    Contents contents;

    std::vector<std::pair<QvPresetManager::Question, std::function<void (int)>>> asked;
    const QvPresetManager::Ask ask = [this] (auto& question, auto answer) { asked.emplace_back (question, answer); };
    juce::String messages;
};
}

TEST_F (PresetLibrary, ListsEachFoldersFilesBeforeItsSubfolders)
{
    for (auto* path : { "b.norxstate", "A.NORXSTATE", "notes.txt", "Rocky/3.norxstate", "Rock/1.norxstate",
                        "Rock/Live/2.norxstate" })
        write (presets, path);

    QvPresetManager library (PresetKind::Global, contents, "User");
    EXPECT_EQ (namesOf (library.getRecords()), "A b 1 2 3");
    EXPECT_EQ (namesIn (library, presets), "A b");
    EXPECT_EQ (namesIn (library, presets.getChildFile ("Rock/Live")), "2");

    const auto [place, rocky] = library.findFolderNode (presets.getChildFile ("Rocky"));
    EXPECT_EQ (place, 1);
    ASSERT_NE (rocky, nullptr);
    EXPECT_EQ (rocky->name, "Rocky");

    for (auto* path : { "Roc", "Rock/Dead", "..", "../Presets" })
        EXPECT_EQ (library.findFolderNode (presets.getChildFile (path)).first, -1) << path;
}

TEST_F (PresetLibrary, ListsEachFolderOnceHoweverManyLinksLeadToIt)
{
    const auto rock = write (presets, "Rock/1.norxstate").getParentDirectory();
    const auto blues = write (outside, "Blues/2.norxstate").getParentDirectory();
    const auto slow = write (blues, "Slow/3.norxstate").getParentDirectory();
    write (outside, "1.norxstate");
    write (presets, "Zoo/4.norxstate");

    // clang-format off
    const std::pair<juce::File, const char*> links[]
    {
        { rock,                                        "All of it" },       // before the folder itself
        { presets,                                     "Rock/again" },
        { getAppInfo().getMakerFolder(),               "Disk" },            // the presets lie in it, too
        { blues,                                       "My blues" },
        { slow,                                        "Zoo/Slow blues" }
    };
    // clang-format on
    for (const auto& [folder, link] : links)
        if (! folder.createSymbolicLink (presets.getChildFile (link), true))
            GTEST_SKIP() << "Not every system allows it";

    const QvPresetManager library (PresetKind::Global, contents, "User");
    juce::StringArray paths;
    for (const auto& record : library.getRecords())
        paths.add (record.file.getRelativePathFrom (presets).replace (".norxstate", ""));
    EXPECT_EQ (paths.joinIntoString (" | "), "Disk/Downloads/1 | My blues/2 | My blues/Slow/3 | Rock/1 | Zoo/4");
    EXPECT_EQ (library.findFolderNode (presets.getChildFile ("All of it")).second, nullptr);

    // A song may have kept the other way.
    contents.held = PresetRecord::fromFile (presets.getChildFile ("All of it/1.norxstate"));
    EXPECT_EQ (library.describeHeld().file, rock.getChildFile ("1.norxstate"));
}

TEST_F (PresetLibrary, ReadsTheHeaderFieldsOfEachKind)
{
    const juce::String header = "Author='Ann' Category='Jazz' Rating='4.0' Key='C' Type='Lead' Tempo='90' BPM='80' "
                                "Quantize='1/8' Time-Signature='3/4' Chord='Am' Measures='8' Inst='Guitar' Lib='Neck' "
                                "Dist='Metal'";

    const auto describe = [] (const PresetRecord& record) {
        juce::String text;
        text << record.author << "," << record.category << "," << record.rating << "," << record.key << ","
             << record.type << "," << record.tempo << "," << record.quantize << "," << record.timeSignature << ","
             << record.chord << "," << record.measures << "," << record.instrument << "," << record.library << ","
             << record.distortion;
        return text;
    };

    // clang-format off
    const struct { PresetKind kind; const char* fileName; const char* expected; } cases[]
    {
        { PresetKind::Riff,         "x.tavu",      "Ann,Jazz,4,C,Lead,90,1/8,3/4,Am,8,Guitar,," },
        { PresetKind::ChordBank,    "x.chords",    "Ann,Jazz,4,C,,0,,,,0,,," },
        { PresetKind::StrumPattern, "x.strumseq",  "Ann,Jazz,4,,,80,1/8,3/4,,0,,," },
        { PresetKind::Global,       "x.norxstate", "Ann,Jazz,4,,Lead,0,,,,0,,Neck,Metal" },
        { PresetKind::AmpPreset,    "x.gamp",      "Ann,Jazz,4,,,0,,,,0,,," },
        { PresetKind::SampleTuning, "x.NORXNk",    "Ann,Jazz,4,,,0,,,,0,,," }
    };
    // clang-format on

    for (auto& [kind, fileName, expected] : cases)
    {
        write (getPresetLibraryFolder (kind), fileName, header);
        const QvPresetManager library (kind, contents, "User", "NORXNk");
        ASSERT_EQ (library.getRecords().size(), 1u) << fileName;
        EXPECT_EQ (describe (library.getRecords()[0]), expected) << fileName;
        EXPECT_GT (library.getRecords()[0].modifiedTime, 0);
    }

    write (presets, "x.norxstate", "Rating='-2'");
    presets.getChildFile ("y.norxstate").replaceWithText ("no preset");
    QvPresetManager library (PresetKind::Global, contents, "User");
    ASSERT_EQ (namesOf (library.getRecords()), "x y");
    EXPECT_EQ (library.getRecords()[0].rating, 0.0f);
    EXPECT_EQ (library.getRecords()[1].author, "");
}

TEST_F (PresetLibrary, TheCurrentFileStaysCurrentWhenTheListChanges)
{
    const auto b = write (presets, "b.norxstate", "Author='Ann' Dist='Metal'");
    QvPresetManager library (PresetKind::Global, contents, "User");
    library.addActionListener (this);

    EXPECT_EQ (library.getCurrent().name, "Preset");
    EXPECT_EQ (library.getCurrent().file, presets.getChildFile ("Preset.norxstate"));
    EXPECT_EQ (library.getCurrent().author, "User");

    library.selectPresetFile (presets.getChildFile ("none.norxstate"), true);
    EXPECT_EQ (library.getCurrentIndex(), -1);
    EXPECT_EQ (takeMessages(), "");

    library.selectPresetFile (b, true);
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

    QvPresetManager library (PresetKind::AmpPreset, contents, "User");
    library.addActionListener (this);

    EXPECT_TRUE (library.loadPreviousPreset());
    EXPECT_TRUE (library.loadNextPreset());
    EXPECT_TRUE (library.loadNextPreset());
    EXPECT_TRUE (library.loadPreviousPreset());
    EXPECT_EQ (contents.loaded, "caba");
    EXPECT_EQ (takeMessages(), "0 0 0 0 ");

    contents.succeeds = false;
    EXPECT_FALSE (library.loadNextPreset());
    EXPECT_EQ (contents.loaded, "caba"
                                "bca")
        << "each is tried once";
    EXPECT_EQ (library.getCurrentIndex(), 0);
    EXPECT_FALSE (library.loadPresetFile (library.getRecords()[2].file));
    EXPECT_EQ (takeMessages(), "");

    QvPresetManager empty (PresetKind::FxEcho, contents, "User");
    EXPECT_FALSE (empty.loadNextPreset());
    EXPECT_FALSE (empty.loadPreviousPreset());
}

TEST_F (PresetLibrary, RemembersTheFolderThatTheUserChose)
{
    const auto own = getAppInfo().getMakerFolder().getChildFile ("My Riffs");
    write (own, "x.lumo");

    QvPresetManager library (PresetKind::Riff, contents, "User");
    EXPECT_EQ (library.getLibraryFolder(), getAppInfo().getRiffFolder());
    EXPECT_TRUE (library.getRecords().empty());

    library.setLibraryFolder (own);
    EXPECT_EQ (namesOf (library.getRecords()), "x");
    EXPECT_EQ (namesOf (QvPresetManager (PresetKind::Riff, contents, "User").getRecords()), "x");
}

TEST_F (PresetLibrary, NoFileStaysCurrentThatTheInstrumentNoLongerHolds)
{
    const auto a = write (presets, "a.norxstate");
    // clang-format off
    const std::pair<const char*, std::function<void (QvPresetManager&)>> cases[]
    {
        { "Song",  [] (auto& library) { library.setCurrentName ("Song"); } },
        { "a",     [] (auto& library) { library.setCurrentName ("a"); } },
        { "found", [&] (auto& library) { library.loadPresetFile (write (outside, "found.norxstate")); } },
        { "sent",  [&] (auto& library)
                   {
                       EXPECT_TRUE (library.save (recordOf (outside.getChildFile ("sent.norxstate"), "Ann")));
                   } }
    };
    // clang-format on

    for (const auto& [name, change] : cases)
    {
        QvPresetManager library (PresetKind::Global, contents, "User");
        library.selectPresetFile (a, false);
        EXPECT_EQ (library.getCurrentIndex(), 0);

        change (library);
        EXPECT_EQ (library.getCurrent().name, name);
        EXPECT_EQ (library.getCurrentPresetRecord().file, juce::File()) << name;
        EXPECT_EQ (namesOf (library.getRecords()), "a");
    }
}

TEST_F (PresetLibrary, ReadsItsFolderAtFirstUseAndNoFileTwice)
{
    const auto lastWeek = juce::Time::getCurrentTime() - juce::RelativeTime::days (7);
    const auto rewrite = [&] (const char* author, juce::Time time) {
        write (presets, "a.norxstate", "Author='" + juce::String (author) + "'").setLastModificationTime (time);
        return QvPresetManager (PresetKind::Global, contents, "User").getRecords().at (0).author;
    };

    EXPECT_EQ (rewrite ("Ann", lastWeek), "Ann");
    EXPECT_EQ (rewrite ("Bob", lastWeek), "Ann") << "same time and size: it wasn't opened";
    EXPECT_EQ (rewrite ("Carl", lastWeek), "Carl");
    EXPECT_EQ (rewrite ("Dora", lastWeek + juce::RelativeTime::hours (1)), "Dora");

    QvPresetManager library (PresetKind::Global, contents, "User");
    library.loadPresetFile (presets.getChildFile ("a.norxstate"));
    write (presets, "0.norxstate");
    EXPECT_EQ (library.getCurrentIndex(), 1);
}

TEST_F (PresetLibrary, ListsAndSelectsWhatItSaves)
{
    QvPresetManager library (PresetKind::Global, contents, "User");
    library.addActionListener (this);

    // clang-format off
    const struct { const char* path; const char* author; const char* messages; } saves[]
    {
        { "b.norxstate",           "Ann", "1:/b.norxstate 0 " },        // the library's folder isn't there yet
        { "b.norxstate",           "Bob", "3:/b.norxstate 0 " },
        { "Rock/Live/c.norxstate", "Ann", "5:/Rock 0 " },
        { "Rock/a.norxstate",      "Ann", "1:/Rock/a.norxstate 0 " }
    };
    // clang-format on
    for (const auto& save : saves)
    {
        ASSERT_TRUE (library.save (recordOf (presets.getChildFile (save.path), save.author)));
        EXPECT_EQ (takeMessages(), save.messages);
        EXPECT_EQ (library.getCurrentPresetRecord().file, presets.getChildFile (save.path));
        EXPECT_EQ (library.getCurrentPresetRecord().author, save.author);
    }

    contents.succeeds = false;
    EXPECT_FALSE (library.save (recordOf (presets.getChildFile ("d.norxstate"), {})));
    EXPECT_EQ (takeMessages(), "");
    EXPECT_EQ (library.getCurrent().name, "a");
    EXPECT_EQ (namesOf (library.getRecords()), "b a c");
}

TEST_F (PresetLibrary, TakesDragsThatHoldOneOfItsFiles)
{
    const QvPresetManager library (PresetKind::Riff, contents, "User");
    const auto riff = write (outside, "a.TAVU").getFullPathName(), text = write (outside, "a.txt").getFullPathName();
    const auto folder = write (outside, "b.lumo/c").getParentDirectory().getFullPathName();

    EXPECT_TRUE (library.isInterestedInFiles (juce::StringArray { folder, riff }));
    EXPECT_FALSE (library.isInterestedInFiles (juce::StringArray { folder, text, riff + ".lumo", "", "a.lumo" }));
    EXPECT_FALSE (library.isInterestedInFiles (7));
}

TEST_F (PresetLibrary, AMoveReplacesOnlyWhatTheUserGivesUp)
{
    const auto rock = presets.getChildFile ("Rock");
    juce::StringArray paths { write (rock, "b.norxstate", "Author='old'").getFullPathName(), rock.getFullPathName() };
    write (rock, "c.norxstate", "Author='old'");
    for (const auto* path : { "a.norxstate", "b.norxstate", "c.norxstate" })
        paths.add (write (presets, path, "Author='new'").getFullPathName());
    paths.add (write (presets, "Pop/a.norxstate", "Author='twin'").getFullPathName());

    QvPresetManager library (PresetKind::Global, contents, "User");
    library.selectPresetFile (presets.getChildFile ("a.norxstate"), false);
    library.addActionListener (this);
    library.moveFilesToFolder (paths, rock, ask);
    EXPECT_EQ (filesIn (presets), "Pop/a=twin Rock/a=new Rock/b=old Rock/c=old b=new c=new");
    EXPECT_EQ (takeMessages(), "4:/Rock 4: ");
    EXPECT_EQ (library.getCurrentPresetRecord().file, rock.getChildFile ("a.norxstate"));

    ASSERT_EQ (asked.size(), 1u) << "each question is a window";
    EXPECT_TRUE (asked[0].first.message.endsWith ("b.norxstate (+1)"));
    asked[0].second (0);
    EXPECT_EQ (filesIn (presets), "Pop/a=twin Rock/a=new Rock/b=old Rock/c=old b=new c=new");
    asked[0].second (1);
    EXPECT_EQ (filesIn (presets), "Pop/a=twin Rock/a=new Rock/b=new Rock/c=new");
    EXPECT_EQ (namesIn (library, presets), "");

    asked.clear();
    library.moveFilesToFolder (paths, presets.getChildFile ("Gone"), ask);
    EXPECT_EQ (filesIn (presets), "Pop/a=twin Rock/a=new Rock/b=new Rock/c=new");
    ASSERT_EQ (asked.size(), 1u);
    EXPECT_EQ (asked[0].first.buttons.size(), 1) << "it says so";
    EXPECT_TRUE (asked[0].first.message.endsWith ("(+1)"));
}

TEST_F (PresetLibrary, KnowsWhetherSomebodyElseHasWrittenItsFile)
{
    const auto file = write (presets, "a.norxstate");
    // clang-format off
    const std::pair<bool, std::function<void (QvPresetManager&)>> cases[]
    {
        { true,  [&] (auto& library) { library.addFileToLibrary (write (presets, "a.norxstate", "Rating='3'")); } },
        { true,  [&] (auto& library) { EXPECT_TRUE (library.save (recordOf (file, "Ann"))); } },
        { false, [&] (auto&) { write (presets, "a.norxstate", "Author='Bob'"); } },
        { false, [&] (auto& library)
                 {
                     write (presets, "a.norxstate", "Author='Dan'");
                     library.addFileToLibrary (write (presets, "a.norxstate", "Author='Dan' Rating='3'"));
                 } },
        { false, [&] (auto& library)
                 {
                     const auto dropped = write (outside, "a.norxstate", "Author='Carl'").getFullPathName();
                     library.moveFilesToFolder ({ dropped }, presets, ask);
                     asked.at (0).second (1);
                 } }
    };
    // clang-format on
    for (const auto& [isUntouched, change] : cases)
    {
        QvPresetManager library (PresetKind::Global, contents, "User");
        ASSERT_TRUE (library.loadPresetFile (file));
        EXPECT_TRUE (library.isFileUntouched());
        change (library);
        EXPECT_EQ (library.isFileUntouched(), isUntouched);
    }
}

#if ! JUCE_WINDOWS
/** To some disks these names are one, as to this folder with a link. */
TEST_F (PresetLibrary, OfTwoNamesThatAreOneOnTheDiskOnlyTheFirstIsMoved)
{
    for (const bool isOneName : { true, false })
        for (const bool isTaken : { false, true })
        {
            const juce::StringArray paths { write (outside, "1/rock.norxstate", "Author='first'").getFullPathName(),
                                            write (outside, "2/Rock.norxstate", "Author='second'").getFullPathName() };
            presets.deleteRecursively();
            presets.createDirectory();
            const auto small = presets.getChildFile ("rock.norxstate"),
                       capital = presets.getChildFile ("Rock.norxstate");
            if (isTaken)
                write (presets, "rock.norxstate", "Author='old'");
            if (isOneName)
                small.createSymbolicLink (capital, false);
            else if (isTaken)
                write (presets, "Rock.norxstate", "Author='old'");

            QvPresetManager library (PresetKind::Global, contents, "User");
            library.moveFilesToFolder (paths, presets, ask);
            EXPECT_EQ (asked.size(), isTaken ? 1u : 0u);
            if (isTaken)
                std::exchange (asked, {})[0].second (1);

            EXPECT_EQ (PresetRecord::fromFile (small).author, "first");
            EXPECT_EQ (PresetRecord::fromFile (capital).author, isOneName ? "first" : "second");
            EXPECT_EQ (filesIn (outside), isOneName ? "2/Rock=second" : "");
        }
}
#endif

TEST_F (PresetLibrary, AnImportDoesWhatWasAnswered)
{
    for (const auto* path : { "Rock/a.norxstate", "Rock/c.norxstate", "Rock/.d", "Rock/Live/e.norxstate" })
        write (outside, path, "Author='new'");
    write (outside, "f.norxstate", "Author='new'");
    const auto sources = filesIn (outside);

    const juce::String copy = "Rock/.d=new Rock/Live/e=new Rock/a=new Rock/c=new";
    // clang-format off
    const struct { const char* source; juce::StringArray present; int buttons, answer; juce::String result; } cases[]
    {
        { "Rock", {},                                          0, 0, copy },
        { "Rock", { "Rock/a.norxstate" },                      3, 0, "Rock/a=old" },
        { "Rock", { "Rock/b.norxstate" },                      3, 1, copy },
        { "Rock", { "Rock/a.norxstate", "Rock/a1.norxstate" }, 3, 2, "Rock/a1=old Rock/a2=new Rock/a=old Rock/c=new" },
        { "Rock", { "Rock" },                                  2, 1, copy },
        { "f.norxstate", {},                                   0, 0, "f=new" },
        { "f.norxstate", { "f.norxstate" },                    2, 0, "f=old" },
        { "f.norxstate", { "f.norxstate" },                    2, 1, "f=new" },
        { "f.norxstate", { "f.norxstate/g" },                  1, 0, "f/g=old" }
    };
    // clang-format on
    for (const auto& c : cases)
    {
        presets.deleteRecursively();
        presets.createDirectory();
        for (const auto& path : c.present)
            write (presets, path, "Author='old'");

        QvPresetManager library (PresetKind::Global, contents, "User");
        library.getRecords();
        asked.clear();
        library.importFiles (outside.getChildFile (c.source).getFullPathName(), presets, ask);
        ASSERT_EQ (asked.empty() ? 0 : asked[0].first.buttons.size(), c.buttons) << c.result;
        if (! asked.empty())
            std::exchange (asked, {})[0].second (c.answer);

        EXPECT_EQ (filesIn (presets), c.result);
        EXPECT_EQ (filesIn (outside), sources);
        EXPECT_EQ (namesOf (library.getRecords()),
                   namesOf (QvPresetManager (PresetKind::Global, contents, "User").getRecords()));
    }
}

TEST_F (PresetLibrary, AnImportTakesEachFolderOnceAndNoLinkThatLeadsUpOrNowhere)
{
    const auto rock = outside.getChildFile ("Rock"), live = rock.getChildFile ("Live"),
               slow = rock.getChildFile ("Slow");
    const auto blues = outside.getChildFile ("Blues"), single = write (outside, "4.norxstate");
    write (live, "1.norxstate");
    write (blues, "2.norxstate");
    write (slow, "3.norxstate");

    // clang-format off
    const std::pair<juce::File, const char*> links[]
    {
        { blues,                         "Live/Blues" },
        { blues,                         "Slow/The same blues" },
        { live,                          "All live" },                  // before the folder itself
        { live,                          "Slow/Live" },
        { slow,                          "Live/Slow" },
        { rock,                          "Live/back" },
        { outside,                       "up" },
        { single,                        "Live/4.norxstate" },
        { outside.getChildFile ("gone"), "gone.norxstate" },
        { outside.getChildFile ("gone"), "Live/gone" }
    };
    // clang-format on
    for (const auto& [target, link] : links)
        if (! target.createSymbolicLink (rock.getChildFile (link), true))
            GTEST_SKIP() << "Not every system allows it";

    QvPresetManager library (PresetKind::Global, contents, "User");
    library.importFiles (rock.getFullPathName(), presets, ask);
    EXPECT_TRUE (asked.empty());
    EXPECT_EQ (filesIn (presets), "Rock/Live/1= Rock/Live/4= Rock/Live/Blues/2= Rock/Slow/3=");

    library.importFiles (rock.getFullPathName(), presets, ask);
    std::exchange (asked, {}).at (0).second (2);
    EXPECT_TRUE (asked.empty()) << "a merge has nothing to complain of either";
}

TEST_F (PresetLibrary, AnImportThatCantBeDoneLosesNothing)
{
    write (presets, "Rock/Live/a.norxstate", "Author='old'");
    const auto rock = presets.getChildFile ("Rock");
    QvPresetManager library (PresetKind::Global, contents, "User");

    for (const auto& folder : { presets, rock, rock.getChildFile ("Live") })
        library.importFiles (rock.getFullPathName(), folder, ask);
    EXPECT_TRUE (asked.empty()) << "a folder doesn't go onto or into itself";

    const auto source = write (outside, "Rock/b.norxstate").getParentDirectory();
    library.importFiles (source.getFullPathName(), presets, ask);
    source.deleteRecursively();
    std::exchange (asked, {}).at (0).second (1);
    EXPECT_EQ (asked.size(), 1u) << "it says so";
    EXPECT_EQ (filesIn (presets), "Rock/Live/a=old");
}
