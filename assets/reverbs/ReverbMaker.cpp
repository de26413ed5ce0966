#include "base/Program.h"

#include <juce_audio_formats/juce_audio_formats.h>
#include <juce_dsp/juce_dsp.h>

#include <array>
#include <cmath>
#include <cstdio>
#include <numbers>

/** Computes the impulse responses of the reverb: the echoes from the walls of a hall, which pass into noise within the
    first 80 ms, split into narrow bands of which each dies away at its own pace. */
namespace
{
constexpr double rate = 44100.0, speedOfSound = 343.0;
constexpr double firstOctave = 62.5;
constexpr int numOctaves = 9;
constexpr int bandsPerOctave = 4, numBands = (numOctaves - 1) * bandsPerOctave + 1;

struct Space
{
    int length;                                 // samples
    double width, depth, height;                // metres
    double decay;                               // seconds for 60 dB at 1 kHz
    juce::uint32 seed;
};

// With these seeds the bass, whose few vibrations no noise spreads evenly, dies away as straight as the rest.
// clang-format off
constexpr Space spaces[]
{
    //  length   width  depth  height  decay  seed
    {  41895,    6.3,   4.7,    2.9,   0.6,   2074 },      // Room
    {  70560,   14.0,  10.3,    6.1,   1.1,     12 },      // Small Hall
    {  88201,   25.0,  16.4,    9.2,   1.6,     11 },      // Hall
    { 185220,   45.0,  28.3,   15.1,   3.2,      2 }       // Large Hall
};
// clang-format on

// By octave, from 62.5 Hz to 16 kHz: the walls swallow the bass more slowly, the air takes the treble.
constexpr double decayFactors[numOctaves] { 1.15, 1.15, 1.1, 1.05, 1.0, 0.9, 0.72, 0.5, 0.38 };
constexpr double levelsDb[numOctaves] { -6.0, -1.5, 0.0, 0.0, 0.0, -1.0, -3.0, -6.0, -10.0 };

using Frame = juce::dsp::Complex<float>;        // left and right
using Signal = std::vector<Frame>;

/** The same numbers on every machine. */
class Noise
{
public:
    explicit Noise (juce::uint32 seed) : state (seed * 0x9e3779b97f4a7c15ull) {}

    /** Between 0 and 1. */
    double uniform()
    {
        state += 0x9e3779b97f4a7c15ull;
        auto z = state;
        z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9ull;
        z = (z ^ (z >> 27)) * 0x94d049bb133111ebull;
        return (double) ((z ^ (z >> 31)) >> 11) * 0x1.0p-53;
    }

