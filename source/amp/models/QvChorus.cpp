/*
 * Writes the left input to a ring and reads it back at two moving places, one for each side. Sine
 * phases, counted in turns, sway the delays in opposite directions. reset() empties the ring, and
 * what enters it afterwards fades in.
 */
#include "amp/models/QvChorus.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace norx
{

namespace
{
constexpr float baseDelay = 6000.0f;                                // samples
constexpr std::array<float, 2> delayFactors { 0.707f, 0.5f };
constexpr std::array<float, 2> directions { 1.0f, -1.0f };
constexpr std::array<double, 2> rateFactors { 1.0, 1.1111 };
constexpr float maxDepth = 0.3f;
constexpr int lineLength = 8192;                                    // a power of two, beyond the longest delay
// The longest delay is 6000 * 0.707 * 1.3, about 5515 samples; the 1 is for the neighbour that
// tick() blends in.
static_assert (baseDelay * delayFactors[0] * (1.0f + maxDepth) + 1.0f < lineLength);
}

QvChorus::QvChorus() : line (lineLength) { QvChorus::rateChanged(); }

void QvChorus::setRate (float newRate) { rate = std::clamp (newRate, 0.001f, 0.3f); }

void QvChorus::setDepth (float newDepth)
{
    const auto target = std::clamp (newDepth, 0.0f, maxDepth);
    // Until something has played the depth may jump; later it slides for a second.
    if (hasSounded)
        depth.setTargetValue (target);
    else
        depth.setCurrentAndTargetValue (target);
}

std::array<float, 2> QvChorus::tick (float input)
{
    line[(std::size_t) position] = input * entry.getNextValue();

    std::array<float, 2> output;
    const auto sway = depth.getNextValue();
    for (std::size_t i = 0; i < output.size(); ++i)
    {
        const auto sine = std::sin (2.0f * std::numbers::pi_v<float> * (float) phases[i]);
        phases[i] += rate * rateFactors[i] / sampleRate;
        phases[i] -= std::floor (phases[i]);

        // With a depth of 0.05 and both sines at 1, the left delay is about 4454 samples and the
        // right one 2850.
        const auto delay = baseDelay * delayFactors[i] * (1.0f + directions[i] * sway * sine);
        const auto whole = (int) delay;
        // The mask wraps negative places as well: 10 - 2850 becomes 5352.
        const auto at = [&] (int samples) { return line[(std::size_t) ((position - samples) & (lineLength - 1))]; };
        output[i] = std::lerp (at (whole), at (whole + 1), delay - (float) whole);
    }

    position = (position + 1) & (lineLength - 1);
    return output;
}

void QvChorus::process (const Block& block)
{
    hasSounded = true;
    for (int i = 0; i < block.numSamples; ++i)
    {
        // Taken before the loop below, which overwrites the left input.
        const auto delayed = tick (block.channels[0][i]);
        for (int c = 0; c < block.numChannels; ++c)
            block.channels[c][i] += 0.5f * delayed[(std::size_t) c];
    }
}

void QvChorus::skip (int numSamples)
{
    for (std::size_t i = 0; i < phases.size(); ++i)
    {
        // One step gives the phases that as many calls of tick() would.
        phases[i] += numSamples * (rate * rateFactors[i] / sampleRate);
        phases[i] -= std::floor (phases[i]);
    }
}

void QvChorus::rateChanged()
{
    // The delays follow the depth so slowly that it is no more than a slight bend.
    depth.reset (sampleRate, 1.0);
    entry.reset (sampleRate, 0.05);
    // Comes last, because it starts the entry with the length just set.
    QvChorus::reset();
}

void QvChorus::reset()
{
    std::fill (line.begin(), line.end(), 0.0f);
    phases = {};
    depth.setCurrentAndTargetValue (depth.getTargetValue());
    entry.setCurrentAndTargetValue (0.0f);
    entry.setTargetValue (1.0f);
    hasSounded = false;
}

}
