/*
 * Measures the Butterworth filters in two ways: by the magnitude they report for their design, and
 * by the level of sines that are played through them. Most checks rest on the level at the cutoff,
 * which depends on the order, so finding that level at a frequency shows where the cutoff stands
 * at that moment. Others cover the glide between cutoffs, the limits put on settings, and
 * stability when settings are extreme or jump.
 */
#include "dsp/filters/ButterworthFilter.h"
#include "dsp/filters/MITFilter.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <limits>
#include <numbers>

using namespace norx;

namespace
{
constexpr double rate = 176400.0;

double toDb (double magnitude) { return 20.0 * std::log10 (magnitude); }

/** The magnitude of a sine after the filter has settled on it. */
double playSine (const std::vector<BandPassFilter*>& bands, double frequency)
{
    constexpr int numSamples = 65536;
    double sine = 0.0, cosine = 0.0;
    for (int i = 0; i < numSamples; ++i)
    {
        const auto phase = 2.0 * std::numbers::pi * frequency / rate * i;
        float sum = 0.0f;
        // Each band filters its own copy of the sample, and the outputs are added as the sum of a
        // split signal would be.
        for (auto* band : bands)
        {
            auto left = (float) std::sin (phase), right = 0.0f;
            float* const channels[] { &left, &right };
            band->processStereo (1, channels);
            sum += left;
        }
        // The first half lets the filters settle, also from the sine of an earlier call. The
        // second half is compared with a sine and a cosine, so that the phase shift of the filters
        // does not matter.
        if (i >= numSamples / 2)
        {
            sine += sum * std::sin (phase);
            cosine += sum * std::cos (phase);
        }
    }
    // A sine of amplitude 1 adds up to half the number of samples counted: 32768 / 2 = 16384, and
    // 16384 * 4 / 65536 is 1 again.
    return std::hypot (sine, cosine) * 4.0 / numSamples;
}
}

TEST (ResonantButterworth, LevelAtTheCutoffBelongsToTheOrder)
{
    // The entry for an order is at order - 1. Order 5 is not tested, and its 0.0 just keeps the
    // place.
    const std::array<double, 6> expected { -3.01, -0.97, -3.98, -3.89, 0.0, -5.19 };
    for (int order : { 1, 2, 3, 4, 6 })
        for (auto kind : { ResonantButterworth::Kind::lowPass, ResonantButterworth::Kind::highPass })
        {
            // Each order loses 6.02 dB per octave, so 24.08 over four, and each pair of poles
            // gives 6.02 back. Order 3 has one pair: -72.24 + 6.02 = -66.22. The division has to
            // be a whole one for this.
            const auto stopBand = -24.08 * order + 6.02 * (order / 2); // four octaves away
            const auto isLow = kind == ResonantButterworth::Kind::lowPass;
            ResonantButterworth filter (kind);
            filter.setParameters ({ .sampleRate = rate, .frequency = 1000.0, .order = order });
            EXPECT_NEAR (toDb (filter.magnitudeAt (1000.0 / rate)), expected.at ((std::size_t) (order - 1)), 0.01);
            EXPECT_NEAR (toDb (filter.magnitudeAt ((isLow ? 1.0 : 80000.0) / rate)), 0.0, 0.01);
            EXPECT_NEAR (toDb (filter.magnitudeAt ((isLow ? 16000.0 : 62.5) / rate)), stopBand, 2.0);
        }

    // The order is not given here, so the default one applies, and the resonance alone lifts the
    // level at the cutoff.
    ResonantButterworth resonant (ResonantButterworth::Kind::lowPass);
    resonant.setParameters ({ .sampleRate = rate, .frequency = 1000.0, .resonance = 20.0 });
    EXPECT_NEAR (toDb (resonant.magnitudeAt (1000.0 / rate)), 2.01, 0.01);
}

TEST (ResonantButterworth, NeighbouringBandsSumFlat)
{
    // The splits that the amplifiers use.
    const std::vector<std::vector<float>> splits {
        { 20, 120, 500, 3000, 20000 }, { 20, 750, 20000 }, { 20, 200, 3000, 20000 }, { 20, 100, 360, 1800, 20000 }
    };

    for (const auto& edges : splits)
    {
        std::vector<std::unique_ptr<BandPassFilter>> owned;
        std::vector<BandPassFilter*> bands;
        for (std::size_t i = 1; i < edges.size(); ++i)
        {
            // The filters are owned by one vector and reached through the other. The plain
            // pointers stay valid while the owning vector grows, because the filters themselves do
            // not move.
            bands.push_back (owned.emplace_back (std::make_unique<BandPassFilter>()).get());
            bands.back()->setup ((float) rate, 6, edges[i - 1], edges[i]);
        }

        // Looks at the inner edges, where two bands meet; beyond the outer ones the sum falls off.
        // For 750 Hz it plays 600, 750 and 937.5 Hz.
        for (std::size_t i = 1; i + 1 < edges.size(); ++i)
            for (auto ratio : { 0.8, 1.0, 1.25 })
                EXPECT_NEAR (toDb (playSine (bands, edges[i] * ratio)), 0.0, 0.95) << edges[i] * ratio << " Hz";
    }
}

