/*
 * Scales both channels in place by pan and master volume, each factor gliding through its own
 * smoother. The master target may still be held down after a faded riff. If no smoother is moving,
 * one multiplication per side does for the block; otherwise it goes sample by sample.
 */
#include "core/OutputVolume.h"

#include "base/parameters/ParameterTable.h"

#include <juce_audio_basics/juce_audio_basics.h>

#include <algorithm>

namespace norx
{

/** A riff may fade out and then give the volume back. Its echoes don't return with it: they are over soon, and the next
    note covers them. */
float OutputVolume::getMasterVolume (int count, bool noteHasBegun)
{
    constexpr auto index = "M-Master Vol"_param;
    constexpr double longestEcho = 4.0;
    const auto volume = parameters.parameterValue (index);
    if (volume != parameters.usersValue (index))
    {
        fadedVolume = volume;
        fadedFrames = (int) (longestEcho * sampleRate);
        return volume;
    }

    // At 44100 Hz the hold starts at 176400 frames and each block uses up its length, unless a new
    // note ends it. Meanwhile the lower volume wins, so turning down still works.
    fadedFrames = noteHasBegun ? 0 : std::max (0, fadedFrames - count);
    return fadedFrames > 0 ? std::min (volume, fadedVolume) : volume;
}

void OutputVolume::process (float* const* sides, int count, bool noteHasBegun)
{
    const auto pan = parameters.parameterValue ("M-Pan"_param) / 100.0f;
    // A pan of -50 gives left 1.5, capped to 1, and right 0.5: panning never boosts a side.
    left.setTarget (std::min (1.0f, 1.0f - pan));
    right.setTarget (std::min (1.0f, 1.0f + pan));
    master.setTarget (getMasterVolume (count, noteHasBegun));
    if (master.isSettled() && left.isSettled() && right.isSettled())
    {
        juce::FloatVectorOperations::multiply (sides[0], left.next() * master.next(), count);
        juce::FloatVectorOperations::multiply (sides[1], right.next() * master.next(), count);
        return;
    }

    for (int i = 0; i < count; ++i)
    {
        const auto volume = master.next();
        sides[0][i] *= left.next() * volume;
        sides[1][i] *= right.next() * volume;
    }
}

}