    /** A normal distribution with a variance of 1, near enough. */
    double normal()
    {
        auto sum = -6.0;
        for (int i = 0; i < 12; ++i)
            sum += uniform();
        return sum;
    }

private:
    juce::uint64 state;
};

/** Rises from 0 to 1 while the echoes become too many to tell apart. */
double diffuseness (double seconds)
{
    const auto part = std::clamp ((seconds - 0.005) / 0.07, 0.0, 1.0);
    return std::sin (part * std::numbers::pi / 2.0);
}

/** Echoes and noise with the same energy at every moment: how they die away comes later. */
Signal makeExcitation (const Space& space, int size)
{
    Noise noise (space.seed);
    Signal signal ((std::size_t) size);
    for (int i = 0; i < space.length; ++i)
    {
        const auto level = diffuseness (i / rate);
        signal[(std::size_t) i] = { (float) (level * noise.normal()), (float) (level * noise.normal()) };
    }

    // Every wall mirrors the room with the player in it; the echo of a mirrored player comes from there.
    const std::array<double, 3> room { space.width, space.depth, space.height };
    const std::array<double, 3> player { 0.37 * space.width, 0.28 * space.depth, 1.2 };
    const auto volume = space.width * space.depth * space.height;
    const auto level = std::sqrt (volume * rate / (4.0 * std::numbers::pi * speedOfSound));

    for (int ear = 0; ear < 2; ++ear)
    {
        const std::array<double, 3> listener { (ear == 0 ? 0.56 : 0.68) * space.width, 0.71 * space.depth, 1.6 };
        const auto direct = std::hypot (player[0] - listener[0], player[1] - listener[1], player[2] - listener[2]);

        constexpr int order = 12;
        for (int x = -order; x <= order; ++x)
            for (int y = -order; y <= order; ++y)
                for (int z = -order; z <= order; ++z)
                {
                    const std::array<int, 3> cell { x, y, z };
                    std::array<double, 3> path;
                    for (std::size_t axis = 0; axis < 3; ++axis)
                    {
                        const auto mirrored = cell[axis] % 2 == 0 ? player[axis] : room[axis] - player[axis];
                        // Walls that aren't quite even keep the echoes from falling into a rhythm.
                        const auto unevenness = 0.1 * room[axis] * (noise.uniform() - 0.5);
                        path[axis] = cell[axis] * room[axis] + mirrored - listener[axis] + unevenness;
                    }

                    const auto distance = std::hypot (path[0], path[1], path[2]);
                    const auto seconds = (distance - direct) / speedOfSound;
                    const auto sign = noise.uniform() < 0.5 ? -1.0 : 1.0;
                    if ((x == 0 && y == 0 && z == 0) || seconds < 0.0 || seconds > 0.08)
                        continue;

                    const auto share = std::sqrt (1.0 - std::pow (diffuseness (seconds), 2.0));
                    const auto echo = (float) (sign * share * level / distance);
                    auto& frame = signal[(std::size_t) (seconds * rate)];
                    frame += ear == 0 ? Frame (echo, 0.0f) : Frame (0.0f, echo);
                }
    }
    return signal;
}

/** A value of the tables above between two octaves. */
double atOctave (const double (&values)[numOctaves], double octave)
{
    const auto below = std::min ((int) octave, numOctaves - 2);
    return std::lerp (values[below], values[below + 1], octave - below);
}

/** The part of a band in a frequency: each passes into the next. Together they are 1. */
double bandShare (int band, double frequency)
{
    const auto place = std::log2 (std::max (frequency, 1.0) / firstOctave) * bandsPerOctave;
    const auto distance = std::abs (std::clamp (place, 0.0, numBands - 1.0) - band);
    return std::pow (std::cos (std::min (distance, 1.0) * std::numbers::pi / 2.0), 2.0);
}

juce::AudioBuffer<float> makeResponse (const Space& space)
{
    const auto size = juce::nextPowerOfTwo (space.length + 4096);
    const juce::dsp::FFT fft (juce::roundToInt (std::log2 (size)));
    Signal spectrum ((std::size_t) size), part (spectrum.size()), filtered (spectrum.size());
    fft.perform (makeExcitation (space, size).data(), spectrum.data(), false);

    juce::AudioBuffer<float> response (2, space.length);
    response.clear();
    for (int band = 0; band < numBands; ++band)
    {
        const auto octave = (double) band / bandsPerOctave;
        const auto gain = std::pow (10.0, atOctave (levelsDb, octave) / 20.0);
        for (int i = 0; i < size; ++i)
        {
            const auto frequency = std::min (i, size - i) * rate / size;
            const auto subsonic = 1.0 / (1.0 + std::pow (60.0 / std::max (frequency, 0.1), 4.0));
            const auto k = (std::size_t) i;
            part[k] = spectrum[k] * (float) (gain * subsonic * bandShare (band, frequency));
        }
        fft.perform (part.data(), filtered.data(), true);

        const auto decay = std::log (1000.0) / (space.decay * atOctave (decayFactors, octave) * rate);
        for (int i = 0; i < space.length; ++i)
        {
            const auto level = (float) std::exp (-decay * i);
            response.addSample (0, i, level * filtered[(std::size_t) i].real());
            response.addSample (1, i, level * filtered[(std::size_t) i].imag());
        }
    }

    const auto fadeLength = (int) (0.02 * rate);
    response.applyGainRamp (space.length - fadeLength, fadeLength, 1.0f, 0.0f);
    response.applyGain (0.9f / response.getMagnitude (0, space.length));
    return response;
}

bool write (const juce::File& file, const juce::AudioBuffer<float>& samples)
{
    file.deleteFile();
    auto stream = file.createOutputStream();
    if (stream == nullptr)
        return false;

    juce::WavAudioFormat format;
    const std::unique_ptr<juce::AudioFormatWriter> writer (format.createWriterFor (stream.get(), rate, 2, 24, {}, 0));
    if (writer == nullptr)
        return false;

    stream.release();
    return writer->writeFromAudioSampleBuffer (samples, 0, samples.getNumSamples());
}
}

int main (int argc, char** argv)
{
    const auto files = norx::program::getArguments (argc, argv);
    if (files.size() != (int) std::size (spaces))
    {
        std::fprintf (stderr, "reverb_maker ROOM.wav SMALLHALL.wav HALL.wav LARGEHALL.wav\n");
        return 1;
    }

    for (int i = 0; i < files.size(); ++i)
        if (! write (juce::File::getCurrentWorkingDirectory().getChildFile (files[i]), makeResponse (spaces[i])))
            return 1;
    return 0;
}
