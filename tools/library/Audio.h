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

/** Effective level over a part of the recording. */
double loudness (std::span<const float> recording, int firstFrame, int numFrames);
float highestPeak (std::span<const float> recording);

void scale (std::span<float> recording, double gain);

/** Takes out what lies below the lowest string. */
void removeRumble (std::span<float> recording, double cutoff = 20.0);

void fadeIn (std::span<float> recording, double seconds);
void fadeOut (std::span<float> recording, double seconds);

/** Hides the 16-bit steps of a dying note under a breath of noise. */
void dither (std::span<float> recording, juce::Random& random);
}

inline int toFrames (double seconds)     { return (int) (seconds * recordingRate); }

}
