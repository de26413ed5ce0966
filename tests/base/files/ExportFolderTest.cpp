#include "base/files/ExportFolder.h"
#include "base/files/ReplaceFile.h"

#include <gtest/gtest.h>

namespace norx
{

struct ExportFolderTest : testing::Test
{
    ExportFolderTest() { parent.createDirectory(); }
    ~ExportFolderTest() override { parent.deleteRecursively(); }

    static juce::File write (ExportFolder& folder, const juce::String& name)
    {
        const auto file = folder.makeRoomFor (name);
        EXPECT_TRUE (replaceFile (file, "new", 3)) << name;
        return file;
    }

    const juce::File parent = juce::File::getSpecialLocation (juce::File::userDocumentsDirectory).getChildFile ("Temp");
    const juce::File usual = parent.getChildFile ("NORX");
};

TEST_F (ExportFolderTest, KeepsEveryNameInsideAndDeletesOnlyWhatItWasTold)
{
    {
        ExportFolder folder (parent);
        for (const auto* name : { "~Intro.mid", "...mid", "Blues in C#.mid" })
        {
            const auto file = write (folder, name);
            EXPECT_EQ (file.getFullPathName(), usual.getFullPathName() + juce::File::getSeparatorString() + name);
            folder.deleteAtEnd (file);
        }
        write (folder, "Take.wav");
    }
    EXPECT_EQ (parent.findChildFiles (juce::File::findFiles, true), juce::Array { usual.getChildFile ("Take.wav") });
}

TEST_F (ExportFolderTest, GoesElsewhereWhenItsPlaceIsTaken)
{
    usual.replaceWithText ("not a folder");
    {
        ExportFolder folder (parent);
        folder.deleteAtEnd (write (folder, "Riff.mid"));
    }
    EXPECT_EQ (parent.findChildFiles (juce::File::findFilesAndDirectories, true), juce::Array { usual });
}

#if JUCE_LINUX
TEST_F (ExportFolderTest, FollowsNoLink)
{
    const auto own = parent.getChildFile ("own/Riff.mid");
    ASSERT_TRUE (own.create() && own.replaceWithText ("old"));
    ExportFolder folder (parent);

    ASSERT_TRUE (own.getParentDirectory().createSymbolicLink (usual, false));
    write (folder, "Riff.mid");

    ASSERT_TRUE (usual.deleteFile() && usual.createDirectory());
    ASSERT_TRUE (own.createSymbolicLink (usual.getChildFile ("Riff.mid"), false));
    write (folder, "Riff.mid");

    EXPECT_EQ (own.loadFileAsString(), "old");
}
#endif

}
