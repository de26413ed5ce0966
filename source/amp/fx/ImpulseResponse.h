#pragma once

#include "amp/fx/ReverbSettings.h"

#include <juce_audio_basics/juce_audio_basics.h>

#include <memory>

namespace norx
{

/** The sound of a space: two channels at the rate of its recording. Not for the audio thread. */
struct ImpulseResponse
{
    juce::AudioBuffer<float> samples;
    double sampleRate = 44100.0;

    /** The first 15 seconds of a WAV file of any rate; null when there is no sound in it. */
    static std::shared_ptr<const ImpulseResponse> read (std::unique_ptr<juce::InputStream>);
    static std::shared_ptr<const ImpulseResponse> readFile (const juce::File& file);

    /** With the settings' size, shelves and pre-delay. */
    ImpulseResponse shaped (const ReverbSettings& settings) const;

    /** At another rate. */
    ImpulseResponse resampled (double newRate) const;

    /** As loud as any other response. */
    void normalise();
};

}
