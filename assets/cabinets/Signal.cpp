/*
 * Computes and stores sampled responses. applyFilter() and addReflection() change a signal in
 * place and take their coefficients from the series here rather than from std::exp or std::sin.
 * finish() comes after them, since it fades the end and brings the sum of the samples to 0;
 * writeWav() relies on that sum when it corrects its rounding.
 */
#include "Signal.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <numbers>

double exponential (double x)
{
    // The series converges fast near 0; squaring leads back.
    const auto small = x / 1024.0;
    // term becomes small^i / i!, up to i = 11. The ten squarings undo the division, as 2^10 =
    // 1024, so both numbers must change together.
    double term = 1.0, sum = 1.0;
    for (int i = 1; i < 12; ++i)
        sum += term *= small / i;
    for (int i = 0; i < 10; ++i)
        sum *= sum;
    return sum;
}

double gainOf (double decibels) { return exponential (decibels * std::numbers::ln10 / 20.0); }

/** From 0 to pi. */
static double sine (double x)
{
    double term = x, sum = x;
    for (int i = 1; i < 16; ++i)
        sum += term *= -x * x / ((2 * i) * (2 * i + 1));
    return sum;
}

static double cosine (double x) { return 1.0 - 2.0 * sine (x / 2.0) * sine (x / 2.0); }

void applyFilter (Signal& signal, const recipe::Filter& filter)
{
    const auto w = 2.0 * std::numbers::pi * filter.frequency / sampleRate;
    const auto c = cosine (w), alpha = sine (w) / (2.0 * filter.q);
    // Half the decibels, because the centre of a peak ends up with a * a: for 6 dB, a is 1.41 and
    // the gain 2.
    const auto a = gainOf (filter.gain / 2.0), slope = 2.0 * std::sqrt (a) * alpha;

    double b0 = 0, b1 = 0, b2 = 0, a0 = 1.0 + alpha, a1 = -2.0 * c, a2 = 1.0 - alpha;
    switch (filter.type)
    {
        case recipe::highPass:
            b1 = -(1.0 + c);
            b0 = b2 = -b1 / 2.0;
            break;
        case recipe::lowPass:
            b1 = 1.0 - c;
            b0 = b2 = b1 / 2.0;
            break;
        case recipe::peak:
            b0 = 1.0 + alpha * a;
            b1 = a1;
            b2 = 1.0 - alpha * a;
            a0 = 1.0 + alpha / a;
            a2 = 1.0 - alpha / a;
            break;
        case recipe::lowShelf:
        case recipe::highShelf: {
            // sign turns round only the terms with a - 1, which is all that tells one shelf from
            // the other.
            const auto sign = filter.type == recipe::lowShelf ? 1.0 : -1.0;
            b0 = a * (a + 1.0 - sign * (a - 1.0) * c + slope);
            b1 = sign * 2.0 * a * (a - 1.0 - sign * (a + 1.0) * c);
            b2 = a * (a + 1.0 - sign * (a - 1.0) * c - slope);
            a0 = a + 1.0 + sign * (a - 1.0) * c + slope;
            a1 = -sign * 2.0 * (a - 1.0 + sign * (a + 1.0) * c);
            a2 = a + 1.0 + sign * (a - 1.0) * c - slope;
            break;
        }
    }

    double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    for (auto& sample : signal)
    {
        const auto x = sample;
        sample = (b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2) / a0;
        x2 = x1;
        x1 = x;
        y2 = y1;
        y1 = sample;
    }
}

void addReflection (Signal& signal, const Signal& source, double delayMs, double gain, double lowPass)
{
    // Adding 0.5 rounds to the nearest sample: 0.09 ms are 3.97 samples and become 4. source must
    // be another signal, or the loop would read back what it has just added.
    const auto delay = (std::size_t) (delayMs * 0.001 * sampleRate + 0.5);
    const auto pole = exponential (-2.0 * std::numbers::pi * lowPass / sampleRate);
    double reflected = 0.0;
    for (std::size_t i = delay; i < signal.size(); ++i)
    {
        reflected = source[i - delay] * (1.0 - pole) + reflected * pole;
        signal[i] += gain * reflected;
    }
}

