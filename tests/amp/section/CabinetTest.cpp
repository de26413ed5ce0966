/*
 * Checks the cabinet sound from the stored responses up to a complete microphone channel. The
 * responses are compared by their spectra, and the convolution is held against a plain sum of
 * products, also while it fades or its two sides differ. Above that, AmpCabinet must choose its
 * gain from a table and sound alike at each tested rate, and QvMicCab adds level, balance,
 * polarity and metering. Most helpers send the right side in as the negative of the left or
 * compare the sides.
 */
#include "amp/section/QvMicCab.h"
#include "embedded/cabinets.h"

#include <gtest/gtest.h>
#include <juce_audio_formats/juce_audio_formats.h>

#include <cmath>

using namespace norx;

namespace
{
juce::AudioBuffer<float> readWav (const EmbeddedFile& file)
{
    // The stream reads the embedded bytes in place, without a copy. Its ownership passes to the
    // format below, which deletes it with the reader, or at once if no reader can be made.
    auto stream = std::make_unique<juce::MemoryInputStream> (file.data, file.size, false);
    juce::WavAudioFormat format;
    const std::unique_ptr<juce::AudioFormatReader> reader (format.createReaderFor (stream.release(), true));
    EXPECT_EQ (reader->sampleRate, 44100.0);
    EXPECT_EQ (reader->bitsPerSample, 24u);
    juce::AudioBuffer<float> samples ((int) reader->numChannels, (int) reader->lengthInSamples);
    reader->read (&samples, 0, samples.getNumSamples(), 0, true, true);
    return samples;
}

double levelAt (const float* samples, int count, double frequency, double rate = 44100.0)
{
    // One term of a Fourier transform, not divided by the count: for an impulse response the
    // result is the gain at this frequency in dB. The small addend keeps silence at -180 dB
    // instead of minus infinity.
    std::complex<double> sum;
    for (int i = 0; i < count; ++i)
        sum += (double) samples[i] * std::polar (1.0, -juce::MathConstants<double>::twoPi * frequency * i / rate);
    return 20.0 * std::log10 (std::abs (sum) + 1.0e-9);
}

/** The levels between 80 Hz and 6 kHz, relative to their mean: how it sounds, not how loud it is. */
std::vector<double> voiceOf (const float* samples, int count, double rate = 44100.0)
{
    std::vector<double> levels;
    auto sum = 0.0;
    // Steps of 6 percent are about a semitone, so low and high ranges weigh alike by ear.
    for (auto frequency = 80.0; frequency < 6000.0; frequency *= 1.06)
        sum += levels.emplace_back (levelAt (samples, count, frequency, rate));
    // Subtracting the mean in dB removes a constant gain, so a louder copy of a response has the
    // same voice.
    for (auto& level : levels)
        level -= sum / (double) levels.size();
    return levels;
}

double difference (const std::vector<double>& a, const std::vector<double>& b)
{
    // The root of the mean square in dB; both voices need the same number of levels.
    auto sum = 0.0;
    for (std::size_t i = 0; i < a.size(); ++i)
        sum += (a[i] - b[i]) * (a[i] - b[i]);
    return std::sqrt (sum / (double) a.size());
}

std::vector<float> makeNoise (int count)
{
    // The seed is fixed, so equal counts give equal noise and a shorter one is the beginning of a
    // longer one.
    juce::Random random (5);
    std::vector<float> samples ((std::size_t) count);
    for (auto& sample : samples)
        sample = random.nextFloat() - 0.5f;
    return samples;
}

/** What a stage makes of the samples in blocks of changing length; the right side gets them upside down. */
std::vector<float> play (AmpProcessor& stage, std::vector<float> samples, std::size_t start = 0,
                         std::size_t end = SIZE_MAX)
{
    // Holds any block, since the sizes run 1, 4, 13, 40, 121, 364, 75 and so on and the remainder
    // of 509 keeps them at 509 or less.
    std::vector<float> right (512);
    std::size_t blockSize = 1;
    for (end = std::min (end, samples.size()); start < end;)
    {
        const auto count = std::min (end - start, blockSize);
        std::transform (samples.begin() + start, samples.begin() + start + count, right.begin(), std::negate());
        float* const channels[] { samples.data() + start, right.data() };
        stage.process ({ (int) count, channels });
        for (std::size_t i = 0; i < count; ++i)
            EXPECT_NEAR (right[i], -samples[start + i], 1.0e-5f);
        start += count;
        blockSize = blockSize * 3 % 509 + 1;
    }
    // Samples outside start and end come back as they were, so a signal can be played in parts
    // with the same indices.
    return samples;
}

/** Feeds a microphone channel with a constant and returns its last sample on both sides. */
template <typename Input>
std::pair<float, float> playChannel (QvMicCab& channel, int numSamples, Input&& input)
{
    std::array<float, 512> in, left, right;
    for (int start = 0; start < numSamples; start += 512)
    {
        // The input is called with the running index. Blocks are whole, so numSamples should be a
        // multiple of 512.
        for (int i = 0; i < 512; ++i)
            in[(std::size_t) i] = input (start + i);
        // addToMix adds to what is there, so each block needs cleared outputs.
        left.fill (0.0f);
        right.fill (0.0f);
        const float* const inputs[] { in.data(), in.data() };
        float* const outputs[] { left.data(), right.data() };
        channel.feed (512, inputs);
        channel.addToMix (512, outputs);
    }
    // The highest samples of the last block alone, when earlier changes have had time to settle.
    return { *std::max_element (left.begin(), left.end()), *std::max_element (right.begin(), right.end()) };
}
}

