/*
 * Checks the building blocks of the amplifiers one by one: knob curves, knobs, gains, filters and
 * the oversampler. Knobs hold a value and tell their listeners; curves turn that value into a
 * gain, a frequency or a Q, and the stages add up what their knobs contribute. Gains are read off
 * directly by playing ones, since the output is then the gain itself. Several tests depend on
 * whether a stage has played before: a change made earlier applies at once, a later one glides.
 */
#include "amp/nodes/QvOverSamplingProcessor.h"
#include "amp/stages/QvAmpFilter.h"
#include "amp/stages/knobs/MasterControl.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

using namespace norx;

namespace
{
struct CountingListener final : KnobListener
{
    void knobMoved() override { ++moves; }
    int moves = 0;
};

std::vector<float> playOnes (AmpProcessor& stage, int numSamples)
{
    std::vector<float> left ((std::size_t) numSamples, 1.0f), right = left;
    float* const channels[] { left.data(), right.data() };
    // The samples go through as one block, and equal sides show that both channels get the same
    // gain.
    stage.process ({ numSamples, channels });
    EXPECT_EQ (left, right);
    return left;
}
}

TEST (KnobCurve, FollowsItsThreePoints)
{
    struct Case
    {
        KnobPoints points;
        float knob, expected, expectedDb;
    };
    const auto nan = std::numeric_limits<float>::quiet_NaN(); // not looked at
    // The curve runs in straight lines between its points and holds its end values outside them.
    // At 2.5 the frequency curve gives (100 + 1000) / 2 = 550, while evaluateDb() takes the middle
    // of the ratio, sqrt (100 * 1000) = 316.2. In the last three cases two points share a
    // position, so one segment has no width and must not lead to a division by zero.
    const Case cases[] {
        { { { 10, 5, 0 }, { 12, 0, -12 } }, -1, -12, -12 },
        { { { 10, 5, 0 }, { 12, 0, -12 } }, 2.5f, -6, nan },
        { { { 10, 5, 0 }, { 12, 0, -12 } }, 7.5f, 6, nan },
        { { { 10, 5, 0 }, { 12, 0, -12 } }, 11, 12, 12 },
        { { { 10, 5, 0 }, { 10000, 1000, 100 } }, 2.5f, 550, 316.2f },
        { { { 10, 5, 0 }, { 10000, 1000, 100 } }, 5, 1000, 1000 },
        { { { 10, 0, 0 }, { -9, 0, 0 } }, 0, 0, 0 },
        { { { 10, 0, 0 }, { -9, 0, 0 } }, 5, -4.5f, nan },
        { { { 10, 10, 0 }, { -18, -18, -36 } }, 5, -27, nan },
    };
    for (const auto& c : cases)
    {
        const auto curve = makeKnobCurve (c.points);
        EXPECT_NEAR (curve.evaluate (c.knob), c.expected, 0.001f) << c.knob;
        if (! std::isnan (c.expectedDb))
        {
            EXPECT_NEAR (curve.evaluateDb (c.knob), c.expectedDb, 0.05f) << c.knob;
        }
    }
}

TEST (SingleValueControl, TellsEveryListenerOnce)
{
    SingleValueControl knob (5.0f);
    CountingListener listener;
    knob.addListener (listener);
    // Adding a listener again must not make it hear a move twice.
    knob.addListener (listener);
    knob.setValue (6.0f);
    EXPECT_EQ (listener.moves, 1);

    knob.setValue (std::numeric_limits<float>::quiet_NaN());
    EXPECT_EQ (knob.getValue(), 6.0f) << "a damaged preset must not silence the amplifier";
}

TEST (QvAmpGain, GlidesWhilePlayingAndOnlyThen)
{
    QvAmpGain gain (0.0f);
    gain.setGainDb (-20.0f);
    // Nothing has been played yet, so the first sample already has the new gain of 0.1.
    EXPECT_NEAR (playOnes (gain, 1)[0], 0.1f, 1.0e-6f) << "no burst at the start";

    gain.setGainDb (0.0f);
    // The reset ends the glide from -20 dB to 0 dB, so that the samples below are exactly 1 from
    // the first one on.
    gain.reset();
    EXPECT_EQ (playOnes (gain, 100), std::vector<float> (100, 1.0f)) << "0 dB leaves the samples as they are";

    gain.setGainDb (-6.0f);
    const auto signal = playOnes (gain, 5000);
    // The gain moves in a straight line over 4410 samples, not in decibels: the middle is the mean
    // of both factors, about 0.7506. One sample before the end, a step of 0.000113 is still
    // missing.
    EXPECT_NEAR (signal[2204], (1.0f + 0.501187f) / 2.0f, 1.0e-4f);
    EXPECT_GT (signal[4408], 0.5012f);
    EXPECT_NEAR (signal[4409], 0.501187f, 1.0e-6f);

    gain.setGainDb (-100.0f);
    // -100 dB would be a factor of 0.00001, but it counts as silence and gives a true zero.
    EXPECT_EQ (playOnes (gain, 4411).back(), 0.0f);
}

