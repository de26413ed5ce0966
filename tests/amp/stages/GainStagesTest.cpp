/*
 * Checks how tables of filters, bands and knob bindings become a working amplifier, and how the
 * gain stages treat a sine. SmallAmp joins an equaliser, an oversampled gain stage and a bass
 * boost, and its knobs move their parameters through bindingTable. The level tests play a sine
 * with playSine(), which replaces the signal by its processed version, and compare the peak of the
 * second half with decibel sums. The delay of the boost is measured with a single impulse instead.
 */
#include "amp/stages/BassBoostCore.h"
#include "amp/stages/knobs/KnobBindings.h"
#include "support/AudioThreadGuard.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace norx;
using namespace norx::rows;

namespace
{
// A small amplifier, written as the real ones are.
enum Knob { gain, bass, presence };

// clang-format off
constexpr FilterRow preEqTable[] {
    // Filters and bands are counted from 1 in the bindings: preEq (1) is this shelf and preEq (2)
    // the peak below it.
    lowShelf (40, 0.5, -15),
    peak     (500, 0.4, 3),
    lowPass  (3800, 1, 2),
};

// The last two numbers of a row are the band's input and output level in dB. The second band, for
// example, starts with 3 and -6, to which the knobs add their share.
constexpr BandRow bandTable[] {
    { 20,   500,   cmhkModel (-9),                                   0, 0 },
    { 500,  3000,  cmhkModelARSmooth (-9, 0.015, 0.15),              3, -6 },
    { 3000, 20000, cmModelARSmooth (-18, 1, 0.02, 0.2, 9000),        0, -3 },
};
// clang-format on

constexpr GainKnobTable gainTable { 2.5, KnobPoints { { 10, 2.5, 0 }, { 42, 3, -9 } }, constant (-6), bandTable };

// clang-format off
constexpr BindingRow bindingTable[] {
    { gain,     preEq (1), Drives::filterGain,       { 10, 2.5, 0 }, { -4, -15, -15 } },
    { gain,     band (2),  Drives::inputLevel,       { 10, 2.5, 0 }, { 6, 0, 0 } },
    { bass,     preEq (1), Drives::filterGain,       { 10, 5, 0 },   { -5, -15, -25 } },
    { bass,     preEq (2), Drives::filterFrequency,  { 10, 5, 0 },   { 2000, 500, 125 } },
    { bass,     band (2),  Drives::outputLevel,      { 10, 5, 0 },   { 3, 0, -3 } },
    { bass,     boost,     Drives::outputLevel,      { 10, 5, 0 },   { -12, -18, -36 } },
    { presence, band (3),  Drives::lowPassFrequency, { 10, 5, 0 },   { 20000, 9000, 3000 } },
};
// clang-format on

struct SmallAmp final : AmpProcessor
{
    SmallAmp()
    {
        // The knobs stand in the order of the enum, so that gain, bass and presence in the
        // bindings reach the right ones. The gain knob appears twice, because it also holds the
        // bands.
        bindKnobs (bindingTable, { .knobs = { &gainKnob, &bassKnob, &presenceKnob },
                                   .preEq = &equaliser,
                                   .bands = &gainKnob,
                                   .boost = &boostCore.getDrive() });
        addChild (equaliser);
        addChild (oversampler);
        addChild (boostCore);
    }

    // Members are built in this order, so the gain knob has to come before the oversampler that is
    // given a reference to it.
    FilterChain equaliser { preEqTable };
    GainKnob gainKnob { gainTable };
    SingleValueControl bassKnob { 5 }, presenceKnob { 5 };
    QvOverSamplingProcessor oversampler { gainKnob };
    BassBoostCore boostCore { 0, -18, 1 };
};

void playSine (AmpProcessor& stage, std::vector<float>& left, double frequency, float level)
{
    for (std::size_t i = 0; i < left.size(); ++i)
        left[i] = level * (float) std::sin (6.283185307 * frequency / 44100.0 * (double) i);
    auto right = left;
    // The last block may be shorter than 512: a second has 86 full blocks and one of 68.
    for (std::size_t i = 0; i < left.size(); i += 512)
    {
        float* const channels[] { left.data() + i, right.data() + i };
        stage.process ({ (int) std::min<std::size_t> (512, left.size() - i), channels });
    }
    EXPECT_EQ (left, right);
}

float peakOf (const std::vector<float>& signal)
{
    // Skips the first half, where filters and gains may still be settling.
    float peak = 0.0f;
    for (auto i = signal.size() / 2; i < signal.size(); ++i)
        peak = std::max (peak, std::abs (signal[i]));
    return peak;
}
}

TEST (AmpTables, BindKnobsToFiltersBandsAndBoost)
{
    SmallAmp amp;
    auto& second = amp.gainKnob.band (2).getModel();
    auto& third = amp.gainKnob.band (3).getModel();
    auto& boostModel = amp.boostCore.getDrive().getModel();

    EXPECT_NEAR (amp.equaliser.filter (1).getGainDb(), -15.0f, 0.001f) << "in their middle the knobs add nothing";
    EXPECT_NEAR (second.inputGain.getGainDb(), 3.0f, 0.001f);
    EXPECT_NEAR (second.outputGain.getGainDb(), -6.0f, 0.001f);
    EXPECT_NEAR (boostModel.outputGain.getGainDb(), -18.0f, 0.001f);
    EXPECT_NEAR (third.getLowPass()->getFrequency(), 9000.0f, 0.1f);

    amp.gainKnob.setValue (10);
    amp.bassKnob.setValue (0);
    amp.presenceKnob.setValue (10);
    // The knobs add their distance from their middle output to the table's -15 dB: the gain knob
    // gives -4 + 15 = 11 and the bass knob -25 + 15 = -10, together -14.
    EXPECT_NEAR (amp.equaliser.filter (1).getGainDb(), -14.0f, 0.001f);
    EXPECT_NEAR (amp.equaliser.filter (2).getFrequency(), 125.0f, 0.01f);
    // The table's 3 dB and the 6 dB of the gain knob. The output below has -6 dB and gets -3 from
    // the bass knob.
    EXPECT_NEAR (second.inputGain.getGainDb(), 9.0f, 0.001f);
    EXPECT_NEAR (second.outputGain.getGainDb(), -9.0f, 0.001f);
    EXPECT_NEAR (boostModel.outputGain.getGainDb(), -36.0f, 0.001f);
    EXPECT_NEAR (third.getLowPass()->getFrequency(), 20000.0f, 0.1f);
}

