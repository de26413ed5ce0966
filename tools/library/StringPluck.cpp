#include "StringPluck.h"

#include <algorithm>
#include <numbers>
#include <random>

namespace norx
{

namespace
{
using std::numbers::pi;

constexpr double highestPartial = 11000.0;
constexpr double decayOf60dB = 6.91;
constexpr int firstFreePartial = 4;          // those below carry the pitch, and keep to it
}

juce::Random characterOf (const StringNote& note, juce::int64 guitarSeed)
{
    // juce::Random answers seeds in a row with numbers in a row.
    const auto place = guitarSeed + note.string * 1000 + note.pitch;
    return juce::Random (std::mt19937 ((unsigned) place)());
}

StringModes pluckString (const StringNote& note, const Stroke& stroke, juce::int64 guitarSeed, juce::Random& random)
{
    const auto& string = guitarStrings[note.string];
    const auto fundamental = frequencyOf (note.pitch);
    const auto stiffness = string.inharmonicity * std::pow (scaleLength / note.length, 2.0);
    const auto place = std::min (stroke.fromBridge / note.length, 0.6);
    const auto fingerLoss = note.fret == 0 ? 0.0 : 0.01 * std::pow (scaleLength / note.length, 2.0);
    auto neck = characterOf (note, guitarSeed);
    juce::Random chance (random.nextInt64());      // what follows the stroke mustn't depend on the number of partials

    // The string swings towards the pickup and along it; the second dies slower and is heard less.
    const auto along = 0.25 * spread (chance, 0.4);

    // A round stroke has fewer overtones, but is no weaker.
    const auto rounding = [&] (double frequency) { return 1.0 + juce::square (frequency / stroke.brightness); };
    StringModes modes;
    for (int k = 1;; ++k)
    {
        // Stiffness raises the partials above the fundamental, which is what gets tuned. Bridge and neck give and
        // take a little.
        const auto frequency = k * fundamental * std::sqrt ((1.0 + stiffness * k * k) / (1.0 + stiffness))
                             + (k < firstFreePartial ? 0.0 : (neck.nextDouble() - 0.5) * 0.9);
        if (frequency > highestPartial)
            return modes;

        const auto kHz = frequency / 1000.0;
        const auto loss =
            (string.constantLoss + fingerLoss + string.loss * kHz + string.highLoss * kHz * kHz) * spread (neck, 0.26);
        const auto amplitude = stroke.strength * shapeAt (k, place) / (k * k * place * (1.0 - place)) * 0.2
                             * rounding (fundamental) / rounding (frequency) * spread (chance, 0.3);

        // The pick rolls off the string: the higher the partial, the less exact its start.
        const auto phase = (chance.nextDouble() - 0.5) * std::min (1.6, frequency / 800.0);

        // The two swings beat. The lowest partials are all that is left of a held note: they mustn't cancel meanwhile.
        const auto beat = std::min (k <= 2 ? 0.07 : 0.18, frequency * 0.0003);
        const auto detune = beat * spread (neck, 0.5) * (neck.nextBool() ? 1 : -1);
        const auto decay = loss * decayOf60dB, toNeck = neckLoss (frequency, note.length) * decayOf60dB;
        modes.push_back ({ k, frequency - along * detune, (1.0 - along) * amplitude, 1.1 * decay + toNeck, phase });
        modes.push_back (
            { k, frequency + (1.0 - along) * detune, along * amplitude, 0.65 * decay + 0.3 * toNeck, phase });

        // Letting go, the pick also knocks the string on: that is the bite of the attack.
        const auto bite = amplitude * frequency / stroke.bite;
        modes.push_back ({ k, frequency, bite, decay + string.biteLoss * decayOf60dB, phase - pi / 2.0 });
    }
}

void damp (StringModes& modes, double seconds, double perKilohertz)
{
    for (auto& mode : modes)
        mode.decay += decayOf60dB * (1.0 / seconds + perKilohertz * mode.frequency / 1000.0);
}

void rest (StringModes& modes, double length, const Palm& palm)
{
    for (auto& mode : modes)
    {
        const auto turn = 2.0 * pi * mode.number * palm.reach / length;
        mode.decay +=
            decayOf60dB * (palm.grip * (1.0 - std::sin (turn) / turn) + palm.perKilohertz * mode.frequency / 1000.0);
    }
}

void touchNode (StringModes& modes, int n, double dieAfter)
{
    for (auto& mode : modes)
    {
        if (mode.number % n == 0)
            mode.amplitude = std::copysign (std::abs (mode.amplitude) + 0.05 / mode.number, mode.amplitude);
        else
        {
            mode.amplitude *= 0.3;
            mode.decay += decayOf60dB / dieAfter;
        }
    }
}

void tuneExactly (StringModes& modes, double fundamental)
{
    for (auto& mode : modes)
        mode.frequency = mode.number * fundamental;
}

}
