/*
 * Sends a ramp through the delay lines block by block and reads the delay off the place where the
 * ramp's first sample comes out. The first test calls prepare() between a change and the next
 * measurement; the second leaves it out and runs the lines on the storage they already have.
 */
#include "dsp/CircularBuffer.h"

#include <gtest/gtest.h>

#include <numeric>

using namespace norx;

namespace
{
/** The delay that a ramp 1, 2, 3 ... comes out with, -1 when it comes out wrong. */
int measureDelay (CircularBufferStereo& line, int blockSize)
{
    std::vector<float> left (2048), right (2048);
    std::iota (left.begin(), left.end(), 1.0f);
    // The right channel mirrors the left, so swapped or mixed channels fail the comparison.
    for (std::size_t i = 0; i < right.size(); ++i)
        right[i] = -left[i];

    for (int start = 0; start < 2048; start += blockSize)
    {
        float* const channels[] { left.data() + start, right.data() + start };
        line.process (std::min (blockSize, 2048 - start), channels);
    }

    const auto delay = (int) (std::find (left.begin(), left.end(), 1.0f) - left.begin());
    for (int i = 0; i < 2048; ++i)
    {
        // With a delay of 308, index 307 must still be 0 and index 308 must be 1.
        const auto expected = (float) std::max (0, i + 1 - delay);
        if (left[(std::size_t) i] != expected || right[(std::size_t) i] != -expected)
            return -1;
    }
    return delay;
}
}

TEST (CircularBuffer, FollowsTimesCountsAndSampleRates)
{
    CircularBufferStereo line (0.007f, 44100.0f);
    // 0.007 s is 308.7 samples; the fraction is cut off.
    EXPECT_EQ (line.size(), 308);
    EXPECT_EQ (measureDelay (line, 100), 308);

    EXPECT_EQ (line.setSampleRate (48000.0f), 336);
    line.prepare();
    EXPECT_EQ (measureDelay (line, 512), 336);

    EXPECT_EQ (line.setDelayTime (0.25f), 12000);
    EXPECT_EQ (line.setSampleRate (44100.0f), 11025);
    // A time of zero set here gives one sample, while a line constructed with zero has no delay.
    EXPECT_EQ (line.setDelayTime (0.0f), 1);
    line.prepare();
    EXPECT_EQ (measureDelay (line, 7), 1);

    EXPECT_EQ (line.setDelayTime (0.000455f), 20);
    line.prepare();
    // 12000 and 11025 were replaced before prepare() ran, so the storage never grew beyond 336.
    EXPECT_EQ (line.size(), 336) << "a shorter delay keeps the storage";
    EXPECT_EQ (measureDelay (line, 512), 20) << "and doesn't play what an earlier delay has left there";
}

TEST (CircularBuffer, ADelayThatWaitsForItsStorageDoesNoHarm)
{
    CircularBufferMono mono (0.001f, 44100.0f);
    mono.setDelayTime (2.5f);
    float samples[] { 1.0f, 2.0f, 3.0f };
    mono.process (3, samples);
    EXPECT_EQ (samples[0], 1.0f) << "a one-channel line passes its input until the change is applied";

    // The two-channel line goes on within the storage it has: the address sanitizer watches.
    CircularBufferStereo stereo (0.001f, 44100.0f);
    stereo.setDelayTime (2.5f);
    measureDelay (stereo, 512);
    stereo.setDelayTime (0.0003f);
    measureDelay (stereo, 512);

    CircularBufferStereo empty (0.0f, 44100.0f);
    EXPECT_EQ (measureDelay (empty, 512), 0);
}
