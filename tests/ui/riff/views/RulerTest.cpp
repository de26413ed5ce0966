#include "ViewerBench.h"

namespace norx
{

namespace
{

struct RiffRuler : testing::Test, ViewerBench
{
};

}

TEST_F (RiffRuler, ThePlayRowSeeksAtTheRelease)
{
    EXPECT_EQ (findCursor(), 104);

    driver.press (at (500, playRow));
    EXPECT_EQ (context.playPosition, 480);
    driver.dragTo (at (1900, mapRow));
    EXPECT_EQ (findCursor(), 388);
    EXPECT_EQ (riffer.currentTick(), 0);
    driver.release();
    EXPECT_EQ (riffer.currentTick(), 1920);

    driver.click (at (7700, playRow));
    EXPECT_EQ (riffer.currentTick(), 7679);

    riffer.snapToGrid = false;
    driver.click (at (1020, playRow));
    EXPECT_NEAR (riffer.currentTick(), 1020, 4);

    EXPECT_TRUE (driver.pressKey (Key::rightKey, Keys::altModifier));
    EXPECT_EQ (riffer.currentTick(), 7679);
    EXPECT_TRUE (driver.pressKey (Key::leftKey, Keys::altModifier));
    EXPECT_EQ (riffer.currentTick(), 0);
}

TEST_F (RiffRuler, TheLoopRow)
{
    struct Case
    {
        const char* what;
        int from, to;
        TickRange loop;
    };

    const Case cases[] = { { "a new one", 3000, 4030, { 3000, 4080 } },
                           { "a new one, leftwards", 4800, 2890, { 2880, 4800 } },
                           { "its start", 980, 250, { 240, 1920 } },
                           { "its start, before the riff", 960, -60, { 0, 1920 } },
                           { "its start, past its end", 960, 3000, { 1920, 1920 } },
                           { "its end", 1900, 7740, { 960, 7680 } },
                           { "its end, before its start", 1920, 100, { 960, 960 } },
                           { "a click", 3000, 3000, { 960, 1920 } } };

    for (const auto& row : cases)
    {
        riffer.setLoopRange ({ 960, 1920 });
        driver.press (at (row.from, loopRow));
        driver.dragTo (at (row.to, loopRow));
        EXPECT_EQ (getLoop(), (TickRange { 960, 1920 })) << row.what;
        driver.release();
        EXPECT_EQ (getLoop(), row.loop) << row.what;
    }
}

TEST_F (RiffRuler, ADragBeyondTheViewScrollsIt)
{
    setBars (5);
    driver.press (at (960, loopRow));
    driver.dragTo ({ 1270, loopRow });
    EXPECT_TRUE (waitUntil ([&] { return getScroll() + 1155 == viewer.activeMap().getWidth(); }));
    driver.release();
    EXPECT_EQ (getLoop(), (TickRange { 960, 5 * 1920 }));
    EXPECT_EQ (findCursor(), -1);

    driver.press ({ 200, playRow });
    driver.dragTo ({ 50, playRow });
    EXPECT_TRUE (waitUntil ([&] { return context.playPosition == 0; }));
    driver.release();
    EXPECT_EQ (findCursor(), 104);
}

TEST_F (RiffRuler, TheViewFollowsThePlayerUntilTheUserScrolls)
{
    const auto playOn = [this] (int seconds) {
        runPlayer (44100 * seconds);
        EXPECT_TRUE (waitUntil ([&] { return context.playPosition == riffer.currentTick(); }));
    };

    setBars (16);
    putNote (0, 0, 0, 480);
    startPlaying();
    playOn (9);
    EXPECT_GT (getScroll(), 0);
    EXPECT_EQ (findCursor(), at (context.playPosition, 0).x);

    driver.drag ({ 300, barRow }, { 100, barRow });
    playOn (1);
    EXPECT_FALSE (context.isFollowingPlayback());
    EXPECT_EQ (getScroll(), 0);

    const std::function<void()> scrolls[] = { [&] {
                                                 driver.wheel ({ 300, barRow }, -0.2f);
                                             },
                                              [&] {
                                                  driver.wheel ({ 300, mapRow }, -0.2f, shift);
                                              },
                                              [&] {
                                                  driver.click ({ 1100, barRow });
                                              } };

    for (const auto& scroll : scrolls)
    {
        context.setFollowPlayback (true);
        scroll();
        EXPECT_FALSE (context.isFollowingPlayback()) << &scroll - scrolls;
    }

    viewer.scrollToBar (0);
    driver.click (at (960, playRow));
    EXPECT_TRUE (context.isFollowingPlayback());
    playOn (9);

    // The player goes back only when the audio thread has heard of the stop.
    riffer.requestStop();
    viewer.setPlaying (false);
    playOn (0);
    EXPECT_EQ (context.playPosition, 960);
    EXPECT_EQ (findCursor(), at (960, 0).x);
}

TEST_F (RiffRuler, TheHostsTransportLocksItAndBringsTheViewBack)
{
    setBars (16);
    viewer.setHostPlayback (true);
    riffer.startWithHost (480);
    viewer.setPlaying (true);

    driver.click (at (1920, playRow));
    driver.drag (at (960, loopRow), at (1920, loopRow));
    EXPECT_FALSE (driver.pressKey (Key::leftKey, Keys::altModifier));
    viewer.moveCursorToStart();
    EXPECT_EQ (context.playPosition, 480);
    EXPECT_EQ (getLoop().getLength(), 0);

    context.setFollowPlayback (false);
    riffer.seek (20000);
    EXPECT_TRUE (waitUntil ([&] { return context.playPosition == 20000; }));
    EXPECT_TRUE (context.isFollowingPlayback());
    EXPECT_EQ (findCursor(), at (20000, 0).x);
}

}
