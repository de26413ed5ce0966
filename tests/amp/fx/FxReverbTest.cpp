#include "FxSound.h"
#include "amp/fx/QvReverbV1.h"
#include "support/AudioThreadGuard.h"

#include <gtest/gtest.h>
#include <juce_audio_formats/juce_audio_formats.h>
#include <juce_dsp/juce_dsp.h>

#include <numbers>
#include <thread>

using namespace norx;

namespace
{
std::vector<double> filterOctave (const float* samples, int length, double centre)
{
    using Design = juce::dsp::FilterDesign<double>;
    std::vector<double> result (samples, samples + length);
    const auto low = centre / std::numbers::sqrt2, high = centre * std::numbers::sqrt2;
    for (const auto& sections : { Design::designIIRHighpassHighOrderButterworthMethod (low, 44100.0, 6),
                                  Design::designIIRLowpassHighOrderButterworthMethod (high, 44100.0, 6) })
        for (auto* section : sections)
        {
            juce::dsp::IIR::Filter<double> filter (section);
            for (auto& x : result)
                x = filter.processSample (x);
        }
    return result;
}

/** How a band dies away: the time for 60 dB, and how far its course leaves a straight line between -5 and -35 dB. */
struct Decay
{
    double seconds, deviation;
};

Decay measureDecay (const std::vector<double>& band)
{
    auto energy = band;     // what is still to come
    for (auto i = energy.size(); i-- > 0;)
        energy[i] = band[i] * band[i] + (i + 1 < energy.size() ? energy[i + 1] : 0.0);

    std::vector<std::pair<double, double>> course;
    for (std::size_t i = 0; i < energy.size(); ++i)
        if (const auto level = 10.0 * std::log10 (energy[i] / energy[0]); level <= -5.0 && level >= -35.0)
            course.push_back ({ (double) i / 44100.0, level });

    auto t = 0.0, l = 0.0, tt = 0.0, tl = 0.0;
    for (const auto& [time, level] : course)
    {
        t += time;
        l += level;
        tt += time * time;
        tl += time * level;
    }
    const auto n = (double) course.size();
    const auto slope = (n * tl - t * l) / (n * tt - t * t), start = (l - slope * t) / n;
    auto deviation = 0.0;
    for (const auto& [time, level] : course)
        deviation = std::max (deviation, std::abs (level - start - slope * time));
    return { -60.0 / slope, deviation };
}
}

TEST (ReverbSpaces, SoundLikeRooms)
{
    constexpr double decayAt1k[] { 0.6, 1.1, 1.6, 3.2 };
    constexpr std::pair<double, double> octaves[] { { 125, 1.15 }, { 250, 1.1 },   { 500, 1.05 }, { 1000, 1.0 },
                                                    { 2000, 0.9 }, { 4000, 0.72 }, { 8000, 0.5 } };
    for (int space = 0; space < 4; ++space)
    {
        const auto response = ReverbResponses().getSpace (space);
        const auto length = response->samples.getNumSamples();
        const float* const sides[] { response->samples.getReadPointer (0), response->samples.getReadPointer (1) };

        for (const auto* side : sides)
            for (const auto& [frequency, factor] : octaves)
            {
                const auto [seconds, deviation] = measureDecay (filterOctave (side, length, frequency));
                const auto expected = decayAt1k[space] * factor;
                EXPECT_LT (deviation, 2.0) << "space " << space << " at " << frequency;
                EXPECT_NEAR (seconds, expected, 0.15 * expected) << "space " << space << " at " << frequency;
            }

        auto both = 0.0, left = 0.0, right = 0.0;
        for (int i = 0; i < length; ++i)
        {
            both += sides[0][i] * sides[1][i];
            left += sides[0][i] * sides[0][i];
            right += sides[1][i] * sides[1][i];
        }
        EXPECT_LT (std::abs (both) / std::sqrt (left * right), 0.3);

        // As many loud samples as noise has, from 80 ms on: no single echoes.
        constexpr int window = 882;
        for (int start = 3528; start < length / 2; start += window)
        {
            const std::vector<float> part (sides[0] + start, sides[0] + start + window);
            const auto rms = FxSound::rms (part, 0, window);
            const auto loud = std::count_if (part.begin(), part.end(), [rms] (float x) { return std::abs (x) > rms; });
            EXPECT_NEAR ((double) loud / window, 0.3173, 0.08) << "space " << space << " at " << start;
        }

        // No tone outlasts its neighbours: the late sound has no peak above what noise has.
        constexpr int order = 14, size = 1 << order;
        std::vector<float> late (2 * size);
        const auto lateStart = std::min (length - size, length / 2);
        std::copy_n (sides[0] + lateStart, size, late.begin());
        juce::dsp::FFT (order).performFrequencyOnlyForwardTransform (late.data());
        for (int bin = 64; bin < size / 4; bin += 64)
        {
            const auto mean = FxSound::rms (late, bin, bin + 64);
            EXPECT_LT (FxSound::peak (late, bin, bin + 64), 4.0 * mean) << "space " << space << ", bin " << bin;
        }
    }
}

