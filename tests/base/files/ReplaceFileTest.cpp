#include "base/files/ReplaceFile.h"

#include <gtest/gtest.h>

#if JUCE_LINUX
#include <csignal>
#include <sys/resource.h>
#endif

namespace norx
{

struct ReplaceFileTest : testing::Test
{
    ReplaceFileTest()
    {
        folder.createDirectory();
        file.replaceWithText ("old");
    }

    ~ReplaceFileTest() override { folder.deleteRecursively(); }

    void expectOnly (const juce::String& contents) const
    {
        EXPECT_EQ (file.loadFileAsString(), contents);
        EXPECT_EQ (folder.getNumberOfChildFiles (juce::File::findFilesAndDirectories), 1);
    }

    const juce::File folder = juce::File::createTempFile ({}), file = folder.getChildFile ("song.xml");
};

TEST_F (ReplaceFileTest, TheOldFileStaysUntilTheNewOneIsComplete)
{
    EXPECT_TRUE (replaceFile (file, [this] (juce::OutputStream& out) {
        out << "?ew";
        out.flush();
        EXPECT_EQ (file.loadFileAsString(), "old");
        return out.setPosition (0) && out.writeByte ('n');
    }));
    expectOnly ("new");

    EXPECT_TRUE (replaceFile (file, nullptr, 0));
    expectOnly ("");

    file.deleteFile();
    const auto format = juce::XmlElement::TextFormat().singleLine().withoutHeader();
    EXPECT_TRUE (replaceFile (file, juce::XmlElement ("Song"), format));
    expectOnly ("<Song/>");
}

TEST_F (ReplaceFileTest, AFailureLeavesEverythingAsItWas)
{
    EXPECT_FALSE (replaceFile (file, [] (juce::OutputStream& out) {
        out << "half";
        return false;
    }));
    for (const auto& target : { folder, folder.getChildFile ("missing").getChildFile ("song.xml"), juce::File() })
        EXPECT_FALSE (replaceFile (target, "new", 3)) << target.getFullPathName();
    expectOnly ("old");
}

#if JUCE_LINUX
TEST_F (ReplaceFileTest, NoticesAFullDiskThatTheWriterIgnores)
{
    rlimit usual;
    getrlimit (RLIMIT_FSIZE, &usual);
    const rlimit full { 100, usual.rlim_max };

    for (const auto size : { 101, 20000, 100000 })       // lost when flushed, or when written
    {
        const auto handler = std::signal (SIGXFSZ, SIG_IGN);
        setrlimit (RLIMIT_FSIZE, &full);
        const auto replaced = replaceFile (file, [size] (juce::OutputStream& out) {
            out << juce::String::repeatedString ("x", size);
            return true;
        });
        setrlimit (RLIMIT_FSIZE, &usual);
        std::signal (SIGXFSZ, handler);

        EXPECT_FALSE (replaced) << size;
        expectOnly ("old");
    }
}

TEST_F (ReplaceFileTest, ALinkStaysALink)
{
    const auto link = folder.getChildFile ("link"), second = folder.getChildFile ("second");
    ASSERT_TRUE (juce::File::createSymbolicLink (link, "song.xml", false) && link.createSymbolicLink (second, false));
    EXPECT_TRUE (replaceFile (second, "new", 3));
    EXPECT_TRUE (link.isSymbolicLink() && second.isSymbolicLink());
    EXPECT_EQ (file.loadFileAsString(), "new");
}
#endif

}
