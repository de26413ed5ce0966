#include "base/Language.h"
#include "base/Platform.h"
#include "base/files/ConfigStore.h"
#include "base/files/QvAppInfo.h"
#include "base/files/UserSettings.h"

#include <gtest/gtest.h>

#include <thread>

using namespace norx;

namespace
{
const juce::String product = "NORX";

/** Configuration files that are gone after the test. */
class Configuration : public testing::Test
{
protected:
    ~Configuration() override { getAppInfo().getMakerFolder().deleteRecursively(); }

    static juce::File write (const juce::String& values, const juce::String& section = "info")
    {
        const auto file = getConfigFile (section, product);
        file.create();
        file.replaceWithText ("<PROPERTIES>" + values + "</PROPERTIES>");
        return file;
    }

    static juce::String value (const juce::String& key, const juce::String& text)
    {
        return "<VALUE name=\"" + key + "\" val=\"" + text + "\"/>";
    }
};
}

TEST_F (Configuration, ReadsAndChangesOnlyFilesThatExist)
{
    EXPECT_EQ (getConfigValue ("info", product, "BufSize"), "FileNotFound");
    EXPECT_EQ (getSampleCacheFrames(), 4096);
    EXPECT_FALSE (setConfigValue ("info", product, "BufSize", "8192"));
    EXPECT_FALSE (getConfigFile ("info", product).exists());

    write (value ("Old", "kept"));
    EXPECT_EQ (getConfigValue ("info", product, "BufSize"), "KeyNotFound");
    EXPECT_TRUE (setConfigValue ("info", product, "BufSize", "100"));
    EXPECT_EQ (getSampleCacheFrames(), 2400);
    EXPECT_TRUE (setConfigValue ("info", product, "BufSize", "8192"));
    EXPECT_EQ (getSampleCacheFrames(), 8192);
    EXPECT_EQ (getConfigValue ("info", product, "Old"), "kept");
    EXPECT_EQ (getConfigValue ("info", product, "old"), "KeyNotFound") << "letter case counts";

    EXPECT_EQ (getConfigFile ("inst", product + "_ext2"),
               getAppInfo().getProductFolder().getChildFile ("Configs").getChildFile (product + "_ext2_inst.xml"));
}

TEST_F (Configuration, LeavesADamagedFileAsItIs)
{
    const auto file = write (value ("Language", "English"));
    const auto complete = file.loadFileAsString();

    const auto endless = complete.dropLastCharacters (13) + juce::String::repeatedString ("<a>", 300000);

    for (auto& damaged :
         { complete.dropLastCharacters (20), juce::String(), juce::String ("no settings at all"), endless })
    {
        file.replaceWithText (damaged);
        EXPECT_EQ (getConfigValue ("info", product, "Language"), "FileNotFound");
        EXPECT_FALSE (setConfigValue ("info", product, "Language", "French"));
        EXPECT_EQ (file.loadFileAsString(), damaged);
        EXPECT_EQ (UserSettings::load().riffPanelWidth, 1280);
    }
}

TEST_F (Configuration, LosesNothingWhenSeveralWriteAtOnce)
{
    write ({});
    constexpr int numWriters = 4, numKeys = 25;
    std::vector<std::thread> writers;

    for (int writer = 0; writer < numWriters; ++writer)
        writers.emplace_back ([writer] {
            for (int key = 0; key < numKeys; ++key)
                setConfigValue ("info", product, "key" + juce::String (writer * numKeys + key), juce::String (key));
        });

    for (auto& writer : writers)
        writer.join();

    for (int key = 0; key < numWriters * numKeys; ++key)
        ASSERT_EQ (getConfigValue ("info", product, "key" + juce::String (key)), juce::String (key % numKeys));
}

