#pragma once
#include "GuitarParts.h"

#include <span>
#include <vector>

namespace norx
{

/** A short noise that swells to its peak and dies away. */
struct NoiseBurst
{
    double lowFrequency, highFrequency;     // Hz
    double attack, decay;                   // seconds
    double level;
};

/** Small tools that finish a recording. */
namespace audio
{
std::vector<float> render (const NoiseBurst& burst, juce::Random& random);

/** Effective level over a part of the recording. What a hand does to the string below its pitch doesn't count. */
double loudness (std::span<const float> recording, int firstFrame, int numFrames);
float highestPeak (std::span<const float> recording);

void scale (std::span<float> recording, double gain);

/** Takes out what lies below the lowest string. */
void removeRumble (std::span<float> recording, double cutoff = 20.0);

void fadeIn (std::span<float> recording, double seconds);
void fadeOut (std::span<float> recording, double seconds);

/** Ends a note that would ring on: over its last second or two it sinks below the last bit, slowly towards the end.
    An overdriven amplifier holds a note at full level until it is that quiet, and makes a cliff of an ordinary fade. */
void dieAway (std::span<float> recording);

/** Rounds to 16 bits. The steps of a dying note are hidden under a breath of noise, which is moved above what a
    guitar's loudspeaker plays and ends with the note. */
void dither (std::span<float> recording, juce::Random& random);
}

inline double smoothStep (double x)
{
    x = juce::jlimit (0.0, 1.0, x);
    return x * x * (3.0 - 2.0 * x);
}

inline int toFrames (double seconds) { return (int) (seconds * recordingRate); }

}
