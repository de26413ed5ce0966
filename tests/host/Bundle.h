#pragma once
#include "base/files/QvAppInfo.h"

#include <gtest/gtest.h>

/** One of the forms in which the plug-in is built. */
struct Format
{
    const char* name;
    const char* file;

    friend void PrintTo (const Format& format, std::ostream* stream) { *stream << format.name; }
};

inline constexpr Format formats[] = { { "VST3", NORX_VST3 }, { "VST2", NORX_VST2 } };

/** Runs the host tool on the built plug-in; its files lie in a folder of the test's own. */
class Bundle : public testing::Test
{
protected:
    void SetUp() override { folder.createDirectory(); }
    void TearDown() override { folder.deleteRecursively(); }

    juce::File getFile (const char* name) const { return folder.getChildFile (name); }

    /** Fails the test when the tool fails; what it printed is in the message and returned. */
    juce::String run (const Format& format, juce::StringArray options)
    {
        options.insert (0, juce::CharPointer_UTF8 (NORX_HOST));
        options.insert (1, juce::CharPointer_UTF8 (format.file));
        juce::ChildProcess host;
        EXPECT_TRUE (host.start (options));
        const auto text = host.readAllProcessOutput();
        host.waitForProcessToFinish (-1);
        EXPECT_EQ (host.getExitCode(), 0u) << text;
        EXPECT_FALSE (text.contains ("JUCE Assertion failure") || text.contains ("Leaked objects")) << text;
        return text;
    }

    const juce::File folder = norx::getAppInfo().getMakerFolder().getSiblingFile (
        juce::CharPointer_UTF8 ("Lieder f\xc3\xbcr \xc3\x84nnchen"));
};