TEST (CabinetResponses, DifferAudiblyAndPassNoConstant)
{
    const auto files = embedded::cabinets();
    // 64 responses of one channel, and the stereo room as the last file.
    ASSERT_EQ (files.size(), 65u);

    std::vector<std::vector<double>> voices;
    for (std::size_t i = 0; i < 64; ++i)
    {
        const auto response = readWav (files[i]);
        const auto* samples = response.getReadPointer (0);
        EXPECT_EQ (response.getNumChannels(), 1);
        ASSERT_EQ (response.getNumSamples(), i == 28 ? 2866 : 2205);
        // The sum is the gain at 0 Hz. Samples of 24 bits fit a float exactly and are added as
        // doubles, so an exact zero can be asked for.
        EXPECT_EQ (std::accumulate (samples, samples + response.getNumSamples(), 0.0), 0.0) << files[i].name;

        // A speaker passes the guitar's range and little above 5 kHz.
        const auto middle = levelAt (samples, 2205, 1000.0);
        EXPECT_GT (levelAt (samples, 2205, 110.0), middle - 15.0) << files[i].name;
        EXPECT_LT (levelAt (samples, 2205, 30.0), levelAt (samples, 2205, 110.0) - 12.0) << files[i].name;
        EXPECT_LT (levelAt (samples, 2205, 12000.0), middle - 20.0) << files[i].name;

        voices.push_back (voiceOf (samples, response.getNumSamples()));
        // Each pair is compared once, 2016 in all.
        for (std::size_t other = 0; other < i; ++other)
            EXPECT_GT (difference (voices[i], voices[other]), 1.5) << files[i].name << ", " << files[other].name;
    }

    const auto room = readWav (files.back());
    EXPECT_EQ (room.getNumChannels(), 2);
    EXPECT_EQ (room.getNumSamples(), 22050);
    for (int ear = 0; ear < 2; ++ear)
        EXPECT_EQ (std::accumulate (room.getReadPointer (ear), room.getReadPointer (ear) + 22050, 0.0), 0.0) << ear;
}