TEST (Convolver, EqualsTheSumOfAllEchoes)
{
    for (const auto length : { 1, 128, 129, 5000, 20000 })
    {
        const auto response = FxSound::noise (length, 0.05f);
        juce::AudioBuffer<float> samples (2, length);
        samples.copyFrom (0, 0, response.left.data(), length);
        samples.copyFrom (1, 0, response.right.data(), length);

        Convolver convolver;
        convolver.load (std::make_shared<const ConvolverResponse> (samples));
        convolver.reset();

        constexpr int total = 30000;
        constexpr std::pair<int, float> clicks[] { { 0, 1.0f }, { 127, -0.5f }, { 4096, 0.7f }, { 9001, 1.0f } };
        FxSound sound (total);
        for (const auto& [position, level] : clicks)
            sound.left[(std::size_t) position] = sound.right[(std::size_t) position] = level;
        sound.through ([&] (int count, float* const* channels) { convolver.process (count, channels, channels); }, 37);

        auto worst = 0.0f;
        for (int i = 0; i < total; ++i)
        {
            auto left = 0.0f, right = 0.0f;
            for (const auto& [position, level] : clicks)
                if (i >= position && i < position + length)
                {
                    left += level * response.left[(std::size_t) (i - position)];
                    right += level * response.right[(std::size_t) (i - position)];
                }
            worst = std::max ({ worst, std::abs (left - sound.left[(std::size_t) i]),
                                std::abs (right - sound.right[(std::size_t) i]) });
        }
        EXPECT_LT (worst, 1.0e-6f) << "length " << length;
    }
}

namespace
{
struct Reverb
{
    Reverb (float rate = 44100.0f)
    {
        reverb.setSampleRate (rate);
        reverb.setActive (true);
        reverb.setSendDb (0.0f);
        settle();
    }

    void settle()
    {
        worker.finish();
        reverb.reset();
        play (FxSound (4410));      // the send has opened
    }

    FxSound play (FxSound sound)
    {
        sound.through ([this] (int count, float* const* channels) { reverb.process (count, channels, channels); });
        return sound;
    }

    FxWorker worker;
    QvReverbV1 reverb { worker };
};

juce::File writeWav (const juce::File& file, const juce::AudioBuffer<float>& samples, double rate, int numBits = 24)
{
    auto stream = file.createOutputStream();
    const std::unique_ptr<juce::AudioFormatWriter> writer (juce::WavAudioFormat().createWriterFor (
        stream.release(), rate, (unsigned) samples.getNumChannels(), numBits, {}, 0));
    writer->writeFromAudioSampleBuffer (samples, 0, samples.getNumSamples());
    return file;
}
}

TEST (Reverb, IsAsLoudAtEveryRate)
{
    double levels[2] {};
    for (const auto rate : { 44100.0f, 48000.0f })
    {
        Reverb unit (rate);
        const auto sound = unit.play (FxSound::noise (88200));
        levels[rate > 44100.0f] = FxSound::rms (sound.left, 44100, 88200);
    }
    EXPECT_NEAR (20.0 * std::log10 (levels[1] / levels[0]), 0.0, 0.5);
}

TEST (Reverb, SettingsShapeItsResponse)
{
    using Setting = ReverbSettings::Parameter;
    Reverb unit;
    const auto energy = [&] (int start, int end) {
        unit.settle();
        return FxSound::rms (unit.play (FxSound::impulse (66150)).left, start, end);
    };

    const auto early = energy (0, 8820), late = energy (61740, 66150);
    unit.reverb.setParameter (Setting::size, 50.0f);
    const auto tail = energy (61740, 66150) / energy (0, 8820);
    EXPECT_NEAR (20.0 * std::log10 (tail * early / late), -24.0, 0.5) << "a small room has no tail";

    unit.reverb.setParameter (Setting::size, 100.0f);
    unit.reverb.setParameter (Setting::preDelay, 500.0f);
    EXPECT_LT (energy (0, 22050), 1.0e-8);
    EXPECT_NEAR (energy (22050, 22050 + 8820), early, early * 1.0e-3);
}