void finish (Signal& signal, double fadeSeconds)
{
    // The fade must fit into the signal. It runs backwards from the last sample, which becomes 0,
    // and precedes the sum below because it changes it.
    const auto fadeLength = fadeSeconds * sampleRate;
    for (std::size_t i = 0; (double) i < fadeLength; ++i)
        signal[signal.size() - 1 - i] *= 0.5 - 0.5 * cosine (std::numbers::pi * (double) i / fadeLength);

    double constant = 0.0;
    for (const auto sample : signal)
        constant += sample;
    const auto length = (double) signal.size();
    for (std::size_t i = 0; i < signal.size(); ++i)
    {
        // s * s adds up to length / 2 over the signal, so this takes away the whole constant. It
        // is 0 at the first sample and tiny near the last, which spares the onset and the faded
        // end.
        const auto s = sine (std::numbers::pi * (double) i / length);
        signal[i] -= constant * 2.0 / length * s * s;
    }
}

double Noise::next()
{
    // Unsigned overflow wraps by definition and is wanted here. The shift leaves 53 bits; dividing
    // by 2^52 spreads them from 0 to just below 2.
    state = state * 6364136223846793005u + 1442695040888963407u;
    return (double) (state >> 11) / 4503599627370496.0 - 1.0;
}

bool writeWav (const std::string& path, const std::vector<Signal>& channels)
{
    // One peak for all channels keeps their balance. They must be equally long and not entirely
    // silent.
    double loudest = 0.0;
    for (const auto& channel : channels)
        for (const auto sample : channel)
            loudest = std::max (loudest, std::abs (sample));

    const auto numChannels = channels.size(), numFrames = channels.front().size();
    std::vector<std::vector<long>> steps (numChannels);
    for (std::size_t channel = 0; channel < numChannels; ++channel)
    {
        long sum = 0;
        for (const auto sample : channels[channel])
            sum += steps[channel].emplace_back (std::lround (sample / loudest * 4194304.0));

        // Rounding has brought a constant back: a step here and there removes it.
        for (auto i = numFrames / 4; sum != 0; ++i)
        {
            // Rounding errs by at most half a step per sample, so after finish() the sum is used
            // up within about half the length. A sum of 3 lowers three neighbouring samples by 1.
            const auto step = sum > 0 ? 1 : -1;
            steps[channel][i] -= step;
            sum -= step;
        }
    }

    std::ofstream file (path, std::ios::binary);
    // Lowest byte first, as WAV wants, whatever the machine's own order. A negative sample keeps
    // its two's complement: -1 becomes FF FF FF.
    const auto write = [&file] (std::uint64_t value, int numBytes) {
        for (int i = 0; i < numBytes; ++i)
            file.put ((char) (value >> (8 * i)));
    };
    const auto rate = (std::uint64_t) sampleRate;
    const auto frameSize = numChannels * 3, size = numFrames * frameSize;
    file << "RIFF";
    write (size + 36, 4);
    file << "WAVEfmt ";
    const std::pair<std::uint64_t, int> format[] {
        { 16, 4 }, { 1, 2 }, { numChannels, 2 }, { rate, 4 }, { rate * frameSize, 4 }, { frameSize, 2 }, { 24, 2 }
    };
    for (const auto& [value, numBytes] : format)
        write (value, numBytes);
    file << "data";
    write (size, 4);
    for (std::size_t frame = 0; frame < numFrames; ++frame)
        for (const auto& channel : steps)
            write ((std::uint64_t) channel[frame], 3);
    // Flushing first brings out late errors such as a full disk; a file that never opened fails
    // here too.
    return file.flush().good();
}
