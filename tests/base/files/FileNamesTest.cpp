#ifdef __linux__
#include <gtest/gtest.h>
#include <juce_core/juce_core.h>

#include <fstream>

namespace norx
{

TEST (FileNames, ThoseInOtherEncodingsAreTextLikeAnyOtherAndFindTheirFiles)
{
    const auto folder = juce::File::createTempFile ({});
    ASSERT_TRUE (folder.createDirectory());

    struct Name
    {
        std::string bytes;
        int numCharacters;
    };

    for (const auto& [bytes, numCharacters] : {
             Name { "Mot\xf6rhead", 9 },                        // Latin-1
             { "Caf\xe9", 4 },
             { "5 \x80 and a riff that costs more", 30 },
             { "\xaf\x91\xe3\xef\xae", 5 },                     // a russian one
             { "\xc1\xa1\xe0\x80\x80\xff", 6 },                 // of random bytes
             { "Gr\xc3\xb6\xc3\x9f" "e \xe5\xbc\xa6 \xf0\x9f\x8e\xb8", 9 } }) // UTF-8
    {
        std::ofstream (folder.getFullPathName().toStdString() + "/" + bytes) << "a riff";
        const auto found = folder.findChildFiles (juce::File::findFiles, false);
        ASSERT_EQ (found.size(), 1) << bytes;
        const auto name = found[0].getFileName();

        EXPECT_EQ (name.toStdString(), bytes);
        EXPECT_EQ (name.length(), numCharacters) << bytes;
        EXPECT_EQ (name.substring (0, 3) + name.substring (3, 100), name) << bytes;
        EXPECT_EQ (juce::StringArray::fromTokens (name, "/ ", {}).joinIntoString (" "), name) << bytes;
        EXPECT_EQ (juce::URL (found[0]).getLocalFile(), found[0]) << bytes;
        EXPECT_EQ (found[0].loadFileAsString(), "a riff") << bytes;
        EXPECT_TRUE (found[0].deleteFile()) << bytes;
    }

    EXPECT_TRUE (folder.deleteFile());
}

}
#endif
