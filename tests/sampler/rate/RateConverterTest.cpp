#include "sampler/rate/SRCChain.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

namespace norx
{

TEST (RateConverter, TakesTheFramesThatTheStagesNeed)
{
    struct Case
    {
        int hostRate;
        double engineRate;
        int hostFrames, engineFrames;
    };
    // clang-format off
    constexpr Case cases[] =
    {
        { 44100, 44100, 1000, 1000 },
        { 48000, 48000, 1000, 1000 },
        { 32000, 48000, 1024, 1536 },
        { 64000, 48000, 1024, 768 },
        { 88200, 44100, 1024, 512 },
        { 96000, 48000, 1000, 500 },
        { 96000, 48000, 1001, 501 },
        { 96000, 48000, 0, 0 },
        { 176400, 44100, 1024, 256 },
        { 192000, 48000, 1024, 256 },
        { 50000, 50000, 1000, 1000 },       // no stages fit: the voices play at the host's rate
        { 22050, 22050, 1000, 1000 }
    };
    // clang-format on
    for (const auto& c : cases)
    {
        const SRCChain chain (c.hostRate);
        EXPECT_EQ (chain.getEngineRate(), c.engineRate) << c.hostRate;
        EXPECT_EQ (chain.inputFramesFor (c.hostFrames), c.engineFrames) << c.hostRate;
    }
}

/** A tone keeps its pitch and level at every host rate, in blocks of changing length. */
TEST (RateConverter, KeepsTheSound)
{
    for (const auto hostRate : { 32000, 64000, 88200, 96000, 176400, 192000 })
    {
        SRCChain chain (hostRate);
        std::vector<float> output;
        long engineFrame = 0;
        for (int block = 1; output.size() < (size_t) hostRate / 2; block = block * 7 % 1021)
        {
            std::vector<float> input ((size_t) chain.inputFramesFor (block)), host ((size_t) block);
            for (auto& x : input)
                x = (float) std::sin (2 * std::numbers::pi * 1000.0 * (double) engineFrame++ / chain.getEngineRate());
            const float* const inputs[] { input.data() };
            float* const outputs[] { host.data() };
            chain.process (inputs, outputs, block, 1);
            output.insert (output.end(), host.begin(), host.end());
        }
        EXPECT_NEAR ((double) engineFrame / chain.getEngineRate(), (double) output.size() / hostRate, 0.0002)
            << hostRate;

        // What is left after taking out the tone is what the conversion added.
        double sine = 0, cosine = 0, total = 0;
        // Whole periods, after the start
        const auto first = (size_t) hostRate / 10, count = (size_t) hostRate * 3 / 10;
        for (size_t i = first; i < first + count; ++i)
        {
            const auto phase = 2 * std::numbers::pi * 1000.0 * (double) i / hostRate;
            sine += output[i] * std::sin (phase);
            cosine += output[i] * std::cos (phase);
            total += (double) output[i] * output[i];
        }
        const auto tone = 2 * (sine * sine + cosine * cosine) / (double) count;
        EXPECT_NEAR (std::sqrt (2 * tone / (double) count), 1.0, 0.03) << hostRate;
        EXPECT_LT (10 * std::log10 ((total - tone) / total), -50.0) << hostRate;
    }
}

}
