/*
 * Drives two envelope curves with a simulated mouse and compares the places of their points with
 * the parameter values behind them. CurveBench puts one curve on a page and looks its points up by
 * stage. The tests read positions again after a gesture, so a value and its drawing have to agree.
 * They cover clamping, grabbing off centre, units, typing, resetting and assigning.
 */
#include "ui/editor/settings/EnvelopeCurve.h"

#include "ui/kit/ControlBench.h"
#include "ui/kit/displays/Indicators.h"

namespace norx
{

namespace
{

template <typename Curve>
struct CurveBench : ControlBench
{
    CurveBench() : ControlBench (700, 300) { page.addAndMakeVisible (curve); }

    juce::Component& point (int stage) { return *driver.findAll<FXRoundPoint>()[(size_t) stage]; }
    // Serves both as the place to press and as the measured position; adding 8 to the corner lands
    // inside the point.
    juce::Point<int> placeOf (int stage) { return point (stage).getPosition().translated (8, 8); }

    Curve curve { context };
};

}

TEST (EnvelopeCurve, ATimeStopsAtItsEndsAndTakesTheLaterPointsAlong)
{
    CurveBench<QvAHDSCurve> bench;
    const auto attack = "S-Mod Attack Time"_param;
    const auto holdWidth = bench.placeOf (2).x - bench.placeOf (1).x;

    // The drag overshoots on purpose: the time stops at 1000, and the 30 pixels downwards must
    // leave the height unchanged.
    bench.dragBy (bench.point (1), 200, 30);
    EXPECT_EQ (bench.value (attack), 1000.0f);
    EXPECT_EQ (bench.host.take(), "(v)");
    EXPECT_EQ (bench.placeOf (1) - bench.placeOf (0), juce::Point (120, -90));
    EXPECT_NEAR (bench.placeOf (2).x - bench.placeOf (1).x, holdWidth, 1);

    bench.dragBy (bench.point (1), -200, 0);
    EXPECT_EQ (bench.value (attack), 10.0f);

    // Half the travel is a sixteenth of the range.
    bench.setFromOutside (attack, 10.0f + 990.0f / 16.0f);
    // Half travel gives (1/2)^4 of the range, so 71.875 belongs at 15 + 52 = 67 pixels, between 15
    // at the minimum and 120 at the maximum.
    EXPECT_NEAR (bench.placeOf (1).x - bench.placeOf (0).x, 15 + 105 / 2, 1);

    bench.driver.drag ({ 480, 30 }, { 400, 60 });
    EXPECT_EQ (bench.host.take(), "");
}

TEST (EnvelopeCurve, ADraggedPointStaysUnderTheMouse)
{
    CurveBench<QvADSRCurve> bench;
    const auto from = bench.placeOf (2);

    // Grabs the point off centre. The moves below keep that offset, so a mouse at from.x - 48 must
    // leave the point at from.x - 45, without a jump.
    bench.driver.press (from.translated (-3, 2));

    for (int dx = -45; dx <= 45; dx += 3)
    {
        bench.driver.dragTo (from.translated (dx - 3, 2), 1);
        EXPECT_EQ (bench.placeOf (2).x, from.x + dx);
    }

    bench.driver.release();
}

TEST (EnvelopeCurve, SustainIsAPercentageOrDecibels)
{
    // Rows 200 and 0 lie beyond the ends and clamp to 106 and 16, while 61 is exactly halfway.
    // Half is 50 percent, or 20 * log10 (0.5) = -6.02 dB.
    const auto check = [] (auto&& bench, int stage, int parameter, std::array<float, 3> values) {
        for (size_t i = 0; const auto row : { 200, 61, 0 })
        {
            bench.driver.drag (bench.placeOf (stage), bench.placeOf (stage).withY (row));
            EXPECT_NEAR (bench.value (parameter), values[i++], 0.01f);
            EXPECT_NEAR (bench.placeOf (stage).y, juce::jlimit (16, 106, row), 1);
            EXPECT_EQ (bench.placeOf (stage - 1).y, bench.placeOf (stage).y);
        }
    };

    check (CurveBench<QvAHDSCurve>(), 4, "S-Mod Sustain"_param, { 0.0f, 50.0f, 100.0f });
    check (CurveBench<QvADSRCurve>(), 3, "M-Sustain DB"_param, { -99.0f, -6.02f, 0.0f });
}

TEST (EnvelopeCurve, TheHoveredStageIsTypedResetAndAssigned)
{
    CurveBench<QvADSRCurve> bench;
    const auto decay = "M-Decay Time"_param, release = "M-Release Time"_param;

    bench.setFromOutside (decay, 2000.0f);
    const auto before = bench.placeOf (4);
    // Hovering comes first, because the number typed afterwards goes to the stage under the mouse,
    // here the release.
    bench.driver.moveTo (before);
    bench.driver.click (bench.driver.find<QvTextSlider>());
    bench.enter ("3000");
    EXPECT_EQ (bench.value (release), 3000.0f);
    EXPECT_GT (bench.placeOf (4).x, before.x);

    bench.driver.rightClick (bench.placeOf (2));
    EXPECT_EQ (bench.assigned, std::vector { decay });

    bench.driver.click (bench.placeOf (4), juce::ModifierKeys::ctrlModifier);
    EXPECT_EQ (std::pair (bench.value (decay), bench.value (release)), std::pair (2000.0f, 50.0f));

    // This place isn't taken from a point, yet the decay goes back to 500; the click on point 4
    // had left it at 2000.
    bench.driver.click ({ 500, 50 }, juce::ModifierKeys::ctrlModifier);
    EXPECT_EQ (bench.value (decay), 500.0f);
}

}