// A level of -0.97 dB marks the cutoff at order 2, so each check reads the level at the frequency
// where the cutoff should be. The buffers hold silence, as the glide advances with the number of
// samples and not with their content.
TEST (ResonantButterworth, GlidesToANewCutoffButNotToANewRate)
{
    LowPassFilter filter;
    filter.setup (44100.0f, 1000.0f, 2, 1.0f);
    std::vector<float> left (2048), right (2048);
    float* const channels[] { left.data(), right.data() };
    const auto levelAt = [&filter] (double frequency, double sampleRate) {
        std::vector<float> response;
        filter.getMagnitudeResponseDb ({ (float) (2.0 * std::numbers::pi * frequency / sampleRate) }, response);
        return response.at (0);
    };

    EXPECT_NEAR (levelAt (1000, 44100), -0.97, 0.01) << "the first design holds at once";

    // Once a sample has been played, the next design is no longer taken at once: the cutoff still
    // reads 1000 Hz right after the setup.
    filter.processStereo (1, channels);
    filter.setup (44100.0f, 3000.0f, 2, 1.0f);
    EXPECT_NEAR (levelAt (1000, 44100), -0.97, 0.01);
    filter.processStereo (1024, channels);
    // The cutoff moves evenly in Hz, so half way from 1000 to 3000 is 2000. A glide by equal
    // ratios would stand near 1732.
    EXPECT_NEAR (levelAt (2000, 44100), -0.97, 0.01) << "half way after 1024 samples";
    filter.processStereo (1024, channels);
    EXPECT_NEAR (levelAt (3000, 44100), -0.97, 0.01);

    // A new rate takes effect without any samples being played, unlike a new cutoff.
    filter.setup (176400.0f, 3000.0f, 2, 1.0f);
    EXPECT_NEAR (levelAt (3000, 176400), -0.97, 0.01);

    filter.setup (176400.0f, 500.0f, 2, 1.0f);
    filter.reset();
    EXPECT_NEAR (levelAt (500, 176400), -0.97, 0.01) << "a filter without a signal has nothing to glide from";
}

TEST (ResonantButterworth, StaysStableWhateverItIsTold)
{
    const auto nan = std::numeric_limits<float>::quiet_NaN();
    BandPassFilter band;
    HighPassFilter high;
    LowPassFilter low;
    std::vector<float> left (4096), right (4096);
    // Frequency, q and order, with values that are negative, zero, undefined or very high. The
    // filters are kept from one case to the next, so each case also starts from the state that the
    // last one left.
    for (auto [frequency, q, order] :
         { std::tuple { 22000.0f, 100.0f, 9 }, { -5.0f, 0.0f, 0 }, { nan, 1.0f, 2 }, { 20.0f, -4.0f, 6 } })
    {
        low.setup (44100.0f, frequency, order, q);
        high.setup (44100.0f, frequency, order, q);
        band.setup (44100.0f, order, frequency, 30000.0f);
        std::fill (left.begin(), left.end(), 0.5f);
        std::fill (right.begin(), right.end(), -0.5f);
        float* const channels[] { left.data(), right.data() };
        // The three filters work one after another on the same buffers, so what is checked is the
        // sound that has passed through all of them.
        for (RBJFilter* filter : std::initializer_list<RBJFilter*> { &low, &high, &band })
            filter->processStereo (4096, channels);
        for (auto x : left)
            ASSERT_TRUE (std::isfinite (x)) << frequency;
    }

    // A knob thrown from end to end while a loud low note plays.
    LowPassFilter swept;
    swept.setup (44100.0f, 100.0f, 6, 1.0f);
    for (int i = 0; i < 30000; ++i)
    {
        // The cutoff is thrown every 3000 samples, to 20000 Hz at 0 and 6000 and to 100 Hz at 3000
        // and 9000. The sine has an amplitude of 1 and lies near 211 Hz, between the two, and the
        // output may not reach eight times that.
        if (i % 3000 == 0)
            swept.setup (44100.0f, i % 6000 == 0 ? 20000.0f : 100.0f, 6, 1.0f);
        auto sample = (float) std::sin (0.03 * i);
        swept.processMono (1, &sample);
        ASSERT_LT (std::abs (sample), 8.0f);
    }
}

TEST (PassFilters, HoldTheirCutoffsAndEdges)
{
    HighPassFilter high;
    high.setup (44100.0f, 22000.0f, 2, 1.0f);
    // The cutoffs are held within limits: 22000 Hz comes back as 21950 at this rate, and 20 Hz as
    // 50.
    EXPECT_EQ (high.getParameters().frequency, 21950.0);
    LowPassFilter low;
    low.setup (44100.0f, 20.0f, 2, 1.0f);
    EXPECT_EQ (low.getParameters().frequency, 50.0);

    BandPassFilter band;
    band.setup (44100.0f, 4, 1500.0f, 2500.0f);
    // The two edges are kept as their plain mean, (1500 + 2500) / 2, and their distance.
    EXPECT_EQ (band.getParameters().frequency, 2000.0);
    EXPECT_EQ (band.getParameters().bandwidth, 1000.0);
    EXPECT_EQ (band.getParameters().order, 4);
}

// Unlike the resonant filter above, this one is 3.01 dB down at its cutoff whatever the order, and
// it leaves a constant unchanged.
TEST (ButterworthFilter, IsTheTextbookFilter)
{
    for (int order : { 1, 2, 4, 6 })
    {
        ButterworthFilter filter (2);
        filter.designLowPass (44100.0, 4410.0, order);

        // One channel plays a sine at the cutoff, the other a constant.
        auto energy = 0.0, constant = 0.0;
        for (int i = 0; i < 2000; ++i)
        {
            const auto y = filter.processSample (0, (float) std::sin (0.2 * std::numbers::pi * i));
            // The first 1000 samples are left out while the filter settles. The sine takes ten
            // samples a cycle, so the other 1000 hold a hundred whole cycles, and at amplitude 1
            // their squares add up to 500, the divisor below.
            energy += i < 1000 ? 0.0f : y * y;
            constant = filter.processSample (1, -1.0f);
        }
        EXPECT_NEAR (toDb (std::sqrt (energy / 500.0)), -3.01, 0.01) << order;
        EXPECT_NEAR (constant, -1.0, 1.0e-3) << order;
    }
}
