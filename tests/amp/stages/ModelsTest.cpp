/*
 * Feeds constants to the nonlinear models and compares what they settle to with known points of
 * their curves. settle() plays a constant on the left and its negative on the right, so a check of
 * symmetry comes with each measurement. The cases share the model objects by reference, which is
 * why the loop resets a model after using it.
 */
#include "amp/stages/ANModel.h"
#include "amp/stages/CMHKModelARSmooth.h"
#include "amp/stages/CMModelARSmooth.h"
#include "amp/stages/TovrinModel.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numeric>

using namespace norx;

namespace
{
/** The model's answer to a constant, once it has settled: the mean, for the followers of the smooth models swing. */
float settle (AmpProcessor& model, float input, int numSamples = 4000)
{
    std::vector<float> left ((std::size_t) numSamples, input), right (left.size(), -input);
    // The blocks have a fixed length, so the number of samples has to be a multiple of 500, and at
    // least 1000 for the mean below. The default of 4000 gives 8 blocks.
    for (int start = 0; start < numSamples; start += 500)
    {
        float* const channels[] { left.data() + start, right.data() + start };
        model.process ({ 500, channels });
    }
    EXPECT_EQ (left.back(), -right.back());
    return std::accumulate (left.end() - 1000, left.end(), 0.0f) / 1000.0f;
}

float gainOf (float decibels) { return std::pow (10.0f, decibels / 20.0f); }
}

TEST (NonlinearModels, ShapeTheSignal)
{
    CMModel limiter (-3.0f, 0.0f), softLimiter (-18.0f, 1.0f);
    CMModelARSmooth smoothLimiter (-18.0f, 1.0f, 0.015f, 0.15f, 9000.0f);
    CMHKModel clipper (-9.0f);
    CMHKModelARSmooth smoothClipper (-9.0f, 0.01f, 0.1f, 0.0f);
    TovrinModel drive (0.0f), fullDrive (1.0f);
    ANModel soft;

    struct Case
    {
        const char* name;
        AmpProcessor& model;
        float input, expected, tolerance = 0.005f;
    };
    // The inputs lie on both sides of the limits. For -3 dB, or 0.708, an input of 1.5 is held
    // there and 0.5 passes unchanged. The smooth models get 8 percent of tolerance where they
    // limit, because their output swings. The soft clipper's values fit x / (1 + |x|): 1 gives 1/2
    // and -3 gives -3/4.
    const Case cases[] {
        { "limiter", limiter, 1.5f, gainOf (-3.0f) },
        { "limiter", limiter, -1.0f, -gainOf (-3.0f) },
        { "limiter", limiter, gainOf (-1.0f), gainOf (-3.0f) },
        { "limiter", limiter, 0.5f, 0.5f },
        { "limiter", limiter, 0.0009f, 0.0009f },
        { "soft limiter", softLimiter, gainOf (-18.0f), gainOf (-20.873f) }, // the corner runs from -48 to 0 dB
        { "smooth limiter", smoothLimiter, 4.0f, gainOf (-18.0f), 0.08f },
        { "smooth limiter", smoothLimiter, 0.0005f, 0.0005f },
        { "clipper", clipper, 2.0f, 0.35481f },
        { "clipper", clipper, -0.2f, -0.2f },
        { "smooth clipper", smoothClipper, 2.0f, 0.35481f, 0.08f },
        { "smooth clipper", smoothClipper, 0.3f, 0.3f },
        { "drive", drive, 0.01f, 0.00988592f },
        { "drive", fullDrive, 0.9f, 0.9778f },
        { "soft clipper", soft, 1.0f, 0.5f },
        { "soft clipper", soft, -3.0f, -0.75f },
    };
    for (const auto& c : cases)
    {
        // The tolerance is relative to the expected value: half a percent of 0.5 is 0.0025, so
        // small signals are checked as strictly as large ones.
        EXPECT_NEAR (settle (c.model, c.input), c.expected, std::abs (c.expected) * c.tolerance)
            << c.name << ", input " << c.input;
        // After a reset, silence must give exact zeros. Something left in a follower or a filter
        // would show here or falsify the next case with the same model.
        c.model.reset();
        EXPECT_EQ (settle (c.model, 0.0f), 0.0f) << c.name;
    }
}