TEST (ConvolutionProcessor, IsAConvolutionWhateverTheBlocks)
{
    const auto noise = makeNoise (3000), response = makeNoise (700);
    const std::array responses { ConvolutionResponse (response),
                                 ConvolutionResponse (std::span (response).first (50)) };
    // The output sample at a position, computed directly: input before the start counts as
    // silence, and no delay is allowed for.
    const auto convolve = [&noise, &response] (std::size_t at, std::size_t length) {
        auto sum = 0.0;
        for (std::size_t k = 0; k <= std::min (at, length - 1); ++k)
            sum += (double) noise[at - k] * response[k];
        return sum;
    };

    ConvolutionProcessor processor;
    processor.setResponses (responses);
    // The reset runs after both passes: the second pass must not hear the first, and the choice
    // below then comes before the first block.
    for (int run = 0; run < 2; ++run, processor.reset())
    {
        const auto output = play (processor, noise);
        for (std::size_t i = 0; i < noise.size(); i += 7)
            ASSERT_NEAR (output[i], convolve (i, 700), 1.0e-4) << i;
    }

    // Another response holds at once before the first block; later it fades in, as if it had played all the time.
    processor.select (1);
    auto output = play (processor, noise, 0, 300);
    EXPECT_NEAR (output[40], convolve (40, 50), 1.0e-4);

    processor.select (0);
    output = play (processor, noise, 300);
    // The fade begins at sample 384, not at 300 where the choice was made, and runs evenly for
    // 2048 samples; at 1408 both responses have a share of one half.
    for (std::size_t i = 384; i < 384 + 2048; i += 64)
    {
        const auto share = (double) (i - 384) / 2048.0;
        ASSERT_NEAR (output[i], (1.0 - share) * convolve (i, 50) + share * convolve (i, 700), 1.0e-4) << i;
    }
    EXPECT_NEAR (output[2900], convolve (2900, 700), 1.0e-4);
}

TEST (ConvolutionProcessor, KeepsItsSidesApartWhileTheyPartAndJoin)
{
    // Equal sides are computed once: they part for a while, fall silent, and go on as one.
    const auto response = makeNoise (700);
    std::array input { makeNoise (6000), makeNoise (6000) };
    // Both sides begin with the same noise. The right one differs from 1000 to 1899, and the
    // silence from 3000 on lasts 1200 samples, longer than the response of 700, so no older input
    // is left when the noise returns at 4200.
    std::fill_n (input[1].begin() + 1000, 900, 0.25f);
    for (auto& side : input)
        std::fill_n (side.begin() + 3000, 1200, 0.0f);

    const std::array responses { ConvolutionResponse (response) };
    ConvolutionProcessor processor;
    processor.setResponses (responses);
    // Processing works in place, so the input is kept for the plain sum below.
    auto output = input;
    for (std::size_t start = 0; start < 6000; start += 100)
    {
        float* const channels[] { output[0].data() + start, output[1].data() + start };
        processor.process ({ 100, channels });
    }

    for (std::size_t side = 0; side < 2; ++side)
        for (std::size_t i = 0; i < 6000; i += 7)
        {
            auto expected = 0.0;
            for (std::size_t k = 0; k <= std::min (i, response.size() - 1); ++k)
                expected += (double) input[side][i - k] * response[k];
            ASSERT_NEAR (output[side][i], expected, 1.0e-4) << "side " << side << " at " << i;
        }
    // Equal within a tolerance would not do: sides computed as one must have the same bits,
    // without a trace of rounding from the time apart.
    EXPECT_TRUE (std::equal (output[0].begin() + 4500, output[0].end(), output[1].begin() + 4500)) << "to the last bit";
}

TEST (AmpCabinet, ChoosesFromTheTable)
{
    AmpCabinet cabinet (0, 1);
    EXPECT_EQ (cabinet.getGainDb(), 9.0f);
    cabinet.setCabinet (1);
    EXPECT_EQ (cabinet.getGainDb(), 6.0f);
    cabinet.setCabinetAndMic (3, 9);
    // Numbers out of range go to the nearest end: 9 becomes microphone 7, and -2 below becomes
    // cabinet 0.
    EXPECT_EQ (cabinet.getMic(), 7);
    EXPECT_EQ (cabinet.getGainDb(), 10.0f);
    cabinet.setCabinetAndMic (-2, 4);
    EXPECT_EQ (cabinet.getCabinet(), 0);
}

