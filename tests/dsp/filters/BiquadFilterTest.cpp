/*
 * Checks a single second-order section from two directions: the response it reports for its
 * coefficients, and the samples it puts out. The tests cover the design of each type, the refusal
 * of impossible settings, stability near and above half the rate, and the glide from one design to
 * the next. The last test takes the smoothed section by itself, with coefficients simple enough to
 * follow by hand.
 */
#include "dsp/filters/BiquadFilter.h"
#include "dsp/filters/SmoothedBiquad.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <numbers>

using namespace norx;

namespace
{
// Reads the response at one frequency. The filter wants radians per sample, so 22050 Hz at a rate
// of 44100 becomes pi.
float at (const RBJFilter& filter, float frequency, float rate = 44100.0f)
{
    std::vector<float> response;
    filter.getMagnitudeResponseDb ({ 2.0f * std::numbers::pi_v<float> * frequency / rate }, response);
    return response.at (0);
}
}

TEST (BiquadFilter, EveryTypeHasItsResponse)
{
    struct Case
    {
        FilterType type;
        float frequency, q, gainDb;
        // The frequency in Hz at which the response is read, which need not be the one the filter
        // is designed for, and the level expected there within 0.1 dB.
        float atFrequency, expectedDb;
    };
    // At a q of 1 the pass filters are 3.01 dB down at their cutoff, which is a gain of 0.7071. A
    // decade below it, a second-order high pass has lost 40 dB. A shelf has half its gain in dB at
    // its own frequency: -7.5 of -15, and 4.5 of 9. At half the rate a low pass has a zero, whose
    // level in dB has no finite value; -100 is expected there.
    const Case cases[] {
        { FilterType::highPass, 1000, 1, 0, 1000, -3.01f },
        { FilterType::highPass, 1000, 1, 0, 100, -40.0f },
        { FilterType::lowPass, 1000, 1, 0, 1000, -3.01f },
        { FilterType::lowPass, 1000, 1, 0, 10, 0.0f },
        { FilterType::lowPass, 1000, 1, 0, 22050, -100.0f },
        { FilterType::lowShelf, 200, 0.5f, -15, 1, -15.0f },
        { FilterType::lowShelf, 200, 0.5f, -15, 200, -7.5f },
        { FilterType::highShelf, 2000, 0.5f, 9, 22000, 9.0f },
        { FilterType::highShelf, 2000, 0.5f, 9, 2000, 4.5f },
        { FilterType::peak, 500, 1, 6, 500, 6.0f },
        // The bandwidth is 1 / (0.7071 Q) octaves between the points of half the gain.
        { FilterType::peak, 500, 1, 6, 500.0f * std::exp2 (0.7071f), 3.0f },
        { FilterType::lowShelf, 200, 0.5f, 0, 77, 0.0f },
    };

    for (const auto& c : cases)
    {
        BiquadFilter filter;
        filter.setup (c.type, 44100.0f, c.frequency, c.q, c.gainDb);
        EXPECT_NEAR (at (filter, c.atFrequency), c.expectedDb, 0.1f)
            << "type " << (int) c.type << " at " << c.atFrequency << " Hz";
    }
}

// An undesigned filter has to turn ones into zeros. Afterwards one valid design must survive a row
// of settings that cannot be used.
TEST (BiquadFilter, IsSilentUntilDesignedAndIgnoresWhatCannotBeDesigned)
{
    BiquadFilter filter;
    float left[] { 1.0f, 1.0f }, right[] { 1.0f, 1.0f };
    float* const channels[] { left, right };
    filter.processStereo (2, channels);
    EXPECT_EQ (left[1], 0.0f);
    EXPECT_EQ (right[0], 0.0f);

    filter.setup (FilterType::peak, 44100.0f, 1000.0f, 1.0f, 6.0f);
    const auto nan = std::numeric_limits<float>::quiet_NaN();
    // One value is wrong in each call: the rate, the frequency, the q, the gain or the type. The
    // usable calls would leave 0 dB at 1000 Hz, so the 6 dB read at the end show that the first
    // design still stands.
    filter.setup (FilterType::peak, 0.0f, 500.0f, 1.0f, 0.0f);
    filter.setup (FilterType::peak, 44100.0f, -1.0f, 1.0f, 0.0f);
    filter.setup (FilterType::peak, 44100.0f, 500.0f, 1.0e-7f, 0.0f);
    filter.setup (FilterType::peak, 44100.0f, nan, 1.0f, 0.0f);
    filter.setup (FilterType::peak, 44100.0f, 500.0f, 1.0f, nan);
    filter.setup (FilterType::peak, 44100.0f, 0.0f, 1.0f, 0.0f);
    filter.setup (FilterType::bandPass, 44100.0f, 500.0f, 1.0f, 0.0f);
    filter.setup (static_cast<FilterType> (9), 44100.0f, 500.0f, 1.0f, 0.0f);
    EXPECT_NEAR (at (filter, 1000.0f), 6.0f, 0.01f);
}