TEST_F (Configuration, KeepsUserSettingsInTheirRanges)
{
    const auto load = [] (const juce::String& key, const juce::String& text) {
        write (value (key, text));
        return UserSettings::load();
    };

    EXPECT_EQ (load ("riffPianoHeight", "100").riffPianoRollHeight, 308);
    EXPECT_EQ (load ("riffPanelWidth", "5000").riffPanelWidth, 1280);
    EXPECT_EQ (load ("riffPanelWidth", "1600").riffPanelWidth, 1600);
    EXPECT_EQ (load ("riffRightPanelIndex", "7").riffRightPanelIndex, 2);
    EXPECT_EQ (load ("riffRightPanelIndex", "-3").riffRightPanelIndex, 0);
    EXPECT_EQ (load ("midiGuitarChannel3", "17").midiGuitarChannels[3], 2);
    EXPECT_EQ (load ("midiGuitarChannel3", "16").midiGuitarChannels[3], 15);
    EXPECT_EQ (load ("riffDoesExportStrF", "false").riffExportMode, 0);
    EXPECT_EQ (load ("riffExportMode", "Channel").riffExportMode, 2);
    EXPECT_EQ (load ("riffExportMode", "?").riffExportMode, 1);
    EXPECT_TRUE (load ("DlgAlwaysOnTop", "TRUE").alwaysOnTop);
    EXPECT_FALSE (load ("riffFullsize", "TRUE").riffFullSize);
    EXPECT_TRUE (load ("AnimationEnabled", "false").animationDisabled);
    EXPECT_TRUE (load ("riffAutoBackToStart", "false").riffStayAtCurrent);
    EXPECT_TRUE (load ("midiExportMode", "channel").perStringChannels);
    EXPECT_EQ (load ("ScalingFactor", "150").scalingIndex, 4);
    EXPECT_EQ (load ("KBSkin", "Dark Keys").keyboardSkin, 2);
}

TEST_F (Configuration, WritesBackOnlyTheLayoutThatChanged)
{
    write (value ("riffPanelWidth", "1600"));
    const auto loaded = UserSettings::load();
    auto settings = loaded;

    write (value ("riffPanelWidth", "2000"));       // another instance, meanwhile
    settings.riffTopPanelVisible = false;
    settings.riffStringView = true;
    settings.riffTabHeight = 400;
    settings.midiOut = true;                        // written by the page that changes it, not here
    settings.saveRiffLayout (loaded);

    const auto stored = UserSettings::load();
    EXPECT_EQ (stored.riffPanelWidth, 2000);
    EXPECT_FALSE (stored.riffTopPanelVisible);
    EXPECT_TRUE (stored.riffStringView);
    EXPECT_EQ (stored.riffTabHeight, 400);
    EXPECT_FALSE (stored.midiOut);
}

TEST_F (Configuration, SwitchesTheLanguage)
{
    write (value ("Language", ""));
    const auto folder = getAppInfo().getLocalisationFolder();
    folder.createDirectory();
    folder.getChildFile ("Translation_CN.txt").replaceWithText (juce::String::fromUTF8 ("\"SusC\" = \"延音\"\n"));

    setLanguageByName ("Chinese");
    EXPECT_EQ (getLanguage(), 1);
    EXPECT_EQ (getConfigValue ("info", product, "Language"), "Chinese");
    EXPECT_EQ (TRANS ("susc"), juce::String::fromUTF8 ("延音"));

    write (value ("Language", "untouched"));
    setLanguage (1);
    EXPECT_EQ (getConfigValue ("info", product, "Language"), "untouched");

    setLanguageByName ("Klingon");
    EXPECT_EQ (getLanguage(), 0);
    EXPECT_EQ (TRANS ("SusC"), "SusC") << "there is no English file here";

    folder.getChildFile ("Translation_EN.txt").replaceWithText ("\"SusC\" = \"Sustain\"\n");
    setLanguageByName ("English");
    EXPECT_EQ (TRANS ("SusC"), "Sustain") << "the setup has installed it since";
    juce::LocalisedStrings::setCurrentMappings (nullptr);
}

TEST (StoredPaths, ReadBothSeparators)
{
    const auto folder = juce::File::getSpecialLocation (juce::File::tempDirectory);
    const auto file = folder.getChildFile ("a").getChildFile ("b.wav");

    EXPECT_EQ (platform::fileFromStoredPath (file.getFullPathName().replaceCharacter ('/', '\\')), file);
    EXPECT_EQ (platform::fileFromStoredPath (file.getFullPathName()), file);
    EXPECT_EQ (platform::fileFromStoredPath ("a\\b.wav"), juce::File());
    EXPECT_EQ (platform::fileFromStoredPath ({}), juce::File());
}

TEST (AppInfo, NamesLibrariesByType)
{
    EXPECT_EQ (getAppInfo().getLibraryName ((int) LibraryType::Finger), "NORXFg");
    EXPECT_EQ (getAppInfo().getLibraryName (4), "Error");
    EXPECT_EQ (getAppInfo().getLibraryName (-1), "Error");
    EXPECT_EQ (getAppInfo().getCustomLibraryName(), "NORXCm");
}
