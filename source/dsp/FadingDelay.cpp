#include "dsp/FadingDelay.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace norx
{

FadingDelay::FadingDelay (int longestDelay) : line (std::bit_ceil ((std::size_t) longestDelay + 1)) {}

void FadingDelay::setDelay (int samples) { delay = std::clamp (samples, 0, (int) line.size() - 1); }

void FadingDelay::process (int numSamples, float* samples)
{
    const auto read = [this] (int age) { return line[(position - (std::size_t) age) & (line.size() - 1)]; };

    for (int i = 0; i < numSamples; ++i)
    {
        if (fadeRemaining == 0 && playingDelay != delay)
        {
            fadingDelay = std::exchange (playingDelay, delay);
            fadeRemaining = fadeSamples;
        }

        line[position] = samples[i];
        samples[i] = read (playingDelay);
        if (fadeRemaining > 0)
            samples[i] += (float) (fadeRemaining--) / fadeSamples * (read (fadingDelay) - samples[i]);
        position = (position + 1) & (line.size() - 1);
    }
}

void FadingDelay::reset()
{
    std::fill (line.begin(), line.end(), 0.0f);
    playingDelay = delay;
    fadeRemaining = 0;
}

}
