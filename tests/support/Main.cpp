#include "base/Program.h"
#include "support/XErrors.h"

#include <gtest/gtest.h>
#include <juce_gui_basics/juce_gui_basics.h>

#include <random>

/** Runs the tests of one room, each run in a home folder of its own that is gone afterwards. */
int main (int argc, char** argv)
{
    testing::InitGoogleTest (&argc, argv);

#if JUCE_LINUX
    if (const auto filter = GTEST_FLAG_GET (filter); ! norx::program::hasDisplay())     // these need with-display.sh
        GTEST_FLAG_SET (filter, filter + (filter.find ('-') == filter.npos ? "-" : ":") + "*OnScreen.*");

    norx::program::stayOffOthersScreens();
    const norx::IgnoredXErrors xErrors;
#endif

    // Programs that start in the same millisecond draw the same numbers from the framework.
    std::random_device random;
    const auto home =
        juce::File::getSpecialLocation (juce::File::tempDirectory)
            .getChildFile ("norx-test-" + juce::String::toHexString ((juce::int64) random() << 32 | random()));
    home.createDirectory();
    auto variable = ("HOME=" + home.getFullPathName()).toStdString();
    auto temporary = ("TMPDIR=" + home.getFullPathName()).toStdString(); // exports have the same names in all tests
    putenv (variable.data()); // cmake/wine.sh makes Windows' folders follow it
    putenv (temporary.data());

    int result = 0;
    {
        juce::ScopedJuceInitialiser_GUI framework; // this thread is the message thread
        result = RUN_ALL_TESTS();
    }
    home.deleteRecursively();
    return result;
}
