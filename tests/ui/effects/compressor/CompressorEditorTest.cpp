/*
 * Compares the compressor's picture with its sound: a sine is played, and the curve, the histories
 * and the meters have to agree with the level that comes out. The other tests drag the two points
 * of the curve to their limits and check which controls an automatic setting disables.
 */
#include "ui/effects/EffectsBench.h"
#include "ui/effects/compressor/QvCompUIV1.h"
#include "ui/kit/values/Knobs.h"

namespace norx
{

namespace
{
constexpr int compressorOn = "FX-Comp-Toggle"_param, threshold = "FX-Comp-Thres"_param, ratio = "FX-Comp-Ratio"_param;
}

TEST (CompressorEditor, CurveHistoryAndMetersShowWhatItDoes)
{
    // With the threshold at -24 dB and a ratio of 4, -40 dB stays as it is, and -6 dB, 18 over,
    // ideally leaves at -24 + 18 / 4 = -19.5. The third input lies on the threshold, where the
    // soft knee bends.
    for (const auto& [softKnee, inputDb] : { std::pair (-1.0f, -40.0f), { -1.0f, -6.0f }, { 1.0f, -24.0f } })
    {
        SCOPED_TRACE (inputDb);
        // clang-format off
        Bench b (Bench::Choice::compressor, { { compressorOn, 1.0f }, { threshold, -24.0f }, { ratio, 4.0f },
                                              { "FX-Comp-SoftKnee"_param, softKnee },
                                              { "FX-Comp-AutoGain"_param, -1.0f } });
        // clang-format on
        const auto outputDb = b.play (1000.0, inputDb, 1.0);
        const auto measured = CPointPanel::levelsToPoint (inputDb, outputDb);

        // The detector sinks by about a decibel between the crests of a sine.
        EXPECT_NEAR (b.heightOf (b.driver.find<CPointPanel>().getCurve(), measured.x), measured.y, 4.0f);
        // The bars' feet stand for -60 dB, hence the offset. The gain meter gives the reduction
        // directly, about 13.5 dB in the second case.
        EXPECT_NEAR (b.readMeter ("InMeter") - 60.0f, inputDb, 0.7f);
        EXPECT_NEAR (b.readMeter ("OutMeter") - 60.0f, outputDb, 0.7f);
        EXPECT_NEAR (b.readMeter ("GainMeter"), inputDb - outputDb, 0.7f);

        // The histories have the curve's scale.
        const float levels[] { inputDb, outputDb, outputDb - inputDb };
        ASSERT_EQ (b.traces().size(), 3u);

        // Just the height counts, so the input of 0 dB is arbitrary; area.y moves it from the
        // panel to the display.
        for (size_t i = 0; i < 3; ++i)
            EXPECT_NEAR (b.traces()[i].curve.back().y,
                         CPointPanel::levelsToPoint (0.0f, levels[i]).y + CPointPanel::area.y, 1.0f);
    }
}

TEST (CompressorEditor, PointsAreDraggedWithinTheirRanges)
{
    Bench b (Bench::Choice::compressor);

    b.driver.drag ({ 278, 107 }, { 278, 149 });
    EXPECT_NEAR (b.value (threshold), -29.86f, 0.01f);
    EXPECT_NEAR (b.control<QvTextSlider> ("Threshold").getValue(), -29.9, 0.01);

    b.driver.press ({ 341, 97 });
    EXPECT_EQ (b.openGestures, 1);

    // Row 149 is the threshold's own. A line that runs flat from there would need an endless
    // ratio, so the value stops at 8, and further down as well.
    for (const auto& [row, expected] : { std::pair (123, 4.0f), { 149, 8.0f }, { 200, 8.0f }, { 45, 1.0f } })
    {
        b.driver.dragTo ({ 341, row }, 1);
        EXPECT_NEAR (b.value (ratio), expected, 0.01f) << row;
    }

    b.driver.release();
    EXPECT_EQ (b.openGestures, 0);

    // The point has moved left with the first drag. Pulling it further down changes nothing, so
    // -29.86 was already the lowest.
    b.driver.press ({ 237, 149 });
    b.driver.dragTo ({ 237, 300 }, 1);
    b.driver.release();
    EXPECT_NEAR (b.value (threshold), -29.86f, 0.01f);

    // The ratio has no meaning once a controller has taken the threshold to the top.
    b.set ({ { ratio, 2.0f } });
    b.driver.press ({ 341, 97 });
    b.set ({ { threshold, 0.0f } });
    b.driver.dragTo ({ 341, 45 }, 1);
    b.driver.release();
    EXPECT_EQ (b.value (ratio), 2.0f);
}

TEST (CompressorEditor, WhatIsAutomaticCannotBeSet)
{
    Bench b (Bench::Choice::compressor, { { "FX-Comp-AutoRelease"_param, 1.0f }, { "FX-Comp-AutoGain"_param, -1.0f } });
    EXPECT_FALSE (b.control<QvKnob> ("Release").isEnabled());
    EXPECT_FALSE (b.control<QvTextSlider> ("Release").isEnabled());

    // The first click turns one automatic off, the second turns the other on.
    b.driver.click (b.control ("AutoRel"));
    b.driver.click (b.control ("AutoGain"));
    EXPECT_TRUE (b.control<QvKnob> ("Release").isEnabled());
    EXPECT_FALSE (b.control<QvTextSlider> ("ManuGain").isEnabled());
}

}
