/*
 * Runs the installer and checks the folders, settings, presets and language files it leaves. The
 * fixture installs before each test and deletes the maker's folder after it, so a test begins with
 * a finished installation. Many then change something, install again, and look at what was kept,
 * brought back or corrected. The last one compares the language files with the keys that are
 * gathered from the tables and the source text.
 */
#include "Installer.h"

#include "base/ArticulationTables.h"
#include "base/Language.h"
#include "base/SharedTables.h"
#include "base/files/ConfigStore.h"
#include "base/files/QvAppInfo.h"
#include "base/files/UserSettings.h"

#include <gtest/gtest.h>

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wmaybe-uninitialized"      // the compiler's own header, in a sanitizer's build
#include <regex>
#pragma GCC diagnostic pop
#include <set>

using namespace norx;

namespace
{
const juce::String product = "NORX";

class InstalledFolder : public testing::Test
{
protected:
    InstalledFolder() { install(); }
    ~InstalledFolder() override { getAppInfo().getMakerFolder().deleteRecursively(); }

    // Gives the number of files that this run put in place, which is 0 when there was nothing to
    // add. A failure is reported with EXPECT, since ASSERT can't be used in a function that
    // returns a value.
    static int install()
    {
        Installer installer;
        EXPECT_EQ (installer.run().getErrorMessage(), "");
        return installer.getNumInstalled();
    }
};

/** What the code looks up: captions from the shared tables, and every key written out in a source file. */
std::set<juce::String> collectKeys()
{
    std::set<juce::String> keys;
    // Tables may hold empty keys, and a match leaves groups empty; neither is a text to look up.
    // The set drops what occurs twice.
    const auto add = [&] (const char* key) {
        if (*key != 0)
            keys.insert (key);
    };

    for (auto& name : articulationNames)
        add (name.key);
    for (auto& name : fxNoiseNames)
        add (name.key);
    for (auto& name : legatoNames)
        add (name.key);
    for (auto* key : assignmentModeKeys)
        add (key);
    for (auto* key : noteLabelKeys)
        add (key);
    for (auto* key : toolKeys)
        add (key);
    for (auto* key : keySwitchCaptions)
        add (key);
    for (auto* key : strumKeySwitchCaptions)
        add (key);

    // Three forms count: TRANS ("..."), translate ("..."), and any literal that begins with two
    // underscores, wherever it stands. The first two need the space before the bracket. The raw
    // string has a delimiter of its own because the pattern contains a bracket followed by a
    // quote.
    const std::regex written (R"re(TRANS \("([^"]+)"\)|translate \("([^"]+)"\)|"(__[A-Za-z0-9_/]+)")re");
    const auto source = juce::File (juce::CharPointer_UTF8 (NORX_SOURCE));

    for (auto& file : source.findChildFiles (juce::File::findFiles, true, "*.cpp;*.h"))
    {
        // The iterator refers to this string while it searches, so the text can't be a temporary.
        const auto text = file.loadFileAsString().toStdString();

        // Group 0 is the whole match, so the loop starts at 1. One of the three groups holds the
        // key, and add() skips the others.
        for (std::sregex_iterator match (text.begin(), text.end(), written), end; match != end; ++match)
            for (size_t group = 1; group < match->size(); ++group)
                add ((*match)[group].str().c_str());
    }

    return keys;
}
}

TEST_F (InstalledFolder, HasEveryFolderAndSetting)
{
    const auto& info = getAppInfo();

    for (auto& folder :
         { info.getPresetFolder(), info.getTuneFolder(), info.getRiffFolder(), info.getStrumPatternFolder(),
           info.getChordBankFolder(), info.getTabFolder(), info.getMakerFolder().getChildFile ("FX/EQ") })
        EXPECT_TRUE (folder.isDirectory()) << folder.getFullPathName();

    EXPECT_EQ (getConfigValue ("inst", product, "InstDir"),
               info.getProductFolder().getChildFile ("Library").getFullPathName());
    EXPECT_EQ (getConfigValue ("info", product, "BufSize"), "4096");

    for (auto& key : UserSettings::getKeys())
        EXPECT_NE (getConfigValue ("info", product, key), "KeyNotFound") << key;

    // The file says the same as having no file.
    const auto stored = UserSettings::load();
    // The first load had the file to read; the second has to get the same values without it.
    getConfigFile ("info", product).deleteFile();
    const auto built = UserSettings::load();
    EXPECT_EQ (stored.keyboardSkin, built.keyboardSkin);
    EXPECT_EQ (stored.scalingIndex, built.scalingIndex);
    EXPECT_EQ (stored.riffExportMode, built.riffExportMode);
    EXPECT_EQ (stored.riffNoteDisplay, built.riffNoteDisplay);
    EXPECT_EQ (stored.midiGuitarChannels, built.midiGuitarChannels);
}

TEST_F (InstalledFolder, KeepsWhatTheUserChanged)
{
    // The fixture has installed already, so a second run finds nothing to do.
    EXPECT_EQ (install(), 0);

    const auto english = getAppInfo().getLocalisationFolder().getChildFile (languages[0].file);
    const auto french = getAppInfo().getLocalisationFolder().getChildFile (languages[2].file);
    english.replaceWithText ("\"SusC\" = \"Mine\"");
    french.deleteFile();
    setConfigValue ("info", product, "BufSize", "8192");

    // Only the deleted French file comes back. The edited English one is neither replaced nor
    // counted, and the changed buffer size stays.
    EXPECT_EQ (install(), 1);
    EXPECT_TRUE (french.existsAsFile());
    EXPECT_EQ (english.loadFileAsString(), "\"SusC\" = \"Mine\"");
    EXPECT_EQ (getConfigValue ("info", product, "BufSize"), "8192");
}