TEST (Reverb, SharesWhatItPlaysWithOthersOfEqualSettings)
{
    ReverbResponses responses;
    const auto hall = responses.getSpace (2), room = responses.getSpace (0);
    const auto at48k = responses.atRate (hall, 48000.0f);
    ReverbSettings large;
    large.sizePercent = 150;
    const auto played = responses.getPlayed (at48k, {});

    EXPECT_EQ (responses.getSpace (2), hall);
    EXPECT_EQ (responses.atRate (hall, 44100.0f), hall);
    EXPECT_EQ (responses.atRate (hall, 48000.0f), at48k);
    EXPECT_EQ (responses.getPlayed (at48k, {}), played);
    for (const auto& other :
         { responses.getPlayed (hall, {}), responses.getPlayed (room, {}), responses.getPlayed (at48k, large) })
        EXPECT_NE (other, played);
}

TEST (Reverb, TakesAnyWavFileAndRefusesTheRest)
{
    const auto folder = juce::File::createTempFile ("responses");
    folder.createDirectory();
    Reverb unit;
    unit.reverb.setParameter (ReverbSettings::Parameter::impulseIndex, 4.0f);
    unit.settle();
    const auto hall = unit.play (FxSound::impulse (20000));

    // Without a response of the user's, the one before goes on.
    EXPECT_GT (FxSound::rms (hall.left, 0, 20000), 0.0);
    EXPECT_FALSE (unit.reverb.setUserImpulsePath (folder.getFullPathName()));
    EXPECT_FALSE (unit.reverb.setUserImpulsePath ("C:\\Responses\\Church.wav"));
    EXPECT_FALSE (unit.reverb.setUserImpulsePath ("/dev/ptmx"));        // whoever reads it waits for good
    const auto text = folder.getChildFile ("text.wav");
    text.replaceWithText ("RIFF and so on");
    EXPECT_FALSE (unit.reverb.setUserImpulsePath (text.getFullPathName()));
    juce::AudioBuffer<float> samples (1, 100);
    samples.clear();
    const auto silence = writeWav (folder.getChildFile ("silence.wav"), samples, 44100.0);
    EXPECT_FALSE (unit.reverb.setUserImpulsePath (silence.getFullPathName()));
    unit.settle();
    EXPECT_EQ (unit.play (FxSound::impulse (20000)).left, hall.left);

    // Two echoes 0.1 s apart stay so at every rate, in a file of one channel too.
    for (const auto rate : { 8000.0, 22050.0, 96000.0 })
    {
        samples.setSize (1, (int) (rate * 0.2));
        samples.clear();
        samples.setSample (0, 0, 0.5f);
        samples.setSample (0, (int) (rate * 0.1), 0.5f);
        const auto file = writeWav (folder.getChildFile (juce::String (rate) + ".wav"), samples, rate);
        EXPECT_TRUE (unit.reverb.setUserImpulsePath (file.getFullPathName()));
        unit.settle();
        const auto sound = unit.play (FxSound::impulse (8820));
        const auto echo = std::max_element (sound.right.begin() + 2000, sound.right.end()) - sound.right.begin();
        EXPECT_NEAR ((double) echo, 4410.0, 1.0) << rate;
        EXPECT_NEAR (sound.right[(std::size_t) echo] / sound.right[0], 1.0f, 0.02f) << rate;
    }
    folder.deleteRecursively();
}