TEST (QvAmpGainWrap, AddsUpItsKnobs)
{
    SingleValueControl first (5.0f), second (5.0f);
    QvAmpGainWrap gain (first, makeKnobCurve ({ 10, 5, 0 }, { 12, 0, -12 }));
    gain.addControl (second, makeKnobCurve ({ 10, 5, 0 }, { 6, 0, -6 }));
    EXPECT_NEAR (gain.getGainDb(), 0.0f, 1.0e-5f);
    first.setValue (10.0f);
    second.setValue (10.0f);
    // The decibels of the knobs are added, 12 + 6 = 18, so their factors multiply to 7.943.
    EXPECT_NEAR (gain.getGainDb(), 18.0f, 1.0e-5f);
    EXPECT_NEAR (playOnes (gain, 1)[0], 7.943f, 0.001f);

    // The base is the curve's middle output: a constant curve gives a constant gain.
    SingleValueControl knob (2.0f);
    QvAmpGainWrap constant (knob, makeKnobCurve ({ 10, 5, 0 }, { -6, -6, -6 }));
    EXPECT_NEAR (constant.getGainDb(), -6.0f, 1.0e-5f);
}

TEST (MasterControl, ItsLawCanBeShifted)
{
    MasterControl master (makeKnobCurve ({ 10, 5, 0 }, { 9, 0, -18 }), 5.0f);
    // A shift replaces the one before it and does not add to it: after 1 and then -3 the knob at
    // 10 gives 9 - 3 = 6 dB.
    for (auto offset : { 1.0f, -3.0f, 0.0f })
    {
        master.shiftCurve (offset);
        for (auto [knob, expected] : { std::pair { 0.0f, -18.0f }, { 5.0f, 0.0f }, { 10.0f, 9.0f } })
        {
            master.setValue (knob);
            EXPECT_NEAR (master.getGainDb(), expected + offset, 1.0e-4f);
        }
    }
}

TEST (QvAmpFilter, FollowsItsKnobs)
{
    SingleValueControl tone (5.0f), drive (5.0f);

    QvAmpFilter peak;
    peak.setup (FilterType::peak, 44100.0f, 500.0f, 1.0f, -5.0f, 2);
    peak.addFrequencyControl (tone, makeKnobCurve ({ 10, 5, 0 }, { 2000, 500, 125 }));
    peak.addGainControl (tone, makeKnobCurve ({ 10, 5, 0 }, { 3, -5, -9 }));
    peak.addGainControl (drive, makeKnobCurve ({ 10, 5, 0 }, { 2, 0, 0 }));
    peak.addQControl (drive, makeKnobCurve ({ 10, 5, 0 }, { 4, 1, 1 }));
    EXPECT_NEAR (peak.getMagnitudeDb (500.0f), -5.0f, 0.01f);

    tone.setValue (7.5f);
    drive.setValue (10.0f);
    // Halfway from 500 to 2000 Hz the curve is followed by ratio: sqrt (500 * 2000) = 1000, where
    // a straight line would give 1250.
    EXPECT_NEAR (peak.getFrequency(), 1000.0f, 0.1f);
    // The base of -5 dB, plus the tone knob halfway from -5 to 3, which adds 4, plus 2 from the
    // drive knob.
    EXPECT_NEAR (peak.getGainDb(), -5.0f + 4.0f + 2.0f, 0.001f);
    EXPECT_NEAR (peak.getQ(), 4.0f, 0.001f);
    EXPECT_NEAR (peak.getMagnitudeDb (1000.0f), 1.0f, 0.01f);

    peak.addFrequencyControl (drive, makeKnobCurve ({ 10, 5, 0 }, { 100, 5000, 5000 }));
    EXPECT_EQ (peak.getFrequency(), 20.0f);

    QvAmpFilter highPass;
    highPass.setup (FilterType::highPass, 44100.0f, 100.0f, 1.0f, 0.0f, 4);
    const auto before = highPass.getMagnitudeDb (100.0f);
    // A high-pass has no gain to set, so a knob bound to it must leave the response alone.
    highPass.addGainControl (tone, makeKnobCurve ({ 10, 5, 0 }, { 20, 0, 0 }));
    EXPECT_EQ (highPass.getMagnitudeDb (100.0f), before);
}

