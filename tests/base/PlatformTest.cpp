#include "base/Platform.h"

#include <gtest/gtest.h>

#include <thread>

TEST (WorkCalls, NoneIsMissed)
{
    constexpr int numRounds = 20000;
    norx::platform::WorkCalls questions, answers;

    std::thread answerer ([&]
    {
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