TEST (AmpTables, KnobsAndSoundNeedNoWorkThatTheAudioThreadMayNotDo)
{
    SmallAmp amp;
    // The buffers are created before the guard, as they allocate memory.
    std::vector<float> left (512, 0.1f), right (512, -0.1f);
    float* const channels[] { left.data(), right.data() };

    AudioThreadGuard guard;
    for (int block = 0; block < 50; ++block)
    {
        // The three periods differ, so the knobs meet in changing combinations. The output of a
        // block is the input of the next, so a value that is not finite would have 50 chances to
        // spread.
        amp.gainKnob.setValue ((float) (block % 10));
        amp.bassKnob.setValue ((float) (block % 7));
        amp.presenceKnob.setValue ((float) (block % 3));
        amp.process ({ 512, channels });
    }
    EXPECT_EQ (guard.getCount(), 0) << guard.describe();
    for (auto x : left)
        ASSERT_TRUE (std::isfinite (x));
}

TEST (MultiBandDist, RunsEveryBandBetweenItsLevels)
{
    std::vector<float> signal (44100);
    // Without bands the signal passes through instead of turning silent.
    MultiBandDist empty;
    playSine (empty, signal, 1000, 0.5f);
    EXPECT_NEAR (peakOf (signal), 0.5f, 0.001f);

    // A single band gets the whole signal, far outside its edges too.
    QvAmpCompressorWrap whole (makeModel (cmhkModel (-6)), 12, -3);
    MultiBandDist single;
    single.addBand (whole.getModel(), 5000, 6000);
    playSine (single, signal, 100, 0.01f);
    // The quiet tone stays below the limit, so its levels add up: 12 - 3 = 9 dB.
    EXPECT_NEAR (peakOf (signal), 0.01f * std::pow (10.0f, 9.0f / 20.0f), 1.0e-4f);
    playSine (single, signal, 100, 1.0f);
    // The loud tone is held at -6 dB after the input gain, and the output takes off another 3 dB,
    // which makes -9.
    EXPECT_NEAR (peakOf (signal), std::pow (10.0f, -9.0f / 20.0f), 1.0e-4f);

    // The two bands have different levels, so the peak tells which of them a tone went through.
    QvAmpCompressorWrap low (makeModel (cmhkModel (0)), 0, -12), high (makeModel (cmhkModel (-20)), 6, 0);
    MultiBandDist split;
    split.addBand (low.getModel(), 20, 500);
    split.addBand (high.getModel(), 500, 20000);
    playSine (split, signal, 100, 0.5f);
    // The low band lowers the tone by 12 dB, a factor of 0.2512, without reaching its limit.
    EXPECT_NEAR (peakOf (signal), 0.5f * 0.2512f, 0.01f);
    playSine (split, signal, 5000, 0.02f);
    // 6 dB double the tone from 0.02 to 0.04, still below the high band's limit of -20 dB or 0.1.
    // At full level the next check meets that limit.
    EXPECT_NEAR (peakOf (signal), 0.04f, 0.001f);
    playSine (split, signal, 5000, 1.0f);
    EXPECT_NEAR (peakOf (signal), 0.1f, 0.005f);
}

TEST (BassBoostCore, DelaysBeforeItsDrive)
{
    // The delay alone: against the same stages without it.
    const auto onset = [] (float rate) {
        BassBoostCore core (0, 0, 0);
        // The same oversampling with the same kind of drive has the same latency, so the
        // difference of the two onsets leaves the delay of the core.
        QvAmpCompressorWrap drive (makeModel (tovrinModel (0)));
        QvOverSamplingProcessor plain (drive.getModel());
        core.setSampleRate (rate);
        plain.setSampleRate (rate);

        const auto firstLoud = [] (AmpProcessor& stage) {
            std::vector<float> left (512), right (512);
            // A single impulse at sample 0 makes the first loud sample the position to compare.
            left[0] = right[0] = 0.5f;
            float* const channels[] { left.data(), right.data() };
            stage.process ({ 512, channels });
            const auto isLoud = [] (float x) { return std::abs (x) > 0.01f; };
            return std::find_if (left.begin(), left.end(), isLoud) - left.begin();
        };
        return firstLoud (core) - firstLoud (plain);
    };
    // Both results belong to 0.5 ms: 22.05 samples at 44100 Hz and 24 at 48000 Hz.
    EXPECT_EQ (onset (44100.0f), 22);
    EXPECT_EQ (onset (48000.0f), 24);

    BassBoostCore core (0, -31, 1);
    std::vector<float> signal (4096);
    playSine (core, signal, 100, 0.5f);
    // -31 dB are a factor of 0.028, far below the sine's 0.5.
    EXPECT_NEAR (peakOf (signal), std::pow (10.0f, -31.0f / 20.0f), 0.004f) << "and starts at its level";
}
