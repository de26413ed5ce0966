/*
 * Pushes a synthetic chord block by block through one stage after another and turns the processor
 * time into a share of one core. compareStages drives it: playing wraps a stage as a callable,
 * print runs that with two block sizes, and measure does the timing. The first row printed becomes
 * the reference that all rows are divided by, so the plain biquad has to come first. The other
 * rows share one section, so what one of them switches on stays on for the next unless it is
 * switched off.
 */
#include "amp/section/QvGuitarAmpModule.h"
#include "dsp/filters/BiquadFilter.h"

#include <cmath>
#include <cstdio>
#include <string>
#include <ctime>
#include <functional>

/** What every stage of the amp section costs: its share of one core, beside a plain biquad. */
namespace norx
{

namespace
{
constexpr float rate = 44100.0f;
constexpr int length = 22050;
using Process = std::function<void (int numSamples, float* const* channels)>;

/** A chord that is struck and dies away. */
std::vector<float> makeGuitar()
{
    std::vector<float> samples (length);
    for (int i = 0; i < length; ++i)
        for (const auto frequency : { 82.4, 123.5, 164.8, 207.7, 246.9, 329.6 })
            for (int partial = 1; partial <= 8; ++partial)
            {
                // Higher partials start quieter and die sooner: by the end the first has fallen to
                // e^-4, about 2 % of its start, the eighth to e^-32.
                const auto level = 0.08 / partial * std::exp (-4.0 * partial * i / length);
                const auto phase = 6.2832 * frequency * partial * i / rate;
                samples[(std::size_t) i] += (float) (level * std::sin (phase));
            }
    return samples;
}

/** Of one core, in percent. The least of some runs: whatever else the machine does only adds to it. */
double measure (const Process& process, int blockSize)
{
    static const auto guitar = makeGuitar();
    std::vector<float> left, right;
    auto least = 1.0e9;
    for (int run = 0; run < 7; ++run)
    {
        // The stages overwrite their input, so each run needs a fresh copy, made before the clock
        // starts.
        left = right = guitar;
        const auto start = std::clock();
        // Only whole blocks are played: 344 of 64 or 43 of 512 samples. Both make 22016, so the
        // two columns cover the same sound.
        for (int i = 0; i + blockSize <= length; i += blockSize)
        {
            float* const channels[] { left.data() + i, right.data() + i };
            process (blockSize, channels);
        }
        least = std::min (least, (double) (std::clock() - start) / CLOCKS_PER_SEC);
    }
    // The sound lasts length / rate = 0.5 seconds, so 0.005 seconds of work are 100 * 0.005 *
    // 44100 / 22050 = 1 %.
    return 100.0 * least * rate / length;
}

// One reference for each block size, in the order of the loop in print; zero means not measured
// yet.
double biquadCost[2];

void print (const char* name, const Process& process)
{
    std::printf ("%-36s", name);
    int column = 0;
    for (const auto blockSize : { 64, 512 })
    {
        const auto cost = measure (process, blockSize);
        if (biquadCost[column] == 0.0)
            biquadCost[column] = cost;
        std::printf ("%9.3f %% %6.0f x", cost, cost / biquadCost[column]);
        ++column;
    }
    std::printf ("\n");
}

Process playing (AmpProcessor& stage)
{
    return [&stage] (int numSamples, float* const* channels) { stage.process ({ numSamples, channels }); };
}

// The channel is switched on here, once, and stays on after its row. That is why compareStages
// turns the room and direct channels off before it plays the whole section.
Process playing (MixableChannel& channel)
{
    channel.setActive (true);
    return [&channel] (int numSamples, float* const* channels) {
        channel.feed (numSamples, channels);
        channel.addToMix (numSamples, channels);
    };
}

void compareStages()
{
    std::printf ("Share of one core at 44.1 kHz, and how many biquads that is\n\n%-36s%21s%21s\n", "", "blocks of 64",
                 "blocks of 512");

    BiquadFilter biquad;
    biquad.setup (FilterType::peak, rate, 1000.0f, 1.0f, 3.0f);
    print ("plain biquad",
           [&biquad] (int numSamples, float* const* channels) { biquad.processStereo (numSamples, channels); });

    const auto section = std::make_unique<QvGuitarAmpModule>();
    section->reset();
    print ("section, off", playing (*section));

    section->pedals.setEnabled (true);
    for (int pedal = 0; pedal < 4; ++pedal)
    {
        section->pedals.selectPedal (pedal);
        section->pedals.reset();
        print (("pedal " + std::to_string (pedal + 1)).c_str(), playing (section->pedals));
    }
    section->pedals.setEnabled (false);

    // clang-format off
    const std::pair<const char*, AmpProcessor*> amps[]
    {
        { "57 Tweed", &section->tweed57 }, { "65 Twang", &section->twin }, { "65 Delight", &section->deluxe65 },
        { "Jazz 120", &section->jazz120 }, { "Lead 800", &section->lead800 }, { "Metal Treble", &section->triple },
        { "Mesa Double", &section->rectifier }
    };
    // clang-format on
    for (const auto& [name, amp] : amps)
        print (name, playing (*amp));

    print ("microphone channel", playing (section->mic1));
    const auto playMicrophone = playing (section->mic1);
    int microphone = 0;
    print ("microphone channel, always changing", [&] (int numSamples, float* const* channels) {
        section->mic1.selectMic (microphone++ % 8);
        playMicrophone (numSamples, channels);
    });
    print ("room channel", playing (section->room));
    print ("direct channel", playing (section->direct));

    section->room.setActive (false);
    section->direct.setActive (false);
    section->setEnabled (true);
    section->finishChanges();
    print ("section, 57 Tweed, a microphone", playing (*section));
    int block = 0;
    print ("section, always changing amps", [&] (int numSamples, float* const* channels) {
        // Changes the amp about every 0.2 seconds with either block size: 8820 / 64 + 1 = 138
        // blocks are 8832 samples, 8820 / 512 + 1 = 18 blocks are 9216.
        if (block++ % (8820 / numSamples + 1) == 0)
            section->selectAmp (section->getCurrentAmp() == 0 ? 1 : 0);
        section->process ({ numSamples, channels });
    });
}
}

}

int main()
{
    const juce::ScopedNoDenormals noDenormals;
    norx::compareStages();
    return 0;
}
