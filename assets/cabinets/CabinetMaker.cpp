/*
 * Builds impulse responses sample by sample and stores them as WAV files. A single 1 runs through
 * the filters and reflections of a cabinet, then of a microphone; the room gets mirrored copies of
 * that 1 plus decaying noise. Both end in finish(), before writeWav() scales and rounds them.
 */
#include "Signal.h"

#include <cmath>
#include <iostream>
#include <numbers>

/** What a speaker does to the sound, then what the microphone adds. */
static Signal makeCabinet (const recipe::Colour& cabinet, const recipe::Colour& microphone)
{
    // The names are char pointers; std::string makes the comparison go by their text. 2866 samples
    // last 65 ms, 2205 last 50 ms.
    const auto isLong = std::string (cabinet.name) == "2x12-120" && std::string (microphone.name) == "Con414s";
    Signal signal (isLong ? 2866 : 2205);
    signal[0] = 1.0;

    for (const auto* colour : { &cabinet, &microphone })
    {
        for (const auto& filter : colour->voice)
            applyFilter (signal, filter);
        for (const auto& [frequency, q, gain] : colour->breakUps)
            applyFilter (signal, { recipe::peak, frequency, q, gain });

        // The copy keeps each reflection a repeat of the filtered sound alone. Read from signal
        // itself, a later reflection would repeat the earlier ones as well.
        const auto direct = signal;
        for (const auto& [delay, gain, lowPass] : colour->reflections)
            addReflection (signal, direct, delay, gain, lowPass);
    }
    finish (signal, 0.01);
    return signal;
}

/** The walls as mirrors, up to the second reflection; then a diffuse tail that each octave leaves at its own pace. */
static Signal makeRoom (const recipe::Place& ear, std::uint64_t seed)
{
    constexpr std::size_t length = 22050;
    constexpr double speedOfSound = 343.0;
    const auto distanceTo = [&ear] (double x, double y, double z) {
        return std::sqrt ((x - ear.x) * (x - ear.x) + (y - ear.y) * (y - ear.y) + (z - ear.z) * (z - ear.z));
    };

    Signal impulse (length), signal (length);
    impulse[0] = 1.0;
    // An odd order mirrors the source, an even one only shifts it. Along x, with size 6.9 and
    // source 1.1, order -1 gives -1.1, order 1 gives 12.7 and order 2 gives 14.9.
    const auto image = [] (int order, double source, double size) {
        return order % 2 == 0 ? order * size + source : (order + 1) * size - source;
    };
    for (int i = -2; i <= 2; ++i)
        for (int j = -2; j <= 2; ++j)
            for (int k = -2; k <= 2; ++k)
            {
                const auto bounces = std::abs (i) + std::abs (j) + std::abs (k);
                if (bounces > 2)
                    continue;

                const auto distance = distanceTo (image (i, recipe::loudspeaker.x, recipe::roomSize.x),
                                                  image (j, recipe::loudspeaker.y, recipe::roomSize.y),
                                                  image (k, recipe::loudspeaker.z, recipe::roomSize.z));
                double gain = 1.0 / distance;
                for (int bounce = 0; bounce < bounces; ++bounce)
                    gain *= recipe::wallReflection;
                // For the left ear the direct sound travels 3.67 m in 10.7 ms and begins at sample
                // 472. One bounce lowers the cutoff from 14000 to 4667 Hz, two lower it to 2800
                // Hz.
                addReflection (signal, impulse, 1000.0 * distance / speedOfSound, gain, 14000.0 / (1 + 2 * bounces));
            }

    Noise noise (seed);
    constexpr std::size_t firstDiffuse = 800;       // the sound has crossed the room twice
    for (const auto& [frequency, seconds, level] : recipe::roomDecay)
    {
        Signal band (length);
        for (std::size_t i = firstDiffuse; i < length; ++i)
            band[i] = noise.next() + noise.next() + noise.next();
        applyFilter (band, { recipe::highPass, frequency / std::numbers::sqrt2, 0.7 });
        applyFilter (band, { recipe::lowPass, frequency * std::numbers::sqrt2, 0.7 });

        // The factor per sample that reaches 1/1000, or -60 dB, after the given seconds: 13230
        // samples for the 0.30 s at 1000 Hz.
        const auto decay = exponential (-3.0 * std::numbers::ln10 / (seconds * sampleRate));
        double gain = 0.05 * level;       // far from the loudspeaker the diffuse sound prevails
        for (std::size_t i = firstDiffuse; i < length; ++i, gain *= decay)
            signal[i] += band[i] * gain * std::min (1.0, (double) (i - firstDiffuse) / 400.0);
    }
    for (const auto q : { 0.54, 1.31 })     // together a high-pass of order 4
        applyFilter (signal, { recipe::highPass, 80, q });
    finish (signal, 0.02);
    return signal;
}

/** Computes what every cabinet sounds like through every microphone, and the studio room, as WAV files. */
int main (int argc, char** argv)
{
    if (argc != 2)
    {
        std::cerr << "cabinet_maker FOLDER\n";
        return 1;
    }

    const std::string folder = std::string (argv[1]) + "/";
    // The &= below evaluates its right side even after a failure, so one file that can't be
    // written doesn't stop the others.
    bool isWritten = true;
    for (const auto& cabinet : recipe::cabinets)
        for (const auto& microphone : recipe::microphones)
            isWritten &= writeWav (folder + cabinet.name + "." + microphone.name + ".wav",
                                   { makeCabinet (cabinet, microphone) });
    // Both ears go into one call and share its scaling, so their difference in level survives.
    // Different seeds give them different tails.
    isWritten &= writeWav (folder + "Room.wav", { makeRoom (recipe::leftEar, 1), makeRoom (recipe::rightEar, 2) });

    if (! isWritten)
        std::cerr << "can't write to " << folder << "\n";
    return isWritten ? 0 : 1;
}
