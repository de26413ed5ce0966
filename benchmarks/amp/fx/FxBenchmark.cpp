/*
 * Plays noise through one effect at a time and times every block by itself. main gives measure a
 * name and a factory; measure calls the factory at the start of each run, so that every run has a
 * newly built effect, and keeps the least time of each block. framework and rackWith make such
 * factories, for JUCE's convolution and for a rack with chosen effects. The callables share
 * ownership of the effect they play, which therefore lives as long as its run.
 */
#include "amp/fx/QvFxModuleV1.h"

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <functional>
#include <thread>

/** What the effects cost, in percent of the time that a block lasts: on average, and the dearest block. */
namespace norx
{

namespace
{
constexpr double rate = 44100.0;

using Process = std::function<void (int numSamples, float* const* channels)>;

/** The same sound several times: the least that a block took is what it costs, the rest is the machine's. */
void measure (const char* name, int blockSize, const std::function<Process()>& makeProcess)
{
    constexpr int runs = 5, warmUpSeconds = 6, seconds = 3;
    const auto warmUpBlocks = (int) (warmUpSeconds * rate / blockSize);
    // One slot for each block that counts, 3 * 44100 / 512 = 258 with blocks of 512. They start
    // far above any real time, so the first run replaces them.
    std::vector<double> least ((std::size_t) (seconds * rate / blockSize), 1.0e9);
    for (int run = 0; run < runs; ++run)
    {
        const auto process = makeProcess();
        juce::AudioBuffer<float> audio (2, blockSize);
        // The same seed in each run gives block n the same noise every time; without that its
        // times could not be compared.
        juce::Random random (1);
        // Negative numbers are the warm-up, -516 to -1 with blocks of 512: played like the others,
        // but their times are dropped.
        for (int block = -warmUpBlocks; block < (int) least.size(); ++block)
        {
            for (int i = 0; i < blockSize; ++i)
            {
                audio.setSample (0, i, random.nextFloat() - 0.5f);
                audio.setSample (1, i, random.nextFloat() - 0.5f);
            }
            // This clock counts the whole process, so work that other threads do while the block
            // is played is included.
            const auto start = std::clock();
            process (blockSize, audio.getArrayOfWritePointers());
            const auto time = (double) (std::clock() - start) / CLOCKS_PER_SEC;
            if (block >= 0)
                least[(std::size_t) block] = std::min (least[(std::size_t) block], time);
        }
    }

    auto sum = 0.0;
    for (const auto time : least)
        sum += time;
    // A block lasts blockSize / rate seconds. With 512 samples that is 11.61 ms, so a block that
    // takes 1.161 ms costs 10 %.
    const auto percent = 100.0 * rate / blockSize;
    std::printf ("%-34s %5d %9.2f %9.1f\n", name, blockSize, percent * sum / (double) least.size(),
                 percent * *std::max_element (least.begin(), least.end()));
}

/** The framework's convolution, for comparison. */
template <typename... Options>
std::function<Process()> framework (const ImpulseResponse& response, Options... options)
{
    // The options are copied but the response is only referred to, so it has to outlive the
    // factory. main keeps it until the end.
    return [=, &response] {
        auto convolution = std::make_shared<juce::dsp::Convolution> (options...);
        // loadImpulseResponse takes the buffer over, so each run gives away a copy and the
        // response stays whole for the next.
        auto samples = response.samples;
        using Convolution = juce::dsp::Convolution;
        convolution->loadImpulseResponse (std::move (samples), rate, Convolution::Stereo::yes, Convolution::Trim::no,
                                          Convolution::Normalise::yes);
        // Preparing after loading has the response in place for the first block, instead of
        // arriving later from a background thread. 512 is the largest block that main plays.
        convolution->prepare ({ rate, 512, 2 });
        return [convolution] (int numSamples, float* const* channels) {
            juce::dsp::AudioBlock<float> block (channels, 2, (std::size_t) numSamples);
            convolution->process (juce::dsp::ProcessContextReplacing<float> (block));
        };
    };
}

std::function<Process()> rackWith (const std::function<void (QvFxModuleV1&)>& settings)
{
    return [settings] {
        auto rack = std::make_shared<QvFxModuleV1>();
        rack->prepare (rate);
        rack->setEnabled (true);
        settings (*rack);
        // The settings are applied before this call, so that the changes they start are finished
        // before the warm-up begins.
        rack->finishChanges();
        return [rack] (int numSamples, float* const* channels) { rack->process ({ numSamples, channels }); };
    };
}
}

}

int main()
{
    using namespace norx;
    const juce::ScopedNoDenormals noDenormals;
    const auto largeHall = ReverbResponses().getSpace (3);

    std::printf ("In %% of a block's time                block   average   dearest\n");
    for (const auto blockSize : { 64, 512 })
    {
        measure ("Large Hall", blockSize, [&] {
            auto convolver = std::make_shared<Convolver>();
            convolver->load (largeHall->samples);
            convolver->reset();
            // Input and output are the same channels: the sound is replaced in place, as in the
            // framework's rows.
            return [convolver] (int numSamples, float* const* channels) {
                convolver->process (numSamples, channels, channels);
            };
        });
        measure ("  framework, uniform blocks", blockSize, framework (*largeHall));
        measure ("  framework, growing blocks", blockSize,
                 framework (*largeHall, juce::dsp::Convolution::NonUniform { 1024 }));

        measure ("Compressor", blockSize, rackWith ([] (auto& rack) { rack.compressor.setEnabled (true); }));
        measure ("Equaliser, 8 bands", blockSize, rackWith ([] (auto& rack) {
                     rack.equaliser.setEnabled (true);
                     for (int band = 0; band < 8; ++band)
                         for (const auto parameter : { EqBand::Parameter::activated, EqBand::Parameter::enabled })
                             rack.equaliser.setBandParameter (band, parameter, 1.0f);
                 }));
        measure ("Echo, 6 taps with filters", blockSize, rackWith ([] (auto& rack) {
                     using Tap = QvDelayV1::TapParameter;
                     rack.echo.setActive (true);
                     for (int tap = 0; tap < 6; ++tap)
                         for (const auto parameter : { Tap::activated, Tap::enabled, Tap::lowCutOn, Tap::highCutOn })
                             rack.echo.setTapParameter (tap, parameter, 1.0f);
                 }));
    }
    return 0;
}
