/*
 * Sends the same noise through two splitters and through one separate filter per band, then
 * compares them sample by sample. The second splitter is built with false; both have to agree
 * exactly, while the filters may differ from them by 1e-6. All of them keep their state through
 * thirty blocks, so a slip in one block can also show in later ones.
 */
#include "dsp/filters/BandSplitter.h"
#include "dsp/filters/MITFilter.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <random>
#include <vector>

using namespace norx;

/** However many bands are computed side by side, and on whichever processor: each is what its filter alone makes, also
    when the sides part after a while. */
TEST (BandSplitter, GivesEveryBandWhatItsFilterWouldAlone)
{
    constexpr auto rate = 192000.0f;
    // Band n lies between edges n and n + 1, so these five edges serve at most four bands.
    constexpr float edges[] { 20, 125, 500, 3000, 20000 };
    constexpr int blocks[] { 512, 1, 200, 512 };
    std::mt19937 random (1);
    std::uniform_real_distribution<float> noise (-1.0f, 1.0f);

    for (std::size_t numBands = 2; numBands <= BandSplitter::maxBands; ++numBands)
    {
        BandSplitter splitters[] { BandSplitter(), BandSplitter (false) };
        std::vector<BandPassFilter> filters (numBands);
        for (std::size_t band = 0; band < numBands; ++band)
        {
            for (auto& splitter : splitters)
                splitter.addBand (edges[band], edges[band + 1]);
            filters[band].setup (rate, 6, edges[band], edges[band + 1]);
        }
        for (auto& splitter : splitters)
            splitter.setSampleRate (rate);

        for (int block = 0; block < 30; ++block)
        {
            // Blocks 0 to 14 have one side, blocks 15 to 29 two. The lengths repeat every four
            // blocks, so a block of a single sample falls between longer ones.
            const auto count = blocks[block % 4], numSides = block < 15 ? 1 : 2;
            std::array<std::array<float, 512>, 2> input;
            for (auto& side : input)
                std::generate (side.begin(), side.end(), [&] { return noise (random); });
            // The filters below run in stereo throughout. With equal input their right side has
            // the same past as their left when the sides part at block 15, and the splitter must
            // go on from there as if it had computed both.
            if (numSides == 1)
                input[1] = input[0];

            using Outputs = std::array<std::array<std::array<float, 512>, 2>, BandSplitter::maxBands>;
            Outputs split[2];
            for (int i = 0; i < 2; ++i)
            {
                // the first band works in place
                split[i][0] = input;
                std::array<float*, 2> outputs[BandSplitter::maxBands];
                for (std::size_t band = 0; band < numBands; ++band)
                    outputs[band] = { split[i][band][0].data(), split[i][band][1].data() };
                splitters[i].process (count, numSides, outputs[0].data(), outputs);
            }

            for (std::size_t band = 0; band < numBands; ++band)
            {
                auto alone = input;
                float* const channels[] { alone[0].data(), alone[1].data() };
                filters[band].processStereo (count, channels);
                for (int side = 0; side < numSides; ++side)
                    for (int i = 0; i < count; ++i)
                    {
                        ASSERT_NEAR (split[0][band][side][i], alone[side][i], 1.0e-6f) << numBands << " " << block;
                        ASSERT_EQ (split[0][band][side][i], split[1][band][side][i]);
                    }
            }
        }
    }
}
