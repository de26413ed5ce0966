#pragma once
#include "base/QvAppInfo.h"

#include <gtest/gtest.h>

/** Runs the host tool on the built bundle; its files lie in a folder of the test's own. */
class Bundle : public testing::Test
{
protected:
    void SetUp() override { folder.createDirectory(); }
    void TearDown() override { folder.deleteRecursively(); }

    juce::File getFile (const char* name) const { return folder.getChildFile (name); }

    /** Fails the test when the tool fails; what it printed is in the message and returned. */
    juce::String run (juce::StringArray options)
    {
        options.insert (0, NORX_HOST);
        options.insert (1, NORX_BUNDLE);
        juce::ChildProcess host;
        EXPECT_TRUE (host.start (options));
        const auto text = host.readAllProcessOutput();
        host.waitForProcessToFinish (-1);
        EXPECT_EQ (host.getExitCode(), 0u) << text;
        EXPECT_FALSE (text.contains ("JUCE Assertion failure") || text.contains ("Leaked objects")) << text;
        return text;
    }

    // In this process's own home: temporary names of tests that start together can be the same.
    const juce::File folder = norx::getAppInfo().getMakerFolder().getSiblingFile ("bundle");
};
