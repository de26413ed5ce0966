#pragma once

#include "dsp/SineOscillator.h"

#include <juce_audio_basics/juce_audio_basics.h>

namespace norx
{

/** Vibrato and tremolo of one voice, raised by the modulation wheel. Audio thread. */
class VoiceModulator
{
public:
    enum Parameter { PitchDepth, AmpDepth, Period, Delay, Fade, Sustain, Smoothing, Intensity, IntensityTarget };

    VoiceModulator();

    /** Pitch depth in cents, amplitude depth in dB, intensity in percent, its target 0 to 1, times in ms. */
    void setParameter (int parameter, float value) noexcept;

    /** Nothing when it runs already. Delayed: the vibrato sets in late, swells and settles; else it follows the
        wheel. */
    void start (double engineRate, bool delayed) noexcept;
    void reset() noexcept;
    bool isEnabled() const noexcept { return enabled; }

    void next() noexcept;
    float getPitchFactor() const noexcept { return pitchFactor; }
    float getAmpGain() const noexcept { return ampGain; }

private:
    void nextDelayed() noexcept;
    void setFactors (float pitch, float decibels) noexcept;
    void updateTargets() noexcept;

    bool enabled = false, delayedMode = true;
    SineOscillator oscillator;
    juce::SmoothedValue<float> rateRamp { 1000.0f / 150.0f }, pitchDepthRamp { 1.0f }, ampDepthRamp { 6.0f };

    float rateHz = 1000.0f / 150.0f, pitchDepth = 1.0f, ampDepth = 6.0f;      // the wheel's settings
    float delayMs = 200.0f, fadeMs = 300.0f, sustainMs = 500.0f, intensity = 1.0f;
    float intensityTarget = 0.0f, smoothedIntensity = 0.0f;

    float targetRate = rateHz, targetPitchDepth = 1.0f, targetAmpDepth = 6.0f; // where it settles after the swell
    float currentRate = rateHz, currentPitchDepth = 0.0f, currentAmpDepth = 0.0f;
    int sampleCounter = 0, delayEnd = 0, fadeEnd = 0, sustainEnd = 0;
    float fadeFraction = 0.0f;

    float pitchFactor = 1.0f, ampGain = 1.0f;
};

}
