/*
 * Checks that the smoother jumps to its first target but glides to the next, and that the
 * oscillator gives 0 before its setup.
 */
#include "dsp/LevelSmoother.h"
#include "dsp/SineOscillator.h"

#include <gtest/gtest.h>

namespace norx
{

TEST (Movements, GlideAndSwing)
{
    LevelSmoother smoother;
    smoother.setTarget (1.0f);
    EXPECT_EQ (smoother.next(), 1.0f);
    EXPECT_TRUE (smoother.isSettled());
    smoother.setTarget (2.0f);
    for (int i = 0; i < 1500; ++i)
        smoother.next();
    EXPECT_NEAR (smoother.next(), 2.0f, 0.01f);

    SineOscillator sine;
    EXPECT_EQ (sine.next(), 0.0f);
    EXPECT_EQ (sine.next(), 0.0f);
    sine.setSampleRate (48000.0);
    sine.setFrequency (12000.0);

    // 48000 / 12000 makes four samples a cycle; a thousand cycles would reveal phase drift.
    for (int round = 0; round < 1000; ++round)
        for (const auto expected : { 0.0f, 1.0f, 0.0f, -1.0f })
            ASSERT_NEAR (sine.next(), expected, 1.0e-5f);
}

}
