#include "sampler/voices/VoiceModulator.h"

#include "base/PitchRatio.h"

namespace norx
{

namespace
{
constexpr float rateVariation = 0.98f;               // a vibrato starts a little slower than it is set
const float settling = 1.0f - std::exp (-1.0f / (44100.0f * 2.0f));
}

VoiceModulator::VoiceModulator() { updateTargets(); }

void VoiceModulator::updateTargets() noexcept
{
    targetRate = rateHz / (1.5f - 0.5f * intensity);
    targetPitchDepth = intensity * pitchDepth;
    targetAmpDepth = intensity * ampDepth;
}

void VoiceModulator::setParameter (int parameter, float x) noexcept
{
    switch (parameter)
    {
        case PitchDepth: pitchDepthRamp.setTargetValue (pitchDepth = x * 0.01f); break;
        case AmpDepth: ampDepthRamp.setTargetValue (ampDepth = x); break;
        case Period: rateRamp.setTargetValue (rateHz = 1000.0f / std::max (1.0f, x)); break;
        case Delay: delayMs = x; break;
        case Fade: fadeMs = x; break;
        case Sustain: sustainMs = x; break;
        case Intensity: intensity = x * 0.01f; break;
        case IntensityTarget: intensityTarget = x; break;
        default: break;
    }
    updateTargets();
}

void VoiceModulator::start (double engineRate, bool delayed) noexcept
{
    if (enabled)
        return;

    enabled = true;
    delayedMode = delayed;

    const auto samples = [&] (float ms) { return (int) (ms * 0.001 * engineRate); };
    delayEnd = samples (delayMs);
    fadeEnd = delayEnd + samples (fadeMs);
    sustainEnd = fadeEnd + samples (sustainMs);
    sampleCounter = 0;
    fadeFraction = 0.0f;

    for (auto* ramp : { &rateRamp, &pitchDepthRamp, &ampDepthRamp })
        ramp->reset ((int) (engineRate * 0.1));
    oscillator.reset();
    oscillator.setSampleRate ((float) engineRate);
    oscillator.setFrequency (currentRate = rateVariation * rateHz);
    setFactors (0.0f, 0.0f);
}

void VoiceModulator::reset() noexcept
{
    enabled = false;
    delayedMode = true;
    smoothedIntensity = 0.0f;
    setFactors (0.0f, 0.0f);
}

void VoiceModulator::setFactors (float semitones, float decibels) noexcept
{
    pitchFactor = ratioOfSemitones (semitones);
    ampGain = juce::Decibels::decibelsToGain (decibels);
}

void VoiceModulator::next() noexcept
{
    if (delayedMode)
    {
        nextDelayed();
        return;
    }

    oscillator.setFrequency (rateRamp.getNextValue());
    smoothedIntensity = 0.995f * smoothedIntensity + 0.005f * intensityTarget;
    const auto wave = smoothedIntensity * (oscillator.next() + 1.0f) * 0.5f;
    setFactors (pitchDepthRamp.getNextValue() * wave, ampDepthRamp.getNextValue() * wave);
}

void VoiceModulator::nextDelayed() noexcept
{
    if (sampleCounter++ < delayEnd)
        return;

    smoothedIntensity = 0.995f * smoothedIntensity + 0.005f * intensityTarget;
    const auto wave = (oscillator.next() + 1.0f) * 0.5f;

    if (sampleCounter <= fadeEnd)
        fadeFraction = (float) (sampleCounter - delayEnd) / (float) (fadeEnd - delayEnd);

    const auto level = smoothedIntensity * fadeFraction;
    currentPitchDepth = level * pitchDepth;
    currentAmpDepth = level * ampDepth;
    if (sampleCounter > sustainEnd)
    {
        currentPitchDepth += (targetPitchDepth - currentPitchDepth) * settling;
        currentAmpDepth += (targetAmpDepth - currentAmpDepth) * settling;
        currentRate += (targetRate - currentRate) * settling;
        oscillator.setFrequency (currentRate);
    }
    setFactors (currentPitchDepth * wave, currentAmpDepth * wave);
}

}