/** One amplifier, one speaker: it must not sound different because the host runs at another rate. */
TEST (AmpCabinet, SoundsTheSameAtEveryRate)
{
    const auto impulse = [] (float rate) {
        AmpCabinet cabinet (4, 0);
        cabinet.setSampleRate (rate);
        cabinet.reset();
        // At 88200 Hz, 8192 samples are 93 ms, more than the 50 ms of a response with 2205
        // samples.
        std::vector<float> samples (8192);
        samples[0] = 1.0f;
        return play (cabinet, samples);
    };
    const auto reference = impulse (44100.0f);
    const auto energy = std::inner_product (reference.begin(), reference.end(), reference.begin(), 0.0);
    EXPECT_NEAR (energy, 0.125 * 0.125, 1.0e-5);

    for (const auto rate : { 48000.0f, 88200.0f })
    {
        const auto samples = impulse (rate);
        // Each level is taken at its own rate, so the same frequency in Hz is compared and not the
        // same share of the rate.
        for (const auto frequency : { 100.0, 1000.0, 3000.0, 7000.0 })
            EXPECT_NEAR (levelAt (samples.data(), 8192, frequency, rate), levelAt (reference.data(), 8192, frequency),
                         0.1)
                << rate;
    }
}

TEST (QvMicCab, AppliesLevelBalanceAndPolarity)
{
    QvMicCab channel (1, 0);
    channel.reset();
    channel.setActive (true);
    channel.setMetering (true);
    // One period is 160 samples. 5120 and 10240 are whole numbers of periods, so the sine goes on
    // without a break when a new call starts again at 0, and a block of 512 holds more than three
    // peaks.
    const auto sine = [] (int i) { return 0.1f * std::sin (0.0625f * 0.6283185f * (float) i); };
    const auto centre = playChannel (channel, 10240, sine);
    EXPECT_EQ (centre.first, centre.second);

    std::vector<float> samples (10240);
    for (std::size_t i = 0; i < samples.size(); ++i)
        samples[i] = sine ((int) i);
    // Compared with the channel made with 1 and 0 above. The cabinet alone lacks the 9 dB that its
    // table gives for this choice; 10 to the power 9 / 20 is 2.8184.
    AmpCabinet cabinet (0, 1);
    cabinet.reset();
    samples = play (cabinet, samples);
    EXPECT_NEAR (centre.first, 2.8184f * *std::max_element (samples.end() - 512, samples.end()), 0.001f) << "9 dB more";

    EXPECT_NEAR (channel.getLevel (AmpHistory::Set::output, 0), 20.0f * std::log10 (centre.first), 0.5f);

    channel.setPan (100.0f);
    // Gives the balance time to arrive, so that the level read next is the last one before the
    // left side is fully off.
    playChannel (channel, 5120, sine);
    const auto before = channel.getLevel (AmpHistory::Set::output, 0);
    const auto right = playChannel (channel, 5120, sine);
    EXPECT_EQ (right.first, 0.0f);
    EXPECT_NEAR (right.second, centre.second, 0.001f);
    EXPECT_EQ (channel.getLevel (AmpHistory::Set::output, 0), before) << "a side that is off isn't metered";

    channel.setPan (0.0f);
    channel.setInverted (true);
    // Both channels get the same 10240 samples before the comparison, so each is settled and at
    // the same place in the sine.
    playChannel (channel, 10240, sine);
    QvMicCab upright (1, 0);
    upright.reset();
    upright.setActive (true);
    playChannel (upright, 10240, sine);
    // The outputs start at zero because both channels add to them.
    std::array<float, 512> in, left {}, right2 {};
    for (int i = 0; i < 512; ++i)
        in[(std::size_t) i] = sine (i + 10240);
    const float* const inputs[] { in.data(), in.data() };
    float* const outputs[] { left.data(), right2.data() };
    // Both are mixed into the same buffers, so equal signals of opposite polarity leave almost
    // nothing.
    for (auto* c : { &channel, &upright })
    {
        c->feed (512, inputs);
        c->addToMix (512, outputs);
    }
    EXPECT_LT (juce::FloatVectorOperations::findMaximum (left.data(), 512), 1.0e-5f) << "one cancels the other";
}
