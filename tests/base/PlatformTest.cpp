#include "base/Platform.h"

#include <gtest/gtest.h>

#include <cerrno>
#include <thread>

TEST (WorkCalls, NoneIsMissed)
{
    constexpr int numRounds = 20000;
    norx::platform::WorkCalls questions, answers;

    std::thread answerer ([&] {
        for (int i = 0; i < numRounds; ++i)
        {
            questions.sleepWhileCountIs (i);
            answers.callOne();
        }
    });

    for (int i = 0; i < numRounds; ++i)
    {
        questions.callOne();
        answers.sleepWhileCountIs (i);      // for ever, should a call get lost
    }
    answerer.join();
    EXPECT_EQ (answers.getCount(), numRounds);
}

TEST (FolderLock, KeepsOthersWaitingButNotForEver)
{
    const auto folder = juce::File::getSpecialLocation (juce::File::tempDirectory);
    const norx::platform::FolderLock held (folder);

    const auto before = juce::Time::getMillisecondCounterHiRes();
    std::thread ([&] { const norx::platform::FolderLock second (folder); }).join();
    EXPECT_GT (juce::Time::getMillisecondCounterHiRes() - before, 1000.0);
}

#if JUCE_LINUX
/** Otherwise the second time closes what another thread has just opened, such as the recorded guitar. */
TEST (ChildProcess, ClosesItsPipeOnce)
{
    auto program = std::make_unique<juce::ChildProcess>();
    ASSERT_TRUE (program->start ("echo sound"));
    EXPECT_EQ (program->readAllProcessOutput().trim(), "sound");
    errno = 0;
    program = nullptr;
    EXPECT_EQ (errno, 0);
}
#endif
