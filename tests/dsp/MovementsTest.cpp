#include "dsp/OnePoleSmoother.h"
#include "dsp/SineOscillator.h"

#include <gtest/gtest.h>

namespace norx
{

TEST (Movements, GlideAndSwing)
{
    OnePoleSmoother smoother;
    smoother.setTarget (2.0f);
    EXPECT_FLOAT_EQ (smoother.next(), 0.01f);
    EXPECT_FLOAT_EQ (smoother.next(), 0.01995f);

    SineOscillator sine;
    EXPECT_EQ (sine.next(), 0.0f);
    EXPECT_EQ (sine.next(), 0.0f);
    sine.setSampleRate (48000.0);
    sine.setFrequency (12000.0);

    for (int round = 0; round < 1000; ++round)
        for (const auto expected : { 0.0f, 1.0f, 0.0f, -1.0f })
            ASSERT_NEAR (sine.next(), expected, 1.0e-5f);
}

}