TEST (Reverb, ADamagedWavFileCostsNeitherTimeNorMemory)
{
    const auto folder = juce::File::createTempFile ("responses");
    folder.createDirectory();
    const auto file = folder.getChildFile ("response.wav");
    const auto noise = FxSound::noise (20000);
    juce::AudioBuffer<float> samples (1, 20000);
    Reverb unit;

    for (const auto gain : { 1.0e38f, 1.0e-42f, 32768.0f })         // the last as some programs write it
    {
        samples.copyFrom (0, 0, noise.left.data(), samples.getNumSamples(), gain);
        file.deleteFile();
        writeWav (file, samples, 44100.0, 32);
        EXPECT_EQ (unit.reverb.setUserImpulsePath (file.getFullPathName()), gain == 32768.0f) << gain;
    }

    juce::MemoryBlock whole;
    ASSERT_TRUE (file.loadFileAsData (whole));
    whole[7] = 0x7f;                                                // two gigabytes long, whatever follows
    const auto format = std::string_view (&whole[0], whole.getSize()).find ("fmt ");
    int number = 0;
    const auto accepts = [&] (const juce::MemoryBlock& content) {
        const auto damaged = folder.getChildFile (juce::String (++number) + ".wav");
        damaged.replaceWithData (content.getData(), content.getSize());
        return unit.reverb.setUserImpulsePath (damaged.getFullPathName());
    };

    auto crowded = whole, fast = whole, rough = whole;
    crowded[format + 11] = 12;                                      // 3073 channels
    fast[format + 15] = 0x7f;                                       // two billion samples a second
    rough[format + 22] = 12;                                        // bits
    for (const auto& damaged : { crowded, fast, rough })
        EXPECT_FALSE (accepts (damaged)) << number;

    for (const auto* tag : { "bext", "cue ", "smpl", "LIST" })
    {
        auto talkative = whole;
        talkative.append (tag, 4);
        talkative.append ("\0\xff\xff\x7f", 4);
        talkative.append (&whole[0], whole.getSize());
        EXPECT_TRUE (accepts (talkative)) << tag;
    }

    // Behind a wrong length, silence looks like chunks without end.
    const auto silent = folder.getChildFile ("silent.wav");
    {
        juce::FileOutputStream stream (silent);
        stream.write (&whole[0], 12);
        stream.setPosition (juce::int64 { 1 } << 30);
        stream.writeByte (0);
    }
    EXPECT_FALSE (unit.reverb.setUserImpulsePath (silent.getFullPathName()));
    folder.deleteRecursively();
}

TEST (Reverb, TakesALongResponseWhileItRings)
{
    const auto folder = juce::File::createTempFile ("responses");
    folder.createDirectory();
    auto noise = FxSound::noise (96000 * 18);
    for (std::size_t i = 0; i < noise.left.size(); ++i)
    {
        const auto decay = std::pow (0.001f, (float) i / (96000.0f * 12.0f));
        noise.left[i] *= decay;
        noise.right[i] *= decay;
    }
    juce::AudioBuffer<float> samples (2, (int) noise.left.size());
    samples.copyFrom (0, 0, noise.left.data(), samples.getNumSamples());
    samples.copyFrom (1, 0, noise.right.data(), samples.getNumSamples());
    const auto file = writeWav (folder.getChildFile ("long.wav"), samples, 96000.0);

    Reverb unit;
    unit.worker.start();
    unit.reverb.setParameter (ReverbSettings::Parameter::impulseIndex, 4.0f);
    ClickMeter clicks;
    auto position = 0.0;
    const auto play = [&] (int length) {
        FxSound sound (length);
        for (auto& x : sound.left)
        {
            x = (float) (std::clamp (position / 200000.0, 0.0, 0.3) * std::sin (0.02 * position));
            ++position;
        }
        const AudioThreadGuard guard;
        sound.through ([&] (int count, float* const* channels) { unit.reverb.process (count, channels, channels); },
                       64);
        EXPECT_EQ (guard.getCount(), 0) << guard.describe();
        clicks.listen (length, sound.left.data());
        return FxSound::rms (sound.left, 0, length);
    };

    play (88200);
    clicks.takeLoudest();
    ASSERT_TRUE (unit.reverb.setUserImpulsePath (file.getFullPathName()));
    for (int i = 0; i < 200; ++i)
    {
        play (2048);
        if (i >= 20)                    // at first the worker is left to itself
            unit.worker.finish();
    }
    EXPECT_LT (clicks.takeLoudest(), 3.0e-3);

    // The first 15 seconds of the file ring on.
    position = -1.0e9;
    auto last = 0;
    for (int i = 0; i < 180; ++i)
        if (play (4410) > 1.0e-7)
            last = i;
    EXPECT_NEAR (last, 150, 2);
    unit.worker.stop();
    folder.deleteRecursively();
}

TEST (Reverb, FadesOutAndComesBackWithoutOldSound)
{
    Reverb unit;
    unit.play (FxSound::noise (44100));
    unit.reverb.setActive (false);
    EXPECT_TRUE (unit.reverb.isSounding());
    unit.play (FxSound (2205));
    unit.reverb.setActive (true);       // within the fade: it ends first
    const auto sound = unit.play (FxSound (22050));
    EXPECT_GT (FxSound::peak (sound.left, 0, 100), 0.0f);
    EXPECT_EQ (FxSound::peak (sound.left, 2205, 22050), 0.0f);
    EXPECT_GT (FxSound::rms (unit.play (FxSound::noise (22050)).left, 11025, 22050), 0.01);

    unit.reverb.setActive (false);
    unit.play (FxSound (4410));
    EXPECT_FALSE (unit.reverb.isSounding());
}