TEST (BiquadFilter, StaysInRangeWhereTheRateIsTooLowForIt)
{
    // Takes the types numbered below bandPass, so it relies on the order of the enumeration. At a
    // rate of 8000 the frequencies lie at half the rate or above it.
    for (int type = 0; type < (int) FilterType::bandPass; ++type)
        for (const auto frequency : { 4000.0f, 5000.0f, 9000.0f, 20000.0f })
        {
            BiquadFilter filter;
            filter.setup ((FilterType) type, 8000.0f, frequency, 1.0f, 12.0f);
            std::vector<float> sound (8000);
            // A single impulse followed by silence. After a second of samples a stable filter has
            // rung out, whereas a growing or undefined output fails the comparison.
            sound[0] = 1.0f;
            filter.processMono ((int) sound.size(), sound.data());
            EXPECT_LT (std::abs (sound.back()), 1.0e-3f) << type << " at " << frequency << " Hz";
        }
}

TEST (BiquadFilter, StereoAndMonoAgree)
{
    const auto make = [] {
        auto filter = std::make_shared<BiquadFilter>();
        filter->setup (FilterType::lowPass, 44100.0f, 3000.0f, 2.0f, 0.0f);
        return filter;
    };

    // Impulses of 1 and 0.5. The filter is linear, so the right side must be half of the left, and
    // the left must match the mono run bit for bit. Each run gets a new filter, as one that had
    // already played would start with a past.
    float left[64] { 1.0f }, right[64] { 0.5f }, mono[64] { 1.0f };
    float* const channels[] { left, right };
    make()->processStereo (64, channels);
    make()->processMono (64, mono);

    for (int i = 0; i < 64; ++i)
    {
        EXPECT_EQ (left[i], mono[i]);
        EXPECT_NEAR (right[i], 0.5f * mono[i], 1.0e-7f);
    }
}

TEST (BiquadFilter, GlidesOnlyWhileItSounds)
{
    // A low shelf lifts 0 Hz by its gain: the output of a constant shows where the filter stands.
    const auto lift = [] (BiquadFilter& filter, float gainDb) {
        filter.glideTo (FilterType::lowShelf, 44100.0f, 4000.0f, 1.0f, gainDb);
    };
    // Plays a constant of 1 on both sides and returns the left one, after checking that the right
    // one is equal.
    const auto play = [] (BiquadFilter& filter, int count) {
        std::vector<float> left ((std::size_t) count, 1.0f), right = left;
        float* const channels[] { left.data(), right.data() };
        filter.processStereo (count, channels);
        EXPECT_EQ (left, right);
        return left;
    };

    BiquadFilter filter;
    lift (filter, 0.0f);
    EXPECT_NEAR (play (filter, 300).front(), 1.0f, 1.0e-5f) << "the first design holds at once";

    // 20 dB is a gain of 10. After 700 samples the output must still be below 8, and after 3000
    // more it must have arrived.
    lift (filter, 20.0f);
    const auto before = play (filter, 700), after = play (filter, 3000);
    auto last = 1.0f;
    for (const auto* part : { &before, &after })
        for (const auto x : *part)
        {
            // No sample may move by 0.05 or more from the one before, so the climb from 1 to 10
            // takes more than 180 samples. The comparison runs on across the border between the
            // two parts.
            ASSERT_LT (std::abs (x - last), 0.05f);
            last = x;
        }
    EXPECT_NEAR (last, 10.0f, 0.01f);
    EXPECT_LT (before.back(), 8.0f);

    // The reset drops the state left from the gain of 10. The new design then holds from the first
    // sample, where a glide would still put out nearly 10.
    filter.reset();
    lift (filter, 0.0f);
    EXPECT_NEAR (play (filter, 1).front(), 1.0f, 1.0e-5f) << "nothing to glide from after a reset";
}

TEST (SmoothedBiquad, GlidesToItsTargets)
{
    SmoothedBiquad section;
    EXPECT_EQ (section.processSample (0.7), 0.7);

    // The first coefficient goes from 1 to 3 in four equal steps: 1.5, 2.0, 2.5, 3.0, and then
    // stays. The other four are zero, so no output depends on earlier samples, and the values can
    // be compared exactly.
    section.setTargets ({ 3.0, 0.0, 0.0, 0.0, 0.0 }, 4);
    EXPECT_EQ (section.processSample (1.0), 1.5);
    EXPECT_EQ (section.processSample (1.0), 2.0);
    section.processSample (1.0);
    EXPECT_EQ (section.processSample (1.0), 3.0);
    EXPECT_EQ (section.processSample (1.0), 3.0);

    // The mix goes from 1 to 0 in two samples. The first is half filtered and half plain, 0.5 * 3
    // + 0.5 * 1 = 2, and the second is the plain input.
    section.setMix (0.0, 2);
    EXPECT_EQ (section.processMixed (1.0), 2.0);
    EXPECT_EQ (section.processMixed (1.0), 1.0);

    section.reset();
    EXPECT_EQ (section.processSample (0.7), 0.7);
}
