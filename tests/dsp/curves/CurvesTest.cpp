/*
 * Checks the path from curve points to gains, and the envelopes that smooth levels and gains.
 * Points define straight segments, the knee rounds the corners between them, and sampling turns
 * the result into a table that is read by interpolation. The envelope tests feed single steps or a
 * constant input and compare how far the state moves, with the caller holding that state between
 * calls.
 */
#include "dsp/EnvelopeDetectors.h"
#include "dsp/curves/GainCurve.h"
#include "dsp/curves/TransferCurve.h"

#include <gtest/gtest.h>

using namespace norx;

namespace
{
// The table holds linear gains, so they are converted to decibels for comparison.
double gainDb (const CurveLookupTable& gains, double level) { return 20.0 * std::log10 (gains.interpolate (level)); }
}

TEST (TransferCurve, RoundsTheCornersOfTheClipCurves)
{
    struct Case
    {
        float range, knee;
        std::vector<CurvePoint> points;
        double x, expected;
    };
    // Rounding pulls the curve below its corner: in the fourth case the lines meet at 15, but the
    // curve gives 13.875 there. In the sixth, x = 50 lies before the rounded part and stays on the
    // line.
    const Case cases[] {
        { 15, 1, { { 0, 0 }, { 3.5f, 3.5f }, { 15, 10 } }, 5, 4.26594 },
        { 15, 1, { { 0, 0 }, { 3.5f, 3.5f }, { 15, 10 } }, 15, 10 },
        { 4, 1, { { 0, 0 }, { 2.4f, 2.4f }, { 4, 2.4f } }, 2, 1.91475 },
        { 30, 1, { { 0, 0 }, { 15, 15 }, { 30, 21 } }, 15, 13.875 },
        { 30, 1, { { 0, 0 }, { 3, 3 }, { 30, 4 } }, 3, 2.27422 },
        { 150, 0.5f, { { 0, 0 }, { 100, 100 }, { 150, 112 } }, 50, 50 },
        { 100, 1, { { 0, 0 }, { 80, 80 }, { 100, 88 } }, 90, 83.7727 },
        { 65, 1, { { 0, 0 }, { 1.5f, 1.5f }, { 65, 3.1f } }, 1, 0.74373 },
        { 165, 1, { { 0, 0 }, { 80, 80 }, { 165, 140 } }, 100, 93.1665 },
    };
    for (const auto& c : cases)
    {
        TransferCurve curve (0, 0, c.range, c.range, c.knee, 0.05f);
        for (const auto& point : c.points)
            curve.addPoint (point.x, point.y);
        EXPECT_NEAR (curve.sampleTable()->interpolate (c.x), c.expected, 0.002) << c.range << " at " << c.x;
    }
}

TEST (TransferCurve, CornersAreClampedMergedAndLeftOut)
{
    TransferCurve curve (0, 0, 15, 15, 1, 0.05f);
    curve.addPoint (0, 0);
    curve.addPoint (15, 10);
    EXPECT_EQ (curve.getKnee().copyPieces().size(), 2u) << "a straight line has no corner";
    // Points may arrive out of order; this one lands between the other two. Its rounding would
    // start at 3.5 - 7 = -3.5, which is clamped to the curve's start at 0.
    curve.addPoint (3.5f, 3.5f);
    const auto corner = curve.getKnee().getCorners().at (0);
    EXPECT_EQ (corner.startX, 0.0f);
    EXPECT_EQ (corner.endX, 10.5f) << "half the width of 15 counts as 7";

    TransferCurve crowded (0, 0, 40, 40, 0.5f, 1);
    for (auto x : { 0.0f, 15.0f, 15.0f, 21.0f, 40.0f })
        crowded.addPoint (x, x == 21.0f ? 10.0f : x);
    const auto corners = crowded.getKnee().getCorners();
    ASSERT_EQ (corners.size(), 2u) << "two points at one place make no segment";
    // The roundings around 15 and 21 would overlap, so both stop halfway, at 18. Equal heights
    // there keep the curve continuous.
    EXPECT_EQ (corners[0].endX, 18.0f);
    EXPECT_EQ (corners[1].startX, 18.0f);
    EXPECT_EQ (corners[0].endY, corners[1].startY);
}

