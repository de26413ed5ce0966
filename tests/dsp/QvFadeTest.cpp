/*
 * Runs fades over constant signals, so that each output sample shows directly which gain it got.
 * Lengths are time times sample rate, 44100 unless set. A fade runs from start() across as many
 * process() calls as it needs, and then its end state holds for the remaining samples.
 */
#include "dsp/QvFade.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace norx;

TEST (QvFade, TablesHaveTheirShapes)
{
    std::vector<float> table;
    makeDecibelFadeOutTable (4410, table);
    EXPECT_EQ (table.front(), 1.0f);
    EXPECT_NEAR (table[2205], 3.16e-5f, 1.0e-7f) << "-90 dB in the middle";
    // The last entry is about 1e-9, or -180 dB; scaling it up makes the tolerance two percent.
    EXPECT_NEAR (table.back() * 1.0e9f, 1.0f, 0.02f);
}

TEST (QvFade, TooShortIsAnError)
{
    EXPECT_THROW (QvFadeIn (1.9f / 44100.0f), std::range_error);

    QvCrossFade fade (0.1f, FadeCurve::linear);
    EXPECT_EQ (fade.getLength(), 4410);
    // 0.1 s at 10 Hz is a single sample. The object stays usable after the throw, as the next
    // calls show.
    EXPECT_THROW (fade.setSampleRate (10.0f), std::range_error);
    fade.setSampleRate (48000.0f);
    fade.setTime (0.4f);
    EXPECT_EQ (fade.getLength(), 19200);
}

TEST (QvFade, CrossfadesAndThenPassesTheIncomingSignal)
{
    QvCrossFade fade (0.1f, FadeCurve::linear);
    fade.start (4000);
    std::vector<float> incoming (10000, 2.0f), left (10000, 1.0f), right (10000, -1.0f);
    const float* const in[] { incoming.data(), incoming.data() };
    float* const out[] { left.data(), right.data() };

    fade.process (10000, 2, in, out, 100);

    EXPECT_FALSE (fade.isRunning());
    EXPECT_EQ (left[99], 1.0f) << "samples before the start stay";
    // Starting at 4000 skips most of the ramp: its first gain is 4000 / 4409, and 410 samples
    // remain, so index 509 is the last one.
    EXPECT_NEAR (left[100], 1.0f + 4000.0f / 4409.0f, 1.0e-5f);
    EXPECT_NEAR (right[100], -1.0f + 3.0f * 4000.0f / 4409.0f, 1.0e-5f);
    EXPECT_LT (left[508], 2.0f);
    EXPECT_EQ (left[510], 2.0f);
    EXPECT_EQ (right[9999], 2.0f);
}

TEST (QvFade, InPassesAndOutIsSilentAfterItsEnd)
{
    std::vector<float> left (3000, 1.0f), right (3000, 1.0f);
    float* const channels[] { left.data(), right.data() };

    QvFadeIn in (0.05f);
    in.start();
    in.process (3000, channels);
    EXPECT_EQ (left[0], 0.0f);
    EXPECT_EQ (left[2999], 1.0f);
    EXPECT_EQ (left, right);

    QvFadeOut out (0.05f);
    out.start();
    // The fade has 2205 samples: 2000 in this block, 205 in the next, then silence.
    out.process (2000, channels);
    EXPECT_TRUE (out.isRunning());
    float* const rest[] { left.data() + 2000, right.data() + 2000 };
    out.process (1000, rest);
    EXPECT_FALSE (out.isRunning());
    EXPECT_GT (left[2204], 0.0f);
    EXPECT_EQ (left[2205], 0.0f);
    EXPECT_EQ (right[2999], 0.0f);
}
