/*
 * Drives the level histories by hand: feed() collects an extreme value, pushPoint() queues it for
 * display, and popPoint() takes points out in order. An empty queue yields a fixed resting value
 * instead of failing.
 */
#include "dsp/QvWaveSimple.h"

#include <gtest/gtest.h>

using namespace norx;

TEST (QvWaveSimple, KnowsWhenAPointIsDue)
{
    QvWaveHistory history (75.0f, -70.0f, 44100.0f);
    std::vector<int> positions;
    for (int i = 0; i < 1200; ++i)
        if (history.tick())
            positions.push_back (i);
    // 44100 / 75 is 588 samples per point, so the 588th tick, index 587, is the first one due.
    EXPECT_EQ (positions, (std::vector<int> { 587, 1175 }));
}

TEST (QvWaveSimple, AFullQueueDropsPointsButNotTheirPeak)
{
    QvWaveHistory history (75.0f, -70.0f, 44100.0f);
    EXPECT_EQ (history.popPoint(), -70.0f);

    // The queue takes three points; the push after 2.0 finds it full.
    for (auto level : { 1.0f, 0.0f, 0.5f, 2.0f })
    {
        history.feed (level);
        history.pushPoint();
    }
    EXPECT_EQ (history.getNumReady(), 3);
    EXPECT_NEAR (history.popPoint(), 0.0f, 0.01f);
    EXPECT_NEAR (history.popPoint(), -70.0f, 0.01f) << "silence reads as the floor";
    EXPECT_NEAR (history.popPoint(), -6.02f, 0.01f);
    EXPECT_EQ (history.popPoint(), -70.0f);

    history.pushPoint();
    EXPECT_NEAR (history.popPoint(), 6.02f, 0.01f) << "the dropped point's peak belongs to the next one";
}

TEST (QvWaveSimple, GainReductionAndSendLevels)
{
    QvGRHistory reduction (75.0f, 44100.0f);
    EXPECT_EQ (reduction.popPoint(), 1.0f);
    reduction.feed (0.5f);
    reduction.feed (0.8f);
    reduction.pushPoint();
    // Here the lowest gain since the last point counts, so 0.5 wins over 0.8.
    EXPECT_NEAR (reduction.popPoint(), -6.02f, 0.01f);

    QvWaveSend send (50.0f, -200.0f, 44100.0f);
    EXPECT_EQ (send.popPoint().gainDb, -200.0f);
    send.feed (0.5f, 0.1f);
    send.feed (0.25f, 1.0f);
    send.pushPoint();
    // Nothing was fed since the previous push, so this point is silence.
    send.pushPoint();
    const auto point = send.popPoint();
    EXPECT_NEAR (point.levelDb, -6.02f, 0.01f);
    EXPECT_NEAR (point.gainDb, -20.0f, 0.01f) << "the gain at the peak";
    EXPECT_EQ (send.popPoint().levelDb, -100.0f) << "silence below the lowest level";
}
