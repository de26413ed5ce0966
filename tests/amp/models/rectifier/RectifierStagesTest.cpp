/*
 * Tests the parts of the rectifier amplifier one at a time, without the amplifier around them. The
 * clipping curves and plate voltages are called as functions and compared with known points, above
 * all at their ends and joints. The master pot and the triode stages are built for a given rate
 * and fed samples, to see where the pot settles and whether the stages are silent from the start.
 */
#include "amp/models/rectifier/Ch1Stages.h"
#include "amp/models/rectifier/DualRectifierCh2Ch3.h"

#include <gtest/gtest.h>

using namespace norx;
using namespace norx::MesaDouble3CH;

TEST (RectifierStages, ClipAlongTheirCurves)
{
    const auto& curves = ClipCurves::get();
    struct Case
    {
        // A tolerance of 0 demands the exact value. It stands where a curve has reached its flat
        // end, as at -100 giving -10, or leaves the input unchanged, as Ch3V2a does at 20.
        float expected, actual, tolerance;
    };
    // The inter-stage points expect an inverted signal, 1.7 times as large while it is small: 10
    // gives -17. At 100 / 1.7 a straight line would reach -100 but the curve only -93.2, and the
    // other side bends much sooner, with 0.744 at -1 instead of 1.7.
    for (const auto& [expected, actual, tolerance] :
         std::initializer_list<Case> { { -4.26594f, Ch1Gain::clip (curves, -5.0f), 1e-3f },
                                       { 1.91475f, Ch1Gain::clip (curves, 2.0f), 1e-3f },
                                       { -10.0f, Ch1Gain::clip (curves, -15.0f), 1e-3f },
                                       { -10.0f, Ch1Gain::clip (curves, -100.0f), 0 },
                                       { 2.4f, Ch1Gain::clip (curves, 4.0f), 1e-3f },
                                       { 2.4f, Ch1Gain::clip (curves, 100.0f), 0 },
                                       { 0.0f, Ch1Gain::clip (curves, -0.0f), 0 },

                                       { -13.875f, Ch3V1a::clip (curves, -15.0f), 1e-3f },
                                       { -21.0f, Ch3V1a::clip (curves, -30.0f), 3e-2f },
                                       { -21.0f, Ch3V1a::clip (curves, -31.0f), 0 },
                                       { 2.27422f, Ch3V1a::clip (curves, 3.0f), 1e-3f },

                                       { 20.0f, Ch3V2a::clip (curves, 20.0f), 0 },
                                       { -70.0f, Ch3V2a::clip (curves, -70.0f), 0 },
                                       { 83.7727f, Ch3V2a::clip (curves, 90.0f), 1e-2f },
                                       { 88.0f, Ch3V2a::clip (curves, 100.0f), 3e-2f },

                                       { -17.0f, ch3InterStageClip (curves, 10.0f), 0 },
                                       { -93.1665f, ch3InterStageClip (curves, 100.0f / 1.7f), 1e-2f },
                                       { 0.74373f, ch3InterStageClip (curves, -1.0f), 2e-3f },
                                       { 3.1f, ch3InterStageClip (curves, -65.0f), 2e-3f } })
        EXPECT_NEAR (actual, expected, tolerance);

    EXPECT_GT (Ch3V1a::clip (curves, 60.0f), 4.0f);     // the positive half never quite stops rising
}

TEST (RectifierStages, HaveTheirPlateVoltages)
{
    struct Case
    {
        float grid, plate;
    };
    // Past either end the clean curve is held: a grid of 9 gives the same plate voltage as 4.52,
    // and -9 the same as -5.
    for (const auto& [grid, plate] :
         { Case { 4.52f, -135.6f }, { 9.0f, -135.6f }, { -5.0f, 150.0f }, { -9.0f, 150.0f } })
        EXPECT_NEAR (ch1OutputPlateVoltage (Ch1Voicing::clean, grid), plate, 1e-4f);

    // The pushed curve has a step of 0.91 at its lower end, between -10.001 and -10, and the
    // tolerance is small enough to tell both sides apart. At 25 there is none. The knots checked
    // below start at -5 and so leave the step out.
    for (const auto& [grid, plate] : { Case { -10.001f, 394.0f },
                                       { -10.0f, 394.91f },
                                       { 0.0f, 252.47f },
                                       { 24.9999f, 24.676f },
                                       { 25.0f, 24.676f } })
        EXPECT_NEAR (ch1OutputPlateVoltage (Ch1Voicing::pushed, grid), plate, 2e-3f);

    // the spline's segments meet
    for (float knot = -5.0f; knot < 25.0f; knot += 5.0f)
        EXPECT_NEAR (ch1OutputPlateVoltage (Ch1Voicing::pushed, knot - 1e-4f),
                     ch1OutputPlateVoltage (Ch1Voicing::pushed, knot), 2e-2f)
            << knot;

    for (const auto& [grid, plate] :
         { Case { -10.0f, 359.6f }, { -6.375f, 359.5f }, { 0.0f, 211.87f }, { 4.0f, 54.12f }, { 9.0f, 54.12f } })
        EXPECT_NEAR (ch3PlateVoltage (grid), plate, 1e-3f);
}

TEST (RectifierStages, MasterPotDividesInHalf)
{
    // Only the last of the 4410 outputs counts: after 0.1 s of a constant 10 the pot must have
    // come to rest at half of it.
    Ch3MasterModern pot (44100.0f);
    float output = 0.0f;
    for (int i = 0; i < 4410; ++i)
        output = pot.process (10.0f);
    EXPECT_NEAR (output, 5.0f, 1e-5f);
    // settle() must give at once the value that the loop above approaches sample by sample.
    EXPECT_NEAR (Ch3MasterModern (48000.0f).settle (10.0f), 5.0f, 1e-5f);
}

/** Every stage is at rest when it is built, also at a rate that has no state document of its own. */
TEST (RectifierStages, AreSilentFromTheFirstSample)
{
    // Value-initialized and so without any table. It is declared outside the loop to outlive every
    // stage built with it.
    const TriodeTablesInUse noTables {};
    // 44100.5 is close to 44100 but fails a comparison for equality with it.
    for (const auto rate : { 22050.0f, 44100.0f, 44100.5f, 48000.0f, 88200.0f, 96000.0f })
    {
        // Takes each stage as a temporary that lives until its statement ends. A failed ASSERT
        // leaves only this lambda, so the remaining stages are still checked.
        const auto expectSilence = [rate] (auto&& stage) {
            std::array<float, 512> samples {};
            stage.process (512, samples.data());
            for (const auto sample : samples)
                ASSERT_NEAR (sample, 0.0f, 1e-6f) << rate << " " << typeid (stage).name();
        };
        expectSilence (Ch1V1a<Ch1Voicing::clean> (rate, noTables));
        expectSilence (Ch1V1a<Ch1Voicing::pushed> (rate, noTables));
        expectSilence (Ch1V2a<Ch1Voicing::clean> (rate, noTables));
        expectSilence (Ch1V2a<Ch1Voicing::pushed> (rate, noTables));
        expectSilence (Ch1V1b<Ch1Voicing::clean> (rate));
        expectSilence (Ch1V1b<Ch1Voicing::pushed> (rate));
        expectSilence (Ch3V1a (rate, noTables));
        expectSilence (Ch3V2a (rate, noTables));
    }
}