TEST (QvAmpFilter, KnobsDoNotClick)
{
    for (const auto& [type, frequency, q] : { std::tuple { FilterType::lowShelf, 800.0f, 0.7f },
                                              { FilterType::peak, 200.0f, 1.0f },
                                              { FilterType::highShelf, 100.0f, 0.7f } })
    {
        SingleValueControl knob (0.0f);
        QvAmpFilter filter;
        filter.setup (type, 44100.0f, frequency, q, 0.0f, 2);
        filter.addGainControl (knob, makeKnobCurve ({ 10, 5, 0 }, { 20, 0, -20 }));

        // Around the knob's jump the sound bends as little as it did before: a click is a sharp corner.
        std::vector<float> audio (8820);
        for (std::size_t i = 0; i < audio.size(); ++i)
            audio[i] = std::sin (2.0f * std::numbers::pi_v<float> * 200.0f * (float) i / 44100.0f);
        float* const channel[] { audio.data() };
        const Block whole { 8820, channel, 1 };
        // The first part lets the filter play at -20 dB, so the knob's jump to 20 dB at sample
        // 4000 happens during the sound.
        filter.process (whole.part (0, 4000));
        knob.setValue (10.0f);
        filter.process (whole.part (4000, 4820));

        auto sharpest = 0.0f;
        // The second difference measures the bend. For a 200 Hz sine of level 1 it reaches (2 * pi
        // * 200 / 44100) squared, about 0.0008, just below the limit of 0.001.
        for (std::size_t i = 3900; i < 4100; ++i)
            sharpest = std::max (sharpest, std::abs (audio[i + 1] - 2.0f * audio[i] + audio[i - 1]));
        EXPECT_LT (sharpest, 0.001f) << (int) type;
        // Without this check a filter that ignored the knob would pass. A peak of 5 is about 14 dB
        // above the sine.
        EXPECT_GT (*std::max_element (audio.end() - 1000, audio.end()), 5.0f);
    }
}

TEST (QvOverSamplingProcessor, RunsItsStageAtFourTimesTheRateInShortBlocks)
{
    struct Inner final : AmpProcessor
    {
        // Notes the block sizes and leaves the sound alone, so what comes back shows the
        // resampling by itself.
        void process (const Block& block) override { blocks.push_back (block.numSamples); }
        std::vector<int> blocks;
    };

    Inner inner;
    QvOverSamplingProcessor oversampler (inner);
    EXPECT_EQ (inner.getSampleRate(), 176400.0f);

    // A sine comes back at its own level, some samples late.
    std::vector<float> left (512), right (512);
    float* const channels[] { left.data(), right.data() };
    double energy = 0.0;
    for (int block = 0; block < 20; ++block)
    {
        for (int i = 0; i < 512; ++i)
            left[(std::size_t) i] = std::sin (0.1f * (float) (block * 512 + i));
        right = left;
        oversampler.process ({ 512, channels });
        // The first ten blocks are left out while the filters fill. The other ten have 5120
        // samples, and a sine of level 1 has a mean square of 0.5.
        if (block >= 10)
            for (auto x : left)
                energy += x * x;
    }
    EXPECT_NEAR (energy / 5120.0, 0.5, 0.005);
    // 512 samples become 2048 at four times the rate, passed on as four blocks of 512; 20 blocks
    // make 80.
    EXPECT_EQ (inner.blocks, std::vector<int> (80, 512));

    oversampler.setSampleRate (48000.0f);
    EXPECT_EQ (inner.getSampleRate(), 192000.0f);

    // Silence puts the stage to rest, a signal wakes it.
    const auto playSilence = [&] {
        std::fill (left.begin(), left.end(), 0.0f);
        std::fill (right.begin(), right.end(), 0.0f);
        oversampler.process ({ 512, channels });
    };
    // The filters need time to ring out before the stage may rest, so the check waits for 40
    // silent blocks and looks at the next one.
    for (int block = 0; block < 40; ++block)
        playSilence();
    inner.blocks.clear();
    playSilence();
    EXPECT_TRUE (inner.blocks.empty());
    // A single quiet sample is enough to start the stage again within the same block.
    left[0] = 0.001f;
    oversampler.process ({ 512, channels });
    EXPECT_FALSE (inner.blocks.empty());
}
