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

    juce::Array<juce::File> findAll (int what) const { return parent.findChildFiles (what, true); }

    const juce::File parent = juce::File::getSpecialLocation (juce::File::userDocumentsDirectory).getChildFile ("Temp");
};

TEST_F (ExportFolderTest, KeepsEveryNameInsideAndDeletesOnlyWhatItWasTold)
{
    juce::File kept;
    {
        ExportFolder folder (parent);
        for (const auto* name : { "~Intro.mid", "...mid", "Blues in C#.mid" })
        {
            const auto file = write (folder, name);
            EXPECT_EQ (file.getFileName(), name);
            EXPECT_EQ (file.getParentDirectory().getParentDirectory(), parent);
            folder.deleteAtEnd (file);
        }
        kept = write (folder, "Take.wav");
    }
    EXPECT_EQ (findAll (juce::File::findFiles), juce::Array { kept });
    EXPECT_EQ (findAll (juce::File::findDirectories), juce::Array { kept.getParentDirectory() });
}

TEST_F (ExportFolderTest, KeepsAFileThatIsBeingDraggedWhenTheNextHasItsName)
{
    ExportFolder folder (parent), ofAnotherGuitar (parent);
    const auto first = write (folder, "Riff.mid");
    EXPECT_NE (write (folder, "Riff.mid"), first);
    EXPECT_NE (write (ofAnotherGuitar, "Riff.mid"), first);
}

}
