#include "amp/stages/ANModel.h"
#include "amp/stages/CMHKModelARSmooth.h"
#include "amp/stages/CMModelARSmooth.h"
#include "amp/stages/TovrinModel.h"
#include "support/AudioThreadGuard.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numeric>

using namespace norx;

namespace
{
/** The model's answer to a constant, once it has settled: the mean, for the followers of the smooth models swing. */
float settle (AmpProcessor& model, float input, int numSamples = 4000)
{
    std::vector<float> left (static_cast<std::size_t> (numSamples), input), right (left.size(), -input);
    for (int start = 0; start < numSamples; start += 500)
    {
        float* const channels[] { left.data() + start, right.data() + start };
        model.processStereo (500, channels);
    }
    EXPECT_EQ (left.back(), -right.back());
    return std::accumulate (left.end() - 1000, left.end(), 0.0f) / 1000.0f;
}

float gainOf (float decibels) { return std::pow (10.0f, decibels / 20.0f); }
} // namespace

TEST (NonlinearModels, ShapeTheSignal)
{
    CMModel limiter (-3.0f, 0.0f), softLimiter (-18.0f, 1.0f), off (0.0f, 1.0f);
    CMModelARSmooth smoothLimiter (-18.0f, 1.0f, 0.015f, 0.15f, 9000.0f);
    CMHKModel clipper (-9.0f);
    CMHKModelARSmooth smoothClipper (-9.0f, 0.01f, 0.1f, 0.0f);
    TovrinModel drive (0.0f), fullDrive (1.0f);
    ANModel soft;

    struct Case { const char* name; AmpProcessor& model; float input, expected, tolerance = 0.005f; };
    const Case cases[] {
        { "limiter", limiter, 1.5f, gainOf (-3.0f) },
        { "limiter", limiter, -1.0f, -gainOf (-3.0f) },
        { "limiter", limiter, gainOf (-1.0f), gainOf (-3.0f) },
        { "limiter", limiter, 0.5f, 0.5f },
        { "limiter", limiter, 0.0009f, 0.0009f },
        { "soft limiter", softLimiter, gainOf (-18.0f), gainOf (-20.873f) }, // the corner runs from -48 to 0 dB
        { "limiter that is off", off, 3.7f, 3.7f },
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
        EXPECT_NEAR (settle (c.model, c.input), c.expected, std::abs (c.expected) * c.tolerance)
            << c.name << ", input " << c.input;
        c.model.reset();
        EXPECT_EQ (settle (c.model, 0.0f), 0.0f) << c.name;
    }
}

TEST (CMModel, ANewThresholdArrivesWithoutWorkOnTheAudioThread)
{
    CMModel limiter (-3.0f, 0.0f);
    EXPECT_NEAR (settle (limiter, 2.0f), gainOf (-3.0f), 0.001f);
    for (auto threshold : { -12.0f, -6.0f, -20.0f })
    {
        limiter.setThresholdDb (threshold);
        float left[64], right[64];
        std::fill_n (left, 64, 0.9f);
        std::fill_n (right, 64, 2.0f);
        float* const channels[] { left, right };
        AudioThreadGuard guard;
        limiter.processStereo (64, channels);
        EXPECT_EQ (guard.getCount(), 0) << guard.describe();
        EXPECT_NEAR (left[0], gainOf (threshold), 0.002f);
        EXPECT_NEAR (right[0], gainOf (threshold), 0.002f);
    }
    limiter.setThresholdDb (0.0f);
    EXPECT_EQ (settle (limiter, 2.0f), 2.0f) << "a threshold of 0 dB turns it off";
}

TEST (CMHKModel, ItsCeilingGlides)
{
    CMHKModel clipper (-6.0f);
    clipper.setThresholdDb (0.0f);
    std::vector<float> left (10000, 9.0f), right (10000, -9.0f);
    float* const channels[] { left.data(), right.data() };
    clipper.processStereo (10000, channels);
    EXPECT_NEAR (left[4409], (gainOf (-6.0f) + 1.0f) / 2.0f, 0.001f);
    EXPECT_NE (left[8818], 1.0f);
    EXPECT_EQ (left[8819], 1.0f);
    EXPECT_EQ (right[8819], -1.0f);
}

TEST (TovrinModel, ItsParameterIsTheDrive)
{
    TovrinModel drive (0.5f);
    EXPECT_EQ (drive.getParameterBase(), 0.5f);
    drive.setModelParameter (0.2f);
    EXPECT_NEAR (settle (drive, 0.001f), 0.001f * 0.988592f * std::pow (1.035395f, 30.0f), 1.0e-6f);
}