TEST_F (InstalledFolder, LetsGoOfPresetsThatTheUserThrewAway)
{
    const auto sound = getAppInfo().getPresetFolder().getChildFile ("Default.norxstate");
    const auto renamed = sound.getSiblingFile ("My start.norxstate");
    // Renaming is enough: the preset is gone under its old name, and the installer must not bring
    // it back beside the renamed one.
    ASSERT_TRUE (sound.moveFileTo (renamed));

    EXPECT_EQ (install(), 0);
    EXPECT_FALSE (sound.exists());

    // Also when the next version brings another one of that name.
    const auto record = getAppInfo().getConfigFolder().getChildFile ("installed.txt");
    // Changes what the installer noted about this preset: the text before the first space becomes
    // 1234, the rest of the line stays. Even with a record that no longer fits the preset, the
    // file has to stay away.
    auto lines = juce::StringArray::fromLines (record.loadFileAsString());
    for (auto& line : lines)
        if (line.endsWith ("Default.norxstate"))
            line = "1234 " + line.fromFirstOccurrenceOf (" ", false, false);
    record.replaceWithText (lines.joinIntoString ("\n"));
    EXPECT_EQ (install(), 0);
    EXPECT_FALSE (sound.exists());
}

TEST_F (InstalledFolder, KnowsWhereTheRecordedGuitarIs)
{
    const auto ours = getAppInfo().getProductFolder().getChildFile ("Library");
    const auto documents = getAppInfo().getMakerFolder().getParentDirectory();
    const auto earlier = documents.getSiblingFile ("Documents before").getChildFile ("Vantrel/NORX/Library");
    const auto onADisk = juce::File::getSpecialLocation (juce::File::tempDirectory).getChildFile ("Disk/Guitar");

    // Nothing is created at either place before this loop. The path below the former documents
    // folder must give way to the present library folder, while the one on another disk is kept as
    // it was stored.
    for (const auto& [stored, expected] : { std::pair (earlier, ours), std::pair (onADisk, onADisk) })
    {
        setConfigValue ("inst", product, "InstDir", stored.getFullPathName());
        install();
        EXPECT_EQ (getLibraryFolder(), expected);
    }

    ASSERT_TRUE (earlier.getChildFile ("NORXNk_DBConfig.cf").create().wasOk()); // it still lies there
    // The same path as in the first case, but now a library file lies there, so the setting has to
    // stay.
    setConfigValue ("inst", product, "InstDir", earlier.getFullPathName());
    install();
    EXPECT_EQ (getLibraryFolder(), earlier);
}

TEST_F (InstalledFolder, FollowsARenamedDocumentsFolder)
{
    const auto& info = getAppInfo();
    const auto mine = info.getTabFolder().getChildFile ("Mine");
    ASSERT_TRUE (mine.createDirectory().wasOk());
    const auto documents = info.getMakerFolder().getParentDirectory();
    const auto before = documents.getSiblingFile ("Documents before");

    for (const auto& [key, folder] : { std::pair ("TabPath", mine), std::pair ("RiffPath", info.getRiffFolder()) })
    {
        // Moves the path to the former documents folder: Documents/A/Mine becomes Documents
        // before/A/Mine. Installing has to turn it back, for the user's own folder as for one of
        // the installer's.
        const auto stored = before.getChildFile (folder.getRelativePathFrom (documents));
        setConfigValue ("info", product, key, stored.getFullPathName());
        install();
        EXPECT_EQ (getConfigValue ("info", product, key), folder.getFullPathName());
    }
}

TEST_F (InstalledFolder, IsRepaired)
{
    const auto settings = getConfigFile ("info", product), aside = settings.withFileExtension ("damaged");

    // The first text is no XML at all. The second opens 300000 elements and closes none, which
    // would take a parser that calls itself for each level very deep.
    for (const auto& damaged : { juce::String ("half a fi"), juce::String::repeatedString ("<PROPERTIES>", 300000) })
    {
        settings.replaceWithText (damaged);
        install();
        EXPECT_EQ (getConfigValue ("info", product, "BufSize"), "4096");
        // The damaged file is set aside unchanged, so what the user had in it isn't lost. It is
        // deleted afterwards so that the next round has to make its own.
        EXPECT_EQ (aside.loadFileAsString(), damaged);
        aside.deleteFile();
    }
}

TEST_F (InstalledFolder, AnnouncesTheCommonLibraryOnceItIsThere)
{
    EXPECT_EQ (getConfigValue ("info", product, "HasCmInst"), "0");
    // An empty file will do here: that it exists is what turns the setting from 0 to 1.
    getAppInfo().getProductFolder().getChildFile ("Library/NORXCm_DBConfig.cf").create();
    install();
    EXPECT_EQ (getConfigValue ("info", product, "HasCmInst"), "1");
}

TEST_F (InstalledFolder, TranslatesEveryKeyThatTheCodeAsksFor)
{
    const auto keys = collectKeys();
    // With a wrong source folder the search would find no files, and the loops below would prove
    // less than they seem to.
    ASSERT_GT (keys.size(), 100u);

    for (const auto& language : languages)
    {
        const auto* name = language.file;
        // The second argument makes the lookup ignore the case of the keys.
        const juce::LocalisedStrings texts (getAppInfo().getLocalisationFolder().getChildFile (name), true);

        for (auto& key : keys)
            EXPECT_TRUE (texts.getMappings().containsKey (key)) << name << " lacks " << key;

        // The first language sets the measure. An equal number of texts also shows up entries that
        // one language has too many or too few, even if no collected key asks for them.
        const auto english = getAppInfo().getLocalisationFolder().getChildFile (languages[0].file);
        EXPECT_EQ (texts.getMappings().size(), juce::LocalisedStrings (english, true).getMappings().size()) << name;
    }
}