TEST (GainCurve, CompressesAboveItsThreshold)
{
    // Threshold -50 dB, ratio 2.
    GainCurve curve (-60, -60, 0, 0, 0.5f, 0.05f);
    curve.setPoint (0, -60, -60, false);
    curve.setPoint (1, -50, -50, false);
    curve.setPoint (2, 0, -25, true);
    const auto corner = curve.getKnee().getCorners().at (0);
    EXPECT_EQ (corner.startX, -60.0f);
    EXPECT_EQ (corner.endX, -30.0f);

    // Above the threshold the output rises 25 dB over 50 dB of input. At -10 it is -30, which is a
    // gain of -20 dB.
    EXPECT_NEAR (gainDb (*curve.sampleGainTable(), -10), -20.0f, 0.01f);
    // Without the knee the gain at the threshold would be 0 dB.
    const auto rounded = gainDb (*curve.sampleGainTable(), -50);
    EXPECT_LT (rounded, -0.5f);
    EXPECT_NEAR (gainDb (*curve.sampleGainTable(), 0), -25.0f, 0.01f) << "the table reaches full scale";

    // 100 dB of reduction is silence.
    GainCurve gate (-10, -200, 0, 0, 0, 1);
    gate.setPoint (0, -10, -150, false);
    gate.setPoint (1, 0, 0, true);
    const auto gains = gate.sampleGainTable()->getValues();
    EXPECT_EQ (gains.size(), 11u);
    EXPECT_EQ (gains[0], 0.0);
    // Index 2 is -8 dB in. The line climbs 15 dB per dB, so the output is -120 and the gain -112
    // dB, still beyond the limit and therefore exactly zero.
    EXPECT_EQ (gains[2], 0.0);
    EXPECT_NEAR (gains[10], 1.0, 1.0e-6);
}

TEST (CurveLookupTable, GoesOnBeyondItsEndsOrHolds)
{
    const CurveLookupTable table ({ 0.0, 1.0, 3.0 }, -1.0, 0.5);
    // The entries sit at -1, -0.5 and 0. Past the top the last slope goes on, 3 + 2 = 5, unless
    // held at 3; below the bottom both versions continue the first slope.
    for (auto [x, expected, held] :
         { std::tuple { -2.0, -2.0, -2.0 }, { -0.75, 0.5, 0.5 }, { -0.25, 2.0, 2.0 }, { 0.5, 5.0, 3.0 } })
    {
        EXPECT_NEAR (table.interpolate (x), expected, 1.0e-12);
        EXPECT_NEAR (table.interpolateHeld (x), held, 1.0e-12);
    }
}

TEST (EnvelopeDetectors, RiseAndFallInTheirTimes)
{
    EnvelopeDetectorV1 detector (48000.0);
    // The returned value is the share of the old level kept per sample: exp (-2.2 / 480), as 10 ms
    // are 480 samples. getGain() is the share taken from the input, so it grows when the sample
    // rate is halved.
    EXPECT_NEAR (detector.setTimeMs (10.0), std::exp (-2200.0 / 480000.0), 1.0e-12);
    const auto gain = detector.getGain();
    detector.setSampleRate (24000.0);
    EXPECT_EQ (detector.getTimeMs(), 10.0);
    EXPECT_GT (detector.getGain(), gain);

    // From 10 to 90 % in the time set.
    double level = 0.0;
    int samples = 0;
    // Counts only the samples between 10 and 90 %; 10 ms at 24000 Hz are 240.
    while ((level = detector.follow (level, 1.0)) < 0.9)
        samples += level >= 0.1;
    EXPECT_NEAR (samples, 240, 2);

    PeakAttRelEnvelope peak;
    peak.setAttackMs (0.01);
    peak.setReleaseMs (100.0);
    level = peak.next (0.0, 1.0);
    EXPECT_GT (level, 0.9);
    EXPECT_NEAR (peak.next (level, 0.5), level * (1.0 - peak.getRelease().getGain()), 1.0e-12) << "decays towards zero";

    CfAttRelEnvelope smoother;
    smoother.setAttackMs (5.0);
    smoother.setReleaseMs (500.0);
    EXPECT_EQ (smoother.getAttack().getTimeMs(), 20.0);
    EXPECT_EQ (smoother.getRelease().getTimeMs(), 1250.0);
    // These values are gains, so a falling one means more reduction and uses the faster attack.
    EXPECT_GT (1.0 - smoother.next (1.0, 0.5), smoother.next (0.0, 0.5)) << "more reduction comes with the attack";

    AttRelEnvelopeV1 meanSquare;
    meanSquare.setAttackMs (1.0);
    meanSquare.setReleaseMs (10.0);
    // One step up at 1 ms must cover more ground than one step down at 10 ms.
    EXPECT_GT (meanSquare.next (0.0, 1.0), 1.0 - meanSquare.next (1.0, 0.0));
}

TEST (AutoGainEnvelope, NeverLiftsTheInputAboveFullScale)
{
    AutoGainEnvelope follower (44100.0);
    follower.setTimeMs (10000.0);
    double state = -20.0; // has been compensating 20 dB of reduction
    // Undoing 20 dB would take an input at -6 dB to +14, so the lift is limited to 6 dB.
    const auto gain = follower.next (state, -6.0, 0.0, 0.0);
    EXPECT_NEAR (20.0 * std::log10 (gain), 6.0, 1.0e-9);
    // The limit is kept in the state: about 6 dB of lift remain, and 6 - 10 gives -4. The long
    // time lets one quiet sample hardly move it.
    EXPECT_NEAR (20.0 * std::log10 (follower.next (state, -90.0, -10.0, 0.0)), -4.0, 0.01);
}
